/*
 * Keeps a table of numbered scenes and plays them in the order of their numbers, each from the
 * same view of the castle.
 */
#include <cstdlib>

#include "host/base/Text.h"
#include "sample/tour/objects/Scene.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"

namespace sample {

// Made on the first call, so the table is ready even for a caller that runs before main.
std::map<int, Scene>& Scenes() {
  static std::map<int, Scene> scenes;
  return scenes;
}

void LookAt(OnTheMap& map, const host::Vec3& place, float distance) {
  map.Camera().ResetPos(place, distance);
  map.Settle();
}

}  // namespace sample

STOP(objects, "what happens on the map: castles, marches, mines, monsters and the buildings of alliances") {
  sample::OnTheMap map(tour);
  map.Enter();
  Velkin::BigSceneFx::TimeOfDayMgr::Inst().SetAmbient("Summer");  // the scenes outlast a day
  const char* only = std::getenv("SCENES");
  for (auto [number, play] : sample::Scenes()) {
    // With SCENES set to "3,12" only the scenes 3 and 12 are played; without it, all are.
    if (only && !std::ranges::count(host::Split(only, ","), std::to_string(number))) continue;
    LookAt(map, map.kHome, 45);
    play(tour, map);
  }
}
