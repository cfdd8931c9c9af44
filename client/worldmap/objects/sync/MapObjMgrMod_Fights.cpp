// What fights and gathering marches tell the objects at which they stand.
#include <algorithm>

#include "config/tables/TableBattle_Skill.h"
#include "config/tables/TableMapPos_City.h"
#include "facade/Alliance.h"
#include "facade/Wiring.h"
#include "game/GameState.h"
#include "host/base/Numbers.h"
#include "messages/game/basics.h"
#include "messages/game/battle.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "ui/framework/CameraUtils.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/kinds/duel/LeagueDuelObjects.h"
#include "worldmap/objects/kinds/moving/MapTeam.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using namespace Message;
using VlkGame::D;

// Passes on what fights and marches mean for the objects where they take place. Two maps lead from
// a marching army to its resource mine or alliance field, so that news of the army reaches the
// right object. Battle buffs are sent on one by one and then summed per skill for the hurt events.
// Battle results and score drops come straight from the server, and drops become map objects that
// fly out of their city.
void MapObjMgrMod::AddOrRemoveResMine(int64_t oldId, int64_t newId, MapResMine* mine) {
  // Ids of 0 or less stand for no army. So (5, 0) takes a mine out, (0, 7) enters it and (5, 7)
  // hands it over. Erasing first keeps the entry when both ids are equal.
  if (oldId > 0) _resMineByArmyIdDic.erase(oldId);
  if (newId > 0) _resMineByArmyIdDic[newId] = mine;
}

MapResMine* MapObjMgrMod::GetResMineByArmyId(int64_t marchId) const {
  auto found = _resMineByArmyIdDic.find(marchId);
  return found == _resMineByArmyIdDic.end() ? nullptr : found->second;
}

void MapObjMgrMod::OnMyMarchUpdate(int64_t marchId) {
  auto found = _armyToAlncResDic.find(marchId);
  if (found == _armyToAlncResDic.end()) return;
  MapObjBase* field = GetMapObj(found->second);
  // A link whose field has gone, or whose id now belongs to another kind of object, is dropped
  // here when it is next used.
  if (field && field->ObjType() == eMapObjType::AllianceRes) field->EventHandler().Notify_DataRefreshed(DataRefreshedBitFlag::All);
  else _armyToAlncResDic.erase(found);
}

void MapObjMgrMod::OnBuildObjRefresh(int64_t objId, uint64_t dirty) {
  if (MapObjBase* obj = GetMapObj(objId); obj && dirty) obj->Refresh3DUI(dirty);
}

void MapObjMgrMod::OnTeamObjRefresh(int64_t objId) {
  if (auto* team = GetMapObj<MapTeam>(objId)) team->RefreshSoldierCnt();
}

void MapObjMgrMod::OnBattleObjBuff(ObjectDataBase* obj, std::span<PBattleBuff* const> buffs) {
  // The member's storage is borrowed to save an allocation and handed back empty at the end. A
  // nested call finds an empty list and can't disturb these sums.
  auto hurts = std::move(skillHurts_);  // a listener may come here again
  int32_t index = 0;
  for (const PBattleBuff* buff : buffs) {
    // The index counts all buffs, including those left out of the sums below.
    const std::array paras{buff->SkillId(),      buff->BuffId(), buff->Value(), int32_t(buff->AttackArmyId()),
                           buff->AttackUnitId(), buff->Param(),  index++};
    obj->EventHandler().Notify_PlayBuff(buff->BuffAction(), paras);
    const auto* skill = TableMain::TableBattle_Skill::Get(buff->SkillId());
    if (!skill || skill->SkillType == 0) continue;
    auto known = std::ranges::find(hurts, buff->SkillId(), &SkillHurt::skillId);
    // The hurt keeps the buff id of the first buff seen for its skill. Values 30 and 20 for skill
    // 10 give one event with 50, while a skill that totals -5 gives none.
    if (known == hurts.end()) hurts.push_back({buff->SkillId(), buff->BuffId(), buff->Value()});
    else known->sum = host::WrapAdd(known->sum, buff->Value());
  }
  // Numbers the events actually sent, so skills without a positive sum leave no gap.
  int32_t frequency = 0;
  for (const SkillHurt& hurt : hurts)
    if (hurt.sum > 0) obj->EventHandler().Notify_PlaySkillHurtEvent(hurt.skillId, hurt.buffId, hurt.sum, frequency++);
  hurts.clear();
  skillHurts_ = std::move(hurts);
}

void MapObjMgrMod::OnSCBattleResult(const Msg& message) {
  const auto* result = MessageAs<SCBattleResult>(message);
  if (!result || GameState::CurrentState() != GameState::NORMAL || !MapModMain::Inst().IsLoaded) return;
  if (result->BattleType() != Message::BattleType::CITY || !result->Result()) return;
  // Listeners get the BuildingID from the city's table row, not the city id in the message.
  if (auto* city = TableMain::TableMapPos_City::Get(result->CityId(), false))
    Facade::Alliance::OnAllianceOccupyTheCity(city->BuildingID);
  else D::Error("TableMapPos_City 中找不到 id:{0} 的配置数据", result->CityId());
}

void MapObjMgrMod::OnSCCityDropScore(const Msg& message) {
  constexpr float kFlightTime = 1.2f;
  const auto* score = MessageAs<SCCityDropScore>(message);
  if (!score) return D::Error("SCCityDropScore msg error!");
  if (!MapModMain::Inst().IsLoaded) return;
  const host::Vec3 city = MapUtils::MsgMapPosToClientPosV3(score->CityPos());
  // Asked once for the city, as all drops of the message start there. Out of view they simply
  // appear in place.
  const bool inView = CameraUtils::IsPosInCameraView(city);
  for (const MapObject* record : score->DropListList()) {
    const int64_t id = IdOf(record);
    if (!id) continue;
    // A drop that is already held is left as it is, so a repeated message does not make it fly
    // again.
    if (MapObjBase* held = GetMapObj(id); held && held->ObjType() == eMapObjType::LeagueDuelDrop) {
      host::Console::Write(host::LogType::Log, "LeagueDuelDrop is Create!!!");
      continue;
    }
    auto* drop = CreateMapObj<LeagueDuelDrop>(id);
    if (!drop) continue;
    if (!drop->LoadData(*record)) {
      RemoveMapObj(id);
      continue;
    }
    // Gives the drop an ordinary serial number, so that it ages like other objects.
    drop->DataSerialNum(CompleteSerialNum());
    drop->CreateNode();
    drop->RefreshData(true);
    if (!inView || GetMapObj(id) != drop) continue;  // who heard of it may have removed it
    // The drop itself stays hidden while the effect flies from the city, and appears after
    // kFlightTime.
    drop->ForceInVisible(true);
    drop->PlayFlyEffect(city);
    drop->Steps.After(kFlightTime, [drop] { drop->ForceInVisible(false); });
  }
}

}  // namespace SlgGame
