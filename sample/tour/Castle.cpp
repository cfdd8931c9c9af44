/*
 * Wheels the camera towards the own castle until it has opened into a town, builds a house up into
 * a manor there, and wheels out again to see everything fold. The manor must last: the town is
 * opened twice more from far away and has to show it both times. At the end the game itself takes
 * the player out, and a callback tells when that is done.
 */
#include "army/components/ArmyParts.h"
#include "army/queries/ArmyEntities.h"
#include "facade/BigScene.h"
#include "game/GameState.h"
#include "host/draw/Renderer.h"
#include "sample/tour/frame/OnTheMap.h"
#include "worldmap/objects/home/CollapsibleMod.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"

using namespace ECS::Zarn;
using namespace SlgGame;
using host::Vec3;
using enum Collapsiable::eCollapsibleState;

STOP(castle, "the own castle opens into the town, a house is built up, and the town folds again") {
  sample::OnTheMap map(tour);
  // The root is fetched at each call and not kept, because it doesn't stay with the castle for
  // good. It is asked only while the camera is near.
  auto state = [] { return Collapsiable::CollapsibleMod::Inst().GetCollapsibleRoot(MapCastle::MyCastle->id)->CurrentState(); };
  auto banner = [] { return host::GameObject::Find("LordsBanner") != nullptr; };
  auto townsfolk = [] { return MainEntities().CreateEntityQuery(ECS::QueryDesc().All<CEntityGroupUnit>()).Count(); };
  map.Enter();
  map.WheelTo(25);
  tour.Picture("closed");
  // 19 and 15 both lie between the closed castle at 25 and the town at 11, so both must report
  // Expanding, still without the banner.
  for (auto [distance, name] : {std::pair(19.0f, "wall"), {15, "halls"}}) {
    map.WheelTo(distance);
    tour.Check(state() == Expanding && !banner(), "the castle is half open");
    tour.Picture(name);
  }
  tour.Tap(tour.PointOf(map.kHome + Vec3(-2, 0, -1)));
  tour.UntilShown(": your castle");
  map.WheelTo(11);
  tour.UntilShown("Your town.");
  tour.Check(GameState::HomeState() == EHomeState::InHome && banner(), "the player is at home, and his banner hangs on the hall");
  tour.Check(townsfolk() > 0, "people live there");
  tour.Picture("town");

  // The place is noted before the tap, since it is all that stays the same while house, scaffold
  // and manor change. A model stands there if it lies within 0.05 of it.
  const Vec3 house = map.Seen("House").at(0)->transform()->Position();
  auto stands = [&](const char* name) {
    return std::ranges::any_of(map.Seen(name),
                               [&](auto* model) { return glm::distance(model->transform()->Position(), house) < 0.05f; });
  };
  tour.Tap(tour.PointOf(house + Vec3(0, 0.15f, 0)));
  tour.UntilShown("The builders are at work");
  tour.Wait(4);
  tour.Check(stands("Scaffold"), "a scaffold stands around the house");
  tour.Picture("scaffold");
  // The check sits inside the wait, so it also covers the moment of the change, when the house
  // goes and the manor comes.
  tour.Until("the manor stands", [&] {
    tour.Check(stands("House") || stands("Manor"), "no frame is without the building");
    return stands("Manor");
  });
  tour.Wait(0.3f);
  tour.Picture("manor");

  map.WheelTo(30);
  // Folded houses can still be found as models; only their switched-off renderer tells that they
  // are hidden.
  tour.Check(state() == Collapsed && townsfolk() == 0 && !map.Seen("House").at(0)->GetComponent<host::Renderer>()->Enabled(),
             "zooming out folds the town");
  tour.Picture("folded");

  // Far away, the castle's root goes back to its pool.
  map.Camera().ResetPos({300, 105, 900}, 45);
  map.Settle();
  for (bool first : {true, false}) {
    tour.TapText("Town");
    tour.Until("the town opens again, with the manor",
               [&] { return GameState::HomeState() == EHomeState::InHome && stands("Manor"); });
    tour.Check(map.Seen("House").size() > 3, "with its houses");
    // The second round stops before the trial, so the player is at home when the exit below
    // begins.
    if (!first) break;
    tour.TapText("Trial");
    tour.Until("it folds behind the player who leaves for a trial", [] { return GameState::HomeState() == EHomeState::OutHome; });
  }
  bool outside = false;
  // The callback writes to a local variable, so the wait for it has to stay in this scope.
  Velkin::BigSceneFx::Facade::Common::ExitHomeSceneEx(Func<void>([&] { outside = true; }));
  tour.Until("the game takes the player out", [&] { return outside; });
}
