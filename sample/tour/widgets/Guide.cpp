/*
 * Taps a dark and a lit button on each of three cards, and reads from the card's own text which of
 * them reacted.
 */
#include "host/canvas/Text.h"
#include "sample/tour/widgets/Page.h"

PAGE(5, "Guide") {
  for (auto [card, lit, dark] :
       {std::array{"Light", "Build", "March"}, {"Frame", "March", "Gather"}, {"Hole", "Gather", "Build"}}) {
    std::string path = std::string("Page/") + card;
    auto heard = [&] { return tour.Node(screen, path + "/Heard")->GetComponent<host::Text>()->text(); };
    // The dark one goes first: after the lit one, the text would already name a button.
    tour.Tap(sample::Tour::PointOf(tour.Node(screen, path + "/Stage/" + dark)));
    tour.Check(heard() == "Tap the lit button", "a button in the dark doesn't react");
    tour.Tap(sample::Tour::PointOf(tour.Node(screen, path + "/Stage/" + lit)));
    tour.Check(heard() == std::string(lit) + " was tapped", "the lit button reacts");
  }
  tour.Wait(0.3f);
  tour.Picture("guide");
}
