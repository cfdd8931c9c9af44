/*
 * Keeps the current and earlier state of a moving object and finds out when it sets off or halts.
 * The setters raise dirty flags, and OnRefreshEvent compares the old bit state with the new, adds
 * RoutePathChanged to the mask and lowers the flags.
 */
#include "worldmap/objects/components/moving/MapObjMarchStateComponent.h"

#include "worldmap/objects/model/ObjectDataBase.h"

namespace SlgGame {

void MapObjMarchStateComponent::MarchBitState(int64_t state) {
  // Taken before Store and even without a change: after 1, 2, 2 the last sync state is 2, but
  // lastState_ is still 1.
  lastSyncState_ = state_;
  if (Store(state_, state, Bit::StateChanged)) {
    lastState_ = lastSyncState_;
    stateDirty_ = true;
  }
}

void MapObjMarchStateComponent::HMarchState(Message::HMarchState state) {
  auto before = hState_;
  if (Store(hState_, state, Bit::StateChanged)) {
    hLastState_ = before;
    hStateDirty_ = true;
  }
}

bool MapObjMarchStateComponent::IsMovingState(eMapObjType objType, int64_t marchState) {
  using C = MapObjConst;
  if (objType == eMapObjType::Monster)
    return marchState == C::MonsterStat_Walking || marchState == C::MonsterStat_MoveFighting ||
           marchState == C::MonsterStat_FightingPursued;
  // Going does not count together with TransportStay; Gluing counts with or without either.
  return (marchState & (C::MSB_Going | C::MSB_TransportStay)) == C::MSB_Going || (marchState & C::MSB_Gluing);
}

bool MapObjMarchStateComponent::IsMovingState(eMapObjType, Message::HMarchState marchState) {
  using enum Message::HMarchState;
  return marchState == HS_MOVING || marchState == HS_BACKING || marchState == HS_RALLY_GOING;
}

bool MapObjMarchStateComponent::IsMovingStateChanged() const {
  // Between refreshes this answers with what the last refresh found.
  if (!stateDirty_) return movingChanged_;
  return IsMovingState(Owner->ObjType(), lastState_) != IsMovingState(Owner->ObjType(), state_);
}

void MapObjMarchStateComponent::Clear() {
  state_ = lastState_ = lastSyncState_ = syncStateTime_ = 0;
  hState_ = hLastState_ = {};
  stateDirty_ = hStateDirty_ = movingChanged_ = retreating_ = false;
  _dirty = 0;
}

void MapObjMarchStateComponent::OnRefreshEvent(uint64_t& mask) {
  // Must run before stateDirty_ is lowered, or the comparison is skipped.
  movingChanged_ = stateDirty_ && IsMovingStateChanged();
  if (movingChanged_) mask |= Bit::RoutePathChanged;
  stateDirty_ = hStateDirty_ = false;
  IMapObjDataComponent::OnRefreshEvent(mask);
}

}  // namespace SlgGame
