#pragma once
// The one skill that a caster plays. Start and stop it with SkillHelper.
#include "ecs/motion/Moves.h"

namespace ECS::Zarn {

struct BlobSkill;

struct CSkill {
  enum class EState : int32_t { Loading, Waiting, Running };

  // These take seconds.
  static CSkill Create(EAction completeAction, float delayTime, int64_t customId, int64_t loopTimes, float swr,
                       bool enableEffectCut, bool changeAnim, bool disablePlaySound);
  void InitWithData(Blob<BlobSkill> data);
  void InitWithDuration(float totalTime);

  Blob<BlobSkill> Data;     // none: it only lasts as long as a clip
  uint32_t TotalTime = 0;   // of one loop; this and the other times in milliseconds
  bool Continuous = false;  // its one loop never ends
  int64_t LoopTimes = 0;    // below 1: until it is stopped
  uint32_t ElapsedTime = 0, DelayTime = 0;
  int32_t CurrentLoopTimes = 0;
  EState State{};
  int64_t CustomId = 0;  // whose it is; 0 or less: anybody's
  EAction CompleteAction{};
  float SkillWarningRatio = 0;
  bool EnableEffectCut = false;
  bool ChangeAnim = false;  // back to the army's clip at the end
  bool DisablePlaySound = false;
  bool Bounces = false;  // its bullets go on to the army's ArmyBounceEffects
  bool Ended = false;    // it goes with the next playback, unless another has taken its place by then
  size_t AssetHash = 0;  // of the name of the asset that it asked for
};

// What a skill's event has spawned, and what ends with the skill: its sounds.
struct SkillEntity {
  static constexpr int kInlineCapacity = 0;
  static SkillEntity Create(ECS::Entity entity, int64_t customId) { return {entity, customId}; }
  void EntityFields(EntityVisitor visit) { visit(Entity); }

  ECS::Entity Entity;
  int64_t CustomId = 0;
};

}  // namespace ECS::Zarn
