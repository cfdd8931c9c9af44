/*
 * Gives armies the units that their ArmyUnitInfo asks for. Execute settles an army's icon, then
 * removes its units, leaves them, or fills the formation by slots or by rows. A fill lists the
 * living children in ArmyInfo, writes the layout's positions to the slots with the same keys, and
 * goes through the wanted counts to create, move or drop units. The army's own data is written in
 * place, while entities are created and destroyed through Out().
 */
#include "army/systems/CreateUnitsJob.h"

#include "army/components/ArmyMoves.h"
#include "army/data/ArmyFormationData.h"
#include "army/managers/ArmyManager.h"
#include "army/queries/ArmyHelper.h"
#include "army/systems/SBattleStats.h"
#include "battle/combat/CDead.h"
#include "ecs/world/BattleSettings.h"

namespace ECS::Zarn {
namespace {

// One set for each thread, so that chunks worked on in parallel don't share them. Init clears the
// slots before each army.
thread_local ArmyInfo slots;
thread_local std::vector<ArmyUnitPosition> positions;
thread_local std::vector<Vec2> rows;

}  // namespace

// Copies the settings once, so that a run works with the same values throughout. In the score a
// fighting unit counts double: 30 marching and 20 fighting give 70.
CreateUnitsSettings CreateUnitsSettings::Now() {
  const SBattleStats& stats = *SBattleStats::Inst();
  return {.DisableSoldier = BattleSettings::DisableSoldier(),
          .IsLowMode = BattleSettings::IsLowMode(),
          .DisableUnits = BattleSettings::DisableUnits(),
          .ShowIcon = BattleSettings::ShowIcon(),
          .ForceShowIcon = BattleSettings::ForceShowIcon(),
          .MarchMechaPlayHeighFly = BattleSettings::MarchMechaFlyHeightState,
          .GlobalScale = BattleSettings::ArmyUnitGlobalScale(),
          .BattleTimeScale = SWorldTime::Inst()->BattleTimeScale(),
          .UnitQualityLimitScore = BattleSettings::UnitQualityScoreLimit(),
          .UnitQualityCurrentScore = stats.MarchCBattleUnitCount() + 2 * stats.BattleCBattleUnitCount(),
          .UnitArchetype = ArmyManager::Inst().UnitArchetype()};
}

void ArmyInfo::Init(std::span<const ChildEntity> children, const EntityManager& entities) {
  mUnits.clear();
  aLiveUnit.clear();
  for (const ChildEntity& child : children) {
    const CArmyUnit* unit = entities.Find<CArmyUnit>(child.Value);
    if (!unit || entities.HasComponent<CDead>(child.Value)) continue;
    // The key's number is how many living units of the kind came before, so this must run ahead of
    // the addition to aLiveUnit. Two units of kind 7 get (7, 0) and (7, 1).
    mUnits.emplace_back(Key(unit->UnitId, GetExistUnitCount(unit->UnitId)),
                        ArmyUnit{child.Value, unit->StandOffset, unit->FightOffset, unit->IdleIndex, unit->FightIndex});
    aLiveUnit.emplace_back(unit->UnitId, unit->UnitLayoutInddex);
  }
}

void ArmyInfo::SetPosition(const ArmyUnitPosition& p) {
  ArmyUnit& slot = GetUnit(p.UnitId, p.UnitIndex);
  // Sets the fight slot too, for formations that have no separate one. Where there is one,
  // SetFightPosition must come afterwards.
  slot = {slot.Entity, p.Position, p.Position, p.IndexInFormation, p.IndexInFormation};
}

void ArmyInfo::SetFightPosition(const ArmyUnitPosition& p) {
  ArmyUnit& slot = GetUnit(p.UnitId, p.UnitIndex);
  slot.FightPosition = p.Position;
  slot.FightIndex = p.IndexInFormation;
}

// Slots that GetUnit adds don't enter aLiveUnit, and so don't count as living.
int32_t ArmyInfo::GetExistUnitCount(int64_t unitId) const { return int32_t(std::ranges::count(aLiveUnit, unitId, &Key::first)); }

ArmyUnit& ArmyInfo::GetUnit(int64_t unitId, int32_t index) {
  for (auto& [key, slot] : mUnits)
    if (key == Key(unitId, index)) return slot;
  // An unknown key gets a slot without an entity, for a layout to fill. Adding it may move the
  // others, so don't keep a reference across calls.
  return mUnits.emplace_back(Key(unitId, index), ArmyUnit()).second;
}

bool ArmyInfo::CheckAlive(int64_t unitId, int32_t layoutIndex) const {
  return std::ranges::find(aLiveUnit, Key(unitId, layoutIndex)) != aLiveUnit.end();
}

bool ArmyInfo::IsUnitCountChanged(std::span<const ArmyUnitInfo> unitInfos) const {
  return std::ranges::any_of(unitInfos,
                             [this](const ArmyUnitInfo& info) { return info.ShowCount != GetExistUnitCount(info.UnitId); });
}

bool CreateUnitsJob::Execute(Chunk& chunk) {
  // False means that an army in rows still lacks its formation data; the chunk's other armies are
  // served all the same.
  bool hadData = true;
  for (int i = 0; i < chunk.Count(); ++i) {
    Buffer<ArmyUnitInfo> infos = chunk.WriteBuffers<ArmyUnitInfo>()[i];
    Served served{chunk.Entities()[i],
                  chunk.Write<CArmy>()[i],
                  chunk.Read<CCreateArmyUnits>()[i],
                  infos,
                  chunk.ReadBuffers<ChildEntity>()[i],
                  chunk.Read<CColor>()[i].Value,
                  chunk.Write<Translation>()[i].Value,
                  chunk.Read<Rotation>()[i].Value,
                  chunk.Write<CBounds>()[i]};
    const CArmy& army = served.army;
    const bool inCity = army.CityId >= 1;
    if (army.Icon && ((settings_.ShowIcon && !inCity) || settings_.ForceShowIcon)) Out().RemoveComponent<Disabled>(army.Icon);
    else if (army.Icon) Out().AddComponent<Disabled>(army.Icon);

    if ((settings_.DisableUnits && !HasFlag(army.LogicFlags, EArmyLogicFlags::IgnoreLodChg)) || inCity) {
      for (const ChildEntity& child : served.children)
        if (entities.HasComponent<CArmyUnit>(child.Value)) Out().DestroyEntity(child.Value);
    } else if (HasFallen(served)) {
      continue;
    } else if (!StandsInRows(army.ArmyType)) {
      FillSlots(served);
    } else if (ArmyFormationData::Value().Complete()) {
      FillRows(served);
    } else if (!served.infos.empty()) {
      hadData = false;
    }
  }
  return hadData;
}

// Whether its dead lie there, or fell in sight: they get no second bodies.
bool CreateUnitsJob::HasFallen(const Served& served) const {
  // A dead army that has neither CDead nor a body yet is still filled.
  return served.army.State == EArmyState::Death &&
         (entities.HasComponent<CDead>(served.entity) || std::ranges::any_of(served.children, [this](const ChildEntity& child) {
            return entities.HasComponent<CArmyUnit>(child.Value);
          }));
}

// Makes the kinds of which nobody lives, and leaves the others alone.
void CreateUnitsJob::FillSlots(Served& served) {
  CArmy& army = served.army;
  if (!ArmyHelper::CalcArmyUnitsShowCount(served.infos)) return;
  slots.Init(served.children, entities);
  if (army.ArmyType == EArmy::Army)
    ArmyHelper::CalcFormationLayoutByBattle(rand, served.infos, positions, army.StandBounding, army.FormationScale);
  else if (army.ArmyType == EArmy::Monster)
    ArmyHelper::CalcFormationLayoutByMonster(rand, served.infos, positions, army.StandBounding, army.GridWidth, army.GridHeight,
                                             army.AutoPatrol);
  else ArmyHelper::CalcFormationLayoutByMarch(rand, served.infos, positions, army.StandBounding, 0, true);
  for (const ArmyUnitPosition& position : positions) slots.SetPosition(position);
  PlaceOrigin(served);

  // The index has to match the one that the layout gave, or GetUnit hands out an empty slot. On a
  // march, two entries of kind 7 with one unit each use (7, 0) and (7, 1); for EArmy::Army the
  // entry's UnitLayoutIndex is the index.
  const bool rowForEachKind = army.ArmyType == EArmy::March || army.ArmyType == EArmy::Monster;
  for (const ArmyUnitInfo& info : served.infos) {
    if (!info.IsActive || slots.CheckAlive(info.UnitId, info.UnitLayoutIndex)) continue;
    int32_t first = 0;  // the other of two equal mechas has its place behind the one's
    for (const ArmyUnitInfo* other = served.infos.data(); other != &info; ++other)
      if (other->UnitId == info.UnitId) first += other->ShowCount;
    for (int32_t i = 0; i < info.ShowCount; ++i) Recruit(served, info, rowForEachKind ? first + i : info.UnitLayoutIndex);
  }
}

// Those who stay walk to their new slots; the missing ones appear, and the last of a kind go first.
void CreateUnitsJob::FillRows(Served& served) {
  CArmy& army = served.army;
  const BlobArmyFormation& data = ArmyFormationData::Value();
  int32_t total, columns;
  if (!ArmyHelper::CalcArmyUnitsShowCount(data, served.infos, settings_.DisableSoldier, army.IsRally, total, columns)) return;
  slots.Init(served.children, entities);
  // While the counts match nothing is laid out again, so the units keep their places.
  if (!slots.IsUnitCountChanged(served.infos)) return;

  // Both layouts share `positions`, so the idle result must be copied into the slots before the
  // fight is laid out.
  auto layOut = [&](EFormationLayout layout, BoundingSphere& bounds, int32_t maxColumn) {
    ArmyHelper::CalcFormationLayout(rand, data, data.Layouts[size_t(layout)], served.infos, rows, positions, bounds, total,
                                    army.Scale * army.FormationScale, maxColumn, layout == EFormationLayout::Fight);
    return int32_t(rows.size());
  };
  army.MaxColumn = columns;
  army.IdleRowCount = layOut(EFormationLayout::Idle, army.StandBounding, columns);
  for (const ArmyUnitPosition& position : positions) slots.SetPosition(position);
  // Keeps the fight nearly square: for 10 units the limit is ceil(3.16) = 4 columns.
  army.FightRowCount = layOut(EFormationLayout::Fight, army.FightBounding, int32_t(std::ceil(std::sqrt(total))));
  for (const ArmyUnitPosition& position : positions) slots.SetFightPosition(position);
  PlaceOrigin(served);

  for (const ArmyUnitInfo& info : served.infos) {
    const int32_t existing = slots.GetExistUnitCount(info.UnitId);
    // With 5 alive and 3 wanted, 0 to 2 are reformed, and 3 and 4 go. With 2 alive and 3 wanted, 0
    // and 1 are reformed and 2 is recruited.
    for (int32_t k = 0; k < std::max(existing, info.ShowCount); ++k) {
      const ArmyUnit& slot = slots.GetUnit(info.UnitId, k);
      if (k >= existing) Recruit(served, info, k);
      else if (k < info.ShowCount) Reform(army, slot);
      else if (served.request.EnableDeadAction)
        Out().AddComponentData(slot.Entity, CDead::Create(EDeadAction::Random, true, false, false));
      else Out().DestroyEntity(slot.Entity);
    }
  }
}

void CreateUnitsJob::PlaceOrigin(Served& served) const {
  CArmy& army = served.army;
  army.MoveBounding = army.StandBounding;
  // The position is taken as the army's centre and shifted to its origin. Under
  // DisableTransArmyOrigin this is done once, and later refills leave the position alone.
  if (!served.request.DisableTransArmyOrigin || !army.IsArmyOriginTransed)
    served.position = ArmyHelper::GetArmyOrigin(army, served.position, served.rotation);
  army.IsArmyOriginTransed = true;
  // The sphere has the fight's centre and the larger radius: 3 standing and 5 fighting give 5.
  served.bounds = CBounds::Create(army.FightBounding.Center, std::fmax(army.StandBounding.Radius, army.FightBounding.Radius), 0);
}

void CreateUnitsJob::Reform(const CArmy& army, const ArmyUnit& slot) {
  CArmyUnit unit = entities.Read<CArmyUnit>(slot.Entity);
  SetUnitFormationPos(unit, slot);
  // Cleared as it is read, so that a unit joins just once.
  const bool joins = std::exchange(unit.IsJoinOther, false);
  // On the march, a unit that isn't joining gets only its new offsets; one that joins is also set
  // running and made to follow.
  if (army.State != EArmyState::Move) {
    Out().AddComponentData(slot.Entity, CMoveToFormationPoint::Create(true, joins, false, 1));
  } else if (joins) {
    Run(slot.Entity, army);
    Out().AddComponentData(slot.Entity, CFollowArmy::Create(false));
  }
  Out().SetComponentData(slot.Entity, unit);
}

void CreateUnitsJob::Recruit(Served& served, const ArmyUnitInfo& info, int32_t index) {
  // Of a dead army one body is enough.
  if (info.UnitDeath && (info.IsSubUnit || served.childCount >= 2)) return;
  Out().AppendToBuffer(served.entity, ChildEntity{CreateUnit(served, slots.GetUnit(info.UnitId, index), info)});
  // The new child is appended through Out() and isn't in `children` yet, so the count is kept by
  // hand.
  ++served.childCount;
}

void CreateUnitsJob::SetUnitFormationPos(CArmyUnit& unit, const ArmyUnit& slot) {
  unit.StandOffset = unit.MoveOffset = slot.Position;
  unit.FightOffset = slot.FightPosition;
  unit.IdleIndex = slot.IdleIndex;
  unit.FightIndex = slot.FightIndex;
}

}  // namespace ECS::Zarn
