#pragma once
#include <utility>
#include <vector>

#include "messages/game/map_objects.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// What a castle undergoes, and until when.
class MapCastleStateComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  bool IsSmoke = false, IsFire = false, IsProtect = false, AntiScout = false;
  bool IsNucleared = false, IsHacked = false, IsCrossServerProtect = false;
  bool IsLocalFire = false;  // the client's own: the server knows nothing of it

  // Bit n stands for CastleState n. Answers whether that is a change.
  bool SetState(int32_t state);
  int32_t GetState() const { return _bitState; }
  // An empty list keeps all. Only a time that moves counts as a change.
  void SetStateTime(Message::List<Message::DIntLongPair*> stateEndTimeList);
  int64_t GetStateEndTime(Message::CastleState state) const;  // -1 for none

  void Clear() override;

 private:
  int32_t _bitState = 0;
  std::vector<std::pair<int32_t, int64_t>> _stateEndTimeDict;
};

}  // namespace SlgGame
