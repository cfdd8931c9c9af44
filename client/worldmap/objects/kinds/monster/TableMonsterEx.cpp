/*
 * Turns a deploy row into the soldiers of a monster and the units shown for them. Get hands out
 * one shared view for each ordinary row and builds it at the first request; Init does the reading.
 * The view keeps a bare pointer to its row, so the row has to outlive it.
 */
#include "worldmap/objects/kinds/monster/TableMonsterEx.h"

#include <algorithm>
#include <unordered_map>

#include "battle/FightShared.h"
#include "config/tables/TableMonster_Deploy.h"
#include "messages/game/basics.h"

using ECS::Zarn::UnitInfoEx;

namespace SlgGame {

namespace {
// By row id alone: a changed row with the same id is not seen until Clear.
std::unordered_map<int32_t, std::shared_ptr<const TableMonsterEx>> known;
}

std::shared_ptr<const TableMonsterEx> TableMonsterEx::Get(const TableMain::TableMonster_Deploy* monsterDeployCfg) {
  if (!monsterDeployCfg) return nullptr;
  // That of a skin changes with the next one.
  if (monsterDeployCfg->id > monsterDeployCfg->IDAddNumber) return std::make_shared<TableMonsterEx>(monsterDeployCfg);
  // Later callers share the first view, which is const for that reason.
  if (auto found = known.find(monsterDeployCfg->id); found != known.end()) return found->second;
  auto view = std::make_shared<const TableMonsterEx>(monsterDeployCfg);  // whoever hears of its errors may clear the others
  return known[monsterDeployCfg->id] = std::move(view);
}

void TableMonsterEx::Clear() { known.clear(); }

TableMonsterEx::TableMonsterEx(const TableMain::TableMonster_Deploy* row) { Init(row); }

// The lists are emptied first, so a second call replaces the old content and doesn't add to it.
void TableMonsterEx::Init(const TableMain::TableMonster_Deploy* row) {
  MonsterDeployCfg = row;
  armyInfos_.clear();
  unitInfos_.clear();
  armyCnt_ = 0;
  if (!row) return;
  for (auto [soldier, count] : row->monsterSolider) {
    auto army = Message::ArmyInfo::New();
    army->SoldierId(soldier);
    army->SoldierCnt(count);
    armyInfos_.push_back(std::move(army));
    // Rows of 100 and 50 soldiers give 150. The display units below don't count.
    armyCnt_ += count;
  }
  for (auto [unit, count] : row->monsterSoliderDisplay)
    if (auto info = FightShared::AddOrGetUnitInfo(unit, FightShared::EUnitType::Soldier, -1))
      unitInfos_.push_back({.unitInfo = info, .num = count, .formationPosition = info->formationPosition});
  // The sort reads unitInfo without a test, which holds because units without info were left out
  // above. Equal ids keep the order of the row.
  std::ranges::stable_sort(unitInfos_, {}, [](const UnitInfoEx& one) { return one.unitInfo->unitId; });
}

TableMonsterEx::~TableMonsterEx() = default;

int32_t TableMonsterEx::MonsterDeployId() const { return MonsterDeployCfg ? MonsterDeployCfg->id : 0; }
TableMain::TableText TableMonsterEx::ChiefId() const {
  return MonsterDeployCfg ? MonsterDeployCfg->MainHero : TableMain::TableText();
}
TableMain::TableText TableMonsterEx::AssistantId() const {
  return MonsterDeployCfg ? MonsterDeployCfg->AssHero : TableMain::TableText();
}

}  // namespace SlgGame
