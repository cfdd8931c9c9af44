/*
 * Holds the load figures and place of a gathering march. The three load setters hand Store the
 * CollectionChanged bit, while writes to the public fields and SetPos raise no bit, so whoever
 * needs to hear of those must be told in another way.
 */
#pragma once
#include "host/base/Math.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace Message {
class Vector2Msg;
}

// What a march gathers, and where.
class MapObjCollectionComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  float Speed = 0;
  int32_t CurCollect = 0, LeftCollect = 0, MineResTabId = 0;
  int64_t TakeLoadTimer = 0;  // the server's milliseconds

  int32_t TotalLoad() const { return _totalLoad; }
  void TotalLoad(int32_t load) { Store(_totalLoad, load, Bit::CollectionChanged); }
  int32_t TakeLoad() const { return _takeLoad; }
  void TakeLoad(int32_t load) { Store(_takeLoad, load, Bit::CollectionChanged); }
  int32_t SyncTime() const { return _syncTime; }
  void SyncTime(int32_t time) { Store(_syncTime, time, Bit::CollectionChanged); }
  const host::Vec3& Position() const { return _position; }
  void SetPos(const Message::Vector2Msg& msgPos);

  void Clear() override;

 private:
  // The last two are the message's raw coordinates, which SetPos compares before it converts.
  int32_t _totalLoad = 0, _takeLoad = 0, _syncTime = 0, _lastPosX = 0, _lastPosY = 0;
  host::Vec3 _position{0};
};

}  // namespace SlgGame
