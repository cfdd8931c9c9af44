/*
 * Turns fight, skill and buff commands into component changes and skill playback on an army or
 * building and its units. A building is mapped to the army that fights for it, so its guards cast
 * or appear while that army carries the aim and the fight state. Targets are looked up anew for
 * each command and handed on as spans to the helpers that aim or play. CmdArmyLeaveFight takes
 * back the aim, the InFighting flag and the sub-units that CmdArmyFight brought out.
 */
#include "army/commands/FightCommands.h"

#include "army/commands/CommandSteps.h"
#include "army/queries/GrassEffectHelper.h"
#include "battle/combat/CDead.h"
#include "battle/combat/CFighting.h"
#include "battle/combat/Reactions.h"
#include "battle/skills/CTimingPlaySkill.h"
#include "battle/skills/SkillHelper.h"
#include "engine/core/D.h"
#include "host/base/Random.h"

namespace ECS::Zarn {
namespace {

// Compared whole, not bit by bit: a SkillEffectType of 3 matches none of these.
enum SkillEffect { kOnEachTarget = 1, kBounce = 2, kAmidTargets = 4 };

// Who fights for it: a building has an army for that, or none.
Entity FighterOf(Entity target) {
  const CBuild* build = MainEntities().Find<CBuild>(target);
  return build ? Registered(build->ArmyId) : target;
}

void LogNoName(const ICommand& cmd) { VlkGame::D::Error("Null SkillName: {0}", cmd.ToDebug()); }

// These two keep their lists' memory, and a list is good until the next call.
std::span<const Entity> OneUnitOfEach(std::span<const int64_t> armyIds) {
  static std::vector<Entity> units;
  units.clear();
  for (int64_t id : armyIds) ArmyHelper::GetArmyUnitsRandom(Registered(id), units);
  return units;
}

std::span<const Entity> UnitsOf(Entity army) {
  static std::vector<Entity> units;
  ArmyHelper::GetArmyUnits(army, units);
  return units;
}

void ShootAtEach(Entity caster, std::span<const Entity> targets) {
  Buffer<CBattleUnitTarget> aims = WorldSystem::Inst()->AddBuffer<CBattleUnitTarget>(caster);
  for (Entity target : targets) aims.Add({target});
}

void ShootAtAny(std::span<const Entity> units, std::span<const Entity> targets) {
  if (targets.empty()) return;
  for (Entity unit : units)
    MainEntities().Write<CBattleUnit>(unit).TargetUnit = targets[size_t(host::Random::Range(0, int(targets.size())))];
}

void PlayOnEach(Entity army, std::span<const Entity> targets, const std::string& asset) {
  for (Entity target : targets) SkillHelper::SubstitutePlaySkill(army, PositionOf(army), RotationOf(army), target, asset);
}

// False where none of the further armies is there.
bool SetBounces(Entity caster, std::span<const int64_t> armyIds) {
  // The first id is the main target, so a bounce needs at least two. With ids 7, 8 and 9, where 8
  // is not registered, the buffer holds the army of 9 alone and the skill still bounces.
  if (armyIds.size() < 2 || !MainEntities().HasComponent<ArmyBounceEffect>(caster)) return false;
  Buffer<ArmyBounceEffect> bounces = WorldSystem::Inst()->AddBuffer<ArmyBounceEffect>(caster);
  for (int64_t id : armyIds.subspan(1))
    if (Entity army = Registered(id)) bounces.Add({army});
  return !bounces.IsEmpty();
}

Vec3 MiddleOf(std::span<const int64_t> armyIds, const Vec3& whereNoneIsThere) {
  Vec3 sum{0};
  float count = 0;
  for (int64_t id : armyIds)
    if (Entity army = Registered(id)) {
      sum += PositionOf(army);
      ++count;
    }
  // Armies that are gone count neither in the sum nor in the divisor: two at x 2 and 6 and a
  // missing third give x 4.
  return count > 0 ? sum / count : whereNoneIsThere;
}

// Who has just halted may still be turning, and would turn away again.
void Face(Entity unit, const Quat& facing) {
  MainEntities().SetComponentData(unit, Rotation{facing});
  Remove<CRotateTo>(unit);
}

void ShowWithPuff(Entity unit, bool shown, int32_t layer = 0) {
  PlayAppearance(unit, shown, layer);
  SetVisible(unit, shown);
}

void StepOut(Entity unit, CSubUnit subUnit, int32_t layer) {
  // Who is already in view is left alone, so a repeated fight command plays no second puff, and
  // the dead are not brought back.
  if (IsVisible(unit) || subUnit.UnitDeath || MainEntities().HasComponent<CDead>(unit)) return;
  MainEntities().AddComponentData(unit, CSubUnitMovePoint::StepOut(subUnit.SubIndex));
  ShowWithPuff(unit, true, layer);
}

}  // namespace

void CmdArmySkill::OnExecute(Entity army, Units units) {
  if (skillId.empty()) return LogNoName(*this);
  // For a building its army aims, and its garrison casts.
  const Entity fighter = FighterOf(army);
  if ((CareLod && IsViewTooFar()) || !fighter) return;
  const bool bounces = SkillEffectType == kBounce && SetBounces(fighter, TargetArmysId);
  // Ends the command before any skill is played if the target has no entity yet; an id below 1
  // passes and leaves the old TargetPosition in use.
  if (!AimAt(fighter, TargetArmyId)) return;

  EntityManager& entities = MainEntities();
  const Entity foe = Registered(TargetArmyId);
  CArmy& a = entities.Write<CArmy>(fighter);
  a.TargetArmy = foe;
  // One that is still on its way takes its soldiers along.
  if (const CArmyMove* move = entities.Find<CArmyMove>(fighter); !move || move->Pause) a.State = EArmyState::Normal;
  // Without a target the army keeps its colour. IsArmyBounce is only raised here, so a later skill
  // without a bounce does not lower it.
  if (TargetArmyId > 0) {
    a.CampColor = CampColor;
    a.IsArmyBounce |= bounces;
  }
  const Vec3 aim = SkillEffectType == kAmidTargets ? MiddleOf(TargetArmysId, a.TargetPosition) : a.TargetPosition;

  const bool reachesSeveral = SkillEffectType == kOnEachTarget || SkillEffectType == kAmidTargets || MultipleTrajectory;
  const Units targets = reachesSeveral ? OneUnitOfEach(TargetArmysId) : UnitsOf(foe);
  // Where the command went to a building, units are its garrison, so the army's own units have to
  // be fetched for the aim.
  if (fighter == army) ShootAtAny(units, targets);
  else ShootAtAny(ArmyHelper::GetArmyUnits(fighter), targets);

  // Who fishes or digs aims at nobody.
  const bool aimsAtOthers = foe != fighter && (foe || SkillEffectType == kAmidTargets);
  // Turning needs a point to look at: a skill on the army itself is played as it stands, and
  // without a foe only kAmidTargets turns the units.
  if (aimsAtOthers && !IgnoreRotation) {
    const Quat facing = Math::CalcRotationXZ(PositionOf(fighter), aim, RotationOf(fighter));
    for (Entity unit : units) Face(unit, facing);
  }
  const auto skill = BattleHelper::ParseSkill(skillId);
  for (Entity unit : units) {
    // Only the first unit starts at once and with sound. With a RandomTimeRange of 0.5 each of the
    // others gets a delay drawn between 0 and 0.5 and stays silent, so the same sound is not
    // stacked.
    const bool isFirst = unit == units[0];
    const bool starts = SkillHelper::PlaySkill(unit, skill,
                                               {.customId = CustomId,
                                                .interruptCurSkill = InterruptCurSkill,
                                                .warningRatio = SkillWarningRatio,
                                                .enableEffectCut = !IsCannon,
                                                .changeAnim = true,
                                                .layer = entities.Read<CArmyUnit>(unit).Layer,
                                                .delayTime = isFirst ? 0 : host::Random::Range(0.0f, RandomTimeRange),
                                                .disablePlaySound = !isFirst,
                                                .bounces = bounces});
    if (starts && MultipleTrajectory) ShootAtEach(unit, targets);
  }
  // Played once for each target, outside the loop over the casters, so more casters do not
  // multiply it.
  if (SkillEffectType == kOnEachTarget) PlayOnEach(fighter, targets, MultiTargetRes);
  GrassEffectHelper::PlayEffect(fighter, SceneEffectID);
}

void CmdArmyFight::OnExecute(Entity target, Units units) {
  EntityManager& entities = MainEntities();
  bool building = entities.HasComponent<CBuild>(target);
  if (building)
    for (Entity guard : units) {
      const CGarrison* post = entities.Find<CGarrison>(guard);
      // Patrolling guards are hidden for the fight; CmdArmyLeaveFight shows them again and hides
      // the other posted ones.
      ShowWithPuff(guard, !post || !post->IsPatrol);
    }
  Entity army = FighterOf(target);
  // The guards have been handled by now, so a building without an army still shows them.
  if (!army) return;

  CArmy a = entities.Read<CArmy>(army);
  // The result is not asked, unlike in AimAt: the army enters the fight even where its target has
  // no entity yet.
  BattleHelper::SetArmyTarget(army, a, targetId);
  a.InFighting = true;
  a.IsTooFarInFighting = false;
  a.State = EArmyState::Fight;
  a.IsLocalArmy = isLocalArmy;
  ArmyHelper::StopArmyMoveEffect(a);
  entities.SetComponentData(army, a);
  BattleHelper::ClearArmyPath(army);
  entities.SetComponentData(army, Rotation{rotation});
  entities.AddComponent<CFighting>(army);
  WorldSystem::Inst()->AddComponentDataIfNotExist(army, CArmyFightingEffect::Create());
  Remove<CGluing>(army);
  BattleHelper::PlayFightingSound(army, PositionOf(army));

  // Guards stay where they stand; only an army's units stop following it and go to their places in
  // formation.
  if (building) return;
  for (Entity unit : units) {
    Remove<CFollowArmy>(unit);
    entities.AddComponentData(unit, CMoveToFormationPoint::Create(false, false, false, 1));
    if (const CSubUnit* subUnit = entities.Find<CSubUnit>(unit)) StepOut(unit, *subUnit, a.EffectLayer);
    else SetVisible(unit, true);
  }
}

void CmdArmyLeaveFight::OnExecute(Entity target, Units units) {
  RemoveBreakingTreeArea(ObjectID);
  EntityManager& entities = MainEntities();
  if (entities.HasComponent<CBuild>(target))
    for (Entity guard : units) {
      entities.Write<CBattleUnit>(guard).TargetUnit = {};
      Remove<CTimingPlaySkill, CRotateTo>(guard);
      // A guard without a CGarrison does not outlast the fight, while a posted one stays and is in
      // view only if it patrols.
      if (const CGarrison* post = entities.Find<CGarrison>(guard)) ShowWithPuff(guard, post->IsPatrol);
      else entities.DestroyEntity(guard);
    }
  Entity army = FighterOf(target);
  if (!army) return;

  CArmy& a = entities.Write<CArmy>(army);
  BattleHelper::ForgetArmyTarget(army, a);
  a.InFighting = false;
  int32_t layer = a.EffectLayer;
  for (Entity unit : units) {
    if (CBattleUnit* fighter = entities.FindWritable<CBattleUnit>(unit)) fighter->TargetUnit = {};
    // Sub-units are hidden and follow the army again, which undoes StepOut; other units stay in
    // view.
    if (entities.HasComponent<CSubUnit>(unit)) {
      ShowWithPuff(unit, false, layer);
      entities.AddComponentData(unit, CFollowArmy{});
    }
  }
}

void CmdArmySubSkill::OnExecute(Entity army, Units) {
  if (skillId.empty()) return LogNoName(*this);
  if (IsArmy(army) && !(CareLod && IsViewTooFar())) PlayOnEach(army, {&army, 1}, skillId);
}

void CmdArmyPassiveSkill::OnExecute(Entity army, Units units) {
  if (skillAsset.empty() && targetEffectAsset.empty()) return LogNoName(*this);
  if (!IsArmy(army) || (CareLod && IsViewTooFar())) return;
  Units targets = OneUnitOfEach(TargetArmysId);
  // When no target is left the units do not cast either, since each cast needs targets[0].
  if (targets.empty()) return;
  if (!skillAsset.empty() && !SkipSkillPlay)
    for (Entity unit : units) {
      Entity caster = SkillHelper::SubstitutePlaySkill(army, PositionOf(army), RotationOf(army), unit, targets[0], skillAsset);
      // The buffer goes to the caster that SubstitutePlaySkill returned, not to the unit.
      if (MultipleTrajectory) ShootAtEach(caster, targets);
    }
  if (!targetEffectAsset.empty()) PlayOnEach(army, targets, targetEffectAsset);
}

void CmdPlaySkillAsset::OnExecute(Entity army, Units units) {
  if (!IsArmy(army) || (CareLod && IsViewTooFar()) || !AimAt(army, TargetArmyId)) return;
  EntityManager& entities = MainEntities();
  Quat facing = RotationOf(army);
  // AimAt has stored the target by now, so the units turn to the new TargetPosition; without a
  // target the army's own facing holds.
  if (TargetArmyId > 0) facing = Math::CalcRotationXZ(PositionOf(army), entities.Read<CArmy>(army).TargetPosition, facing);
  auto skill = BattleHelper::ParseSkill(SkillAsset);
  for (Entity unit : units) {
    Face(unit, facing);
    StopWalk(unit);
    SkillHelper::PlaySkill(unit, skill,
                           {.interruptCurSkill = true,
                            .changeAnim = true,
                            .layer = entities.Read<CArmyUnit>(unit).Layer,
                            .disablePlaySound = unit != units[0]});
  }
}

void CmdStopSkill::OnExecute(Entity, Units units) {
  for (Entity unit : units) {
    // One whom his skill had sent round the enemy would stay there.
    const bool isOut = Sprints(MainEntities(), unit) && !MainEntities().HasComponent<CFollowArmy>(unit);
    // isOut is taken before this, while the sprint can still be seen.
    SkillHelper::StopSkill(unit, 0);
    if (isOut) MainEntities().AddComponentData(unit, CMoveToFormationPoint::Create(true, false, false, 1));
    for (Entity rider : BattleHelper::GetChildrenWithComponent<CAttachment>(unit))
      if (MainEntities().Read<CAttachment>(rider).IsEffect) MainEntities().AddComponentData(rider, CDelayDestroy::Create(0));
  }
}

void CmdArmyBuff::OnExecute(Entity army, Units) {
  EntityManager& entities = MainEntities();
  Entity holder = CasterArmyId > 0 ? Registered(CasterArmyId) : army;
  const CArmy* a = entities.Find<CArmy>(holder);
  // A buff cast by another army is dropped where that army has a CityId.
  if (!holder || (CasterArmyId > 0 && a && a->CityId > 0)) return;
  int32_t layer = a ? a->EffectLayer : 0;
  Entity wearer =
      SubUnitId > 0 && ArmyHelper::ContainsUnit(holder, SubUnitId) ? ArmyHelper::GetArmyUnit(holder, SubUnitId) : holder;

  // Of the updates only those above layer 1 are played: an Update to 3 plays the skill anew, while
  // one to 1 stops it, as Remove and Clear do.
  bool shows = Status == ECmdBuffStatus::Add || (Status == ECmdBuffStatus::Update && BuffLayerIndex > 1);
  if (!shows) return SkillHelper::StopSkill(wearer, Value);

  GrassEffectHelper::PlayEffect(holder, BuffSceneEffect);
  // Comes after the scene effect, so a buff without a skill still gets that far.
  if (SkillName.empty() || !wearer) return;
  // A buff whose casting unit is no longer in the army is not played; a building is not held to
  // this.
  if (CasterUnitId > 0 && !entities.HasComponent<CBuild>(holder) && !ArmyHelper::ContainsUnit(holder, CasterUnitId)) return;
  if (CBattleUnit* fighter = entities.FindWritable<CBattleUnit>(wearer)) fighter->BuffLayerIndex = BuffLayerIndex;
  SkillHelper::PlaySkill(wearer, BattleHelper::ParseSkill(SkillName),
                         {.customId = Value,
                          .interruptCurSkill = true,
                          .loopTimes = std::max<int64_t>(CastTimes, 1),
                          .enableEffectCut = true,
                          .changeAnim = true,
                          .layer = layer});
}

}  // namespace ECS::Zarn
