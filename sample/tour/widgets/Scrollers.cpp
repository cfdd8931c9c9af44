/*
 * Drags and taps its way through a ring, a row, pages with a list inside, a wheel and some
 * choices. It checks the words they report, and compares positions before and after a drag.
 */
#include "sample/tour/widgets/Page.h"

PAGE(6, "Scrollers") {
  using Vec2 = sample::Tour::Vec2;
  // Looks the node up at each call, so it gives where the node is now, not where it was.
  auto at = [&](const std::string& path) { return sample::Tour::PointOf(tour.Node(screen, "Page/" + path)); };
  auto drag = [&](const std::string& path, Vec2 way) { tour.Drag(at(path), at(path) + way); };

  tour.Tap(screen, "Page/Ring/Items/Item1");
  tour.UntilShown("Ring: item 2");
  drag("Row/Items", {-90, 0});
  tour.UntilShown("Row: item 4");

  // Kept from before the drags, as the shelf moves with its list.
  Vec2 shelf = at("Pages/List/Content/Shelf1");
  tour.Drag(shelf + Vec2(120, 0), shelf - Vec2(120, 0));
  tour.UntilShown("Turned to page 2");
  // Mostly upright, so it should go to the list and not to the pages around it; 5 of the 24 units
  // are enough to pass.
  drag("Pages/List/Content/Shelf1", {0, 24});
  tour.Check(at("Pages/List/Content/Shelf1").y > shelf.y + 5, "a drag across the pages moves the list");

  drag("Picker/Wheel", {0, 90});
  tour.UntilShown("The rally starts at 03:00");
  tour.Check(glm::distance(at("Picker/Wheel/Content/03:00"), at("Picker/Wheel/Line")) < 1,
             "the hour that is told lies on the line");
  Vec2 loose = at("Choices/Loose");
  drag("Choices/Loose", {-16, 34});
  // Fifteen of the finger's 34 units are enough, which leaves room for a drag that starts late.
  tour.Check(at("Choices/Loose").y > loose.y + 15, "the button follows the finger");
  tour.Tap(at("Choices/Alerts") - Vec2(55, 0));
  tour.Tap(screen, "Page/Choices/Troops");
  tour.UntilShown("Riders");
  tour.Wait(0.3f);
  tour.Picture("scrollers");
  tour.TapText("Riders");
  tour.UntilShown("Troop 3 is chosen");
  tour.Wait(0.3f);
}
