/*
 * Visits two fixed places of the world and plays the events there: planting, growing, opening,
 * digging and falling drops. Cues start the changes, and pictures are timed from the moment an
 * effect appears or vanishes, not only from the cue.
 */
#include "sample/tour/objects/Scene.h"

using host::Vec3;
using SlgGame::eMapObjType;

SCENE(15) {
  constexpr Vec3 kFair{662, 105, 466}, kLakeford{660, 105, 488};
  auto seen = [&](const std::string& name) { return !map.Seen(name).empty(); };
  auto then = [&](const std::string& cue, const std::string& shown) {
    map.Cue(cue);
    tour.Until(shown + " shows", [&] { return seen(shown); }, 5);
  };

  LookAt(map, kFair + Vec3(-2, 0, 0), 62);
  // Asked before the first cue, so it holds for the state in which the scene begins.
  tour.Check(map.InView(eMapObjType::CityFlag).empty(), "strangers don't see a flag that is being planted");
  then("cityFlag.plant", "eff_cj_xzdzq11_qizi02");
  tour.Check(seen("MapWormTower1") && seen("MapWormVortex") && seen("MapArsenal") && seen("Eff_shield"),
             "tower, vortex and a protected arsenal stand");
  tour.Wait(1.5f);
  tour.Picture("15-events");
  then("worm.grow", "MapWormTower2");
  map.Cue("arsenal.open");
  // `then` waits for something to appear, so a disappearance needs its own wait. One Eff_shield
  // left in view is enough to hold it up.
  tour.Until("the arsenal's shield falls", [&] { return !seen("Eff_shield"); }, 5);
  tour.Wait(1);
  tour.Picture("15-changed");

  LookAt(map, kFair + Vec3(0, 0, -7), 36);
  then("bounty.find", "MapBountyChest");
  tour.Wait(2);
  map.Cue("bounty.dig");
  tour.Wait(0.5f);
  tour.Picture("15-digging");
  tour.Until("the box glitters", [&] { return seen("Eff_dashijie_baoxiangshanguang"); }, 5);
  tour.Wait(0.7f);
  tour.Picture("15-box");

  LookAt(map, kLakeford + Vec3(0, 0, -3), 60);
  then("drops.fly", "eff_lianmeng_trail(Clone)");
  tour.Wait(0.3f);
  tour.Picture("15-flight");
  // Exactly three: a fourth drop would let the time run out too.
  tour.Until("three drops lie there", [&] { return map.Seen("MapDuelDrop").size() == 3; }, 5);
  tour.Wait(1);
  tour.Picture("15-drops");
}
