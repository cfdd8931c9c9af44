/*
 * Plays one stop of the tour on the world map as a single sequence, in which most steps start from
 * the view that the step before has left. It goes from the loading bar through taps, zooms,
 * flights and drags to the search for a castle site and the spring at the map's edge. What
 * happened is read from the texts on the screen, from the objects the map finds by name or type,
 * and from the camera's position. Settle stands before each comparison that needs a camera at
 * rest.
 */
#include "render/quality/ShaderMod.h"
#include "sample/tour/frame/OnTheMap.h"

using host::TouchPhase;
using host::Vec2;
using host::Vec3;
using sample::OnTheMap;

STOP(map, "the world map: loading, dragging, zooming, tapping, flying, a site for the castle") {
  OnTheMap map(tour);
  const Vec2 middle(640, 360);
  auto looksAt = [&](Vec3 place) { return glm::distance(map.Camera().ViewPos(), place) < 1; };

  // Left alone, the game enters the recommended world.
  tour.Until("a bar shows", [&] { return tour.Node(map.kScreen, "Loading/Bar"); }, 60);
  tour.Picture("loading");
  map.UntilItStands();
  tour.Check(looksAt(map.kHome) && !map.Seen("MapCastle").empty(), "the map begins at the player's castle");
  tour.Check(host::GameObject::Find("/HMapRegionMesh(Clone)"), "the lands' colours lie thin on the ground from the first");

  // Which compiles one list that isn't, if there is one.
  auto& shaders = SlgGame::ShaderMod::Inst();
  tour.Check(shaders.WarmUp(0, 0) == shaders.GetTotalWarmUpCount(0), "its shaders were compiled while it loaded");

  tour.Tap(middle);
  tour.UntilShown("At 685, 432: your castle");
  tour.Tap(middle + Vec2(0, 200));

  map.WheelTo(16);
  tour.Picture("15");
  map.WheelTo(76);
  tour.Check(map.Seen("MapMine").size() > 2, "mines lie around the castle");
  tour.Picture("80");

  map.WheelTo(380);
  tour.Check(map.InView(SlgGame::eMapObjType::Castle).size() > 30, "castles show from far");
  tour.Tap(tour.PointOf(map.kHome));
  tour.UntilShown("At 685, 432: your castle");  // by its icon
  tour.Picture("400");

  map.See("Mountains");
  // Half a second lets the first flight get under way, so that the second order meets a camera in
  // motion.
  tour.Wait(0.5f);
  map.See("Coast");
  tour.UntilShown("Arrived at the coast");
  map.Settle();
  tour.Check(looksAt({618, 105, 356}) && std::abs(map.Camera().ViewDist() - 80) < 1, "the second order cancels the first");
  tour.Picture("coast");

  tour.Finger(TouchPhase::Began, {600, 560});
  for (float y = 550; y >= 500; y -= 10) tour.Finger(TouchPhase::Moved, {600, y});  // past the drag threshold
  // Picked only now, with the finger at y 500 and the drag begun. After 24 more moves, from 490
  // down to 260, this same piece of ground must lie under the finger.
  Vec3 held = map.GroundUnder({600, 500});
  for (float y = 490; y >= 260; y -= 10) tour.Finger(TouchPhase::Moved, {600, y});
  tour.Check(glm::distance(map.GroundUnder({600, 260}), held) < 0.2f, "the ground stays under the finger");
  tour.Finger(TouchPhase::Ended, {600, 260});
  // Read right after the finger lifts, so that whatever z gains from here on comes from the glide
  // alone.
  float letGo = map.Camera().ViewPos().z;
  map.Settle();
  tour.Check(map.Camera().ViewPos().z > letGo + 0.5f, "the ground glides on");
  // How far one swipe carries is left open: the loop swipes until z reaches 505, and the check
  // fails if 20 swipes weren't enough.
  for (int swipes = 0; map.Camera().ViewPos().z < 505; ++swipes) {
    tour.Check(swipes < 20, "swipes lead to the mountains");
    tour.Drag({700, 560}, {620, 200}, 0.4f);
    tour.Wait(0.4f);
  }
  map.Settle();
  tour.Picture("mountains");

  tour.TapText("Home");
  tour.UntilShown("Welcome home");

  tour.TapText("Find a site");
  tour.Tap(middle);
  tour.UntilShown("Your castle stands there");
  // The taps at fixed screen points below hit the river's far side and the lake only from this
  // distance, with the view where it is now.
  map.WheelTo(200);
  tour.Tap(tour.PointOf(Vec3(718, 105, 448)));
  tour.UntilShown("No castle can stand there");
  tour.Tap({1100, 340});
  tour.UntilShown("No way leads there");  // beyond the river
  tour.Tap({850, 600});                   // behind the lake
  tour.UntilShown("A good site");
  tour.Check(!tour.Shows("straight"), "the way leads round the water");
  tour.Wait(0.5f);
  tour.Picture("move-castle");
  tour.TapText("Find a site");
  tour.Check(map.Seen("CastleColliderRing").empty(), "no frame is left around a city that came into view meanwhile");

  // The view starts at x 4, close to the edge at 0, so that one drag of 700 pixels pulls it past.
  // After Settle a hair below 0 is still accepted, for rounding.
  map.Camera().ResetPos({4, 105, 700}, 80);
  tour.Drag({300, 360}, {1000, 360});
  tour.Check(map.Camera().ViewPos().x < 0, "the view can be pulled beyond the edge");
  map.Settle();
  tour.Check(map.Camera().ViewPos().x > -0.01f, "and springs back");
}
