#pragma once
#include <memory>

#include "worldmap/objects/model/MapObjBase.h"

namespace SlgGame {

// What the registry must know of a class to pool it.
struct MapObjClass {
  size_t index;
  std::unique_ptr<MapObjBase> (*make)();

  template <class T>
  static MapObjClass Of() {
    return {ClassIndex<MapObjBase, T>(), []() -> std::unique_ptr<MapObjBase> { return std::make_unique<T>(); }};
  }
};

}  // namespace SlgGame
