/*
 * Makes, finds, renames and removes the entities that stand for armies, buildings and head
 * widgets. mGameEntities is the registry by object id: the Create methods enter an entity there,
 * and the Destroy methods take it out before it goes. mGameNullTargetEntities lists the armies
 * that wait for an id without an entity. LetFoesWait() puts fighting armies there when their foe
 * goes, and SetNullTarget() gives them the entity that is made for the id or takes it over. Init()
 * must run first, since it makes the archetypes and queries that the rest uses.
 */
#include "army/managers/ArmyManager.h"

#include "army/commands/CommandCenter.h"
#include "army/commands/LifeCommands.h"
#include "army/commands/LookCommands.h"
#include "army/components/C3DUI.h"
#include "army/data/BattleConst.h"
#include "army/queries/ArmyEntities.h"
#include "army/queries/BattleHelper.h"
#include "battle/combat/CFighting.h"
#include "battle/skills/CSkill.h"
#include "ecs/animation/Requests.h"
#include "ecs/world/SWorldTime.h"
#include "engine/core/D.h"
#include "host/objects/GameObject.h"
#include "render/effects/CSPlayFly.h"
#include "render/quality/CSWorldObjClickInfo.h"

namespace ECS::Zarn {
namespace {

// A pick prefers the lower number, so an army without a transform or click info, at 0, goes before
// one at 2.
int32_t PickPriorityOf(host::Transform* transform) {
  auto* info = transform ? transform->gameObject()->GetComponent<SlgGame::World::CSWorldObjClickInfo>() : nullptr;
  return info ? info->dataType : 0;
}

// Builds the component from scratch, so when an entity is used again, fields that aren't named
// here, such as the target, fall back to their defaults.
CArmy ArmyOf(const CmdArmyCreate& cmd, Entity icon) {
  return {.Id = cmd.ObjectID,
          .ArmyType = cmd.mArmyType,
          .Icon = icon,
          .IsRally = cmd.IsRally,
          .IsLocalArmy = cmd.isLocalArmy,
          .BirthPosition = cmd.birthPos,
          .Radius = cmd.radius,
          .Scale = cmd.scale,
          .FormationScale = cmd.FormationScale,
          .ArmyEffectScale = cmd.ArmyEffectScale,
          .SingleEffectScale = cmd.SingleEffectScale,
          .BulletSpeedScale = cmd.BulletSpeedScale,
          .EffectLayer = cmd.EffectLayer,
          .PickPriority = PickPriorityOf(cmd.transform),
          .State = cmd.State,
          .MoveState = cmd.armyMoveState,
          .MoveVersion = -1,
          .MoveSpeed = cmd.MoveSpeed,
          .IgnoreHeightFlags = cmd.IgnoreHeight ? int32_t(EIgnoreHeightMask::Army) : 0,
          .IgnoreRotation = cmd.IgnoreRotation,
          .CampColor = cmd.CampColor,
          .DisableTransArmyOrigin = cmd.DisableTransArmyOrigin,
          .CityId = cmd.CityId,
          .DeathStay = !cmd.DropAndDestroy,
          .DisableUnitGlobalScale = cmd.DisableUnitGlobalScale,
          .IsSelfArmy = cmd.IsSelfArmy,
          .DontEnterFightFormation = cmd.DontEnterFightFormation,
          .UseMonsterRot = cmd.UseMonsterRot,
          .NeedChangePlaySpeed = cmd.NeedPlaySpeedChg,
          .IsBattleArmy = cmd.IsBattleArmy,
          .GridWidth = cmd.GridWidth,
          .GridHeight = cmd.GridHeight,
          .AutoPatrol = cmd.AutoPatrol,
          .BaseDecorationFollow = cmd.BaseDecorationFollow,
          .BaseDecoration = cmd.BaseDecoration,
          .BaseDecorationRotation = cmd.BaseDecorationRotation,
          .IgnoreLowQualityDecoration = cmd.IgnoreLowQualityDecoration,
          .LogicFlags = cmd.LogicFlags};
}

// A SingleUnit counts by `unitInfo` alone, because ListUnits() reads nothing else for it.
bool HasUnits(const CmdArmyCreate& cmd) {
  return cmd.unitInfo || (cmd.mArmyType != EArmy::SingleUnit && !(cmd.unitInfos.empty() && cmd.MechaUnitsInfos.empty()));
}

// A unit whose rows were missing has no info, which was logged then.
void ListUnits(const CmdArmyCreate& cmd, Buffer<ArmyUnitInfo> infos) {
  using enum EFormationPosition;
  auto add = [&](const std::shared_ptr<UnitInfo>& info, EFormationPosition position, int32_t count) {
    if (info) infos.Add(ArmyUnitInfo::Create(*info, position, count, cmd.EnableShadowCast, cmd.EnableFakeShadow));
  };
  // The entity may be in use again, with the infos of its former army.
  infos.Clear();
  if (cmd.mArmyType == EArmy::SingleUnit) return add(cmd.unitInfo, MainHero, 1);
  // `unitInfo` and the first of the list both count as Mecha_First, the later ones as
  // Mecha_Second. There is no return here, so a march goes on to list its soldiers too.
  if (cmd.mArmyType == EArmy::March) {
    add(cmd.unitInfo, Mecha_First, 1);
    for (size_t i = 0; i < cmd.MechaUnitsInfos.size(); ++i) add(cmd.MechaUnitsInfos[i], i == 0 ? Mecha_First : Mecha_Second, 1);
  }
  // An ordinary army has one info for a whole kind, a battle army one for each slot, so that slots
  // can be switched off singly. With `num` 3 and EmptySlots {1}, slots 0, 1 and 2 are listed and
  // the middle one is inactive. Slots count from 0 within each kind.
  for (const UnitInfoEx& kind : cmd.unitInfos) {
    if (!cmd.IsBattleArmy) add(kind.unitInfo, kind.formationPosition, kind.num);
    else if (kind.unitInfo)
      for (int32_t slot = 0; slot < kind.num; ++slot) {
        infos.Add(
            ArmyUnitInfo::Create(*kind.unitInfo, slot, 1, kind.num, cmd.EnableShadowCast, false, -1, false, cmd.UnitEffectScale));
        infos[infos.Length() - 1].IsActive = !std::ranges::count(cmd.EmptySlots, slot);
      }
  }
}

// Its units, its icon, and what it was doing.
void Empty(Entity army) {
  EntityManager& entities = MainEntities();
  // The children are copied and the buffer cleared before they are destroyed, so that the army
  // never lists one that is gone. The icon is among them, and CreateArmy() makes a new one.
  std::vector<Entity> children;
  for (ChildEntity child : entities.GetBuffer<ChildEntity>(army)) children.push_back(child.Value);
  entities.GetBuffer<ChildEntity>(army).Clear();
  entities.DestroyEntity(children);
  BattleHelper::ClearArmyPath(army);
  // With CDead left on it, the renewed army would be swept away by the next ClearDeadUnits().
  Remove<CDead, CFighting, CGluing>(army);
}

}  // namespace

ArmyManager& ArmyManager::Inst() { return Singletion::Inst(); }

void ArmyManager::Init() {
  EntityManager& e = MainEntities();
  mArmyArchetype = e.CreateArchetype<AssetRequest, AssetReference, LocalToWorld, Translation, Rotation, CArmy, CBattleUnit,
                                     SkillEntity, ArmyUnitInfo, CArmyClick, CColor, ChildEntity, CVisible, FightingEffectInstance,
                                     CBounds, CCullingState, ArmyBounceEffect, CPlaySpeed, CBattleUnitTarget>();
  unitArchetype_ = e.CreateArchetype<AssetRequest, AssetReference, LocalToWorld, Translation, Rotation, Scale, CBattleUnit,
                                     SkillEntity, CArmyUnit, CColor, CParentEntity, ChildEntity, CVisible, CBounds, CCullingState,
                                     CPlaySpeed, NonUniformScale, CBattleUnitTarget>();
  skillCasterArchetype_ = e.CreateArchetype<AssetRequest, AssetReference, LocalToWorld, Translation, Rotation, Scale, CBattleUnit,
                                            CSkillCaster, SkillEntity, ChildEntity, CVisible, CBounds, CCullingState,
                                            ArmyBounceEffect, CPlaySpeed, CSkill, CBattleUnitTarget>();
  // Buildings have no CArmy, so the army query passes them over and SetArmyId() and SwapArmyId()
  // refuse them.
  mBuildingArchetype =
      e.CreateArchetype<AssetRequest, LocalToWorld, CBattleUnit, ChildEntity, SkillEntity, Translation, CCullingState, CBuild>();
  armyIconArchetype_ = e.CreateArchetype<AssetRequest, AssetReference, LocalToWorld, Translation, Rotation, CColor, CParentEntity,
                                         CCullingState, CBounds, CVisible, CArmyIcon>();
  // LetFoesWait() walks this query too, so it must match each army and not just those that can be
  // clicked.
  mRaycastEntityQuery = e.CreateEntityQuery(QueryDesc().All<CArmy>());
  DeadUnitsEntityQuery = e.CreateEntityQuery(QueryDesc().All<CDead>());
  CSPlayFly::GetMainHeroBonePos = [](int64_t armyId, const std::string& boneName, Vec3& position) {
    return Inst().GetMainHeroBonePos(armyId, boneName, position);
  };
}

void ArmyManager::Destroy() {
  for (auto [id, entity] : mGameEntities) MainEntities().DestroyEntity(entity);
  mGameEntities.clear();
  mGameNullTargetEntities.clear();
}

Entity ArmyManager::CreateArmy(const CmdArmyCreate& cmd) {
  EntityManager& entities = MainEntities();
  Entity army = FindEntity(cmd.ObjectID);
  // On a change of city the entity is kept, so handles to it that others hold, such as a foe's
  // TargetArmy, stay valid.
  if (!army) army = mGameEntities[cmd.ObjectID] = entities.CreateEntity(mArmyArchetype);
  else if (entities.Read<CArmy>(army).CityId == cmd.CityId) return army;
  else Empty(army);

  if (HasUnits(cmd)) {
    RequestUnits(army, {.DisableTransArmyOrigin = cmd.DisableTransArmyOrigin});
    ListUnits(cmd, entities.GetBuffer<ArmyUnitInfo>(army));
  }
  // The icon is an argument, so it exists and is the army's child before CArmy is written with its
  // handle.
  entities.SetComponentData(army, ArmyOf(cmd, CreateArmyIcon(army, cmd)));
  entities.SetComponentData(army,
                            CBattleUnit::Create(army, cmd.scale, cmd.scale * cmd.SingleEffectScale, 1, true, 0, cmd.mArmyType));
  entities.SetComponentData(army, CColor{cmd.color});
  Place(army, cmd.position, cmd.rotate);
  entities.SetComponentData(army, CVisible{true});
  entities.SetComponentData(army, CCullingState{});
  entities.SetComponentData(army, CBounds::Create(Vec3(0), cmd.radius, 0));
  if (cmd.NeedPlaySpeedChg) entities.SetComponentData(army, CPlaySpeed::Create(SWorldTime::Inst()->BattleTimeScale()));
  if (cmd.transform) entities.AddComponentObject(army, cmd.transform.get());
  // Comes after Place() and the components, since those who wait now take this army as their
  // target, and a position with it.
  SetNullTarget(cmd.ObjectID, army);
  if (cmd.CopyWorldTransform) entities.AddComponent<CCopyArmyWordTransform>(army);
  return army;
}

Entity ArmyManager::CreateArmyIcon(Entity army, const CmdArmyCreate& cmd) {
  if (cmd.IconResName.empty()) return {};
  EntityManager& entities = MainEntities();
  Entity icon = entities.CreateEntity(armyIconArchetype_);
  entities.AppendToBuffer(icon, AssetRequest::Create(EAssetType::Renderer, cmd.IconResName, false, BattleLayer::Unit, false));
  entities.SetComponentData(icon, CColor{cmd.CampColor});
  entities.SetComponentData(icon, CVisible{true});
  entities.SetComponentData(icon, CArmyIcon::Create(army, 1));
  entities.SetComponentData(icon, Rotation{kNoRotation});
  // As a child it is found and destroyed by Empty().
  EntityHelper::AddChildEntity(army, icon);
  return icon;
}

Entity ArmyManager::CreateBuild(const CmdBuildCreate& cmd, int64_t armyId) {
  if (Entity there = FindEntity(cmd.ObjectID)) return there;
  EntityManager& entities = MainEntities();
  Entity building = mGameEntities[cmd.ObjectID] = entities.CreateEntity(mBuildingArchetype);
  entities.SetComponentData(building, Translation{cmd.Position});
  // Before its army is made: those who wait for the building find that army through it.
  entities.SetComponentData(building, CBuild::Create(cmd.CfgId, armyId, cmd.CampColor, Vec3(0), Vec3(0), Vec3(0), kNoRotation, 0));
  entities.SetComponentData(building, CBattleUnit::Create(building, 1, 1, 1, true, 0, EArmy::Other));
  CreateBuildArmy(armyId, cmd.ObjectID, cmd.Position, cmd.CampColor, building);
  return building;
}

Entity ArmyManager::CreateBuildArmy(int64_t armyId, int64_t buildId, const Vec3& position, const host::Color& campColor,
                                    Entity buildEntity) {
  // An id below 1 means that the building has no army. Nobody is told of the building then, and
  // who waits for its id goes on waiting.
  if (armyId < 1) return {};
  Entity army = FindEntity(armyId);
  if (army) {
    // An army that is already there just joins the city; its units and place stay.
    MainEntities().Write<CArmy>(army).CityId = buildId;
  } else {
    auto* cmd = CommandCenter::GetCommand<CmdArmyCreate>(armyId);
    cmd->position = EntityHelper::PullOnGround(position);
    cmd->mArmyType = EArmy::Army;
    cmd->CampColor = campColor;
    cmd->CityId = buildId;
    army = CreateArmy(*cmd);
    CommandCenter::ReleaseCommand(cmd);
  }
  // The armies wait under the building's id, not the army's. They are told last, when the
  // defenders that they will aim at can be found through the building.
  SetNullTarget(buildId, buildEntity);
  return army;
}

Entity ArmyManager::Create3DUI(const Cmd3DUICreate& cmd) {
  EntityManager& entities = MainEntities();
  Entity anchor = FindEntity(cmd.ObjectID);
  if (!anchor) anchor = mGameEntities[cmd.ObjectID] = entities.CreateWith(Translation{});
  // A `targetId` other than 0 wins over TargetEntity, even if no entity has that id; the widget
  // then has no target.
  C3DUI widget{.TargetObj = cmd.targetId != 0 ? FindEntity(cmd.targetId) : cmd.TargetEntity,
               .IsCanScale = cmd.IsCanScale,
               .InitDistance = cmd.InitDistance,
               .BaseY = cmd.BaseY,
               .MinScale = cmd.MinScale,
               .MaxScale = cmd.MaxScale,
               .AutoClose = cmd.AutoClose,
               .FollowOffset = cmd.FollowOffset};
  cmd.ApplyTo(widget);
  entities.AddComponentData(anchor, widget);
  entities.AddComponentObject(anchor, cmd.transform.get());
  return anchor;
}

Entity ArmyManager::FindEntity(int64_t id) const {
  auto found = mGameEntities.find(id);
  return found == mGameEntities.end() ? Entity{} : found->second;
}

// Leaves the entity alive: the caller must destroy it, or enter it under another id.
Entity ArmyManager::Unregister(int64_t id) {
  auto entry = mGameEntities.extract(id);
  return entry ? entry.mapped() : Entity{};
}

void ArmyManager::DestroyArmy(int64_t id) {
  Entity army = Unregister(id);
  if (!army) return;
  // The order matters little to the foes, but both steps must come before the entity goes: its
  // foes let go of the handle, and the army is struck from the lists in which it waits itself.
  LetFoesWait(id, army);
  RemoveNullTarget(army);
  MainEntities().DestroyEntity(army);
}

// It may only have left the view.
void ArmyManager::LetFoesWait(int64_t id, Entity army) {
  // Armies that aren't fighting are passed over. AddNullTarget() changes just the waiting map, so
  // it may run inside this walk.
  mRaycastEntityQuery.ForEach([&](Entity foe, CArmy& a) {
    if (a.InFighting && a.TargetArmy == army) {
      a.TargetArmy = {};
      AddNullTarget(id, foe);
    }
  });
}

void ArmyManager::DestroyCityArmy(int64_t id, int64_t cityId) {
  // Without an army the method must stop here: LetFoesWait() with an empty entity would match each
  // fighting army whose target is empty, and make it wait for this city.
  const CArmy* army = id >= 1 && ContainsArmy(id) ? MainEntities().Find<CArmy>(FindEntity(id)) : nullptr;
  if (army && army->CityId == cityId && !army->IsLocalArmy) {
    // Foes of the defenders wait for the city. With army 7 in city 50 they are listed under 50,
    // which CreateBuildArmy() wakes when the building returns. This clears their targets, so the
    // same step in DestroyArmy() finds none left to list under 7.
    LetFoesWait(cityId, FindEntity(id));
    DestroyArmy(id);
  }
}

void ArmyManager::DestroyBuild(int64_t id) {
  if (!ContainsArmy(id)) return;
  // The defenders go first, while the building can still name them. Without CBuild the entity is
  // logged and destroyed all the same.
  if (const CBuild* build = MainEntities().Find<CBuild>(FindEntity(id))) DestroyCityArmy(build->ArmyId, id);
  else VlkGame::D::Error("DestroyBuild...失败 id={0} 不存在CBuild", id);
  DestroyArmy(id);
}

void ArmyManager::Destroy3DUI(int64_t id, float delay, host::Transform* trans) {
  Entity anchor = Unregister(id);
  if (!anchor) return;
  if (trans) trans->Position(cachePos);
  // The id is free at once, so a new anchor may take it while the old one waits out its delay.
  if (delay > Math::Epsilon) MainEntities().AddComponentData(anchor, CDelayDestroy::Create(delay));
  else MainEntities().DestroyEntity(anchor);
}

void ArmyManager::ClearDeadUnits() {
  if (!WorldSystem::Inst()) return;
  // The registry goes first, because the query can't match an entity once it is destroyed.
  std::erase_if(mGameEntities, [&](const auto& entry) { return DeadUnitsEntityQuery.Matches(entry.second); });
  MainEntities().DestroyEntity(DeadUnitsEntityQuery);
}

void ArmyManager::AddNullTarget(int64_t id, Entity army) {
  std::vector<Entity>& waiting = mGameNullTargetEntities[id];
  if (std::ranges::find(waiting, army) == waiting.end()) waiting.push_back(army);
}

void ArmyManager::SetNullTarget(int64_t id, Entity target) {
  // The list is taken out whole, so calls in the loop that add or remove waiting armies can't
  // change it underway.
  auto waiting = mGameNullTargetEntities.extract(id);
  if (!waiting) return;
  for (Entity army : waiting.mapped()) {
    if (!MainEntities().HasComponent<CArmy>(army)) continue;
    CArmy a = MainEntities().Read<CArmy>(army);
    // The target that is set may differ from `target`: for a building it is the defending army. So
    // the sound below follows `a.TargetArmy`.
    BattleHelper::SetArmyTarget(army, a, target);
    MainEntities().SetComponentData(army, a);
    // The sound of their fight may still play.
    if (auto* effect = MainEntities().FindWritable<CArmyFightingEffect>(army)) effect->SoundTarget = a.TargetArmy;
  }
}

// An army may wait under several ids, so each list is searched.
void ArmyManager::RemoveNullTarget(Entity army) {
  for (auto& [id, waiting] : mGameNullTargetEntities) std::erase(waiting, army);
  std::erase_if(mGameNullTargetEntities, [](const auto& entry) { return entry.second.empty(); });
}

bool ArmyManager::SetArmyId(int64_t id, int64_t newId) {
  // Everything is checked before anything changes, so a refusal leaves both ids as they were. An
  // army's own id is accepted as the new one.
  if (!ContainsArmy(id) || (newId != id && ContainsArmy(newId))) return false;
  CArmy* a = MainEntities().FindWritable<CArmy>(FindEntity(id));
  if (!a) return false;
  a->Id = newId;
  Entity army = Unregister(id);
  mGameEntities[newId] = army;
  SetNullTarget(newId, army);
  return true;
}

// Nobody is woken here, as both ids had entities before.
bool ArmyManager::SwapArmyId(int64_t id0, int64_t id1) {
  if (!ContainsArmy(id0) || !ContainsArmy(id1)) return false;
  CArmy *first = MainEntities().FindWritable<CArmy>(FindEntity(id0)), *second = MainEntities().FindWritable<CArmy>(FindEntity(id1));
  if (!first || !second) return false;
  first->Id = id1;
  second->Id = id0;
  std::swap(mGameEntities[id0], mGameEntities[id1]);
  return true;
}

void ArmyManager::RefreshArmies(int32_t armyTypeMask) {
  for (auto [id, entity] : mGameEntities) {
    const CArmy* army = MainEntities().Find<CArmy>(entity);
    // Bit n stands for the type with value n, so a mask of 5 picks types 0 and 2. Buildings and
    // widget anchors have no CArmy and are skipped.
    if (army && !HasFlag(army->LogicFlags, EArmyLogicFlags::IgnoreLodChg) && (armyTypeMask >> int32_t(army->ArmyType) & 1))
      RequestUnits(entity, {.DisableTransArmyOrigin = true});
  }
}

}  // namespace ECS::Zarn
