#pragma once
// The field of the sample's crowded world (sample/server/game/scripts/Throng.cpp).
#include "sample/tour/frame/OnTheMap.h"

namespace bench {

constexpr host::Vec3 kField{500, 105, 500};
constexpr float kDistance = 84;  // about the farthest from which soldiers and battles show

// Looks at it, and waits until all things have nodes and soldiers, and the last battle has begun.
inline void Gather(sample::Tour& tour, const std::string& cue) {
  sample::OnTheMap map(tour);
  map.Camera().ResetPos(kField, kDistance);
  map.Settle();
  map.Cue(cue);
  tour.Wait(25);
}

}  // namespace bench
