/*
 * Goes a player's way from the update through the list of worlds into one of them, where later
 * steps rely on the screen that earlier ones have left open.
 */
#include "game/GameState.h"
#include "host/canvas/RectTransform.h"
#include "host/objects/GameObject.h"
#include "sample/tour/frame/Tour.h"

using SlgGame::GameState;

STOP(launch, "the update, the list of worlds with a search, entering a world") {
  const std::string list = "UI-ServerList.prefab";
  tour.UntilShown("Checking for upd");
  tour.Picture("update");

  tour.ToServerList();
  tour.Check(host::GameObject::Find("/Tent"), "the update has brought the harvest feast");
  tour.Check(tour.Shows("opens by itself"), "left alone, the list soon enters a world");
  // This notch has to end the countdown, which would otherwise take the list away during the
  // checks below.
  tour.Wheel(tour.PointOf(tour.Node(list, "List")), -1);
  tour.Check(!tour.Shows("opens by itself"), "but not from under one who looks through it");
  tour.Tap(list, "Tabs/Tab3");
  tour.Check(tour.Shows("S3000 "), "the newest world heads the list");
  tour.Wait(1);
  tour.Picture("worlds");

  tour.Wheel(tour.PointOf(tour.Node(list, "List")), -4);
  tour.Check(!tour.Shows("S3000 ") && tour.Shows("S2985 "), "a notch of the wheel moves the list by a few rows");

  tour.Resize(960, 720);
  tour.Check(tour.Shows("S2977 "), "a taller list has more rows");
  tour.Picture("4-by-3");
  tour.Resize(1280, 548);
  tour.Picture("21-by-9");
  tour.Resize(1280, 720);

  tour.OpenShowcase("Town");
  tour.LeaveShowcase();

  tour.Tap(list, "Top/Search");
  // Lower case and a space at the end must not matter: this has to find S1234.
  tour.Type("s1234 ");
  tour.Until("one world is left", [&] { return tour.Shows("S1234 ") && !tour.Shows("S2985 "); });
  tour.Picture("search");

  // The tap goes to the content, not to a named world, so the search must have left just one
  // before it.
  tour.Tap(tour.PointOf(tour.Node(list, "List/Content")));
  tour.Tap("UI-Confirm.prefab", "Box/Ok");
  tour.Until("the player is in the world", [] { return GameState::CurrentState() == GameState::NORMAL; });
  tour.Check(tour.Shows("S1234 "), "it is the chosen one");
}
