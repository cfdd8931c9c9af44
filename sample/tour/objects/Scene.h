#pragma once
// The stop `objects` plays its scenes by their numbers, one after another on the same map. Each is a few lines in this folder:
//
//   SCENE(9) { LookAt(map, {685, 105, 415}, 45); map.Cue("castle.burn"); tour.Picture("9-fire"); }
//
// Each begins with the camera at home. SCENES=9,11 in the environment plays only those.
#include <map>

#include "sample/tour/frame/OnTheMap.h"

namespace sample {

using Scene = void (*)(Tour&, OnTheMap&);
std::map<int, Scene>& Scenes();

// Puts the camera there, and waits for what it sees.
void LookAt(OnTheMap& map, const host::Vec3& place, float distance);

}  // namespace sample

#define SCENE(number)                                                                                         \
  static void Scene##number(sample::Tour&, sample::OnTheMap&);                                                \
  [[maybe_unused]] static const bool listed##number = sample::Scenes().emplace(number, Scene##number).second; \
  static void Scene##number([[maybe_unused]] sample::Tour& tour, [[maybe_unused]] sample::OnTheMap& map)
