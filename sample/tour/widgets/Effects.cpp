/*
 * Starts several effects a fraction of a second apart, so that one picture catches them together,
 * and then waits for their ends. After that it measures the blur in the picture itself, and leaves
 * the page while a blur is under way.
 */
#include "sample/tour/widgets/Page.h"

PAGE(7, "Effects") {
  auto go = [&](const std::string& card) { tour.Tap(screen, "Page/Cards/" + card + "/Go"); };
  tour.Wait(1);
  go("Bar");
  tour.Wait(0.4f);
  go("Tips");
  go("Route");
  tour.Wait(0.3f);
  go("Flight");
  tour.Wait(0.2f);
  go("Banner");
  go("Wipe");
  tour.Wait(0.17f);
  tour.Check(tour.Shows("1,200 food") && tour.Shows("35 gems"), "the tips stack up");
  tour.Picture("effects");
  tour.UntilShown("The cheer is over");
  tour.UntilShown("The star has arrived");
  tour.UntilShown("The troops are trained");

  go("Blur");
  tour.Wait(0.6f);
  host::Picture picture = tour.Picture("blur");
  int sharpest = 0;
  // The largest step in green between neighbours along one row. A sharp edge from 200 to 120 would
  // give 80 and fail the limit of 20.
  for (int x = 1; x < 300; ++x) sharpest = std::max(sharpest, std::abs(picture.At(x, 380).g - picture.At(x - 1, 380).g));
  tour.Check(sharpest < 20, "the town is blurred");
  tour.Tap(screen, "Page/Dialog/Close");
  go("Blur");
  tour.Press(host::Key::Escape);
  go("Blur");  // and away in the midst of it
  tour.TapText("Text");
  tour.Wait(0.1f);
  tour.TapText("Effects");
  tour.Until("the frost is there again", [&] { return tour.Node(screen, "Page/Cards/Sparks/Stage/Round/Effect"); });
}
