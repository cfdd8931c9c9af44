// What the server tells of single objects between two views.
#include <algorithm>

//+Army #include "army/StrategyCenter.h"
#include "battle/FightConst.h"
#include "engine/core/TimerMod.h"
#include "facade/Battle.h"
#include "game/GameState.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "worldmap/objects/MapMainFix.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapObjMgrMod.h"
#include "worldmap/objects/PlayerBaseDataMain.h"
#include "worldmap/objects/Wiring.h"
//+Castle #include "worldmap/objects/kinds/castle/MapCastle.h"
//+Client #include "worldmap/objects/kinds/client/InstanceObjMod.h"
//+March #include "worldmap/objects/kinds/march/MapCommonMarch.h"
//+Monster #include "worldmap/objects/kinds/monster/MapMonster.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using namespace Message;

void MapObjMgrMod::OnSCMapObjChanged(const Msg& message) {
  const int state = GameState::CurrentState();
  if ((state != GameState::ENTERING_MAP && state != GameState::NORMAL) || !MapModMain::Inst().IsLoaded) return;
  if (MapMainFix::Ask(Facade::BattleReportAOT::IsInPlayReport) || GameState::HomeState() == EHomeState::InHome) return;
  const auto* change = MessageAs<SCMapObjChanged>(message);
  if (!change) return;
  if (!change->MapObj()) return VlkGame::D::Error("[OnSCMapObjChanged] the message has no MapObj");
  switch (change->ChangeType()) {
    case eSMOCT_Add: return OnObjAdded(*change);
    case eSMOCT_Update: return OnObjUpdated(*change);
    case eSMOCT_Del: return OnObjDeleted(*change);
    default: VlkGame::D::Error("[OnSCMapObjChanged] Unkonw ChangeType={0}", int32_t(change->ChangeType()));
  }
}

void MapObjMgrMod::OnObjAdded(const SCMapObjChanged& change) {
  const MapObject& record = *change.MapObj();
  const int64_t id = IdOf(&record);
  const bool isCastle = id && record.ObjHeader()->ObjType() == MapObjRule::Server_ObjectType_Castle && record.Castle();
  if (change.Reason() == eSMORT_CrossServerCreate && isCastle && record.Castle()->Playerid() == PlayerBaseDataMain::Inst().PlayerId)
    return;

  if (change.Reason() == eSMORT_Move) {
    //+Castle const bool unseen = !GetMapObj(id) || !GetMapObj(id)->node;
    //+Castle auto* castle = dynamic_cast<MapCastle*>(UpdateOrCreateMapObject(record, _requestingSerialNum, RefreshListType::FrameEnd));
    //+Castle if (castle && castle != OwnCastle()) MapMainFix::OnMapCityMoveGetNewPos(castle, unseen);
    return;
  }
  std::erase(_frameDeleteList, id);
  //+Client if (MapObjBase* obj = UpdateOrCreateMapObject(record, _requestingSerialNum, RefreshListType::FrameEnd)) obj->InstanceId = InstanceObjMod::Inst().InstanceId;
  UpdateOrCreateMapObject(record, _requestingSerialNum, RefreshListType::FrameEnd);  //-Client
}

void MapObjMgrMod::OnObjUpdated(const SCMapObjChanged& change) {
  MapObjBase* obj = GetMapObj(IdOf(change.MapObj()));
  if (!obj || std::ranges::count(_frameDeleteList, obj->id)) return;
  //+March if (change.Reason() == eSMORT_Addspeed) {
  //+March   // The player's own marches have a reply of their own for this; a rally is led by somebody else's.
  //+March   auto* march = dynamic_cast<MapCommonMarch*>(obj);
  //+March   if (obj->IsMy() && !(march && march->HMarchType() == HM_RALLY)) return;
  //+March   if (march) march->NeedCheckRoutePathDataSynPos = true;
  //+March }
  UpdateOrCreateMapObject(*change.MapObj(), _requestingSerialNum, RefreshListType::FrameEnd);
}

void MapObjMgrMod::OnObjDeleted(const SCMapObjChanged& change) {
  constexpr float kDeathTime = 3;
  const int64_t id = IdOf(change.MapObj());
  //+Castle MapObjBase* obj = GetMapObj(id);
  //+March auto* march = dynamic_cast<MapCommonMarch*>(GetMapObj(id));
  //+Monster auto* monster = dynamic_cast<MapMonster*>(GetMapObj(id));
  switch (change.Reason()) {
    case eSMORT_Move:
      //+Castle if (obj) MapMainFix::OnMapCityMoveBegin(dynamic_cast<MapCastle*>(obj), obj->Position());
      return;
    case eSMORT_Die:
      //+Army if (MapObjBase* dead = GetMapObj(id)) StrategyCenter::Dead(dead, true, true);
      return RemoveAfter(kDeathTime, id);
    case eSMORT_System:
      //+Monster if (monster) monster->HideCityMonsterBubble(), StrategyCenter::Dead(monster, true, true);
      return RemoveAfter(kDeathTime, id);
    // These two stay for a staged fight, and remove themselves after it.
    case eSMORT_PVEDie:
      //+Monster if (monster) return monster->SetFakeBattleDeadInfo(FightConst::PVEFakeBattleTime, change.Reason());
      break;
    case eSMORT_RallyBatEnd:
      //+March if (march) return march->SetFakeBattleDeadInfo(FightConst::PVEFakeBattleTime, change.Reason());
      break;
    case eSMORT_EscortReach:
      //+March if (!IsEscortInView(march)) break;
      //+March if (march->IsMy()) return;
      //+March march->PlayScortArriveAnimation();
      //+March return RemoveAfter(kEscortArrivalTime, id);
      break;  //-March
    case eSMORT_Disappear_Delay:
      //+March if (march && march->HMarchType() == HM_ALNCINVADER) return RemoveAfter(kDeathTime, id);
      break;
    default: break;
  }
  _frameDeleteList.push_back(id);
}

void MapObjMgrMod::RemoveAfter(float seconds, int64_t id) {
  VlkGame::TimerMod::SetTimeout([this, id] { RemoveMapObj(id); }, seconds);
}

}  // namespace SlgGame
