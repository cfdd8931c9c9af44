/*
 * Holds the points of a march line together with the march, its type and its target. The setters
 * pass MarchLineDataChange to Store, but Path and ViewIdPos are filled directly and raise no bit
 * themselves.
 */
#pragma once
#include <vector>

#include "host/base/Math.h"
#include "messages/game/marches.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// The line that a march draws to its target.
class MapObjMarchLineComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  std::vector<host::Vec3> Path;
  std::vector<host::Vec3> ViewIdPos;  // the view cells that it crosses
  // An empty path gives the origin, so test Path first where that could be a real end.
  host::Vec3 MarchEndPoint() const { return Path.empty() ? host::Vec3(0) : Path.back(); }

  int64_t MarchObjId() const { return marchObjId_; }
  void MarchObjId(int64_t id) { Store(marchObjId_, id, Bit::MarchLineDataChange); }
  Message::HMarchType MarchType() const { return marchType_; }
  void MarchType(Message::HMarchType type) { Store(marchType_, type, Bit::MarchLineDataChange); }
  int64_t TargetObjId() const { return targetObjId_; }
  void TargetObjId(int64_t id) { Store(targetObjId_, id, Bit::MarchLineDataChange); }

  void Clear() override {
    Path.clear();
    ViewIdPos.clear();
    marchObjId_ = targetObjId_ = 0;
    marchType_ = {};
    // A change that was still waiting for a refresh is dropped.
    _dirty = 0;
  }

 private:
  int64_t marchObjId_ = 0, targetObjId_ = 0;
  Message::HMarchType marchType_{};
};

}  // namespace SlgGame
