/*
 * Points an army at a foe and keeps the sound of its fight. A target comes as an id or as an
 * entity; an id without an entity yet is left with the ArmyManager to wait for. The target
 * functions change the caller's copy of CArmy, while garrisons, skills and sounds are changed in
 * the world at once. PlayFightingSound reads the stored CArmy, so the copy must be written back
 * before it.
 */
#include "army/data/BattleData.h"
#include "army/managers/ArmyManager.h"
#include "army/queries/ArmyEntities.h"
#include "army/queries/ArmyHelper.h"
#include "army/queries/BattleHelper.h"
#include "battle/combat/CFighting.h"
#include "battle/skills/CTimingPlaySkill.h"
#include "battle/skills/SkillHelper.h"
#include "ecs/ambient/Sounds.h"

namespace ECS::Zarn {
namespace {

// Measured from the attacking army's position, not from its soldiers; exactly 2 is already too
// far.
constexpr float kGarrisonReach = 2;

void TurnGarrisonOn(Entity attacker, Entity building) {
  EntityManager& entities = MainEntities();
  std::vector<Entity> foes = ArmyHelper::GetArmyUnits(attacker);
  Xorshift random = WorldSystem::Inst()->NewRandom();
  for (Entity guard : ArmyHelper::GetArmyUnits(building)) {
    const CGarrison* post = entities.Find<CGarrison>(guard);
    if (!post || post->IsPatrol || !(glm::distance(PositionOf(attacker), PositionOf(guard)) < kGarrisonReach)) continue;
    Entity& target = entities.Write<CBattleUnit>(guard).TargetUnit;
    // A guard that is already fighting a target with a matrix keeps it, so repeated calls don't
    // make it switch soldiers.
    if (entities.HasComponent<CTimingPlaySkill>(guard) && entities.HasComponent<LocalToWorld>(target)) continue;
    if (foes.empty()) {
      Remove<CTimingPlaySkill>(guard);
    } else {
      target = foes[size_t(random.NextInt(int(foes.size())))];
      entities.AddComponentData(guard, CTimingPlaySkill::Create(true, true));
    }
  }
}

}  // namespace

bool BattleHelper::SetArmyTarget(Entity e, CArmy& a, int64_t targetId) {
  ArmyManager::Inst().RemoveNullTarget(e);
  if (targetId == 0) return SetArmyTarget(e, a, Entity{});
  Entity target = ArmyManager::Inst().FindEntity(targetId);
  const CArmy* defender = MainEntities().Find<CArmy>(target);
  // A defender with a CityId is traced to its city. An army that stands round city 50 thus keeps
  // the outline when it is sent at a defender of city 50.
  const CBuild* build =
      MainEntities().Find<CBuild>(defender && defender->CityId > 0 ? ArmyManager::Inst().FindEntity(defender->CityId) : target);
  if (!build || build->Config != a.TargetCityConfig) a.TargetCityConfig = nullptr;  // the walls that it stood round
  if (target) return SetArmySkillTarget(e, a, target);
  ArmyManager::Inst().AddNullTarget(targetId, e);
  a.TargetArmy = {};  // it waits, and leaves its last foe alone
  return false;
}

bool BattleHelper::SetArmySkillTarget(Entity, CArmy& a, Entity target) {
  a.TargetArmy = target;
  a.TargetPosition = PositionOf(target);
  return true;
}

// A building without an army gives false, with its walls already in `a` and the old TargetPosition
// kept. A wait for an id is not ended here but in the id form.
bool BattleHelper::SetArmyTarget(Entity e, CArmy& a, Entity target) {
  a.TargetArmy = target;
  a.TargetCityConfig = nullptr;
  Vec3 offset{0};
  if (MainEntities().HasComponent<CBuild>(target)) {
    TurnGarrisonOn(e, target);
    const CBuild& build = MainEntities().Read<CBuild>(target);
    a.TargetCityConfig = build.Config;
    a.TargetArmy = ArmyManager::Inst().FindEntity(build.ArmyId);
    offset = build.BattlePosOffset;
  }
  if (!a.TargetArmy) return false;
  a.TargetPosition = PositionOf(a.TargetArmy) + offset;
  return true;
}

void BattleHelper::ForgetArmyTarget(Entity e, CArmy& a) {
  ArmyManager::Inst().RemoveNullTarget(e);
  a.TargetArmy = {};
  a.TargetCityConfig = nullptr;
}

void BattleHelper::StopFight(Entity entity) {
  SkillHelper::StopSkill(entity, 0);
  Remove<CTimingPlaySkill>(entity);
}

Entity BattleHelper::GetArmyFightingSoundTarget(Entity army) {
  const CArmyFightingEffect* effect = MainEntities().Find<CArmyFightingEffect>(army);
  // SoundTarget can stay in the component after its sound has ended, so it counts only while the
  // sound lives.
  return effect && MainEntities().IsAlive(effect->SoundEntity) ? effect->SoundTarget : Entity{};
}

void BattleHelper::PlayFightingSound(Entity army, const Vec3& pos) {
  EntityManager& entities = MainEntities();
  int32_t resId = BattleData::Value().FightingSoundResId;
  const CArmy* a = entities.Find<CArmy>(army);
  if (resId <= 0 || !a || !a->TargetArmy || !entities.HasComponent<CArmyFightingEffect>(army)) return;

  Entity target = a->TargetArmy;
  CArmyFightingEffect effect = entities.Read<CArmyFightingEffect>(army);
  // If A's sound is aimed at B, B's call goes this way and makes no second one. Otherwise a living
  // sound is left alone, even after a change of target.
  if (GetArmyFightingSoundTarget(target) == army) {
    entities.DestroyEntity(effect.SoundEntity);
    effect.SoundTarget = effect.SoundEntity = {};
  } else if (!entities.IsAlive(effect.SoundEntity)) {
    Entity sound = entities.CreateEntity(WorldSystem::Inst()->SoundArchetype());
    entities.SetComponentData(sound, CPlaySound::Create(resId, false));
    entities.SetComponentData(sound, CFollow::Create(army, Vec3(0)));
    entities.SetComponentData(sound, Translation{pos});
    entities.AddComponentData(sound, CFightingEffect::Create(army, {}));
    effect.SoundTarget = target;
    effect.SoundEntity = sound;
  }
  entities.SetComponentData(army, effect);
}

}  // namespace ECS::Zarn
