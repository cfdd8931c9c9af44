/*
 * Passes each SCDoAction message to the map object it names. Start registers the handler and
 * Dispose takes it off again; in between, the handler looks the id up in MapObjMgrMod and calls
 * DoAction if the object is a MapSingle. An unknown id and an object of another kind are logged
 * separately, and the message is dropped.
 */
#include "worldmap/objects/sync/SCDoActionMod.h"

#include "facade/Wiring.h"
#include "messages/game/MsgDef.h"
#include "messages/game/map_sync.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using Message::MsgDef;

SCDoActionMod& SCDoActionMod::Inst() {
  static auto* inst = new SCDoActionMod;
  return *inst;
}

void SCDoActionMod::Start() { Facade::Message::Reg(MsgDef::SCDoAction, {this, &SCDoActionMod::OnSCDoAction}); }

void SCDoActionMod::Dispose() { Facade::Message::UnReg(MsgDef::SCDoAction, {this, &SCDoActionMod::OnSCDoAction}); }

void SCDoActionMod::OnSCDoAction(const Facade::Message::Object& message) {
  const auto* action = MessageAs<Message::SCDoAction>(message);
  if (!action) return;
  MapObjBase* obj = MapObjMgrMod::Inst().GetMapObj(action->ObjId());
  if (!obj) VlkGame::D::Error("SCDoActionMod::OnSCDoAction 找不到 id:{0} 的MapObjBase", action->ObjId());
  else if (auto* moving = dynamic_cast<MapSingle*>(obj)) moving->DoAction(*action);
  else VlkGame::D::Error("SCDoActionMod::OnSCDoAction 找不到 id:{0} 的MapObj 不是MapSingle", action->ObjId());
}

}  // namespace SlgGame
