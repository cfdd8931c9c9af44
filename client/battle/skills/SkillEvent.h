#pragma once
// What a caster keeps of its skill's events: one buffer a kind, which only that kind's system writes.
#include <tuple>

#include "battle/skills/BlobSkill.h"

namespace ECS::Zarn {

struct SkillEvent {
  // Seconds.
  float Duration() const { return EndTime > StartTime ? float(EndTime - StartTime) * 0.001f : 0; }

  int32_t EventIndex = 0;                                // in the blob's list of its kind
  uint32_t StartTime = 0, EndTime = 0;                   // milliseconds
  int32_t TriggerStartTimes = -1, TriggerEndTimes = -1;  // the loop in which it last fired
};

// `List` is the kind's list in the blob.
template <auto List>
struct SkillEventElement {
  static constexpr int kInlineCapacity = 2;
  static constexpr auto kList = List;

  SkillEvent Event;
};

using SEAnimation = SkillEventElement<&BlobSkill::Animations>;
using SEBullet = SkillEventElement<&BlobSkill::Bullets>;
using SESubSkill = SkillEventElement<&BlobSkill::SubSkills>;
using SEMotionAttack = SkillEventElement<&BlobSkill::MotionAttacks>;
using SECustomMove = SkillEventElement<&BlobSkill::CustomMoves>;
using SEEarlyWarning = SkillEventElement<&BlobSkill::EarlyWarnings>;
using SEEffect = SkillEventElement<&BlobSkill::Effects>;
using SEConnectEffect = SkillEventElement<&BlobSkill::ConnectEffects>;
using SEScale = SkillEventElement<&BlobSkill::Scales>;
using SEMatEffect = SkillEventElement<&BlobSkill::MatEffects>;
using SESound = SkillEventElement<&BlobSkill::Sounds>;

// A Holder of all eleven.
template <template <class...> class Holder>
using AllEventKinds = Holder<SEAnimation, SEBullet, SESubSkill, SEMotionAttack, SECustomMove, SEEarlyWarning, SEEffect,
                             SEConnectEffect, SEScale, SEMatEffect, SESound>;

}  // namespace ECS::Zarn
