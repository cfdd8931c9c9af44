/*
 * Taps menu buttons that raise and clear counts, and checks what the badge on their common parent
 * makes of them.
 */
#include "host/canvas/Text.h"
#include "sample/tour/widgets/Page.h"

PAGE(2, "Badges") {
  auto tap = [&](std::initializer_list<std::string> buttons) {
    for (const std::string& button : buttons) {
      tour.Tap(screen, "Page/Menu/" + button);
      tour.Wait(0.4f);
    }
  };
  // A label that isn't there reads as empty text, the same as a blank one. The last check
  // therefore asks for the badge's node itself.
  auto parent = [&](const std::string& label) {
    host::GameObject* node = tour.Node(screen, "Page/Menu/Hero/Badge/" + label);
    return node ? node->GetComponent<host::Text>()->text() : "";
  };
  // Two taps on one button and one on another add up to 3.
  tap({"Equipment/One", "Equipment/One", "Summons/One"});
  tour.Check(parent("RedDotCount") == "3", "the parent shows 3");
  tour.Picture("badges");
  tap({"Talents/Many", "Summons/Many"});
  tour.Check(parent("RedDotMore") == "..." && parent("RedDotCount").empty(), "the parent shows ...");
  tour.Picture("badges-many");
  tap({"Equipment/Clear", "Talents/Clear", "Summons/Clear"});
  tour.Check(!tour.Node(screen, "Page/Menu/Hero/Badge"), "the parent shows nothing");
}
