/*
 * Keeps a castle's gun level and owner: GunLevel passes a new level to Store with a bit of its
 * own, while OwnerId is a plain field that raises none.
 */
#pragma once
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

class MapCastleGunComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int64_t OwnerId = 0;
  int32_t GunLevel() const { return _gunLevel; }
  void GunLevel(int32_t level) { Store(_gunLevel, level, Bit::MapCastleGunLevelChanged); }
  void Clear() override {
    _gunLevel = 0;
    _dirty = 0;
  }

 private:
  int32_t _gunLevel = 0;
};

}  // namespace SlgGame
