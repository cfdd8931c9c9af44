/*
 * Takes an alliance's buildings, west of the player's home, through their states and leaves
 * pictures on the way. A cue asks for a state; the scene then waits until the map's own objects or
 * effects show it, or for a fixed time, and looks. The buildings are looked up by type after the
 * cue to join, and the cue to quit comes last.
 */
#include "sample/tour/objects/Scene.h"
#include "worldmap/objects/kinds/alliance/MapAllianceFlagContent.h"
#include "worldmap/objects/kinds/alliance/MapAllianceFortress.h"
#include "worldmap/objects/kinds/alliance/MapAllianceRes.h"
#include "worldmap/objects/kinds/alliance/MapAllianceTrap.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using host::Vec3;
using namespace SlgGame;

namespace {

// The one that the server made first.
template <class T>
T* First(sample::Tour& tour) {
  MapObjBase* first = nullptr;
  // The registry may give null for a type, which counts like an empty list. Of ids 7, 3 and 5, the
  // object with 3 remains.
  if (const auto* all = MapObjMgrMod::Inst().GetAllMapObjByType<T>())
    for (MapObjBase* obj : *all)
      if (!first || obj->id < first->id) first = obj;
  // Without such a building the stop ends here, so callers use the result without a test.
  tour.Check(first, "the friends have their buildings to the west");
  return static_cast<T*>(first);
}

}  // namespace

SCENE(14) {
  auto shows = [&](const std::string& name) { tour.Until(name + " shows", [&] { return !map.Seen(name).empty(); }, 5); };
  const Vec3 middle = map.kHome + Vec3(-42, 0, -4), above(0, 0, 1.5f);
  map.Cue("alliance.join");
  LookAt(map, middle, 80);
  tour.Picture("14-land");

  auto* flag = First<MapAllianceFlag>(tour);
  LookAt(map, flag->Position() + above, 32);
  // The picture waits until the flag's own content reports the phase, or it could still show the
  // one before. The pointer is taken once and serves up to the fire, so the flag has to stay the
  // same object.
  for (int phase : {1, 2, 3}) {
    map.Cue("flag.phase" + std::to_string(phase));
    tour.Until("the scaffold grows", [&] { return flag->Content()->ResProxy->BuildingPhase() == phase; }, 5);
    tour.Wait(0.3f);
    tour.Picture("14-phase" + std::to_string(phase));
  }
  map.Cue("flag.stand");
  LookAt(map, flag->Position() + Vec3(-6, 0, 2), 75);
  flag->EventHandler().Notify_Select(true, true);
  tour.Wait(0.3f);
  tour.Check(map.Seen("FlagArea").size() > 1, "the land of the flag shows, and that of its fortress");
  tour.Picture("14-territory");
  flag->EventHandler().Notify_Select(false, false);
  LookAt(map, flag->Position() + above, 32);
  map.Cue("flag.burn");
  shows("Eff_burn");
  tour.Wait(2);
  tour.Picture("14-burn");
  map.Cue("flag.stand");

  LookAt(map, First<MapAllianceRes>(tour)->Position() + Vec3(4, 0, 0), 42);
  map.Cue("field.work");
  shows("Eff_scene_nongchang_on");
  tour.Wait(1.5f);
  tour.Picture("14-fields");

  auto* trap = First<MapAllianceTrap>(tour);
  LookAt(map, trap->Position() + above, 32);
  tour.Picture("14-trap");
  map.Cue("trap.hold");
  shows("ecs_eff_dashijie_lightning");
  tour.Wait(1.5f);
  tour.Picture("14-trapped");
  map.Cue("trap.attack");
  tour.Wait(0.3f);
  tour.Picture("14-attack");
  map.Cue("trap.rage");
  tour.Wait(0.7f);
  // This isn't waited for: the lightning that held him must be gone within the 0.7 seconds since
  // the cue.
  tour.Check(map.Seen("ecs_eff_dashijie_lightning").empty(), "the ogre has broken his fetters");
  tour.Picture("14-rage");
  map.Cue("trap.rest");

  LookAt(map, middle, 93);
  tour.Picture("14-icons");
  LookAt(map, middle, 300);
  tour.Check(First<MapAllianceFortress>(tour)->IsLoadedAndVisible(), "a fortress is seen from afar");
  tour.Picture("14-afar");
  map.Cue("alliance.quit");
}
