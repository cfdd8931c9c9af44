#pragma once
// The camera goes with a march until that is gone or, if it is a stranger's, arrives, or until the player looks elsewhere.
#include "host/base/Action.h"

namespace SlgGame {
class IObjEventData;
class MapSingle;
}  // namespace SlgGame

namespace SlgGame::Hotfix {

class Following : public host::Tracked {
 public:
  static Following& Inst();

  void Begin(MapSingle& march);
  void End();
  const MapSingle* March() const { return march_; }

  void Wire(bool on);

 private:
  bool Dragged();
  void Changed(IObjEventData& event);
  void Near(int32_t, int64_t, int32_t layer, int64_t id);
  void Far(int32_t, int64_t watcher, int32_t layer, int64_t id);

  MapSingle* march_ = nullptr;
  int arrivals_ = 0;
};

}  // namespace SlgGame::Hotfix
