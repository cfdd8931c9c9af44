/*
 * Keeps the client's picture of one battle: the armies of both sides, their cannon skills, the
 * names shown and the troop counts. AddArmy and RemoveArmy keep the index by unit, the side's list
 * and its cannon skills in step. TakeSide binds the message records from which FindNames works,
 * and the counts are summed afresh from the armies or their details instead of being adjusted.
 * Armies are held by plain pointer, so one has to be removed here before it is destroyed.
 */
#include "battle/frames/ArmyGroup.h"

#include "battle/UnitKinds.h"
#include "config/tables/TableBattle_Skill.h"
#include "config/tables/TableCity_Level.h"
#include "config/tables/TableMonster_Template.h"
#include "config/tables/TableUnit_General.h"
#include "engine/core/D.h"
#include "host/base/Text.h"
#include "host/canvas/TextTags.h"
#include "localization/Lang.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"

using namespace SlgGame::TableMain;

namespace SlgGame {

void SkillInfo::SynData(const Message::HTowerSkills& towerSkill, int32_t round) {
  // Must come before skillId is overwritten, as the old id tells whether the table row has to be
  // looked up again.
  if (skillId != towerSkill.SkillId()) tableSkill = TableBattle_Skill::Get(towerSkill.SkillId());
  skillId = towerSkill.SkillId();
  totalCd = towerSkill.TotalCd();
  CurCd = towerSkill.CurCd();
  StartFrame = round;
}

// Gives true when the message agrees with what is known and nothing was touched; otherwise takes
// it over and marks the UI for a refresh.
bool SkillInfo::CompareAndSyn(const Message::HTowerSkills& towerSkill, int32_t round) {
  // The cooldown is compared with the rounds in between allowed for: StartFrame 10 with CurCd 4
  // agrees with round 12 and CurCd 6, as both differences are 6. Widening keeps the subtraction
  // from overflowing.
  if (skillId == towerSkill.SkillId() && totalCd == towerSkill.TotalCd() &&
      int64_t(StartFrame) - CurCd == int64_t(round) - towerSkill.CurCd())
    return true;
  RefreshUIDirty = true;
  SynData(towerSkill, round);
  return false;
}

bool HasPlayer(Message::List<Message::HBatRefPlayer*> players, int64_t playerId) {
  return std::ranges::any_of(players, [&](auto* player) { return player->PlayerId() == playerId; });
}

// Has to run before FindNames, which skips a side that has no record.
void ArmyGroup::TakeSide(Message::HBattleArmy& side, bool isAtk) {
  (isAtk ? atk_ : def_).record = &side;
  (isAtk ? AtkArmyPlayerInfo : DefArmyPlayerInfo) = side.PlayersList();
  (isAtk ? AtkArmyMapObjInfo : DefArmyMapObjInfo) = side.MapObjsList();
  (isAtk ? AtkHMechaDuel : DefHMechaDuel) = side.MechaDuelList();
  (isAtk ? AtkArmyType : DefArmyType) = side.ArmyType();
}

// For a monster the given name is ignored and that of its first army's unit is used, so the armies
// must have been added; without one AtkName stays as it was.
void ArmyGroup::SetAtkName(int32_t type, std::string_view name) {
  if (type != Message::A_MONSTER) {
    AtkName = host::AsWritten(std::string(name));
  } else if (!atk_.armys.empty()) {
    // None once the registry has dropped the army.
    if (const TableUnit_General* unit = atk_.armys[0]->GetUnitGeneral()) AtkName = Lang::Get(unit->LangUnitName);
  }
}

void ArmyGroup::SetDefName(int32_t type, std::string_view name) {
  // For monsters the name holds a table id as text: "1203" looks up row 1203. For other types the
  // parse result isn't used, so a name that is no number is fine.
  const auto id = host::ParseNumber<int32_t>(name);
  if (type != Message::A_MONSTER && type != Message::A_CITY_MONSTER) {
    DefName = host::AsWritten(std::string(name));
  } else if (!id) {
    VlkGame::D::Error("[ArmyGroup.SetDefName] battle {0}: \"{1}\" is no number", BattleId, name);
  } else if (type == Message::A_CITY_MONSTER) {
    if (auto* city = TableCity_Level::Get(*id)) DefName = Lang::Get(city->LangCityName);
  } else if (auto* monster = TableMonster_Template::Get(*id)) {
    DefName = Lang::Get(monster->LangMonsterName);
  }
}

void ArmyGroup::FindNames() {
  if (const auto& side = atk_.record) SetAtkName(side->ArmyType(), side->ArmyName());
  if (const auto& side = def_.record) SetDefName(side->ArmyType(), side->ArmyName());
}

MapBattleArmy* ArmyGroup::GetArmy(int64_t unitId) const {
  auto found = byUnit_.find(unitId);
  return found == byUnit_.end() ? nullptr : found->second;
}

void ArmyGroup::AddArmy(int64_t unitId, MapBattleArmy* army, bool isAtk) {
  // The insertion comes first, so a duplicate throws before either side's list has changed.
  if (!byUnit_.emplace(unitId, army).second) throw std::invalid_argument("the battle has that unit already");
  Side& side = isAtk ? atk_ : def_;
  side.armys.push_back(army);
  if (army->IsCannon()) AddCannon(side, *army);
}

void ArmyGroup::RemoveArmy(int64_t unitId) {
  MapBattleArmy* army = GetArmy(unitId);
  if (!army) return;
  byUnit_.erase(unitId);
  // The side comes from the army itself here, but from a parameter in AddArmy. The two must agree,
  // or the side's list would keep a pointer to the removed army.
  Side& side = army->IsAtk() ? atk_ : def_;
  std::erase(side.armys, army);
  for (const auto& skill : army->CannonSkillList()) std::erase(side.cannonSkills, skill.get());  // they end with it
}

// Replaces the side's giant, clearing it if this cannon has none, but appends to the skills.
void ArmyGroup::AddCannon(Side& side, const MapBattleArmy& cannon) {
  side.giant = cannon.MainCannonInfo() ? std::optional(*cannon.MainCannonInfo()) : std::nullopt;
  for (const auto& skill : cannon.CannonSkillList()) side.cannonSkills.push_back(skill.get());
}

void ArmyGroup::RefreshCannonSkillInfo(MapBattleArmy* army, bool isAtk) {
  if (!army->IsCannon()) return;
  Side& side = isAtk ? atk_ : def_;
  // AddCannon appends, so without this the cannon's skills would be listed twice.
  side.cannonSkills.clear();
  AddCannon(side, *army);
}

void ArmyGroup::CountHp(Side& side) const {
  int64_t hp = 0, total = 0;
  for (const MapBattleArmy* army : side.armys) {
    // An army with none alive adds to neither sum, and cannons don't count as troops.
    if (army->AliveCount() <= 0 || army->IsCannon()) continue;
    // In this mode a living mecha counts as 1 of 1, whatever its own counts are.
    if (army->IsMecha() && MechaCalculateHpType == EMechaCalculateHpType::Normal) {
      ++hp;
      ++total;
      continue;
    }
    // Counts are weighted by the troops that one unit stands for: 30 alive of 50 at 10 each add
    // 300 of 500.
    const int64_t each = army->IsMecha() ? 1 : army->GetUnitGeneral()->Unit;
    hp += army->AliveCount() * each;
    total += army->TotalCount() * each;
  }
  side.hp = int32_t(hp);
  side.totalHp = int32_t(total);
}

void ArmyGroup::FollowDetails(const MapBattleArmy& army) {
  const auto& details = army.DetailedUnitInfo();
  if (details.empty()) return;
  // Overwrites just the DetailedUnitInfo part, so an entry keeps its armyId, key and place in the
  // list. Entries without a match keep their last values.
  for (Detail& mine : AllDetailedUnitInfo)
    if (mine.armyId == army.id && details.contains(mine.key)) static_cast<DetailedUnitInfo&>(mine) = details.at(mine.key);
}

void ArmyGroup::RefreshDetailedUnitInfo() {
  // The list is built while it is still empty and the owner's side is known. Later calls only sum
  // it up again, with changes coming in through FollowDetails.
  if (AllDetailedUnitInfo.empty() && (BattleOwnerAtk == kOwnerAttacks || BattleOwnerAtk == kOwnerDefends)) {
    for (const MapBattleArmy* army : BattleOwnerAtk == kOwnerAttacks ? atk_.armys : def_.armys)
      for (const auto& [key, info] : army->DetailedUnitInfo()) AllDetailedUnitInfo.push_back({info, army->id, key});
    std::ranges::stable_sort(AllDetailedUnitInfo, [](auto& a, auto& b) { return SortDetailedUnitInfo(a, b) < 0; });
  }
  int64_t alive = 0, total = 0;
  // Entries without a table row and cannons are left out, and a mecha is 1 of 1. Others are
  // weighted: 20 alive of 25 at 4 each add 80 of 100.
  for (const Detail& info : AllDetailedUnitInfo) {
    const TableUnit_General* unit = info.Config;
    if (!unit) continue;
    if (IsMechaUnit(unit)) {
      ++alive;
      ++total;
    } else if (!IsCannonUnit(unit)) {
      alive += int64_t(info.Alive) * unit->Unit;
      total += int64_t(info.Total) * unit->Unit;
    }
  }
  myArmyAliveCount = int32_t(alive);
  myArmyTotalCount = int32_t(total);
}

bool ArmyGroup::CheckPlayOnceEffectState(const MapBattleArmy* castArmy, int32_t effectID) {
  // Asking also marks the effect as played, so a second call for the same pair gives false. Ids
  // are taken modulo kArmiesPerBattle, so two that leave the same remainder share their marks.
  return castArmy && playedOnce_.emplace(castArmy->id % kArmiesPerBattle, effectID).second;
}

void ArmyGroup::Clear() {
  // Frees the head UI while Parameter is still in place, and nulls the handle so that a second
  // Clear doesn't free it again.
  if (Parameter && Parameter->UIProxyHotfix) MapMainFix::FreeHeadUI(std::exchange(Parameter->UIProxyHotfix, nullptr));
  // Parameter outlives the reset, so it is moved aside before the assignment wipes the members and
  // put back afterwards.
  auto anchor = std::move(Parameter);
  *this = {};
  Parameter = std::move(anchor);
  BattleId = BattleOwnerAtk = -1;
}

}  // namespace SlgGame
