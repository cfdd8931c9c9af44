/*
 * Goes through a page of quests, a forge, lists and a dialog, and then opens it a second time to
 * see that its buttons carry nothing over. The first opening happens under a narrowed safe area,
 * which is put back as soon as the positions are checked. Texts depend on what was done before,
 * such as the day reached or the time the forge has had.
 */
#include "host/device/Screen.h"
#include "sample/tour/frame/Tour.h"

STOP(controls, "quests by the day, a forge, a drawer, buttons, a muster that fills, a dialog over the dark") {
  const std::string screen = "UI-Controls.prefab";
  auto at = [&](const std::string& path) { return sample::Tour::PointOf(tour.Node(screen, "Page/" + path)); };

  tour.ToServerList();
  const host::Rect whole = host::Screen::SafeArea();
  // The left edge moves in by 24 and the width shrinks by 24, so the right edge stays where it
  // was. This comes before the page opens, which is then laid out with it.
  host::Screen::SafeArea({24, 0, whole.width - 24, whole.height});
  tour.OpenShowcase("Controls");
  tour.UntilShown("The muster is complete");
  tour.Check(at("Quests").x > 225 && at("Store").x < whole.width - 225, "the cards keep clear of a notch");
  tour.Check(sample::Tour::PointOf(tour.Node("UI-Showcase.prefab", "Back")).x > 90, "and so do the buttons at the edges");
  host::Screen::SafeArea(whole);
  tour.Check(tour.Shows("Open") && tour.Shows("Locked"), "the first day opens one quest");
  tour.TapText("Next day");
  tour.UntilShown("Day 2 has begun");
  tour.Check(tour.Node(screen, "Page/Quests/Chapter/Quest0/Star") != nullptr, "a quest that is done has its star");
  // Nodes count from 0 and texts from 1, so Quest1 is "Quest 2".
  tour.Tap(screen, "Page/Quests/Chapter/Quest1");
  tour.UntilShown("Quest 2 is done");

  tour.TapText("The store");
  tour.TapText("Forge");
  tour.Wait(1.5f);
  tour.Tap(screen, "Page/Camp/Mail");
  tour.Tap(screen, "Page/Camp/Mail");
  tour.UntilShown("The scout is still saddling");
  tour.Tap(screen, "Page/Camp/Ride");
  tour.UntilShown("The horses are saddled");
  tour.Picture("at-work");
  tour.UntilShown("12,500");
  tour.UntilShown("4.5M");
  // This check doesn't wait; the two waits for numbers above give the forge its time.
  tour.Check(tour.Shows("Forged") && tour.Shows("2,000/2,000"), "the forge has ended");

  tour.Check(tour.Node(screen, "Page/Muster/Down") != nullptr, "there is more of the muster below");
  // Each drag goes from 50 below the list's point to 50 above it, so the content moves up by 100
  // and the first lines leave the view.
  for (const char* list : {"Muster/List", "Log/List"}) tour.Drag(at(list) - host::Vec2(0, 50), at(list) + host::Vec2(0, 50));
  tour.Wait(1);
  tour.Check(tour.Node(screen, "Page/Muster/Up") != nullptr && !tour.Shows("Day 1: all"), "both lists have moved");
  tour.Picture("moved");

  tour.TapText("Ask");
  tour.UntilShown("Shall the camp move on?");
  tour.Wait(0.5f);
  tour.Check(tour.Node("UI-Backblack.prefab", "Black") && !tour.Node(screen, "Page"), "the dialog stands alone over the dark");
  tour.Picture("asked");
  tour.Press(host::Key::Escape);  // as "Not yet"
  tour.UntilShown("The muster is complete");
  tour.Check(!tour.Node("UI-Backblack.prefab", "Black"), "the dark has gone with it");
  tour.LeaveShowcase();

  tour.OpenShowcase("Controls");
  tour.TapText("Next day");
  // The day outlives the page, so one tap leads from day 2 to day 3.
  tour.UntilShown("Day 3 has begun");
  tour.Wait(0.3f);
  // A dialog would have taken the page away, as "Ask" did before; a page still standing means that
  // nothing has asked again.
  tour.Check(tour.Node(screen, "Page"), "a button does nothing of what it did the time before");
  tour.LeaveShowcase();
}
