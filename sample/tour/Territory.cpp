/*
 * Plays the war for a city on one map, then looks at its lands, at a rival's and at the royal
 * city. Cue sets off the events, look moves the camera and waits until the map has settled, and
 * most checks ask whether objects of a given name are seen. The cues build on each other: the
 * flags and the owner of the point are checked after the capture that ends the loop.
 */
#include "host/draw/Renderer.h"
#include "sample/tour/frame/OnTheMap.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/cities/StrongholdMgrMod.h"
#include "worldmap/objects/cities/points/MapAlncRes.h"

using namespace SlgGame;
using host::TouchPhase;
using host::Vec3;

STOP(territory, "a famous city is fought over and taken; lands, borders and banners; the royal city") {
  sample::OnTheMap map(tour);
  auto look = [&](Vec3 place, float distance) {
    map.Camera().ResetPos(place, distance);
    map.Settle();
  };
  auto sees = [&](const char* name) { return !map.Seen(name).empty(); };
  constexpr Vec3 kLakeford{660, 105, 488}, kPoint{703, 105, 478};
  map.Enter();

  // The march is aimed from the castle, and the view moves on while the finger is down.
  tour.Tap(tour.PointOf(map.kHome + Vec3(0, 0.5f, 0)));
  tour.Wait(0.5f);
  tour.Finger(TouchPhase::Began, tour.PointOf(map.kHome + Vec3(0, 0.5f, 0)));
  look(kLakeford, 42);
  // Projected only after the camera has moved, as the same place had another point on the screen
  // before.
  const host::Vec2 gate = tour.PointOf(kLakeford + Vec3(0, 0.8f, -3.8f));
  tour.Finger(TouchPhase::Moved, gate + 3.0f);
  tour.Finger(TouchPhase::Moved, gate);
  tour.Wait(0.4f);
  tour.Check(sees("ep_public_anniu_loop"), "the gate shows that a march is aimed at it");
  tour.Picture("aimed");
  // The finger leaves the gate before it lifts, so the aim isn't let go on it and the tap that
  // follows can open the gate's own panel.
  tour.Finger(TouchPhase::Moved, gate + 250.0f);
  tour.Finger(TouchPhase::Ended, gate + 250.0f);
  tour.Tap(gate);
  tour.UntilShown("The gate of Lakeford");
  tour.UntilShown("Land of Lakeford");
  tour.Tap(gate + 250.0f);

  // The bubble must stand under protection and after the capture, and be absent in the three
  // phases between.
  for (auto [cue, bubble] :
       {std::pair("protect", true), {"contest", false}, {"battle", false}, {"calm", false}, {"capture", true}}) {
    map.Cue(std::string("city.") + cue);
    tour.Wait(1);
    tour.Check(sees("eff_mc_baohuzhao") == bubble, std::string("the bubble suits the war: ") + cue);
    if (cue != std::string("calm")) tour.Picture(cue);
  }

  look(kPoint + Vec3(-2, 0, 3), 62);
  tour.Picture("flag");
  tour.Until("the alliance has planted its flags", [&] { return map.Seen("LandFlag").size() == 4; });
  tour.Check(static_cast<MapAlncRes*>(StrongholdMgrMod::Inst().GetObject(2'300'001))->AlncID == 1,
             "the point has gone with its city");
  tour.Tap(tour.PointOf(kPoint + Vec3(0.5f, 0.5f, 0.5f)));
  tour.Wait(0.5f);
  tour.Picture("border");
  tour.Tap(tour.Middle() - 250.0f);
  look({611, 105, 460}, 80);
  tour.UntilShown("Land of Highmoor");
  tour.Picture("rivals");
  tour.Tap(tour.PointOf({613.4f, 106.5f, 450.5f}));
  tour.UntilShown("448: Highmoor");

  look({650, 105, 470}, 80);
  map.WheelTo(135);
  tour.Picture("far");
  map.WheelTo(380);
  // Both parts are needed: an object can be there with its renderer switched off. The first also
  // keeps the index off an empty list.
  auto landmarkShows = [&] { return sees("Landmark") && map.Seen("Landmark")[0]->GetComponent<host::Renderer>()->Enabled(); };
  tour.Check(landmarkShows(), "the landmark shows from afar");
  tour.Picture("minimap");
  map.WheelTo(500);
  tour.Check(!landmarkShows(), "but not at the last level");

  look({781, 105, 514}, 60);
  map.Cue("royal.war");
  map.Cue("royal.fire");
  tour.Wait(1.1f);
  map.Cue("royal.fire");
  tour.Wait(0.25f);
  tour.Picture("royal");
}
