/*
 * Keeps an object's level and raises LevelChanged when Store takes a new one; Clear resets the
 * level and the pending bits.
 */
#pragma once
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

class MapObjLevelComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int32_t Level() const { return level_; }
  void Level(int32_t level) { Store(level_, level, Bit::LevelChanged); }
  void Clear() override {
    level_ = 0;
    _dirty = 0;
  }

 private:
  int32_t level_ = 0;
};

}  // namespace SlgGame
