/*
 * Follows marches from setting off to their end: an attack with recall, gathering, hunting, a
 * rally, an escort and a passer-by. A MarchWatch finds the march and waits for its states, while
 * the scenes compare its models, its line and its target with what each state should show. Ids are
 * kept where an object is asked for after it may have gone.
 */
#include "army/MapObjEx.h"
#include "sample/tour/objects/MarchWatch.h"
#include "worldmap/objects/kinds/march/MapMarchline.h"
#include "worldmap/objects/kinds/mine/MapResMine.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using host::Vec3;
using namespace sample;
using namespace SlgGame;
using namespace SlgGame::Message;

namespace {
MapObjMgrMod& Registry() { return MapObjMgrMod::Inst(); }

// Aims at the soldiers' centre, not at the position of the march. Without an army the check ends
// the stop before the unset centre is used.
void TapArmy(Tour& tour, const MarchWatch& march) {
  Vec3 centre;
  tour.Check(MapObjEx::GetArmyCenterPos(march.March(), centre), "the march has its army");
  tour.Tap(Tour::PointOf(centre));
}
}  // namespace

SCENE(8) {
  LookAt(map, map.kHome + Vec3(10, 0, 0), 45);
  map.Cue("march.farPrey");
  tour.Wait(0.5f);
  // Green lines that are there already are counted first, so the player's own march must add
  // exactly one.
  const int others = LinesOf("green");
  // Made before the tap and told to find only after "Attack", so that the new march isn't taken
  // for a known one.
  MarchWatch march(tour);
  tour.Tap(Tour::PointOf(map.kHome + Vec3(18, 0, 2)));
  tour.TapText("Attack");
  march.Find();
  tour.Wait(2.5f);
  tour.Check(LinesOf("green") == others + 1 && march.Models() > 0, "the march has its line and its soldiers");
  tour.Picture("8-sent");

  TapArmy(tour, march);
  for (int times = 0; times < 2; ++times) {
    // Read before each tap, as the march itself changes. Two taps must each raise the speed; the
    // third, below, is only pictured.
    const float speed = march->Speed();
    tour.TapText("Speed up");
    tour.Until("it is faster", [&] { return march->Speed() > speed; }, 1);
  }
  tour.TapText("Speed up");
  tour.Wait(0.2f);
  tour.Picture("8-refused");
  tour.TapText("Recall");
  march.UntilIn(HS_BACKING);
  tour.Wait(0.4f);
  tour.Picture("8-recalled");
  march.UntilGone();
  // Not equality, because other green lines may have ended in the meantime.
  tour.Check(LinesOf("green") <= others, "its line goes with it");

  LookAt(map, map.kHome + Vec3(8, 0, 1), 36);
  // This constructor notes the known marches, gives the cue and then finds, in that order.
  MarchWatch raid(tour, map, "march.raid");
  tour.Wait(3);
  tour.Check(raid->RelationType() == eRelationType::Enemy && LinesOf("red") == 1, "a march on the player's castle is red");
  tour.Picture("8-raid");

  tour.Tap(Tour::PointOf(map.kHome));
  tour.TapText("Errands");
  tour.Wait(5);
  // These armies are asked for by fixed ids, without a MarchWatch, so the errands must use the
  // same numbers.
  for (int64_t id : {290'001, 290'002, 290'003})
    tour.Check(MapObjEx::GetArmyTotalMembers(id) > 0, "army, convoy and rescue are on their way");
  tour.Picture("8-errands");
  raid.UntilGone();
}

SCENE(10) {
  LookAt(map, map.kHome + Vec3(7, 0, -2), 30);
  MarchWatch cart(tour, map, "march.gather");
  // Kept now, because the mine is looked up again after the cart has left it, when it should no
  // longer exist.
  const int64_t mine = cart->TargetId();
  tour.Wait(4);
  tour.Picture("10-cart");
  cart.UntilIn(HS_WORKING);
  tour.Wait(2);
  tour.Check(cart.Models() == 0 && Registry().GetMapObj<MapResMine>(mine)->IsCollectingState(), "the cart is in the mine");
  tour.Picture("10-gathering");
  cart.UntilIn(HS_BACKING);
  tour.Wait(1.5f);
  // Inside the mine the cart had no models to show; on the way back it is one again.
  tour.Check(cart.Models() == 1 && !Registry().GetMapObj(mine), "it comes back, and the mine is gone");
  tour.Picture("10-back");
  cart.UntilGone();
}

SCENE(11) {
  LookAt(map, map.kHome + Vec3(12, 0, 2), 30);
  MarchWatch march(tour, map, "march.hunt");
  march.UntilIn(HS_BATTLE_WORKING);
  const int64_t monster = march->TargetId();
  tour.Wait(4.8f);
  // March and monster must aim at each other: its target led here, and the monster's target must
  // be the march.
  tour.Check(Registry().GetMapObj<MapMonster>(monster)->TargetId() == march.id, "the monster answers");
  tour.Picture("11-hunt");
  march.UntilGone();
  tour.Check(!Registry().GetMapObj(monster), "the monster is dead");

  LookAt(map, {664, 105, 487}, 40);
  MarchWatch siege(tour, map, "march.keeper");
  tour.Until("the keeper's score flies", [&] { return !map.Seen("eff_mc_trail").empty(); });
  tour.Wait(0.5f);
  tour.Picture("11-score");
  tour.Until("it reaches the city", [&] { return !map.Seen("eff_mc_glitter").empty(); }, 2);
}

SCENE(12) {
  LookAt(map, map.kHome + Vec3(8, 0, 2), 36);
  MarchWatch rally(tour, map, "march.rally");
  tour.Wait(2);
  // The scene counts on a member having the id right after the rally's. The two take turns: the
  // member shows while the rally gathers, is hidden while it marches, and shows again afterwards.
  tour.Check(rally.Models() == 0 && Registry().GetMapObj(rally.id + 1)->IsLoadedAndVisible(),
             "the rally waits inside for its members");
  tour.Picture("12-gathering");
  rally.UntilIn(HS_MOVING);
  tour.Wait(4);
  tour.Check(rally.Models() > 0 && !Registry().GetMapObj(rally.id + 1)->IsLoadedAndVisible(), "all march as one");
  tour.Picture("12-marching");
  rally.UntilIn(HS_BATTLE_WORKING);
  tour.Wait(3);
  tour.Picture("12-fight");
  rally.UntilGone();
  tour.Wait(1.5f);
  // The rally has gone from the map, but its id stays in the watch, so the member can still be
  // found.
  tour.Check(Registry().GetMapObj(rally.id + 1)->IsLoadedAndVisible(), "its members go home");
  tour.Picture("12-disbanded");

  MarchWatch siege(tour, map, "battle.own");
  // The camera can be set only once the march is found, since its goal is the last point of its
  // route.
  LookAt(map, siege->RoutePosList().back().pos + Vec3(7, 0, 0), 36);
  siege.UntilIn(HS_BATTLE_WORKING);
  tour.Wait(3);
  tour.Check(siege.Models() == 0, "on a battle ground the march makes way for its armies");
  tour.Picture("12-battleground");
}

SCENE(13) {
  LookAt(map, map.kHome + Vec3(13, 0, 1), 26);
  MarchWatch escort(tour, map, "march.escort");
  // One cue sets off the whole journey, so these waits must follow the order in which its effects
  // appear.
  auto until = [&](const std::string& name, float seconds) {
    tour.Until(name + " shows", [&] { return !map.Seen(name).empty(); });
    tour.Wait(seconds);
  };
  until("EscortBox", 1.5f);
  tour.Picture("13-box");
  until("eff_sence_shipsmoke01", 2);
  tour.Picture("13-plundered");
  until("eff_sence_shipsmoke02", 2);
  tour.Picture("13-twice");
  until("YS_Tadiao", 4.6f);
  tour.Picture("13-crane");
  tour.Wait(3);
  tour.Check(map.Seen("EscortBox")[0]->transform()->Position().y > 106, "the crane has lifted the box");
  tour.Picture("13-unloaded");
  escort.UntilGone();
}

SCENE(16) {
  LookAt(map, map.kHome + Vec3(0, 0, -5), 45);
  MarchWatch march(tour);
  map.Cue("march.passerBy");
  // Found by its end, within 1 of the expected point, and searched for anew at each call; null
  // while there is none.
  auto line = [&]() -> SlgGame::MapObjBase* {
    if (auto* lines = Registry().GetAllMapObjByType<MapMarchline>())
      for (auto* one : *lines)
        if (glm::distance(static_cast<MapMarchline*>(one)->MarchEndPoint(), map.kHome + Vec3(8, 0, -5)) < 1) return one;
    return nullptr;
  };
  tour.Until("a line crosses the view", [&] { return line() && line()->IsLoadedAndVisible(); }, 3);
  tour.Wait(0.5f);
  tour.Picture("16-line");
  // The line shows before its march does, so the watch made before the cue starts to search only
  // here.
  march.Find();
  tour.Until("its march comes by", [&] { return march->Position().x > map.kHome.x - 6; });
  // The line's object is still registered here, but has to be hidden once the march is in view.
  tour.Check(march.Models() > 0 && !line()->IsLoadedAndVisible(), "the march draws its line itself");
  tour.Picture("16-march");
}
