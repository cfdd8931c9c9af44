/*
 * Picks the clip that an army's units play by default, from its state and its own overrides, and
 * fills the record of an attackable building from the cached city outline.
 */
#include "army/components/CArmy.h"

#include "army/data/CityConfig.h"
#include "ecs/animation/BattleDefine.h"

namespace ECS::Zarn {

FixedString32 CArmy::GetDefaultClipName() const {
  if (State != EArmyState::Move) return IdleAnim.IsEmpty() ? BattleDefine::ClipNameIdle : IdleAnim;
  // RunAnim has no say here: an army with its own run clip still shows the move-attack clip.
  if (InFighting) return BattleDefine::ClipNameMoveAttack;
  return RunAnim.IsEmpty() ? BattleDefine::ClipNameRun : RunAnim;
}

CBuild CBuild::Create(int64_t cfgId, int64_t armyId, const host::Color& campColor, const Vec3& battlePos, const Vec3& bloodPos,
                      const Vec3& basePos, const Quat& baseRot, int64_t siegeId) {
  return {CityConfigCache::GetCityConfig(cfgId), armyId, campColor, battlePos, bloodPos, siegeId, basePos, baseRot};
}

}  // namespace ECS::Zarn
