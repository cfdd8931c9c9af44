/*
 * Holds the state, type and stay time of a reward, and each setter passes RewardChange to Store.
 */
#pragma once
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

class MapRewardBasicesComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int32_t RewardState() const { return _rewardState; }
  void RewardState(int32_t state) { Store(_rewardState, state, Bit::RewardChange); }
  int32_t RewardType() const { return _rewardType; }
  void RewardType(int32_t type) { Store(_rewardType, type, Bit::RewardChange); }
  int64_t StopStayTime() const { return _stopStayTime; }
  void StopStayTime(int64_t time) { Store(_stopStayTime, time, Bit::RewardChange); }
  void Clear() override {
    _rewardState = _rewardType = 0;
    _stopStayTime = 0;
    // Clear writes the fields without Store and drops the pending bits, so neither the reset nor
    // an unreported earlier change raises RewardChange.
    _dirty = 0;
  }

 private:
  int32_t _rewardState = 0, _rewardType = 0;
  int64_t _stopStayTime = 0;
};

}  // namespace SlgGame
