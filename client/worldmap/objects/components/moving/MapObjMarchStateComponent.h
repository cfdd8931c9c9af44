#pragma once
#include "game/MapObjRule.h"
#include "messages/game/marches.h"
#include "worldmap/objects/constants/MapObjConst.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// What a moving object is doing, and what it did before. Armies have a set of MapObjConst's MSB_ bits, monsters one
// MonsterStat_ in its place, and hero marches an HMarchState.
class MapObjMarchStateComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int64_t MarchBitState() const { return state_; }
  void MarchBitState(int64_t state);
  int64_t LastMarchState() const { return lastState_; }  // before the last change
  void LastMarchState(int64_t state) { lastState_ = state; }
  int64_t LastSyncMarchState() const { return lastSyncState_; }  // before the last record, changed or not
  bool MarchStateDirty() const { return stateDirty_; }
  // The same with `isEqu`, else any bit in common.
  bool IsState(int64_t state, bool isEqu = false) const { return Matches(state_, state, isEqu); }
  bool IsLastMarchState(int64_t state, bool isEqu = false) const { return Matches(lastState_, state, isEqu); }
  bool IsLastSyncState(int64_t state, bool isEqu = false) const { return Matches(lastSyncState_, state, isEqu); }
  int64_t SyncStateTime() const { return syncStateTime_; }
  void SyncStateTime(int64_t time) { Store(syncStateTime_, time, Bit::StateChanged); }

  Message::HMarchState HMarchState() const { return hState_; }
  void HMarchState(Message::HMarchState state);
  Message::HMarchState HLastMarchState() const { return hLastState_; }
  void HLastMarchState(Message::HMarchState state) { hLastState_ = state; }
  bool HMarchStateDirty() const { return hStateDirty_; }
  bool IsInRetreatState() const { return retreating_; }
  void IsInRetreatState(bool retreating) { Store(retreating_, retreating, Bit::StateChanged); }

  static bool IsMovingState(eMapObjType objType, int64_t marchState);
  static bool IsMovingState(eMapObjType /*objType*/, Message::HMarchState marchState);
  bool IsCurrentMovingState() const { return IsMovingState(eMapObjType::Invalid, hState_); }
  bool IsMovingStateChanged() const;  // it has just set off or halted

  void Clear() override;
  void OnRefreshEvent(uint64_t& mask) override;

 private:
  static bool Matches(int64_t held, int64_t state, bool isEqu) { return isEqu ? held == state : (held & state) != 0; }

  int64_t state_ = 0, lastState_ = 0, lastSyncState_ = 0, syncStateTime_ = 0;
  Message::HMarchState hState_{}, hLastState_{};
  bool stateDirty_ = false, hStateDirty_ = false, movingChanged_ = false, retreating_ = false;
};

}  // namespace SlgGame
