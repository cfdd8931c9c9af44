// The armies of battles in the map's registry, and the fights that marches stage.
#include "army/StrategyCenter.h"
#include "battle/frames/HBattleMod.h"
#include "engine/core/D.h"
#include "facade/Battle.h"
#include "facade/Wiring.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/objects/kinds/march/MapCommonMarchContent.h"
#include "worldmap/objects/kinds/march/MapCommonMarchFightLogic.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using VlkGame::D;

namespace SlgGame {

void HBattleMod::WireStagedFights(bool on) {
  using Staged = Facade::HBigSceneBattle;
  const Wiring wire{on};
  wire(Staged::AddFakeBattleInfo, {this, &HBattleMod::AddFakeBattleInfo});
  wire(Staged::RemoveFakeBattleInfo, {this, &HBattleMod::RemoveFakeBattleInfo});
  wire(Staged::ClearFakeBattleArmy, {this, &HBattleMod::ClearFakeBattleArmy});
}

void HBattleMod::RemoveFakeBattleInfo(int64_t attackId, int64_t hitedId) {
  auto marches = InFakeBattleArmysDic.find(hitedId);
  if (marches == InFakeBattleArmysDic.end()) return;
  marches->second.erase(attackId);
  // No empty set stays behind: AttackerOf reads the first march of whatever set it finds.
  if (marches->second.empty()) InFakeBattleArmysDic.erase(marches);
}

int64_t HBattleMod::AttackerOf(int64_t targetId) const {
  auto marches = InFakeBattleArmysDic.find(targetId);
  // The set is ordered, so with several marches at the target this is the one with the lowest id.
  return marches == InFakeBattleArmysDic.end() ? 0 : *marches->second.begin();
}

void HBattleMod::ClearFakeBattleArmy(int64_t targetId) {
  auto marches = InFakeBattleArmysDic.find(targetId);
  if (marches == InFakeBattleArmysDic.end()) return;
  // Walks a copy, since RemoveFakeBattleInfo erases from the set and, with its last march, the set
  // itself.
  for (int64_t id : std::set(marches->second)) {
    auto* march = MapObjMgrMod::Inst().GetMapObj<MapCommonMarch>(id);
    if (!march || !march->InFakeBattle) continue;
    march->InFakeBattle = false;
    // A march without a view has no skill to end; clearing its flag is enough.
    if (march->Content() && march->Content()->ResProxy) march->Content()->ResProxy->fightLogic.PlayMarchSkillEnd();
    RemoveFakeBattleInfo(id, targetId);
  }
}

// Gives null whenever the unit can't be used, and Deploy then leaves it out of the group.
MapBattleArmy* HBattleMod::UpdateOrCreateObj(int64_t id, const Message::HBattleUnit& unit) {
  if (!unit.HasObjId() || !unit.HasUnitId()) return D::Error("消息格式错误 没有 ObjHeader"), nullptr;
  if (id < 1) return D::Error("ID格式错误!"), nullptr;
  MapBattleArmy* army = GetArmyById(id);
  if (!army) army = CreateObj(id);
  if (!army) return nullptr;
  if (MapObjBase::IsNull(army->MapObj())) return D::Error("insObj.MapObj == null"), nullptr;
  // An army that can't load its data is taken off the map again, even one that was there before.
  if (!army->LoadData(unit)) {
    RemoveObjById(id);
    return nullptr;
  }
  army->RefreshData(true, 0);
  return army;
}

// The registry makes and removes the object; BattleArmyDic merely points to it. Both have to know
// the army, so RemoveObjById undoes both.
MapBattleArmy* HBattleMod::CreateObj(int64_t id) {
  auto* army = MapObjMgrMod::Inst().CreateFakeObj<MapBattleArmy>(id);
  if (army) AddObj(id, army);
  return army;
}

MapBattleArmy* HBattleMod::GetArmyById(int64_t id) const {
  auto found = BattleArmyDic.find(id);
  return found == BattleArmyDic.end() ? nullptr : found->second;
}

void HBattleMod::RemoveObjById(int64_t id) {
  MapBattleArmy* army = GetArmyById(id);
  if (!army) return;
  // Forgotten here first, so that nothing called during the removal can find the army by this id.
  BattleArmyDic.erase(id);
  // One that the registry has dropped by itself may stand for another by now.
  if (army->id == id) MapObjMgrMod::Inst().RemoveFakeObj(army->FakeId());
}

void HBattleMod::RemoveAllObj() {
  while (!BattleArmyDic.empty()) RemoveObjById(BattleArmyDic.begin()->first);
}

void HBattleMod::SetObjPos(MapBattleArmy* army, const host::Vec3& position, const host::Quat& rotation) {
  if (army) StrategyCenter::SetPos(army, position, rotation);
}

// Moves a made-up object to the id that the server gave it. If it was 50 and becomes 900, an army
// already at 900 is removed, and the entry under 50 moves to 900.
void HBattleMod::FakeObjToInsObj(IFakeObj* fake, int64_t objId) {
  const int64_t before = fake->MapObj()->id;
  if (before != objId) RemoveObjById(objId);
  // If the id can't be taken over, the made-up object's own army goes too.
  if (!InstanceObjMod::TakeServerId(*fake, objId)) return RemoveObjById(before);
  // Yields nothing if the object wasn't a battle army. The old holder of objId had to go earlier,
  // as insert doesn't replace an entry that exists.
  if (auto held = BattleArmyDic.extract(before)) {
    held.key() = objId;
    BattleArmyDic.insert(std::move(held));
  }
}

}  // namespace SlgGame
