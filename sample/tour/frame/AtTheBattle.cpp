/*
 * Brings the camera to a field beside a castle and runs a battle there for the stops that need
 * one. The constructor has to find the field before Begin is called; Begin returns the id with
 * which Group finds the battle and LeftNothing later checks that it is gone.
 */
#include "sample/tour/frame/AtTheBattle.h"

#include "army/commands/CommandSteps.h"
#include "army/managers/ArmyManager.h"
#include "army/queries/ArmyEntities.h"
#include "army/queries/ArmyHelper.h"
#include "battle/combat/CDead.h"
#include "battle/frames/HBattleMod.h"
#include "config/tables/TableUnit_General.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using namespace ECS::Zarn;
using namespace SlgGame;

namespace sample {

AtTheBattle::AtTheBattle(Tour& tour) : map(tour), tour_(tour) {
  map.Enter();
  field = map.kHome + host::Vec3(26, 0, -24);
  LookFrom(60);
  MapObjMgrMod::Inst().RefreshViewPort();
  // The first field is only a guess that brings the neighbourhood into view. Once her castle is in
  // the registry, the field becomes the place 7.5 to its left, and the comma makes the assignment
  // count as true.
  tour.Until("Morgana's castle is known", [&] {
    const auto& castles = *MapObjMgrMod::Inst().GetAllMapObjByType<MapCastle>();
    auto hers =
        std::ranges::find_if(castles, [](auto* obj) { return static_cast<MapCastle*>(obj)->PlayerName().ends_with("Morgana"); });
    return hers != castles.end() && (field = (*hers)->Position() - host::Vec3(7.5f, 0, 0), true);
  });
  LookFrom(32);
}

void AtTheBattle::LookFrom(float distance) {
  map.Camera().ResetPos(field + host::Vec3(0, 0, 0.7f), distance);
  map.Settle();
}

int64_t AtTheBattle::Begin() {
  map.Cue("battle.own");
  ArmyGroup* battle = nullptr;
  tour_.Until("the battle unfolds", [&] {
    // Keeps the first battle found among the player's own marches; the others are then passed
    // over.
    for (MapObjBase* march : *MapObjMgrMod::Inst().GetAllMapObjByType<MapCommonMarch>())
      if (march->IsMy() && !battle) battle = HBattleMod::Inst().FromMarchIdTryGetbattleInfo(march->id);
    return battle != nullptr;
  });
  tour_.Until("its soldiers stand", [&] { return SoldiersAgree(*battle); }, 5);
  return battle->BattleId;
}

ArmyGroup* AtTheBattle::Group(int64_t battleId) { return HBattleMod::Inst().GetGroup(battleId); }

// Each army must have as many living units as its share of the slots, rounded up: 250 alive of
// 1000 with 30 slots is 7.5, so 8 must stand. An army that isn't registered yet makes it false,
// and Begin goes on waiting.
bool AtTheBattle::SoldiersAgree(const ArmyGroup& battle) {
  return std::ranges::all_of(battle.GetAllArmys(), [](const auto& entry) {
    const MapBattleArmy& army = *entry.second;
    const ECS::Entity shown = Registered(army.id);
    if (!shown) return false;
    const auto standing =
        std::ranges::count_if(ArmyHelper::GetArmyUnits(shown), [](auto unit) { return !MainEntities().HasComponent<CDead>(unit); });
    const float slots = float(army.GetUnitGeneral()->BattleModelNum);
    return float(standing) == std::ceil(float(army.AliveCount()) / float(army.TotalCount()) * slots);
  });
}

bool AtTheBattle::LeftNothing(int64_t battleId) {
  // The armies of a battle have consecutive ids, and the division ends the loop at the next
  // battle's first. With 10 per battle, battle 7 would have 70 to 79.
  for (int64_t id = battleId * ArmyGroup::kArmiesPerBattle; id / ArmyGroup::kArmiesPerBattle == battleId; ++id)
    if (MapObjMgrMod::Inst().GetFakeObj(id) || Registered(id)) return false;
  return true;
}

}  // namespace sample
