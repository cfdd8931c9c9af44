// What the server tells of single objects between two views.
#include <algorithm>

#include "army/StrategyCenter.h"
#include "battle/FightConst.h"
#include "battle/combat/CDead.h"
#include "facade/Battle.h"
#include "facade/Wiring.h"
#include "game/GameState.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"
#include "worldmap/objects/kinds/monster/MapMonsterContent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using namespace Message;

// Applies the server's news of single objects: added, updated or deleted. OnSCMapObjChanged drops
// what arrives while the map is not being shown, apart from the latest change to the player's own
// castle, and sends the rest to one handler per change type. Adds and updates go through
// UpdateOrCreateMapObject and are shown at the end of the frame. Deletions either go straight to
// _frameDeleteList or wait in leaving_ while a death or arrival plays out.
static constexpr float kDeathTime = 3;

// Changes count only while the map is being entered or is in normal play, with the player outside
// his home and no battle report playing.
bool MapObjMgrMod::IgnoresChanges() {
  const int state = GameState::CurrentState();
  return (state != GameState::ENTERING_MAP && state != GameState::NORMAL) || GameState::HomeState() == EHomeState::InHome ||
         MapMainFix::Ask(Facade::BattleReportAOT::IsInPlayReport);
}

void MapObjMgrMod::OnSCMapObjChanged(const Msg& message) {
  if (!MapModMain::Inst().IsLoaded) return;
  const auto* change = MessageAs<SCMapObjChanged>(message);
  if (IgnoresChanges()) {
    // Notes that something was missed. Of the messages themselves just the last one about the own
    // castle is kept, each replacing the one before.
    missedChanges_ = true;
    // It may stand out of view by then, where nobody would ask for it.
    if (change && OwnCastle() && IdOf(change->MapObj()) == OwnCastle()->id) missedOwnCastle_ = message;
    return;
  }
  // The kept change is applied before the current one, so that the newer data wins. The exchange
  // empties the field before the nested call, which therefore finds nothing to replay and goes no
  // deeper.
  if (const Msg older = std::exchange(missedOwnCastle_, nullptr)) OnSCMapObjChanged(older);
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
  // A nonzero id proves that the header exists, so it is tested before the header is read.
  const bool isCastle = id && record.ObjHeader()->ObjType() == MapObjRule::Server_ObjectType_Castle && record.Castle();
  if (change.Reason() == eSMORT_CrossServerCreate && isCastle && record.Castle()->Playerid() == PlayerBaseDataMain::Inst().PlayerId)
    return;

  if (change.Reason() == eSMORT_Move) {
    // Has to be read before the update, which may create the object. It is true for a castle that
    // was not held or had no node.
    const bool unseen = !GetMapObj(id) || !GetMapObj(id)->node;
    auto* castle = dynamic_cast<MapCastle*>(UpdateOrCreateMapObject(record, _requestingSerialNum, RefreshListType::FrameEnd));
    if (castle && castle != OwnCastle()) MapMainFix::OnMapCityMoveGetNewPos(castle, unseen);
    return;
  }
  if (MapObjBase* obj = UpdateOrCreateMapObject(record, _requestingSerialNum, RefreshListType::FrameEnd))
    obj->InstanceId = InstanceObjMod::Inst().InstanceId;
}

void MapObjMgrMod::OnObjUpdated(const SCMapObjChanged& change) {
  MapObjBase* obj = GetMapObj(IdOf(change.MapObj()));
  // An update never creates an object. Nor may it touch one on its way out, because
  // UpdateOrCreateMapObject would take the id off the delete list and bring it back.
  if (!obj || std::ranges::count(_frameDeleteList, obj->id) || std::ranges::count(leaving_, obj->id)) return;
  if (change.Reason() == eSMORT_Addspeed) {
    // The player's own marches have a reply of their own for this; a rally is led by somebody else's.
    auto* march = dynamic_cast<MapCommonMarch*>(obj);
    if (obj->IsMy() && !(march && march->HMarchType() == HM_RALLY)) return;
    if (march) march->NeedCheckRoutePathDataSynPos = true;
  }
  UpdateOrCreateMapObject(*change.MapObj(), _requestingSerialNum, RefreshListType::FrameEnd);
}

void MapObjMgrMod::OnObjDeleted(const SCMapObjChanged& change) {
  const int64_t id = IdOf(change.MapObj());
  MapObjBase* obj = GetMapObj(id);
  auto* march = dynamic_cast<MapCommonMarch*>(obj);
  auto* monster = dynamic_cast<MapMonster*>(obj);
  switch (change.Reason()) {
    // Nothing is removed here: the castle is kept, and an add with the same reason brings its new
    // position.
    case eSMORT_Move:
      if (obj) MapMainFix::OnMapCityMoveBegin(dynamic_cast<MapCastle*>(obj), obj->Position());
      return;
    case eSMORT_Die:
      if (obj) Fall(*obj);
      return;
    // A monster falls as if killed. Anything else just stays for kDeathTime and then goes.
    case eSMORT_System: return monster ? Fall(*monster) : RemoveAfter(kDeathTime, id);
    // These two stay for a staged fight, and remove themselves after it.
    case eSMORT_PVEDie:
      if (monster) return monster->SetFakeBattleDeadInfo(monster->TimeToFall(), change.Reason());
      break;
    case eSMORT_RallyBatEnd:
      if (march) return march->SetFakeBattleDeadInfo(FightConst::PVEFakeBattleTime, change.Reason());
      break;
    case eSMORT_EscortReach:
      if (!PlayerMarchData::IsEscortInView(march)) break;
      // The player's own escort gets neither the animation nor a removal here.
      if (march->IsMy()) return;
      march->PlayScortArriveAnimation();
      return RemoveAfter(PlayerMarchData::kEscortArrivalTime, id);
    case eSMORT_Disappear_Delay:
      if (march && march->HMarchType() == HM_ALNCINVADER) return RemoveAfter(kDeathTime, id);
      break;
    default: break;
  }
  // Cases that end in break arrive here, and the object goes without delay. Those that return have
  // arranged their own end.
  _frameDeleteList.push_back(id);
}

void MapObjMgrMod::Fall(MapObjBase& obj) {
  StrategyCenter::Death(&obj, true, false, ::ECS::Zarn::EDeadAction::EffectAndAnimation);
  // Must come before RemoveIfLeaving below, which acts only on ids in leaving_. An object not
  // being shown then skips the three seconds and goes with the frame.
  RemoveAfter(kDeathTime, obj.id);
  auto* content = dynamic_cast<CommonContent*>(obj.baseContent);
  if (content) content->BaseResProxy->ReleaseLine();
  if (!dynamic_cast<MapSingle*>(&obj)) return;  // the player's own castle may stand again
  if (content) content->BaseResProxy->UIProxy->Free();
  obj.awaitsRefresh_ = false;  // that would show its plate again
  if (obj.ecsState != eObjECSState::Show) RemoveIfLeaving(obj.id);
}

// The entry in leaving_ is what entitles the timer to remove. If object 42 falls and a new record
// for 42 comes a second later, the entry is struck out, and the timer finds nothing and spares the
// newcomer.
void MapObjMgrMod::RemoveAfter(float seconds, int64_t id) {
  leaving_.push_back(id);
  lateRemovals_.After(seconds, [this, id] {
    if (std::erase(leaving_, id)) RemoveMapObj(id);
  });
}

void MapObjMgrMod::RemoveIfLeaving(int64_t id) {
  if (std::erase(leaving_, id)) _frameDeleteList.push_back(id);
}

}  // namespace SlgGame
