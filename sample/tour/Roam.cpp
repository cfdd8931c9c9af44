/*
 * Walks through the world map and back out of it several times, looking for things that a change
 * of place leaves behind: a camera that still follows, orders over the town, a show-case under the
 * world. A first picture and a count of scene nodes are taken on entering, and later returns are
 * measured against them. Therefore the comparisons need the same window and the same view as at
 * the start.
 */
#include "app/GameMain.h"
#include "game/GameState.h"
#include "sample/tour/frame/OnTheMap.h"
#include "worldmap/scene/nodes/NodeHelper.h"

using host::Vec3;
using Velkin::BigSceneFx::CameraControlMode;
using Velkin::BigSceneFx::NodeHelper;

STOP(roam, "on the map: following a march, other cameras, the town, leaving and coming back, a restart") {
  sample::OnTheMap map(tour);
  map.Enter();
  host::Picture first = tour.Picture("first");
  int nodes = NodeHelper::NodeCount();
  // Compares the green of each pixel with the first picture. At 1280 x 720 more than 829,440 of
  // 921,600 pixels must differ by less than 12, which leaves room for things that move. Both
  // pictures must have the same size, as one index runs through both.
  auto checkItLooksAsItDid = [&](const std::string& name) {
    host::Picture now = tour.Picture(name);
    size_t alike = 0;
    for (size_t i = 0; i < first.pixels.size(); ++i) alike += std::abs(first.pixels[i].g - now.pixels[i].g) < 12;
    tour.Check(alike > first.pixels.size() * 9 / 10, name + " the map looks as it did");
    tour.Check(std::abs(NodeHelper::NodeCount() - nodes) < 20, name + " it has as many nodes");
  };

  map.WheelTo(15);
  tour.UntilShown("Before you: your castle");
  map.WheelTo(70);

  SlgGame::MapObjBase* march = nullptr;
  // The first round drags the map away from the march. The second leaves the camera on it and
  // breaks off, so that the arrival can be seen.
  for (bool dragAway : {true, false}) {
    tour.Until(
        "a stranger's march passes in the open",
        [&] {
          auto marches = map.InView(SlgGame::eMapObjType::March);
          std::erase_if(marches, [](auto* one) { return one->IsMy(); });
          // Without a march the place is home itself, which fails the distance below, and the
          // waiting goes on. Otherwise the march is kept for the tap that follows.
          Vec3 at = marches.empty() ? map.kHome : (march = marches[0])->Position();
          // Far enough from the castle and near enough to the middle that the tap should meet the
          // march.
          return glm::distance(at, map.kHome) > 5 && glm::distance(tour.PointOf(at), tour.Middle()) < 220;
        },
        90);
    tour.Tap(tour.PointOf(march->Position()));
    tour.Wait(1.5f);
    const Vec3 followed = map.Camera().ViewPos();
    tour.Check(glm::distance(followed, march->Position()) < 1, "the camera follows the march");
    if (!dragAway) break;
    tour.Drag(tour.Middle(), tour.Middle() + glm::vec2(100, 0));
    tour.Wait(1);
    // Dragging to the right shifts the view to the left, so x must fall.
    tour.Check(map.Camera().ViewPos().x < followed.x - 1, "who drags the map away lets it go");
  }
  tour.UntilShown("The march has arrived");
  tour.Wait(2);
  tour.Picture("arrival");

  tour.TapText("Home");
  tour.UntilShown("Welcome home");
  for (auto [order, mode] : {std::pair{"Fly-over", CameraControlMode::Path},
                             {"Tower view", CameraControlMode::Timeline},
                             {"Orbit", CameraControlMode::CameraRig}}) {
    // Taken anew for each sight, since the camera must come back to this very place.
    Vec3 before = map.Scene().CameraTransform()->Position();
    map.See(order);
    tour.Wait(2);
    tour.Check(map.Camera().CurrentMode() == mode && glm::distance(map.Scene().CameraTransform()->Position(), before) > 3,
               order + std::string(" moves the camera"));
    if (mode == CameraControlMode::CameraRig) tour.Picture("orbit");
    tour.UntilShown("The view is yours again");
    tour.Wait(0.3f);
    tour.Check(glm::distance(map.Scene().CameraTransform()->Position(), before) < 0.1f, "the camera is back where it was");
  }

  // The second order comes while the first sight may still run; the orbit has to take over within
  // 3 seconds.
  map.See("Fly-over");
  map.See("Orbit");
  tour.Until("one sight follows another", [&] { return map.Camera().CurrentMode() == CameraControlMode::CameraRig; }, 3);

  auto toTown = [&] {
    tour.TapText("Town");
    tour.UntilShown("Your town.");
  };
  // Going to town in the middle of the search must end it, which the check after it shows.
  tour.TapText("Find a site");
  toTown();
  tour.Check(!tour.Node(map.kScreen, "Play/Move/On"), "nobody looks for a site in the town");
  tour.TapText("Find a site");
  tour.Until("who does is led out",
             [&] { return SlgGame::GameState::HomeState() == SlgGame::EHomeState::OutHome && tour.Shows("Tap a site"); });
  tour.TapText("Find a site");
  tour.Tap(tour.PointOf(map.kHome));
  tour.UntilShown("Errands");
  toTown();
  tour.Check(!tour.Shows("Errands"), "the map's orders don't hang over the town");

  tour.Tap(map.kScreen, "Top/Back");
  tour.ToServerList();
  // Both points are taken first, while the list still shows. Each finger then stays on its point,
  // so a world and the menu are tapped together.
  const auto row = tour.PointOf(tour.Node("UI-ServerList.prefab", "List")),
             menu = tour.PointOf(tour.Node("UI-ServerList.prefab", "Menu"));
  tour.TwoFingers(row, row, menu, menu, tour.FrameSeconds);
  tour.TapText("Puzzle");
  tour.Tap("UI-Confirm.prefab", "Box/Ok");
  map.UntilItStands();
  tour.Check(!tour.Node("UI-Showcase.prefab", "Back"), "who enters a world leaves the show-case");
  checkItLooksAsItDid("back");
  tour.Tap(map.kScreen, "Top/Back");
  tour.ToServerList();
  SlgGame::GameMain::RestartGame();
  // Until the old list is gone, Enter could tap a button of the game that is about to end.
  tour.Until("the game starts anew", [&] { return !tour.Node("UI-ServerList.prefab", "List"); });
  map.Enter();
  checkItLooksAsItDid("restarted");
  map.See("Orbit");
  tour.TapText("Home");
  tour.UntilShown("Welcome home");
  toTown();
  // The castle moves while the player is in the town, so the way home must lead to its new place.
  map.Cue("week.move");
  tour.TapText("Home");
  tour.UntilShown("Welcome home");
  const auto castles = map.InView(SlgGame::eMapObjType::Castle);
  tour.Check(!castles.empty() && castles[0]->IsMy(), "that is where the castle has moved meanwhile");
  map.See("Orbit");  // the last restart comes in the middle of it
}
