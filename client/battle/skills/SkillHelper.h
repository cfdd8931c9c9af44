#pragma once
// Starts and stops skills. A caster is an entity with a CBattleUnit, and buffers of AssetRequest and SkillEntity.
//
// Forms with `ecb` and `jobIndex` record, and are for jobs. The others act at once, on the main thread, and pass over a caster
// that is gone. A skill whose asset never comes stays Loading, and its caster counts as busy until it is stopped.
#include "army/data/UnitConfig.h"
#include "battle/skills/CSkill.h"
#include "battle/skills/SkillEvent.h"

namespace ECS::Zarn {

struct CArmyUnit;

struct PlaySkillParams {
  int64_t customId = 0;
  bool interruptCurSkill = false;
  int64_t loopTimes = 1;  // below 1: until it is stopped
  float warningRatio = 1;
  bool enableEffectCut = false;
  bool changeAnim = false;
  int32_t layer = 0;
  float crossFade = 0, delayTime = 0;
  bool disablePlaySound = false;
  bool bounces = false;  // on to the army's ArmyBounceEffects
};

class SkillHelper {
 public:
  // False where the caster is busy.
  static bool PlaySkill(Entity entity, const BlobUnitConfig::Skill& skill, const PlaySkillParams& params);
  // By the name of its asset, in place of whatever plays. The count is deduced, so that empty braces always mean the form above.
  static void PlaySkill(Entity entity, std::string_view skillId, std::integral auto loopTimes) {
    PlaySkill(entity, {skillId, false}, {.interruptCurSkill = true, .loopTimes = loopTimes, .warningRatio = 0, .changeAnim = true});
  }
  // Any of the unit's own, once. False where it has none.
  static bool PlaySkill(CommandBuffer& ecb, int jobIndex, Entity entity, const CArmyUnit& unit, Xorshift& rand,
                        bool enableEffectCut, float playSpeed);

  // An unseen caster plays it for the army, and goes when it ends, or after six seconds. None where the army is gone.
  static Entity SubstitutePlaySkill(Entity armyEntity, const Vec3& pos, const Quat& rot, Entity sourceEntity, Entity targetUnit,
                                    std::string_view skillName);
  static Entity SubstitutePlaySkill(Entity armyEntity, const Vec3& pos, const Quat& rot, Entity targetUnit,
                                    std::string_view skillName) {
    return SubstitutePlaySkill(armyEntity, pos, rot, {}, targetUnit, skillName);
  }

  // Both touch only what has this id; ids of 0 and less count as one. The caster's clip plays on.
  static void StopSkill(Entity entity, int64_t customId);
  static void RemoveSkillEntities(Entity entity, int64_t customId);

  // Start and end fire once a loop, never in one update, and not at all where the loop's end has jumped over them.
  static void CheckSkillEvent(const CSkill& skill, SkillEvent& e, bool& triggerStart, bool& triggerEnd) {
    triggerStart = triggerEnd = false;
    if (skill.State != CSkill::EState::Running) return;
    if (e.TriggerStartTimes < skill.CurrentLoopTimes && skill.ElapsedTime > e.StartTime) {
      e.TriggerStartTimes = skill.CurrentLoopTimes;
      triggerStart = bool(skill.Data);
    } else if (e.TriggerEndTimes < skill.CurrentLoopTimes && skill.ElapsedTime > e.EndTime) {
      e.TriggerEndTimes = skill.CurrentLoopTimes;
      triggerEnd = bool(skill.Data);
    }
  }
};

}  // namespace ECS::Zarn
