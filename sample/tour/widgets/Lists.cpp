/*
 * Opens branches of a tree, removes an entry, and runs to the end of a very long list and back a
 * little. Between the steps it waits for the words that tell that the lists have caught up.
 */
#include "host/canvas/Text.h"
#include "sample/tour/widgets/Page.h"

PAGE(1, "Lists") {
  tour.UntilShown("No. 2: a fine shield");
  tour.TapText("▸  Archers");
  tour.Wait(0.2f);
  tour.TapText("▸  Veterans");
  tour.UntilShown("Second company");
  tour.Check(tour.Shows("▸  Infantry"), "the other branch has closed");
  tour.TapText("No. 2: a fine shield");
  tour.Wait(0.15f);
  tour.Picture("lists");
  tour.UntilShown("No. 2 is gone");
  tour.Check(!tour.Shows("No. 2: a"), "the entry has left the list");

  tour.TapText("To the end");
  tour.UntilShown("No. 9999");
  auto* view = tour.Node(screen, "Page/Long/Scroll/View");
  // Counts hidden texts too, so views that are merely switched off would not pass. With entries up
  // to No. 9999, fewer than 60 texts means that views are shared.
  tour.Check(view->GetComponentsInChildren<host::Text>(true).size() < 60, "only entries in sight have views");
  host::Vec2 middle = tour.PointOf(view);
  tour.Drag(middle - host::Vec2(0, 150), middle + host::Vec2(0, 150));
  tour.UntilShown("10,019 entries");
  tour.UntilShown("Shelf 501");
  tour.Tap(tour.PointOf(tour.Node(screen, "Page/Bag/Cells")) + host::Vec2(40, -30));
  tour.Wait(0.3f);
  tour.Picture("lists-end");
}
