/*
 * Turns lists of soldiers, monster deployments or a single battle unit into the few units that
 * stand for them on the map. For a march, soldiers are first gathered into numbered places, by sub
 * type in battle and by position otherwise, and SetUnitInfo then adds one unit for each filled
 * place while it sums up the count and finds the lowest speed. Changes to the units are collected
 * in unitsChanged_ and reported by the next OnRefreshEvent.
 */
#include "worldmap/objects/components/troops/MapObjArmySoldierComponent.h"

#include "battle/FightConst.h"
#include "battle/FightShared.h"
#include "config/tables/TableGiants_Main.h"
#include "config/tables/TableMonster_Deploy.h"
#include "config/tables/TableUnit_General.h"
#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "messages/game/basics.h"
#include "worldmap/objects/kinds/monster/TableMonsterEx.h"

using namespace SlgGame::TableMain;
using ECS::Zarn::UnitInfoEx;

namespace SlgGame {

namespace {
constexpr int32_t CannonPlace = 6;

void CopySoldiers(const auto& records, std::vector<SoldierCount>& to) {
  to.clear();
  for (const auto& record : records) to.push_back({record->SoldierId(), record->SoldierCnt()});
}

// What every march shows at a place, whoever its soldiers there are.
struct MarchRow {
  const TableUnit_General* unit = nullptr;
  int32_t count = 0;
  const std::string* skill = nullptr;
};

MarchRow RowAt(int32_t place, bool bossInvade) {
  using F = FightConst;
  // The cannon's place has a skill but no unit, so an ordinary soldier row with this position
  // shows nothing.
  if (place == CannonPlace) return {.skill = &F::SoldierMarchModelCannonSkillId};
  if (place < 1 || place > 3) return {};
  // Built anew on each call, so it follows the current FightConst values. The skill pointers refer
  // to FightConst's own strings and outlive the returned row.
  const MarchRow rows[2][3] = {
      {{F::TopTableUnit_General, F::SoldierMarchModelTopInfo[1], &F::SoldierMarchModelTopSkillId},
       {F::MiddleTableUnit_General, F::SoldierMarchModelMiddleInfo[1], &F::SoldierMarchModelMiddleSkillId},
       {F::BottomTableUnit_General, F::SoldierMarchModelBottomInfo[1], &F::SoldierMarchModelBottomSkillId}},
      {{F::BossInvadeTopTableUnit_General, F::BossInvadeSoldierMarchModelTopInfo[1], &F::BossInvadeSoldierMarchModelTopSkillId},
       {F::BossInvadeMiddleTableUnit_General, F::BossInvadeSoldierMarchModelMiddleInfo[1],
        &F::BossInvadeSoldierMarchModelMiddleSkillId},
       {F::BossInvadeBottomTableUnit_General, F::BossInvadeSoldierMarchModelBottomInfo[1],
        &F::BossInvadeSoldierMarchModelBottomSkillId}}};
  // Place 2 of a boss invasion reads rows[1][1], the middle one of the second group.
  return rows[bossInvade][place - 1];
}
}  // namespace

UnitInfoEx* MapObjArmySoldierComponent::GetUnitInfoEx(int64_t soldierId) {
  // Reads unitInfo of each entry unchecked, so none may be null; SetUnitInfo adds no entry without
  // one.
  auto found = std::ranges::find(unitInfos_, soldierId, [](const UnitInfoEx& unit) { return unit.unitInfo->unitId; });
  return found == unitInfos_.end() ? nullptr : &*found;
}

void MapObjArmySoldierComponent::InjuredArmyList(Soldiers list) {
  CopySoldiers(list, injuredList_);
  // Counted from 0 again, as the new list replaces the old one.
  InjuredArmyCnt = 0;
  for (const auto& injured : injuredList_) InjuredArmyCnt = host::WrapAdd(InjuredArmyCnt, injured.SoldierCnt);
}

void MapObjArmySoldierComponent::RefreshSoldierCnt(int32_t soldierId, int32_t soldierCnt) {
  for (size_t i = 0; soldierId >= 1 && i < unitInfos_.size(); ++i) {
    if (unitInfos_[i].unitInfo->unitId != soldierId) continue;
    if (i < armyList_.size()) armyList_[i].SoldierCnt = soldierCnt;
    unitInfos_[i].num = soldierCnt;
  }
}

// The number of models comes from the config and differs from realSoldierCnt, which only enters
// the total. With a count of 3 and a soldierUnit of 10 the total grows by 30, however many models
// are shown.
UnitInfoEx* MapObjArmySoldierComponent::SetUnitInfo(const TableUnit_General& config, int32_t realSoldierCnt,
                                                    int32_t& totalSoldierCnt, float& minSpeed, bool& unitInfoDirty,
                                                    const MechaInfo* mecha) {
  const int32_t num = IsBattleArmy ? config.BattleModelNum : config.MarchModelNum;
  const bool isMecha = MechaUnit::IsEquipped(mecha);
  MechaUnit wanted = isMecha ? MechaUnit::Of(*mecha, "UnitInfoEx SetUnitInfo SetUnitInfo") : MechaUnit{config.id};

  // Two places with the same unit share one entry: its number of models is set, not added up, but
  // both counts go into the total.
  UnitInfoEx* shown = GetUnitInfoEx(wanted.unitId);
  if (shown) {
    unitInfoDirty |= Store(shown->num, num);
  } else {
    using enum FightShared::EUnitType;
    auto unit =
        isMecha ? FightShared::AddOrGetUnitInfo(wanted.unitId, Mecha, ShowInLayer, mecha->MechaId, mecha->EquipList, mecha->SkinId)
                : FightShared::AddOrGetUnitInfo(wanted.unitId, Soldier, ShowInLayer);
    if (!unit) return nullptr;
    unitInfoDirty = true;
    unit->HMarchSkill = wanted.marchSkill;
    if (isMecha && IsBattleArmy) unit->formationPosition = ::ECS::Zarn::EFormationPosition::BattleMecha;
    // Growing the vector may move its entries, so a pointer returned by an earlier call has to be
    // fetched again.
    shown = &unitInfos_.emplace_back(UnitInfoEx{.unitInfo = unit, .num = num, .formationPosition = unit->formationPosition});
  }
  totalSoldierCnt = host::WrapAdd(totalSoldierCnt, host::WrapMul(realSoldierCnt, shown->unitInfo->soldierUnit));
  minSpeed = std::min(minSpeed, shown->unitInfo->moveSpeed);
  return shown;
}

void MapObjArmySoldierComponent::SetUnitInfos(const TableMonster_Deploy* monsterDeployCfg, std::span<const int32_t>) {
  auto monster = TableMonsterEx::Get(monsterDeployCfg);
  // A deployment that is not found leaves the former units and counts in place.
  if (!monster) return;
  unitInfos_ = monster->GetUnitInfoExs();
  if (ShowInLayer > 0)
    for (auto& unit : unitInfos_) unit.unitInfo->layer = ShowInLayer;
  TotalArmyCnt = CurArmyCnt = monster->ArmyCnt();
  CopySoldiers(monster->GetArmyInfos(), armyList_);
  unitsChanged_ = true;
}

void MapObjArmySoldierComponent::SetUnitInfos(Soldiers armyInfos, bool isDeath, int32_t) {
  CopySoldiers(armyInfos, armyList_);
  // Sorts the component's own copy by id, ascending; ids 30, 10, 20 become 10, 20, 30.
  std::ranges::sort(armyList_, {}, &SoldierCount::SoldierId);
  unitInfos_.clear();
  if (isDeath) unitsChanged_ = true;
  else StartCounting();
}

void MapObjArmySoldierComponent::SetUnitInfos(const std::map<int32_t, int32_t>&, int32_t) {
  // The entries stay, so GetUnitInfoEx still finds them, with no models.
  for (auto& unit : unitInfos_) unit.num = 0;
  unitsChanged_ = true;
  StartCounting();
}

UnitInfoEx* MapObjArmySoldierComponent::SetUnitInfos(UnitRow general, const MechaInfo* mecha) {
  if (!general) {
    VlkGame::D::Error("SetUnitInfos general == null!");
    return nullptr;
  }
  unitInfos_.clear();
  // Sets the speed to the largest float, so that the first unit's speed wins the std::min; with no
  // units MinSpeed() keeps that value.
  StartCounting();
  UnitInfoEx* shown = SetUnitInfo(*general, 1, CurArmyCnt, minSpeed_, unitsChanged_, mecha);
  if (!shown) return nullptr;
  // Compares with the unit of the previous call, which mechaUnitInfo_ keeps although unitInfos_
  // was emptied. Going from unit 501 to 502 sets the bit; the first unit and a repeated one do
  // not.
  if (mechaUnitInfo_.unitInfo && mechaUnitInfo_.unitInfo->unitId != shown->unitInfo->unitId)
    _dirty |= Bit::MapBattleArmyMechaChanged;
  mechaUnitInfo_ = *shown;
  return shown;
}

void MapObjArmySoldierComponent::SetUnitInfos(Soldiers armyInfos) {
  CopySoldiers(armyInfos, armyList_);
  if (armyInfos) {
    BuildMarch();
  } else {
    unitInfos_.clear();
    StartCounting();
  }
}

void MapObjArmySoldierComponent::SetUnitInfos(std::span<const SoldierCount> armyInfos) {
  // The span must not point into armyList_ itself, as a vector cannot be assigned from its own
  // elements.
  armyList_.assign(armyInfos.begin(), armyInfos.end());
  BuildMarch();
}

auto MapObjArmySoldierComponent::PlacesInBattle() const -> Places {
  Places places;
  for (const auto& soldiers : armyList_) {
    auto* row = TableUnit_General::Get(soldiers.SoldierId);
    // The cast turns a negative sub type into a huge number, so one comparison refuses both ends;
    // 0 to 6 pass.
    if (!row || size_t(row->UnitSubType) >= places.size()) continue;
    auto& place = places[size_t(row->UnitSubType)];
    // The highest level gives the look and all levels add to the count: 100 soldiers of level 3
    // and 50 of level 5 become 150 shown as level 5. On a tie the earlier row stays.
    if (!place.Config || row->UnitLevel > place.Config->UnitLevel) place.Config = row;
    place.Count = host::WrapAdd(place.Count, soldiers.SoldierCnt);
  }
  return places;
}

auto MapObjArmySoldierComponent::PlacesOnTheMarch(int32_t& marchKind) -> Places {
  Places places;
  auto vacant = [&](UnitRow row) { return size_t(row->PosType) < places.size() && !places[size_t(row->PosType)].Config; };
  // The giant goes first, so a soldier row with the same position cannot take its place. Only the
  // first in the list is used.
  if (auto* giant = HMarchGiantList.empty() ? nullptr : TableGiants_Main::Get(HMarchGiantList[0].GiantId))
    if (auto* row = TableUnit_General::Get(giant->unit)) {
      haveCannon_ = true;
      if (vacant(row)) places[size_t(row->PosType)] = {row, 1};
    }
  for (const auto& soldiers : armyList_) {
    auto* row = TableUnit_General::Get(soldiers.SoldierId);
    if (!row) continue;
    // Mixed kinds are logged but not refused; the last known row's kind is what BuildMarch goes
    // by.
    if (marchKind >= 0 && row->NewMarch != marchKind) host::Console::Write(host::LogType::Error, "行军类型混乱！！！！");
    marchKind = row->NewMarch;
    if (!vacant(row)) continue;
    // Monsters on the march have their deployment's id in place of a count.
    MarchRow usual = RowAt(row->PosType, IsBossInvadeMarch);
    // Kind 0 shows the usual unit of the place instead of the soldier's own. The other kinds show
    // the soldier's row and carry SoldierCnt on as a deployment id, which BuildMarch uses to find
    // the skill.
    places[size_t(row->PosType)] =
        marchKind ? UnitGeneralEx{row, row->NewMarchCount, soldiers.SoldierCnt} : UnitGeneralEx{usual.unit, usual.count};
  }
  return places;
}

void MapObjArmySoldierComponent::BuildMarch() {
  unitInfos_.clear();
  StartCounting();
  // -1 means that no soldier row has been seen yet, which keeps the first one from being logged as
  // mixed.
  int32_t marchKind = -1;
  const Places places = IsBattleArmy ? PlacesInBattle() : PlacesOnTheMarch(marchKind);
  // The order here is the order of unitInfos_. Places 0, 4 and 5 may be filled but are not shown.
  for (int32_t index : UnitAddSortArray) {
    const auto& place = places[size_t(index)];
    auto* shown = place.Config ? SetUnitInfo(*place.Config, place.Count, CurArmyCnt, minSpeed_, unitsChanged_) : nullptr;
    // In battle a unit keeps the skill that SetUnitInfo gave it; on the march it is replaced
    // below.
    if (!shown || IsBattleArmy) continue;
    if (marchKind == 0) {
      if (auto* skill = RowAt(place.Config->PosType, IsBossInvadeMarch).skill) shown->unitInfo->HMarchSkill = *skill;
    } else if (auto* deploy = TableMonster_Deploy::Get(place.MonterDeployId)) {
      shown->unitInfo->HMarchSkill = std::string_view(deploy->BigMapAttackAnim);
    }
  }
}

void MapObjArmySoldierComponent::Clear() {
  unitInfos_.clear();
  armyList_.clear();
  injuredList_.clear();
  HMarchMechaList.clear();
  // Mechas and giants go as well, so they have to be set again before the next march's soldiers.
  HMarchGiantList.clear();
  mechaUnitInfo_ = {};
  TotalArmyCnt = CurArmyCnt = InjuredArmyCnt = 0;
  minSpeed_ = 0;
  ShowInLayer = -1;
  unitsChanged_ = haveCannon_ = false;
  _dirty = 0;
}

void MapObjArmySoldierComponent::OnRefreshEvent(uint64_t& mask) {
  // The exchange reports a change of units once. It is kept apart from _dirty because SetUnitInfo
  // raises it through a bool reference.
  if (std::exchange(unitsChanged_, false)) mask |= Bit::ArmySoldierChanged;
  IMapObjDataComponent::OnRefreshEvent(mask);
}

}  // namespace SlgGame
