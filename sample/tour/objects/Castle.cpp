/*
 * Leads one neighbour's castle through a chain of cues, each confirmed by a model or effect close
 * to it, then turns to the bosses in the south. The states build on each other: the gun and the
 * shield from earlier steps are still needed when the castle moves.
 */
#include "sample/tour/objects/Scene.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using host::Vec3;
using namespace SlgGame;

SCENE(9) {
  MapCastle* castle = nullptr;
  // Should two castles bear the name, the later in the list wins.
  for (MapObjBase* obj : *MapObjMgrMod::Inst().GetAllMapObjByType<MapCastle>())
    if (auto* one = static_cast<MapCastle*>(obj); one->PlayerName() == "Isolde") castle = one;
  tour.Check(castle, "Isolde is the player's neighbour");
  // Other castles may show the same effects, so only what is within 3 of hers counts. Her position
  // is read anew at each call, which keeps this right after the move.
  auto wears = [&](const std::string& name) {
    return std::ranges::any_of(map.Seen(name), [&](host::GameObject* object) {
      return glm::distance(object->transform()->Position(), castle->Position()) < 3;
    });
  };
  auto then = [&](const std::string& cue, const std::string& shown, float seconds = 0) {
    map.Cue("castle." + cue);
    tour.Until(shown + " shows", [&] { return wears(shown); }, 5);
    tour.Wait(seconds);
    tour.Picture("9-" + cue);
  };

  LookAt(map, castle->Position() + Vec3(0, 0, 5), 75);
  tour.Picture("9-neighbours");
  LookAt(map, castle->Position() + Vec3(0, 0, 1), 34);
  tour.Check(wears("MapCastle3_1"), "her castle begins as a fort");
  then("levelUp", "MapCastle3_3", 1);
  then("skin", "MapCastleFrost");
  then("gun", "CastleGun2", 0.5f);
  then("burn", "Eff_burn", 2.5f);
  then("smoke", "Eff_smoke", 2.5f);
  tour.Check(!wears("Eff_burn"), "the fire is out");
  then("shield", "Eff_shield", 1.5f);

  const Vec3 old = castle->Position();
  LookAt(map, old + Vec3(5, 0, 1), 45);
  map.Cue("castle.move");
  tour.Wait(0.3f);
  tour.Picture("9-move");
  // What stayed at the old place would now be more than 5 away, beyond the 3 that `wears` allows.
  tour.Check(glm::distance(castle->Position(), old) > 5 && wears("CastleGun2") && wears("Eff_shield"),
             "gun and shield move with it");

  LookAt(map, map.kHome + Vec3(0, 0, -32), 70);
  for (const char* cue : {"monster.caravan", "monster.invade", "monster.summon", "monster.boss"}) map.Cue(cue);
  tour.Wait(2);
  tour.Check(tour.Shows("Ogre king"), "the wilds to the south have their bosses");
  tour.Picture("9-wilds");
}
