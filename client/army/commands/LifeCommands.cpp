/*
 * Carries out the commands that decide who belongs to an army and whether it lives. The army
 * entity keeps a list of ArmyUnitInfo rows; commands that change its make-up edit that list first
 * and then call RequestUnits, which leaves a request on the army for the unit entities to follow.
 * A death by slot works on both sides: the rows turn inactive and the units get CDead, as does the
 * army itself once no active row is left. Creation and destruction are handed on to ArmyManager.
 */
#include "army/commands/LifeCommands.h"

#include "army/commands/CommandSteps.h"
#include "army/queries/DebugText.h"
#include "battle/combat/CFighting.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "engine/core/D.h"
#include "facade/MapObjects.h"
#include "host/base/Numbers.h"
#include "host/objects/Transform.h"

namespace ECS::Zarn {
namespace {

using enum EFormationPosition;

Buffer<ArmyUnitInfo> InfosOf(Entity army) { return MainEntities().GetBuffer<ArmyUnitInfo>(army); }

// A unit whose rows were missing has no info, which was logged then.
void AddInfo(Entity army, const std::shared_ptr<UnitInfo>& info, EFormationPosition position, int32_t count, bool castShadow) {
  if (info) InfosOf(army).Add(ArmyUnitInfo::Create(*info, position, count, castShadow, false));
}

// The dying too.
void DestroyUnits(Entity army) {
  // Goes through the children rather than the Units a command is given, so bodies with CDead go as
  // well; those dropped on death are no longer children and are not reached. Disabled ones stay.
  for (Entity unit : BattleHelper::GetChildrenWithComponent<CArmyUnit>(army))
    if (!MainEntities().HasComponent<Disabled>(unit)) MainEntities().DestroyEntity(unit);
}

// The entity stands at the army's origin, not its centre: in the tests a centre of {3, 0, 3} puts
// it at {3, 0, 4}.
void MoveCenterTo(Entity army, const Vec3& center) {
  MainEntities().SetComponentData(army, Translation{ArmyHelper::GetArmyOrigin(army, center)});
}

// An army that still has somebody must not be cleared away with the dead.
bool NobodyIsLeft(Entity army) { return std::ranges::none_of(InfosOf(army), &ArmyUnitInfo::IsActive); }

bool Leads(EFormationPosition position) { return IsHero(position) || position == StandardBearer; }

}  // namespace

void CmdArmyCreate::OnExecute(Entity, Units) {
  if (color.a < Math::Epsilon) color = {1, 1, 1, 1};
  auto big = [](const std::shared_ptr<UnitInfo>& info) { return info && info->IsBigModel; };
  // One big model is enough, be it the single unit, a mecha or a listed kind. The bit joins those
  // the caller set, and must do so before CreateArmy, which is handed this command.
  if (big(unitInfo) || std::ranges::any_of(MechaUnitsInfos, big) || std::ranges::any_of(unitInfos, big, &UnitInfoEx::unitInfo))
    LogicFlags |= FlagMask(EArmyLogicFlags::BigModelArmy);
  ArmyManager::Inst().CreateArmy(*this);
}

void CmdArmyDestroy::OnExecute(Entity, Units) {
  RemoveBreakingTreeArea(ObjectID);
  ArmyManager::Inst().DestroyArmy(ObjectID);
  TellHotUpdateHalf();
}

void CmdArmyDestroy::TellHotUpdateHalf() const {
  if (IsDestroy) SlgGame::Facade::ECS::DestroyEntity(ObjectID);
}

void CmdArmyShow::OnExecute(Entity army, Units units) {
  EntityManager& entities = MainEntities();
  entities.Write<CArmy>(army).MoveState = armyMoveState;
  SetVisible(army, isShow);
  if (!isShow) return Remove<host::Transform, CArmyClick>(army);

  entities.Write<CArmy>(army).BirthPosition = birthPos;
  CArmy a = entities.Read<CArmy>(army);
  if (transform) entities.AddComponentObject(army, transform.get());
  // Out of a city, `position` is where the units come out, and the army itself stays put;
  // otherwise it is the centre, from which one origin for army and units is worked out.
  Vec3 origin = a.FromCity() ? position : ArmyHelper::GetArmyOrigin(a, position, rotation);
  Place(army, a.FromCity() ? PositionOf(army) : origin, rotation);
  for (Entity unit : units) {
    Remove<CMoveToFormationPoint>(unit);
    PutInSlot(unit, a, origin, rotation);
  }
  entities.AddComponent<CArmyClick>(army);
}

void CmdArmyChange::OnExecute(Entity army, Units units) {
  bool single = mArmyType == EArmy::SingleUnit;
  // Checked before the list is cleared, so a refused change leaves the army whole. A single unit
  // needs unitInfo; other types need listed kinds or subUnitsInfos, which may be set but empty.
  if (single ? !unitInfo : unitInfos.empty() && !subUnitsInfos)
    return VlkGame::D::Error("CreateArmy: Null UnitInfo {0}", Shown(mArmyType));
  InfosOf(army).Clear();
  if (single) AddInfo(army, unitInfo, MainHero, 1, EnableShadowCast);
  else if (unitInfos.empty()) return;
  else
    for (const UnitInfoEx& kind : unitInfos) AddInfo(army, kind.unitInfo, kind.formationPosition, kind.num, EnableShadowCast);

  for (Entity unit : units) BattleHelper::StopFight(unit);
  MainEntities().DestroyEntity(units);
  RequestUnits(army, {});
  CArmy& a = MainEntities().Write<CArmy>(army);
  a.ArmyType = mArmyType;
  a.IsLocalArmy = isLocalArmy;
  a.CampColor = CampColor;
}

void CmdArmyUnitChange::OnExecute(Entity army, Units) {
  if (!unitInfos) return;
  InfosOf(army).Clear();
  for (const UnitInfoEx& kind : *unitInfos)
    AddInfo(army, kind.unitInfo, kind.formationPosition, std::max(kind.num, 0), EnableShadowCast);
  // When the list ends up empty, from an empty request or from kinds without info, the present
  // units are not destroyed here; only the request goes out, carrying EnableDeadAction.
  if (!InfosOf(army).IsEmpty()) DestroyUnits(army);
  RequestUnits(army, CCreateArmyUnits::Create(true, EnableDeadAction, ForceRefresh));
}

void CmdArmyAddUnit::OnExecute(Entity army, Units) {
  for (const Unit& slot : mUnitIndexs)
    if (ArmyHelper::SetUnitActiveByLayoutIndex(army, slot.LayoutIndex))
      RequestUnits(army, CCreateArmyUnits::Create(true, EnableDeadAction, ForceRefresh));
}

void CmdArmyUnitNumChange::OnExecute(Entity army, Units) {
  for (const Unit& kind : mUnits) {
    // Count is set, not added, and anything below 0 becomes 0; a kind at 0 keeps its row. A
    // negative index means the army lacks the kind, which is then added only if it brings a
    // unitInfo.
    int32_t index = ArmyHelper::GetUnitIndex(army, kind.UnitId), count = std::max(kind.Count, 0);
    if (index >= 0) InfosOf(army)[index].Count = count;
    else if (kind.unitInfo) AddInfo(army, kind.unitInfo, kind.unitInfo->formationPosition, count, false);
  }
  RequestUnits(army, CCreateArmyUnits::Create(true, EnableDeadAction, ForceRefresh));
}

void CmdArmyRelive::OnExecute(Entity army, Units) {
  if (!unitInfo) return VlkGame::D::Error("CmdArmyRelive: Null UnitInfo");
  InfosOf(army).Clear();
  AddInfo(army, unitInfo, MainHero, 1, EnableShadowCast);
  DestroyUnits(army);

  CArmy a = MainEntities().Read<CArmy>(army);
  a.IsLocalArmy = isLocalArmy;
  a.CampColor = CampColor;
  // Only a dead army is put back to Normal; one still alive keeps its state and its fight.
  if (a.State == EArmyState::Death) {
    a.State = EArmyState::Normal;
    a.InFighting = false;
  }
  MainEntities().SetComponentData(army, a);
  Remove<CDead>(army);
  if (!IsDirectlyRelive) ArmyHelper::PlayArmyReliveEffect(army, a);
  RequestUnits(army, {.DisableTransArmyOrigin = true});
}

void CmdArmyDeath::OnExecute(Entity army, Units units) {
  if (!IsArmy(army)) return;  // the server may say of a building, too, that it dies
  EntityManager& entities = MainEntities();
  CArmy a = entities.Read<CArmy>(army);
  MoveCenterTo(army, position);
  Halt(army, a);

  // -1 and 0 both mean the whole army. Slots count from 0, so slot 0 cannot be named here, but
  // CmdArmyUnitDeath takes it.
  const bool whole = UnitLayoutIndex < 1;
  a.DeathStay = !DropAndDestroy;
  if (whole) a.State = EArmyState::Death;
  entities.SetComponentData(army, a);

  if (Buffer<ArmyUnitInfo> infos = InfosOf(army); !whole)
    if (auto* slot = std::ranges::find(infos, UnitLayoutIndex, &ArmyUnitInfo::UnitLayoutIndex); slot != infos.end())
      slot->IsActive = false;
  // Losing the last active slot marks the army dead too, though State then stays as it was.
  if (whole || NobodyIsLeft(army)) entities.AddComponentData(army, CDead{});
  for (Entity unit : units) {
    const CArmyUnit& u = entities.Read<CArmyUnit>(unit);
    if ((!whole && u.UnitLayoutInddex != UnitLayoutIndex) || (!HeroPlayDie && !u.IsSoldier())) continue;
    if (DropAndDestroy) EntityHelper::RemoveChildEntity(army, unit, false);
    entities.AddComponentData(unit, CDead::Create(Action, DropAndDestroy, Deathing, false));
  }
}

void CmdArmyUnitDeath::OnExecute(Entity army, Units units) {
  if (!IsArmy(army)) return;
  EntityManager& entities = MainEntities();
  if (position != Vec3(0)) MoveCenterTo(army, position);

  auto falls = [this](int32_t slot) { return std::ranges::find(UnitLayoutIndex, slot) != UnitLayoutIndex.end(); };
  // Counts the matches still to be found, so rows are no longer searched for once that many have
  // fallen. An index listed twice only makes the search go on longer.
  size_t left = UnitLayoutIndex.size();
  for (ArmyUnitInfo& info : InfosOf(army))
    if (left > 0 && falls(info.UnitLayoutIndex)) {
      info.IsActive = false;
      --left;
    }
  if (NobodyIsLeft(army)) entities.AddComponentData(army, CDead{});
  for (Entity unit : units) {
    const CArmyUnit& u = entities.Read<CArmyUnit>(unit);
    if (!falls(u.UnitLayoutInddex) || (!HeroPlayDie && !u.IsSoldier())) continue;
    bool keepsParts = u.FormationPosition == BattleMecha;
    if (DropAndDestroy) {
      EntityHelper::RemoveChildEntity(army, unit, false);
      EntityHelper::AddReplaceDeadEntity(unit);
    }
    entities.AddComponentData(unit, CDead::Create(Action, DropAndDestroy, Deathing, keepsParts));
    if (!entities.HasComponent<CMeshRenderer>(unit)) continue;
    CMeshRenderer renderer = entities.GetSharedComponentData<CMeshRenderer>(unit);
    renderer.Layer = 0;
    entities.SetSharedComponentData(unit, renderer);
  }
}

void CmdArmyJoin::OnExecute(Entity army, Units) {
  Entity joined = Registered(JoinedId);
  if (!joined || joined == army) return;

  Buffer<ArmyUnitInfo> ours = InfosOf(army), theirs = InfosOf(joined);
  // Both loops run backwards because RemoveAt shifts the rows behind. A kind both armies have
  // becomes one new row at the end: with 10 of kind 5 and 1 of kind 6 here and 4 of kind 5 there,
  // ours ends as 1 of kind 6, then 14 of kind 5.
  for (int i = theirs.Length(); i-- > 0;) {
    ArmyUnitInfo kind = theirs[i];
    if (Leads(kind.FormationPosition)) continue;
    for (int k = ours.Length(); k-- > 0;) {
      if (ours[k].UnitId != kind.UnitId) continue;
      kind.Count = host::WrapAdd(kind.Count, ours[k].Count);
      kind.ShowCount = host::WrapAdd(kind.ShowCount, ours[k].ShowCount);
      ours.RemoveAt(k);
    }
    ours.Add(kind);
    theirs.RemoveAt(i);
  }

  EntityManager& entities = MainEntities();
  std::vector<Entity> coming = ArmyHelper::GetArmyUnits(joined);
  std::ranges::reverse(coming);
  for (Entity unit : coming) {
    if (Leads(entities.Read<CArmyUnit>(unit).FormationPosition)) continue;
    // A unit is tied to its army in three places, CArmyUnit, CBattleUnit and the parent link; all
    // must switch together, or it would belong to two armies at once.
    CArmyUnit& member = entities.Write<CArmyUnit>(unit);
    member.Army = army;
    member.IsJoinOther = true;
    CBattleUnit& fighter = entities.Write<CBattleUnit>(unit);
    fighter.Army = army;
    fighter.FollowArmyRotate = false;
    PlayAppearance(unit, false);
    ComeOut(unit);
    Remove<CFollowArmy>(unit);
    EntityHelper::RemoveChildEntity(joined, unit, true);
    EntityHelper::AddChildEntity(army, unit);
  }
  RequestUnits(army, {.DisableTransArmyOrigin = true});
}

void CmdArmyEnterCity::OnExecute(Entity army, Units units) {
  CArmy& a = MainEntities().Write<CArmy>(army);
  // Set whether or not the city exists or is near; the distance decides only whether the units
  // walk in.
  a.CityId = CityId;
  // Copied out before the loop adds components, since `a` is a reference into component storage.
  float speed = a.MoveSpeed;
  // A square against the radius itself.
  if (Entity city = CityId > 0 ? Registered(CityId) : Entity{};
      city && Math::SqrDistanceXZ(PositionOf(city), PositionOf(army)) <= a.Radius)
    for (Entity unit : units) {
      EntityHelper::RemoveChildEntity(army, unit, false);
      MainEntities().AddComponentData(unit, CEnterCity::Create(city, speed));
    }
  RequestUnits(army, {.DisableTransArmyOrigin = true});
}

}  // namespace ECS::Zarn
