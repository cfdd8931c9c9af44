#pragma once
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// What tower and vortex of the worm activity have in common: the activity, and one time.
class WormInfoComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int32_t ActID() const { return actID; }
  void ActID(int32_t id) { Store(actID, id, kChanged); }
  // The next object reports a change, whatever its record says.
  void Clear() override {
    actID = 0;
    time_ = 0;
    _dirty = kChanged;
  }

 protected:
  static constexpr uint64_t kChanged = Bit::MapWormInfoInfoChanged;
  int32_t actID = -1;
  int64_t time_ = -1;
};

class MapObjectWormTowerInfoComponent : public WormInfoComponent {
 public:
  using WormInfoComponent::WormInfoComponent;
  int64_t NextMarchSec() const { return time_; }
  void NextMarchSec(int64_t time) { Store(time_, time, kChanged); }
};

class MapObjectWormVortexInfoComponent : public WormInfoComponent {
 public:
  using WormInfoComponent::WormInfoComponent;
  int64_t VortexEndTick() const { return time_; }
  void VortexEndTick(int64_t time) { Store(time_, time, kChanged); }
};

}  // namespace SlgGame
