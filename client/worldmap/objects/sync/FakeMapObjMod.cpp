/*
 * Keeps the marches that the server pushes, as a list or one change at a time. File passes a
 * record to CreateOrUpdateArmyEntity, which makes or updates the registry's object, and then notes
 * it by id in cacheMapObjDic. A march goes when the server removes it, when Update finds its
 * arrival time past, or on Clear. The registry can take an object back on its own, so an entry
 * counts only while the object still carries its id.
 */
#include "worldmap/objects/sync/FakeMapObjMod.h"

#include "engine/core/D.h"
#include "facade/Wiring.h"
#include "game/TimeMod.h"
#include "host/base/Numbers.h"
#include "messages/game/MsgDef.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

namespace {
using Message::MsgDef;
// Compared with the message's OpType, so the values 1, 2 and 3 are fixed by the protocol.
enum Operation { kAdd = 1, kRemove, kUpdate };

bool HasId(const Message::MapObject* record) {
  if (record && record->ObjHeader() && record->ObjHeader()->SimpleMapObj()) return true;
  VlkGame::D::Error("服务器消息 MapObject.ObjHeader 异常");
  return false;
}
}  // namespace

FakeMapObjMod& FakeMapObjMod::Inst() {
  static auto* inst = new FakeMapObjMod;
  return *inst;
}

void FakeMapObjMod::Wire(bool on) {
  const Wiring wire{on};
  wire(MsgDef::SCFakeMapObj, {this, &FakeMapObjMod::OnSCFakeMapObj});
  wire(MsgDef::SCFakeMapObjChg, {this, &FakeMapObjMod::OnSCFakeMapObjChg});
}

MapObjBase* FakeMapObjMod::Get(int64_t id) const {
  auto found = cacheMapObjDic.find(id);
  // The registry may have removed it, and given it to another.
  return found != cacheMapObjDic.end() && found->second->id == id ? found->second : nullptr;
}

MapSingle* FakeMapObjMod::CreateCommonMarch(int64_t objId, int32_t) {
  return MapObjMgrMod::Inst().CreateMapObj<MapCommonMarch>(objId);
}

// The result isn't in cacheMapObjDic yet; File puts it there.
MapObjBase* FakeMapObjMod::CreateOrUpdateArmyEntity(const Message::MapObject* mapObjMsg, bool, uint64_t) {
  if (!mapObjMsg || !HasId(mapObjMsg)) return nullptr;
  const int64_t id = MapObjMgrMod::IdOf(mapObjMsg);
  MapObjBase* obj = Get(id);
  if (!obj) {
    if (!mapObjMsg->HMarch() || !(obj = CreateCommonMarch(id, 0))) return nullptr;
    obj->DataSerialNum(MapObjMgrMod::kForever);
  }
  obj->LoadData(*mapObjMsg);
  obj->version = host::WrapAdd(obj->version, 1);
  if (obj->node <= 0) obj->CreateNode();
  obj->RefreshData(true);
  if (obj->id != id) return nullptr;  // who heard of it has removed it
  obj->ForceVisible(true);
  return obj;
}

void FakeMapObjMod::File(const Message::FakeMapObj* record) {
  if (MapObjBase* obj = CreateOrUpdateArmyEntity(record ? record->FakeObj() : nullptr)) cacheMapObjDic[obj->id] = obj;
}

// The id is taken by value: Clear passes the key of the very entry that is erased here.
void FakeMapObjMod::Remove(int64_t id) {
  MapObjMgrMod::Inst().RemoveMapObj(id);
  cacheMapObjDic.erase(id);
}

void FakeMapObjMod::OnSCFakeMapObj(const Facade::Message::Object& message) {
  const auto* msg = MessageAs<Message::SCFakeMapObj>(message);
  if (!msg || MapObjMgrMod::Inst().CheckMapMsgNeedCached(MsgDef::SCFakeMapObj, message)) return;
  for (const auto* record : msg->FakeMarchList()) File(record);
}

void FakeMapObjMod::OnSCFakeMapObjChg(const Facade::Message::Object& message) {
  const auto* msg = MessageAs<Message::SCFakeMapObjChg>(message);
  // It waits behind the list that it changes.
  if (!msg || MapObjMgrMod::Inst().CheckMapMsgNeedCached(MsgDef::SCFakeMapObjChg, message)) return;
  // An update of an unknown id creates the march, just as an add does.
  if (msg->OpType() == kAdd || msg->OpType() == kUpdate) return File(msg->OpFakeObj());
  const Message::MapObject* record = msg->OpFakeObj() ? msg->OpFakeObj()->FakeObj() : nullptr;
  if (msg->OpType() == kRemove && HasId(record)) Remove(MapObjMgrMod::IdOf(record));
}

void FakeMapObjMod::Update() {
  if (cacheMapObjDic.empty()) return;
  const int64_t now = TimeMod::Inst().GetServerTimeMS();
  // Stale entries go first, or the loop below would read the arrival time of an object that now
  // serves another id.
  std::erase_if(cacheMapObjDic, [](const auto& entry) { return entry.second->id != entry.first; });
  // Ids are collected first, because Remove erases from the map being walked. A march that arrives
  // at exactly this millisecond stays until the next update.
  for (const auto& [id, obj] : cacheMapObjDic)
    if (auto* march = dynamic_cast<MapCommonMarch*>(obj); march && march->ReachTimeMS() < now) deleteObjSet.push_back(id);
  for (int64_t id : deleteObjSet) Remove(id);
  deleteObjSet.clear();
}

// Starts from begin() each time, since Remove invalidates the iterator to the entry it erases.
void FakeMapObjMod::Clear(int) {
  while (!cacheMapObjDic.empty()) Remove(cacheMapObjDic.begin()->first);
}

}  // namespace SlgGame
