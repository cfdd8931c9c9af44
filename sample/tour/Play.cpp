/*
 * Drives one running game through its screens with taps, keys, typing, a drag and the wheel, and
 * takes pictures on the way. Between most parts it waits until the map's screen is back, since the
 * next button is looked for there. The order matters: values stored early, such as the camera's
 * view, are compared later, and the settings chosen before the restart are looked for after it.
 */
#include "host/skeleton/SkeletonGraphic.h"
#include "sample/tour/frame/OnTheMap.h"

using host::Key;

STOP(play, "one game: from the map to a battle, the town, the chat, the puzzle and the settings, and a restart from there") {
  const std::string settings = "UI-Settings.prefab";
  sample::OnTheMap map(tour);
  auto backOnTheMap = [&] { tour.Until("the map is the player's again", [&] { return tour.Node(map.kScreen, "Play/Home"); }, 1); };
  map.Enter();
  tour.Tap(tour.Middle());
  tour.Picture("map");

  map.Cue("battle.own");
  tour.TapText("Watch the battle");
  tour.UntilShown("soldiers stand");
  tour.Wait(1.5f);
  tour.Check(!tour.Shows("Replay"), "a battle can't be played again while it lasts");
  tour.Picture("battle");
  tour.Press(Key::Escape);
  backOnTheMap();
  tour.TapText("Trial");
  tour.TapText("Town");
  tour.UntilShown("Your town.");
  tour.TapText("Home");
  tour.UntilShown("Welcome home");
  map.Settle();
  // Position and distance share one vector, so a single exact comparison after the puzzle finds a
  // pan as well as a zoom. It is taken after Settle, as a camera still on its way would differ by
  // itself.
  const host::Vec4 view(map.Camera().ViewPos(), map.Camera().ViewDist());

  // Looks the node up anew on each call, so the same test serves before the chat is opened and,
  // negated, after it was read.
  auto tellsOfUnread = [&] { return tour.Node(map.kScreen, "Play/Chat/Unread"); };
  tour.Until("the chat's button tells of an unread line", tellsOfUnread);
  tour.TapText("Chat");
  tour.UntilShown("Who took the gold mine");
  tour.Wait(1.1f);
  for (std::string line : {"Morgana's walls will fall.", "Who rides with me?"}) {
    tour.Type(line + "\n");
    // The newline sends the line. The prefix "has: " is part of the search, so the typed text
    // alone doesn't satisfy it.
    tour.Until("the line arrives, without a tap on the field", [&] { return tour.Shows("has: " + line); });
    tour.Wait(1.1f);
  }
  tour.Picture("chat");
  tour.TapText("Back");
  backOnTheMap();
  tour.Check(!tellsOfUnread(), "and no more once it is read");

  tour.TapText("Puzzle");
  tour.UntilShown("Link gems of one colour");
  auto stand = [&] {
    return tour.Node("UI-Link.prefab", "mask/root")->GetComponentsInChildren<host::SkeletonGraphic>(false).size();
  };
  tour.Until("its board comes", [&] { return stand() > 0; });
  tour.Until("all tiles and chips stand, rather than one after another", [&] { return stand() == 82; }, 0.3f);
  // The drag and the wheel are the kind of input that would pan and zoom the map if they reached
  // it, which the comparison with the stored view would then show.
  tour.Drag({40, 110}, {300, 60});
  tour.Wheel(tour.Middle(), -3);
  tour.Wait(1.5f);
  tour.Picture("puzzle");
  tour.Press(Key::Escape);
  backOnTheMap();
  tour.Check(view == host::Vec4(map.Camera().ViewPos(), map.Camera().ViewDist()), "the map below heard nothing of it");

  map.Cue("battle.own");
  tour.TapText("Watch the battle");
  // The puzzle is opened straight after the battle was asked for, and the two seconds give that
  // battle time to come up while the puzzle covers the map.
  tour.TapText("Puzzle");
  tour.Wait(2);
  tour.Check(!tour.Node("UI-Battle.prefab", "Page"), "no battle opens over the puzzle");
  tour.Press(Key::Escape);
  backOnTheMap();

  map.Camera().ResetPos(map.kHome, 30);
  map.Settle();  // soldiers have another order
  tour.Tap(tour.Middle());
  tour.UntilShown("Bookmark");
  tour.Press(Key::Escape);
  tour.Check(!tour.Shows("Bookmark") && !tour.Node(settings, "Box"), "the back key closes the orders first");
  tour.Tap(tour.Middle());
  tour.TapText("Settings");
  tour.Until("the settings open", [&] { return tour.Node(settings, "Box"); });
  tour.TapText("Low");
  tour.TapText("45");
  tour.TapText("العربية");
  tour.Wait(0.5f);
  tour.Picture("arabic");
  tour.TapText("中文");
  tour.Check(tour.Shows("聊天") && tour.Shows("收藏") && tour.Node(settings, "Box/Language/Option1/Chosen"),
             "the map's screen follows the language, with the menu that is open");
  tour.Picture("chinese");

  tour.Tap(settings, "Box/Restart");
  tour.Tap("UI-Confirm.prefab", "Box/Ok");
  tour.Until("the game starts anew", [&] { return !tour.Node(map.kScreen, "Top"); });
  tour.ToServerList();
  // The button is sought by its Chinese text, so this tap already needs the language to have
  // outlived the restart. Option0 and Option1 below stand for the earlier choices "Low" and "45".
  tour.TapText("设置");
  tour.Until("the choices were kept",
             [&] { return tour.Node(settings, "Box/Quality/Option0/Chosen") && tour.Node(settings, "Box/Rate/Option1/Chosen"); });
  tour.TapText("English");
  tour.TapText("High");
  tour.Check(tour.Shows("Busy"), "so do the rows of the list");
  tour.Picture("settings");
  tour.TapText("Close");
  map.Enter();
  tour.TapText("Sights");
  tour.Picture("again");
  tour.Frame(31);  // by then the list has been forgotten
  tour.TapText("Worlds");
  tour.UntilShown("Choose your world");
  tour.Check(!tour.Shows("opens by itself"), "the player chooses");
}
