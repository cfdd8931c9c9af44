/*
 * Matches replies to open view requests and decides when each request is complete. The manager
 * finds the request by the reply's number; a simple reply serves objects whose version still
 * matches from the registry and asks for full records of the others, and full replies store those
 * records and lower what is awaited. Both handlers end in CompleteIfAnswered, which hands a
 * finished request back to the pool through CompleteSerial. Calls into the registry can close a
 * request midway, so each handler keeps its number in a local and checks it afterwards.
 */
#include "worldmap/objects/sync/ViewportSerial.h"

#include <algorithm>

#include "host/base/Clock.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using host::Clock;

void ViewportSerial::Handle(const Message::SCRetSimpleMapData& msg) {
  auto& registry = MapObjMgrMod::Inst();
  ++_currentRecvSimpleMsgCount;
  _detailDataLoadingList.clear();
  // Copied before Bury runs: if this object is closed and reopened meanwhile, SerialNum already
  // holds the new number and a check against it would pass.
  const int32_t serial = SerialNum;
  for (const auto* listed : msg.SimpleMapObjsList()) registry.Bury(listed->ObjId());
  if (!StillServes(serial)) return;
  // Thousands of objects lie scattered in memory: found first, they can be asked for ahead of their turn.
  constexpr size_t kAhead = 8;
  // Static only to keep its capacity between calls; the pointers are refilled for each message.
  static std::vector<MapObjBase*> known;
  known.clear();
  for (const auto* listed : msg.SimpleMapObjsList()) known.push_back(registry.GetMapObj(listed->ObjId()));
  for (size_t next = 0; const auto* listed : msg.SimpleMapObjsList()) {
    // Here next is still this object's own index. With 20 objects, turns 0 to 11 prefetch numbers
    // 8 to 19 and the last eight turns prefetch nothing.
    if (const MapObjBase* soon = next + kAhead < known.size() ? known[next + kAhead] : nullptr) {
      __builtin_prefetch(soon);
      __builtin_prefetch(&soon->node);
      __builtin_prefetch(&soon->InstanceId);
    }
    const int64_t id = listed->ObjId();
    objects_.push_back(id);
    // The index must advance even for an unknown object, so it stands first in the condition;
    // otherwise known would fall out of step with the list.
    if (MapObjBase* obj = known[next++]; obj && !obj->ForceReqDetail()) {
      obj->InstanceId = msg.InstanceId();
      if (obj->version == listed->Version() && (ServerID == 0 || ServerID == obj->AscriptionServerID)) {
        registry.SerializeMapObject(obj, MapObjMgrMod::RefreshListType::None, SerialNum);
        continue;
      }
    }
    // An object asked for less than 3 s ago is not asked for again, but AwaitDetail below still
    // notes this serial for it.
    if (!_mgr.CheckDetailDataIsLoading(id)) {
      _detailDataLoadingList.push_back(id);
      _mgr.AddDetailLoadingInfo(id);
    }
    _mgr.AwaitDetail(id, SerialNum);
  }
  RecvSimpleTime = Clock::Coarse(Clock::RealTime());
  if (!_detailDataLoadingList.empty()) {
    State = EState::WaitingDetialData;
    // The whole list goes out as one request, so this rises by one however many ids it holds.
    ++awaitedDetails_;
    registry.ReqDetailObjData(_detailDataLoadingList, SerialNum);
  }
  areAllNamed_ = _currentRecvSimpleMsgCount >= msg.TotalMsgCnt();
  CompleteIfAnswered();
}

void ViewportSerial::Handle(const Message::SCRetFullMapData& msg) {
  auto& registry = MapObjMgrMod::Inst();
  const int32_t serial = SerialNum;
  for (const auto* record : msg.MapObjsList()) {
    const int64_t id = MapObjMgrMod::IdOf(record);
    // If request 7 also waits for a record that answers request 5, it is applied with 7.
    // RemoveDetailLoading erases that note, so it has to come after.
    registry.UpdateOrCreateMapObject(*record, _mgr.GetMaxObjSerialNum(id, serial), MapObjMgrMod::RefreshListType::Batch);
    if (!StillServes(serial)) return;
    _mgr.RemoveDetailLoading(id);
  }
  // A reply tells how many there are to its request, but not which one that is.
  awaitedDetails_ -= 1.0 / std::max(msg.TotalMsgCnt(), 1);
  RecvFullDataTime = Clock::Coarse(Clock::RealTime());
  CompleteIfAnswered();
}

bool ViewportSerial::StillServes(int32_t serial) const { return _mgr.GetSerial(serial) == this; }

void ViewportSerial::CompleteIfAnswered() {
  // A request answered in three parts loses 1/3 three times, which need not end at exactly zero.
  constexpr double kRounding = 1e-6;
  if (areAllNamed_ && awaitedDetails_ < kRounding) _mgr.CompleteSerial(SerialNum);
}

// SerialNum keeps its old value, but GetSerial searches only the open requests, so a pooled one is
// not found by it.
void ViewportSerial::Clear() {
  objects_.clear();
  State = EState::None;
  _currentRecvSimpleMsgCount = ServerID = 0;
  awaitedDetails_ = 0;
  areAllNamed_ = true;
}

ViewportSerial* ViewportSerialMgr::StartNewSerail(int32_t serial, int32_t lod, float x, float z, int64_t instanceId,
                                                  int32_t serverId) {
  // Growing a deque at its end leaves its elements in place, so the pointers in both lists stay
  // valid.
  if (_serialPool.empty()) _serialPool.push_back(&all_.emplace_back(*this));
  ViewportSerial* opened = _currentSerials.emplace_back(_serialPool.back());
  _serialPool.pop_back();
  opened->SerialNum = MaxRequestSerialNum = serial;
  opened->SerialLod = lod;
  opened->ViewPos = {x, z};
  opened->InstanceId = instanceId;
  opened->ServerID = serverId;
  opened->State = ViewportSerial::EState::WaitingSimpleData;
  opened->StartTime = Clock::Coarse(Clock::RealTime());
  return opened;
}

ViewportSerial* ViewportSerialMgr::GetSerial(int32_t serial) const {
  auto found = std::ranges::find(_currentSerials, serial, &ViewportSerial::SerialNum);
  return found == _currentSerials.end() ? nullptr : *found;
}

void ViewportSerialMgr::CompleteSerial(int32_t serial) {
  ViewportSerial* done = GetSerial(serial);
  if (!done) return VlkGame::D::Error("[ViewportSerialMgr.CompleteSerial] serial not found: {0}", serial);
  // Requests may finish out of order: when 8 completes before 7, this stays 8.
  MaxCompleteSerialNum = std::max(MaxCompleteSerialNum, serial);
  if (done->SerialLod == 2) MaxCompleteSerialNumInLod2 = std::max(MaxCompleteSerialNumInLod2, serial);
  std::erase(_currentSerials, done);
  done->Clear();
  _serialPool.push_back(done);
  // Comes last, when the request is already closed and pooled, so a listener that opens a new one
  // may be given this same object.
  OnSerialComplete(serial);
}

int32_t ViewportSerialMgr::GetMaxObjSerialNum(int64_t id, int32_t serial) const {
  auto awaited = _sharedDetailDataLoadingList.find(id);
  return awaited == _sharedDetailDataLoadingList.end() ? serial : std::max(serial, awaited->second.serial);
}

bool ViewportSerialMgr::CheckDetailDataIsLoading(int64_t id) const {
  auto asked = _sharedDetailDataLoadingList.find(id);
  // After 3 s the entry no longer holds back a new request, so an object whose record never came
  // is asked for again when it is next named.
  return asked != _sharedDetailDataLoadingList.end() && Clock::RealTime() - asked->second.askedAt < 3;
}

void ViewportSerialMgr::AddDetailLoadingInfo(int64_t id) { _sharedDetailDataLoadingList[id].askedAt = Clock::RealTime(); }

void ViewportSerialMgr::Handle(const Message::SCRetSimpleMapData& msg) {
  if (ViewportSerial* serial = GetSerial(msg.SerNum())) serial->Handle(msg);
}

void ViewportSerialMgr::Handle(const Message::SCRetFullMapData& msg) {
  if (ViewportSerial* serial = GetSerial(msg.SerNum())) serial->Handle(msg);
}

// Closes the open requests without raising OnSerialComplete and leaves the highest serial numbers
// as they are.
void ViewportSerialMgr::Clear() {
  for (ViewportSerial* serial : _currentSerials) {
    serial->Clear();
    _serialPool.push_back(serial);
  }
  _currentSerials.clear();
  _sharedDetailDataLoadingList.clear();
}

}  // namespace SlgGame
