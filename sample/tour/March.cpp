/*
 * Plays six scenes with marches, one after another on the same map. Each scene first places the
 * camera relative to the player's castle, then gives a cue by name, through a MarchWatch where the
 * march itself is to be followed. The scenes wait for states of the march or for short times, and
 * take pictures and counts of models on the way. Attack, Hunt and Raid end only when their march
 * is gone, so that it can't stray into the next scene.
 */
#include "army/MapObjEx.h"
#include "army/queries/ArmyEntities.h"
#include "battle/combat/CFighting.h"
#include "sample/tour/objects/MarchWatch.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using host::Vec3;
using namespace sample;
using namespace SlgGame;
using namespace SlgGame::Message;

namespace {

constexpr Vec3 kHome = OnTheMap::kHome;

void Attack(Tour& tour, OnTheMap& map) {
  LookAt(map, kHome + Vec3(8, 0, 0.5f), 26);
  MarchWatch march(tour, map, "march.attack");
  tour.Wait(1);
  Strip(tour, "1-gate", march, 0.6f);
  tour.Check(march.Models() > 6, "spearmen, archers and catapults march");
  tour.Picture("1-march");
  Strip(tour, "1-corner", march, 0.5f);
  march.UntilIn(HS_BATTLE_WORKING);
  Vec3 army;
  // Compares two positions of the same march at the moment its state turns to battle: that of the
  // army drawn on the map and that of the map object. The vector is measured only if GetArmyPos
  // returned true, as it holds nothing useful before.
  tour.Check(MapObjEx::GetArmyPos(march.id, army) && glm::distance(army, march->Position()) < 2.5f,
             "they arrive at the server's time");
  tour.Wait(0.6f);
  tour.Picture("1-fight");

  // The second march starts while the first still fights, so both are on the map at once. The
  // first is waited for at the end.
  MarchWatch cart(tour, map, "march.gather");
  tour.Wait(3);
  tour.Check(cart.Models() == 1, "a march to a mine is one cart");
  tour.Picture("1-cart");
  march.UntilGone();
}

void Hunt(Tour& tour, OnTheMap& map) {
  LookAt(map, kHome + Vec3(12, 0, 2), 26);
  MarchWatch march(tour, map, "march.hunt");
  tour.Wait(4);
  tour.Picture("2-mechas");
  march.UntilIn(HS_BATTLE_WORKING);
  // The id is kept and not the object, because the object goes away: the last wait of this scene
  // looks the id up until nothing is found.
  const int64_t monster = march->TargetId();
  Strip(tour, "2-drop", march, 0.5f);
  tour.Wait(0.5f);
  tour.Picture("2-cast");
  tour.Wait(2.2f);
  tour.Picture("2-cannon");
  tour.Tap(tour.PointOf(MapObjMgrMod::Inst().GetMapObj(monster)->Position()));
  tour.Check(tour.Shows("Attack"), "others may join in");
  // The same text is looked for before and after this moment: it must show while the fight lasts
  // and be gone half a second after its end.
  tour.Until("the fight is over", [&] { return !march->InFakeBattle; }, 3);
  tour.Wait(0.5f);
  tour.Check(!tour.Shows("Attack"), "who has fallen is no target");
  tour.Picture("2-death");
  tour.Until("the monster is gone", [&] { return !MapObjMgrMod::Inst().GetMapObj(monster); }, 5);
  tour.Picture("2-home");
  march.UntilGone();
}

void Idle(Tour& tour, OnTheMap& map) {
  LookAt(map, kHome + Vec3(19, 0, 2), 22);
  map.Cue("march.prey");
  // Two pictures, taken 2.5 and at least 5 seconds after the cue, show the same pack at different
  // moments.
  for (const char* name : {"3-wolves", "3-wolves-later"}) {
    tour.Wait(2.5f);
    tour.Picture(name);
  }
}

void Phantoms(Tour& tour, OnTheMap& map) {
  LookAt(map, kHome + Vec3(0, 0, -3), 36);
  // The cue is a std::string so that it can be joined to a literal: "push" becomes "phantom.push".
  // The watch is made anew in each round, so the second cue is given only after the first march
  // has gone.
  for (const std::string cue : {"push", "brief"}) {
    MarchWatch pedlar(tour, map, "phantom." + cue);
    tour.Wait(1.5f);
    tour.Check(pedlar.Models() > 0, "a march that no view lists shows");
    if (cue == "push") tour.Picture("5-phantom");
    tour.Until("it goes at its route's end, or on the server's word", [&] { return !pedlar.March(); }, 4);
  }
}

void Raid(Tour& tour, OnTheMap& map) {
  LookAt(map, kHome + Vec3(-8, 0, -12), 30);
  MarchWatch march(tour, map, "castle.raid");
  auto clashes = [](bool sounds) {
    using ECS::Zarn::CFightingEffect;
    int count = 0;
    auto all = ECS::Zarn::MainEntities().CreateEntityQuery(ECS::QueryDesc().All<CFightingEffect>());
    // Reads as (!clash.Unit) == sounds: an effect without a Unit counts as a sound, one with a
    // Unit as something seen. Of three effects, one of them without a Unit, clashes(true) gives 1
    // and clashes(false) gives 2.
    all.ForEach([&](const CFightingEffect& clash) { count += !clash.Unit == sounds; });
    return count;
  };
  tour.Until("blows are heard at the walls", [&] { return clashes(true) > 0; }, 10);
  tour.Until("and seen", [&] { return clashes(false) > 1; }, 5);
  tour.Wait(0.2f);
  tour.Picture("5-raid");
  march.UntilGone();
}

void Zoom(Tour& tour, OnTheMap& map) {
  LookAt(map, kHome + Vec3(7, 0, 0), 45);
  MarchWatch march(tour, map, "march.attack");
  tour.Wait(2);
  // Counted at distance 45, to be compared after the way out to 100 and back to 40: every model
  // must return, none twice.
  const int models = march.Models();
  LookAt(map, kHome + Vec3(7, 0, 0), 100);
  tour.Wait(0.5f);
  tour.Check(march.Models() == 0, "from afar the soldiers are gone");
  tour.Picture("4-icon");
  LookAt(map, kHome + Vec3(7, 0, 0), 40);
  tour.Until("from near they are back", [&] { return march.Models() == models; }, 2);
  tour.Picture("4-soldiers");
}

}  // namespace

STOP(march, "soldiers leave their castle, fight monsters with mechas and a cannon, and turn into icons from afar") {
  OnTheMap map(tour);
  map.Enter();
  Attack(tour, map);
  Hunt(tour, map);
  Idle(tour, map);
  Phantoms(tour, map);
  Raid(tour, map);
  Zoom(tour, map);
}
