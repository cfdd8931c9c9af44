/*
 * Keeps the gallery's pages in a map built on first use, so it is there for static initialisers
 * too, and plays them by rising number.
 */
#include "sample/tour/widgets/Page.h"

std::map<int, sample::Page>& sample::Page::All() {
  static std::map<int, Page> pages;
  return pages;
}

STOP(widgets, "the gallery of the widget kit, page by page") {
  tour.OpenShowcase("Widgets");
  for (const auto& [number, page] : sample::Page::All()) {
    std::string screen = "UI-Widgets" + page.title + ".prefab";
    tour.TapText(page.title);
    tour.Until("the page " + page.title + " shows", [&] { return tour.Node(screen, "Page") != nullptr; });
    page.play(tour, screen);
  }
  tour.LeaveShowcase();
}
