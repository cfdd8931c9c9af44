/*
 * Spreads a castle's state word into one flag per state and keeps a short list of end times beside
 * it. SetState and SetStateTime are separate inputs: neither touches what the other holds, so a
 * flag can be up while GetStateEndTime still answers -1.
 */
#include "worldmap/objects/components/buildings/MapCastleStateComponent.h"

#include <algorithm>

#include "messages/game/basics.h"

namespace SlgGame {

using namespace Message;

bool MapCastleStateComponent::SetState(int32_t state) {
  if (state == _bitState) return false;
  Store(_bitState, state, Bit::StateChanged);
  // A state of 5 has bits 0 and 2 set, so has answers true for those two and false for bit 1.
  auto has = [state](CastleState bit) { return (state >> bit & 1) != 0; };
  IsSmoke = has(CastleSt_Smoke);
  IsFire = has(CastleSt_Fire);
  IsProtect = has(CastleSt_Protect);
  AntiScout = has(CastleSt_AntiScout);
  IsCrossServerProtect = has(CastleSt_CrossServerProtect);
  IsNucleared = has(CastleSt_Nuclear);
  IsHacked = has(CastleSt_Hacker);
  return true;
}

void MapCastleStateComponent::SetStateTime(List<DIntLongPair*> stateEndTimeList) {
  if (stateEndTimeList.empty()) return;
  // Times whose state the new list no longer names go first; the loop below then moves or adds the
  // rest.
  std::erase_if(_stateEndTimeDict, [&](const auto& known) {
    for (const DIntLongPair* entry : stateEndTimeList)
      if (entry->Left() == known.first) return false;
    return true;
  });
  for (const DIntLongPair* entry : stateEndTimeList) {
    auto known = std::ranges::find(_stateEndTimeDict, entry->Left(), &std::pair<int32_t, int64_t>::first);
    if (known == _stateEndTimeDict.end()) _stateEndTimeDict.emplace_back(entry->Left(), entry->Right());
    else Store(known->second, entry->Right(), Bit::StateChanged);
  }
}

int64_t MapCastleStateComponent::GetStateEndTime(CastleState state) const {
  for (auto [known, time] : _stateEndTimeDict)
    if (known == state) return time;
  return -1;
}

void MapCastleStateComponent::Clear() {
  _bitState = 0;
  _dirty = 0;
  _stateEndTimeDict.clear();
  IsSmoke = IsFire = IsProtect = AntiScout = IsNucleared = IsHacked = IsCrossServerProtect = IsLocalFire = false;
}

}  // namespace SlgGame
