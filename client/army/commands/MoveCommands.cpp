#include "army/commands/MoveCommands.h"

#include "army/commands/CommandSteps.h"
#include "army/data/BattleData.h"
#include "army/data/CityConfig.h"
#include "army/systems/LoopingClip.h"
#include "battle/combat/CFighting.h"
#include "battle/combat/Reactions.h"
#include "battle/skills/CSkill.h"
#include "ecs/animation/BattleDefine.h"
#include "ecs/animation/Requests.h"
#include "ecs/motion/PathPoint.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "facade/Game.h"
#include "game/TimeMod.h"

namespace ECS::Zarn {
namespace {

using Units = ArmyCommandBase::Units;

// Starts each unit at another point of its clip, so that they don't move as one.
class LoopingClips {
 public:
  void Play(Entity unit, const FixedString32& clip, float crossFade = 0.2f) {
    MainEntities().AddComponentData(unit, LoopingClip(clip, random_, crossFade));
  }

 private:
  Xorshift random_{WorldSystem::Inst()->RandomSeed()};
};

FixedString32 ClipOr(const std::string& clip, const char* usual) {
  return clip.empty() ? FixedString32(usual) : FixedString32(clip);
}

// Whatever it did, it now keeps to its slot. Out of a city come only those who aren't in sight already.
void FallIn(Entity unit, const CArmy& army) {
  EntityManager& entities = MainEntities();
  BattleHelper::StopFight(unit);
  Remove<CMoveToFormationPoint, CTimingPlayPatrol>(unit);
  CallBack(unit);
  const bool isInCity = army.FromCity() && !EntityHelper::IsEntityVisible(unit, entities);
  if (!isInCity) ComeOut(unit);
  entities.AddComponentData(unit, CFollowArmy::Create(isInCity));
}

void TurnTo(Entity unit, const Quat& rotation) {
  MainEntities().AddComponentData(unit, CRotateTo::Create(rotation, BattleData::Value().RotateDuration));
}

void PlaceAll(Entity army, const CArmy& a, Units units, const Vec3& center, const Quat& rotation) {
  const Vec3 origin = ArmyHelper::GetArmyOrigin(a, center, rotation);
  Place(army, origin, rotation);
  for (Entity unit : units) {
    PutInSlot(unit, a, origin, rotation);
    MainEntities().SetComponentData(unit, Rotation{rotation});
    // One that was turning, or on its way to its slot, has arrived.
    Remove<CRotateTo>(unit);
    if (auto* walk = MainEntities().FindWritable<CMoveToFormationPoint>(unit)) walk->ElapsedTime = 0;
  }
}

// Where the route has its army by now; none before it sets out, and on a curve.
std::optional<Vec3> DueOn(std::span<const BPVector3> route) {
  const int64_t now = SlgGame::TimeMod::Inst().GetServerTimeMS();
  auto next = std::ranges::find_if(route, [now](const BPVector3& point) { return point.reachTime > now; });
  if (next == route.end()) return route.back().pos;
  if (next == route.begin() || next->bezier) return {};
  const BPVector3& last = next[-1];
  return glm::mix(last.pos, next->pos, float(now - last.reachTime) / float(next->reachTime - last.reachTime));
}

// While the player is at home all marches wait for their units. Those that nobody has seen yet appear where they should be by now.
// What a staged fight has held back catches up on its way, unless it has fallen far behind.
void JoinRoute(Entity army, const CArmy& a, Units units, std::span<const BPVector3> route, const Quat& rotation) {
  const bool wasSeen = std::ranges::any_of(units, [](Entity unit) { return MainEntities().HasComponent<CMeshRenderer>(unit); });
  const float mostSeconds = wasSeen ? 10 : 1;
  const auto due = DueOn(route);
  if (due && Math::DistanceXZ(*due, PositionOf(army)) > mostSeconds * a.MoveSpeed) PlaceAll(army, a, units, *due, rotation);
}

void EndSiegePath(Entity army) {
  CArmy* a = MainEntities().FindWritable<CArmy>(army);
  if (!a) return;
  a->State = EArmyState::Normal;
  if (a->IsMoveReverse) return SlgGame::Facade::Game::PathMoveComplete(a->Id);
  if (!IsVisible(army)) return;
  PlayAppearance(army, false, 0, true);
  SetVisible(army, false);
}

}  // namespace

void CmdArmyMove::OnExecute(Entity army, Units units) {
  // A route of one point fails this too, however far that is from `position`.
  if (routeIndex < 0 || std::ssize(routePosList) - routeIndex < 2) return;
  EntityManager& entities = MainEntities();
  CArmy a = entities.Read<CArmy>(army);
  bool isNew = a.MoveVersion != version || a.State != EArmyState::Move;

  if (isNew) {
    bool leavesCity = std::exchange(a.CityId, 0) > 0;
    a.MoveVersion = version;
    a.BirthPosition = birthPos;
    a.MoveSpeed = moveSpeed;
    a.RunAnim = runAni;
    a.State = EArmyState::Move;
    a.MoveState = armyMoveState;
    a.InFighting = isMoveFighting;
    a.TargetCityConfig = nullptr;
    if (PlayMoveEffect) ArmyHelper::PlayArmyMoveEffect(army, a);
    entities.SetComponentData(army, a);
    if (leavesCity) RequestUnits(army, {.DisableTransArmyOrigin = true});
    if (!isMoveFighting) {
      Remove<CFighting>(army);
      ArmyManager::Inst().RemoveNullTarget(army);
    }
    Remove<CGluing>(army);
    // A route that is over by now is walked at once: without a path the army would run on the spot.
    if (!isPause) JoinRoute(army, a, units, std::span(routePosList).subspan(size_t(routeIndex)), rotation);
    int64_t& reach = routePosList.back().reachTime;
    reach = std::max(reach, SlgGame::TimeMod::Inst().GetServerTimeMS() + 1);
    BattleHelper::SetupArmyPath(army, routePosList, routeIndex, isPause, VehicleOffset, DontFixPos);
  } else if (CArmyMove* move = entities.FindWritable<CArmyMove>(army)) {
    move->Pause = isPause;
  }

  LoopingClips clips;
  for (Entity unit : units) {
    if (a.InFighting && entities.HasComponent<CSubUnit>(unit)) continue;
    if (isNew) FallIn(unit, a);
    if (CheckHaveMecha && IsMarchMecha(entities.Read<CArmyUnit>(unit).FormationPosition)) clips.Play(unit, MechaRunAni, 0);
    else clips.Play(unit, ClipOr(runAni, BattleDefine::ClipNameRun));
  }
  if (isNew) SetVisible(army, true);
}

void CmdArmyPathMove::OnExecute(Entity army, Units units) {
  EntityManager& entities = MainEntities();
  const CBuild* found = entities.Find<CBuild>(Registered(BuildId));
  if (!found) return;
  CBuild build = *found;
  CArmy a = entities.Read<CArmy>(army);
  a.State = EArmyState::Move;
  a.MoveVersion = -1;
  a.IsMoveReverse = IsReverse;
  entities.SetComponentData(army, a);

  if (build.SiegeId < 1) return;
  SetVisible(army, IsVisible);
  std::shared_ptr<CitySiegeData> siege = CityConfigCache::GetCitySiege(build.SiegeId);
  if (!siege || PathId < 0) return;
  auto path = siege->PathSiegeDataDic->find(PathId);
  if (path == siege->PathSiegeDataDic->end()) return SlgGame::Facade::Game::PathMoveComplete(a.Id);

  std::vector<Vec3> walk{PositionOf(army)};
  for (const Vec3& point : path->second.WayPointList) walk.push_back(build.SiegeBasePos + build.SiegeBaseRot * point);
  if (IsReverse) std::reverse(walk.begin() + 1, walk.end());
  BattleHelper::ClearArmyPath(army);
  // One that can't be walked is over at once.
  if (!EntityHelper::MoveEntity(army, walk, siege->NPCRunSpeed, &EndSiegePath, false, false)) return EndSiegePath(army);

  LoopingClips clips;
  for (Entity unit : units) {
    FallIn(unit, a);
    clips.Play(unit, BattleDefine::ClipNameRun);
  }
}

void CmdArmyNormal::OnExecute(Entity army, Units units) {
  EntityManager& entities = MainEntities();
  CArmy a = entities.Read<CArmy>(army);
  Vec3 origin = ArmyHelper::GetArmyOrigin(a, position, rotation);
  Place(army, origin, rotation);
  Halt(army, a);
  a.State = EArmyState::Normal;
  a.IdleAnim = idleAni;
  if (CleanCityInfo) {
    a.CityId = 0;
    RequestUnits(army, {});
  }
  entities.SetComponentData(army, a);

  LoopingClips clips;
  for (Entity unit : units) {
    const bool runsHome = a.IgnoreRotation && Sprints(entities, unit);  // or he would stay among the enemy
    BattleHelper::StopFight(unit);
    ComeOut(unit);
    Remove<CFollowArmy, CSubUnitMovePoint>(unit);
    if (!ForceStay || runsHome) {
      entities.AddComponentData(unit, CMoveToFormationPoint::Create(true, false, false, 1));
      continue;
    }
    Remove<CMoveToFormationPoint>(unit);
    if (!a.IgnoreRotation) {
      PutInSlot(unit, a, origin, rotation);
      TurnTo(unit, rotation);
    }
    clips.Play(unit, ClipOr(idleAni, BattleDefine::ClipNameIdle));
  }
}

void CmdArmySetPos::OnExecute(Entity army, Units units) { PlaceAll(army, MainEntities().Read<CArmy>(army), units, pos, rot); }

void CmdArmyRotate::OnExecute(Entity army, Units units) {
  Vec3 origin = PositionOf(army), center = MainEntities().Read<CArmy>(army).GetBoundingSphere().Center;
  if (CareOriCenter && units.size() != 1) origin += RotationOf(army) * center - Rotation * center;
  Place(army, origin, Rotation);
  if (units.size() == 1) return TurnTo(units[0], Rotation);
  for (Entity unit : units)
    MainEntities().AddComponentData(unit, CMoveToFormationPoint::Create(true, false, CareOriCenter, AddSpeed));
}

void CmdArmyAlert::OnExecute(Entity army, Units units) {
  Entity target = Registered(targetArmyId);
  const CArmy& a = MainEntities().Read<CArmy>(army);
  if (!target || a.State == EArmyState::Move) return;  // who marches looks ahead
  Quat facing = Math::CalcRotationXZ(PositionOf(army), PositionOf(target), kNoRotation);
  LoopingClips clips;
  const FixedString32 idle = a.GetDefaultClipName();
  for (Entity unit : units) {
    MainEntities().SetComponentData(unit, Rotation{facing});
    StopWalk(unit);
    Remove<CTimingPlayPatrol, CRotateTo>(unit);
    if (MainEntities().HasComponent<CMoveToFormationPoint>(unit)) continue;  // he still runs to his place
    Remove<CPlayAnimation>(unit);
    if (!MainEntities().HasComponent<CSkill>(unit)) clips.Play(unit, idle);  // he may have been walking
  }
}

void CmdArmyGluing::OnExecute(Entity army, Units units) {
  EntityManager& entities = MainEntities();
  CArmy a = entities.Read<CArmy>(army);
  BattleHelper::SetArmyTarget(army, a, targetId);
  a.State = EArmyState::Move;
  a.InFighting = true;
  a.MoveVersion = -1;  // it leaves its route, and may be sent along it again
  entities.SetComponentData(army, a);

  Place(army, ArmyHelper::GetArmyOrigin(a, position, rotation), rotation);
  Entity target = Registered(targetId);
  entities.AddComponentData(
      army, CGluing::Create(entities.HasComponent<Translation>(target) ? position - ArmyHelper::GetArmyCenter(target) : Offset));
  Remove<CFighting>(army);
  BattleHelper::ClearArmyPath(army);

  LoopingClips clips;
  for (Entity unit : units) {
    FallIn(unit, a);
    clips.Play(unit, BattleDefine::ClipNameMoveAttack);
  }
}

void CmdArmyPlayPatrol::OnExecute(Entity army, Units units) {
  auto patrol = CTimingPlayPatrol::Create(PositionOf(army), 0.1f, MainEntities().Read<CArmy>(army).GridWidth);
  for (Entity unit : units) MainEntities().AddComponentData(unit, patrol);
}

}  // namespace ECS::Zarn
