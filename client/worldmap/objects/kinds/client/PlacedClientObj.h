#pragma once
#include "worldmap/objects/model/ObjectDataBase.h"

namespace SlgGame {

// An object that is no more than its place.
template <class Base>
class PlacedClientObj : public Base {
 public:
  host::Vec3 Position() const override { return _position; }
  void SetPosition(float x, float y, float z) { _position = {x, y, z}; }

 protected:
  host::Vec3 _position{0};
};

}  // namespace SlgGame
