/*
 * Keeps one time for an object; the setter marks a change through Store, while Clear also drops
 * the pending marks, so a reset leaves none.
 */
#pragma once
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// Until when an object is protected.
class MapObjOccupationInfoComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int64_t OpenTime() const { return openTime_; }
  void OpenTime(int64_t time) { Store(openTime_, time, Bit::ProtectTimeChange); }
  void Clear() override {
    openTime_ = 0;
    _dirty = 0;
  }

 private:
  int64_t openTime_ = 0;
};

}  // namespace SlgGame
