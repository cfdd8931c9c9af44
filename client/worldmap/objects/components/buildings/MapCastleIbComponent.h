#pragma once
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// A castle's rank on the iron-blood map.
class MapCastleIbComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int32_t Rank() const { return _rank; }
  // The same rank again counts as a change too.
  void Rank(int32_t rank) {
    _rank = rank;
    _dirty |= Bit::MapCastleIbRankChanged;
  }
  void Clear() override {
    _rank = 0;
    _dirty = 0;
  }

 private:
  int32_t _rank = 0;
};

}  // namespace SlgGame
