/*
 * Sends touches to a list and to the world map and checks how they are understood: as flicks,
 * clicks, drags, pinches or turns, also when the phone takes a finger away. Before most gestures
 * the camera is put at a known place, so that each check can measure from there.
 */
#include "facade/Touch.h"
#include "game/OpStateMain.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/ScrollRect.h"
#include "sample/tour/frame/OnTheMap.h"

// Outside the stop, because the event takes a plain function, which can't capture a local.
static int clicks = 0;
static void CountClick(int, int) { ++clicks; }

STOP(fingers, "a touch screen: quick flicks on a list; pinching, turning, a double click on the world map") {
  tour.ToServerList();
  auto* worlds = tour.Node("UI-ServerList.prefab", "List")->GetComponentInChildren<host::ScrollRect>();
  constexpr int kFlicks = 8;
  constexpr host::Vec2 kFlick(0, 80);
  for (int i = 0; i < kFlicks; ++i) {
    tour.Drag(tour.Middle(), tour.Middle() + kFlick, 0.1f);
    tour.Wait(0.2f);
  }
  // The finger itself covers 8 times 80, that is 640; only a list that glides on after each flick
  // gets further.
  tour.Check(worlds->Content()->AnchoredPosition().y > kFlicks * kFlick.y, "each quick flick moves a list");

  sample::OnTheMap map(tour);
  map.Enter();
  const host::Vec2 castle = tour.PointOf(map.kHome);
  tour.Tap(castle);
  const host::Vec2 aside(150, 0);
  // First a resting second finger joins, then in the next round the phone cancels the touch; both
  // must end the aiming.
  for (bool isTaken : {false, true}) {
    tour.Finger(host::TouchPhase::Began, castle);
    tour.Finger(host::TouchPhase::Moved, castle + aside);
    tour.Check(SlgGame::OpStateMain::CurrentState == SlgGame::eOpState::MoveArmy, "a finger aims a march");
    if (isTaken) {
      tour.Finger(host::TouchPhase::Canceled, castle + aside);
      tour.Wait(0.2f);
    } else {
      tour.TwoFingers(castle, castle, castle + aside, castle + aside, 0.1f);
    }
    tour.Check(SlgGame::OpStateMain::CurrentState == SlgGame::eOpState::Normal, "a second one, or the phone, calls it off");
  }

  constexpr host::Vec2 kLow{640, 150};
  tour.TapTwice(kLow);
  tour.Check(tour.Shows("Bookmark"), "a double click chooses nothing in the menu that it opens");
  tour.Tap(kLow);
  tour.UntilShown("The place is bookmarked", 1);

  map.Camera().ResetPos({3, 105, 432}, 40);
  map.Settle();
  tour.Finger(host::TouchPhase::Began, {300, 500});
  for (float x : {450, 600, 750, 900}) tour.Finger(host::TouchPhase::Moved, {x, 500});
  tour.Finger(host::TouchPhase::Canceled, {900, 500});
  // Read while the map is still pulled out, before it has had time to return.
  const float beyond = map.Camera().ViewPos().x;
  tour.Wait(2);
  tour.Check(map.Camera().ViewPos().x > beyond + 1,
             "the map comes back from beyond its edge, also when the phone takes the finger");

  map.Camera().ResetPos(map.kHome, 40);
  map.Settle();
  tour.Finger(host::TouchPhase::Began, {300, 500});
  tour.Finger(host::TouchPhase::Moved, {320, 500});
  tour.Finger(host::TouchPhase::Canceled, {320, 500});
  // This finger starts 580 from where the last one was taken, but moves only 4. A map that still
  // held the old point would leap by the difference.
  for (float x : {900, 902, 904}) tour.Finger(x == 900 ? host::TouchPhase::Began : host::TouchPhase::Moved, {x, 500});
  tour.Finger(host::TouchPhase::Ended, {904, 500});
  tour.Check(glm::distance(map.Camera().ViewPos(), map.kHome) < 3, "the next finger doesn't go on where the phone took that one");

  // In short frames it makes small steps.
  SlgGame::Facade::Touch::OnSceneClicked += &CountClick;
  // Over 60 frames the steps add up to 12 and to 240 pixels.
  for (float step : {0.2f, 4.0f}) {
    host::Input::SendTouch(0, host::TouchPhase::Began, {500, 500});
    tour.Frame(1 / 120.0f);
    for (int i = 1; i <= 60; ++i) {
      host::Input::SendTouch(0, host::TouchPhase::Moved, {500 + float(i) * step, 500});
      tour.Frame(1 / 120.0f);
    }
    tour.Finger(host::TouchPhase::Ended, {500 + 60 * step, 500});
    tour.Wait(0.2f);
    // The count is 1 after both rounds: the slow finger raises it, and the quick one must leave
    // it.
    tour.Check(clicks == 1, "a finger that hardly moves clicks, and a quick one doesn't");
  }
  SlgGame::Facade::Touch::OnSceneClicked -= &CountClick;

  map.Camera().ResetPos(map.kHome, 80);
  // The gap between the fingers shrinks from 200 to 140. In proportion, 80 would become about 114,
  // which lies within the band that the check excludes.
  tour.TwoFingers({540, 360}, {570, 360}, {740, 360}, {710, 360});
  map.Settle();
  float distance = map.Camera().ViewDist();
  tour.Check(distance > 80 && (distance < 96.1f || distance > 124.9f),
             "a pinch zooms out, and doesn't rest in the prohibited band");
  tour.Check(glm::distance(map.Camera().ViewPos(), map.kHome) < 1, "and doesn't drag");

  tour.TapText("Settings");
  distance = map.Camera().ViewDist();
  tour.TwoFingers({540, 360}, {340, 360}, {740, 360}, {940, 360});
  tour.Wheel(tour.Middle(), 3);
  tour.Wait(1);
  tour.Check(std::abs(map.Camera().ViewDist() - distance) < 1, "behind the settings the map stays as it is");
  tour.TapText("Close");

  // The fingers stay about 200 apart while the line between them turns by some 30 degrees, so this
  // is hardly a pinch.
  tour.TwoFingers({540, 360}, {553, 310}, {740, 360}, {727, 410});
  // The remainder brings the angle between -180 and 180, so that 358 counts as a turn of 2 and not
  // of 358.
  tour.Check(std::abs(std::remainder(map.Camera().RotationEuler().y, 360.0f)) > 3, "two fingers turn the view");
  tour.Picture("turned");
}
