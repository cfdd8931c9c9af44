#pragma once
#include "render/camera/CameraMgr.h"
#include "worldmap/view/ViewMath.h"

namespace Velkin::BigSceneFx {

// The world map lies in x and z; the inner city stands upright in x and y. Ask anew each time: the game switches.
struct GroundAxes {
  int flat;    // the coordinate that a drag leaves alone
  int second;  // the one it moves beside x

  static bool InnerCity() { return SlgGame::CameraMgr::IsInnerCityCamera(); }
  static GroundAxes Now() { return InnerCity() ? GroundAxes{2, 1} : GroundAxes{1, 2}; }
  static host::Plane PlaneAt(float flat) { return InnerCity() ? host::Plane{{0, 0, -1}, flat} : host::Plane{{0, 1, 0}, -flat}; }
};

}  // namespace Velkin::BigSceneFx
