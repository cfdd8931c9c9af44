/*
 * Puts the app away twice, first for a counted stretch and then while the servers stand, and runs
 * the same three-second watch after each return. That watch compares castles in view with a count
 * taken beforehand, so the count needs a map that has already filled.
 */
#include "host/base/Clock.h"
#include "sample/tour/frame/OnTheMap.h"

using SlgGame::eMapObjType;

STOP(away, "out of sight for a while, and ten minutes with the lid closed: the player is told while the map catches up") {
  constexpr char kWaiting[] = "UI-Connecting.prefab";
  sample::OnTheMap map(tour);
  map.Enter();
  map.Cue("stories");
  auto castles = [&] { return map.InView(eMapObjType::Castle).size(); };
  const size_t usual = castles();
  auto returns = [&](const char* name) {
    // One frame with neither the waiting box nor the usual castles is enough to fail.
    for (const double end = host::Clock::RealTime() + 3; host::Clock::RealTime() < end; tour.Frame())
      tour.Check(tour.Node(kWaiting, "Box") || castles() == usual, "the map never stands bare without a word");
    tour.Check(!tour.Node(kWaiting, "Box"), "he can play on");
    tour.Picture(name);
  };
  tour.PutAway(100);
  returns("1-hidden");

  // Nobody tells the game of it, and the server can't tell that it has dropped the connection.
  tour.WhileServersStand([&] {
    tour.Frame(600);
    tour.UntilShown("The connection is lost", 2);
  });
  tour.Wait(1);
  returns("2-asleep");
}
