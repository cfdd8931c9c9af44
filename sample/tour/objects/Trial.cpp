/*
 * Plays a trial from its button to the way home: a troop is dragged to the third seat, the trial
 * begins, and the player leaves. Input goes through `tour`, while results are read from the map's
 * objects and from the client's own managers. The steps build on each other, so their order
 * matters.
 */
#include "sample/tour/objects/Scene.h"
#include "worldmap/objects/kinds/client/CreateSeat.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/objects/kinds/client/MapSceneMonster.h"

using host::TouchPhase;
using host::Vec2;
using namespace SlgGame;

SCENE(17) {
  auto& instance = InstanceObjMod::Inst();
  auto& monsters = MapSceneMonsterMgr::GetInstance().MapSceneMonsterDic;
  // Counts afresh at each call: 3 before the trial begins, 0 after.
  auto numbers = [&] { return map.Seen("eff_scene_fuben_dige_shuzi").size(); };
  tour.TapText("Trial");
  tour.UntilShown("Drag your troop to a seat");
  map.Settle();
  tour.Check(map.Seen("TrialGround").size() == 1 && numbers() == 3, "the ground stands, with its seats");
  tour.Check(monsters.size() == 1 && monsters.begin()->second->ecsState == eObjECSState::Show, "a monster waits there");

  const CreateSeat& third = *instance.SeatMgr->GetObjectByIndex(2);
  const Vec2 from = tour.PointOf(map.Seen("MapTroop").at(0)->transform()->Position()), to = tour.PointOf(third.Position());
  tour.Finger(TouchPhase::Began, from);
  for (int step = 1; step <= 12; ++step) {
    // Twelve even moves; at step 9 the finger is three quarters of the way, with the troop still
    // in the air.
    tour.Finger(TouchPhase::Moved, glm::mix(from, to, float(step) / 12));
    if (step == 9) tour.Picture("17-seats");
  }
  tour.Finger(TouchPhase::Ended, to);
  tour.UntilShown("Your troop takes seat 3");

  tour.TapText("Begin");
  tour.UntilShown("The trial has begun");
  tour.Check(!tour.Shows("Begin") && numbers() == 0, "it begins once");
  // Found by its seat first, because the next line needs the id that the troop carries now.
  MapObjBase* troop = instance.GetInsObjByDeployId(third.id)->MapObj();
  tour.Check(instance.GetInsObjByObjId(troop->id) && troop->IsLoadedAndVisible(), "the troop stays under the server's id");
  tour.Picture("17-begun");

  tour.TapText("Leave");
  tour.Wait(0.1f);
  tour.Check(map.Seen("TrialGround").empty() && map.Seen("MapTroop").empty() && monsters.empty(), "nothing of the trial is left");
  tour.UntilShown("Welcome home");
}
