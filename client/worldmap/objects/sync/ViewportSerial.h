#pragma once
// One request for what is in view, from its sending until all its replies have come:
//
//   1051 -> 1052 (ids and versions) -> 1053 for what is new or changed -> 1054 (full records) -> complete
//
// Several may be open at once.
#include <deque>
#include <vector>

#include "host/base/Action.h"
#include "host/base/Math.h"
#include "worldmap/scene/pools/IdMap.h"

namespace SlgGame {

class ViewportSerialMgr;
namespace Message {
class SCRetFullMapData;
class SCRetSimpleMapData;
}  // namespace Message

class ViewportSerial {
 public:
  enum class EState : int32_t { None, WaitingSimpleData, WaitingDetialData, Complete };

  explicit ViewportSerial(ViewportSerialMgr& mgr) : _mgr(mgr) {}

  int32_t SerialNum = 0, SerialLod = 0;
  int32_t ServerID = 0;  // 0: any
  int64_t InstanceId = 0;
  host::Vec2 ViewPos{0};
  EState State = EState::None;
  float StartTime = 0, RecvSimpleTime = 0, RecvFullDataTime = 0;

  // All that its simple replies have named.
  const std::vector<int64_t>& Objects() const { return objects_; }
  void Handle(const Message::SCRetSimpleMapData& msg);
  void Handle(const Message::SCRetFullMapData& msg);
  void Clear();

 private:
  void CompleteIfAnswered();
  // Whoever hears of a record may leave the map. Then this serves no request, or already one of the next map's.
  bool StillServes(int32_t serial) const;

  ViewportSerialMgr& _mgr;
  std::vector<int64_t> objects_;
  int32_t _currentRecvSimpleMsgCount = 0;
  double awaitedDetails_ = 0;  // requests for full records that are still to be answered, in part or whole
  bool areAllNamed_ = true;    // no part of the simple reply is still to come
  std::vector<int64_t> _detailDataLoadingList;
};

class ViewportSerialMgr {
 public:
  Action<int32_t> OnSerialComplete;
  int32_t MaxCompleteSerialNum = 0, MaxCompleteSerialNumInLod2 = 0, MaxRequestSerialNum = 0;

  ViewportSerial* StartNewSerail(int32_t serial, int32_t lod, float x, float z, int64_t instanceId, int32_t serverId);
  // Among the open ones.
  ViewportSerial* GetSerial(int32_t serial) const;
  ViewportSerial* LastSerial() const { return _currentSerials.empty() ? nullptr : _currentSerials.back(); }
  bool CurrentHaveSerial() const { return !_currentSerials.empty(); }
  void CompleteSerial(int32_t serial);
  // The newest that waits or waited for the object's full record, which comes for `serial`.
  int32_t GetMaxObjSerialNum(int64_t id, int32_t serial) const;

  // Whether its full record was asked for in the last 3 s.
  bool CheckDetailDataIsLoading(int64_t id) const;
  void AddDetailLoadingInfo(int64_t id);
  // It may complete before the record is there, since an older one has asked for that.
  void AwaitDetail(int64_t id, int32_t serial) { _sharedDetailDataLoadingList[id].serial = serial; }
  void RemoveDetailLoading(int64_t id) { _sharedDetailDataLoadingList.erase(id); }

  // Replies to one that isn't open are dropped.
  void Handle(const Message::SCRetSimpleMapData& msg);
  void Handle(const Message::SCRetFullMapData& msg);
  void Clear();

 private:
  struct Loading {
    double askedAt = 0;
    int32_t serial = 0;
  };

  std::deque<ViewportSerial> all_;
  std::vector<ViewportSerial*> _currentSerials, _serialPool;
  Velkin::BigSceneFx::IdMap<Loading> _sharedDetailDataLoadingList;
};

}  // namespace SlgGame
