/*
 * Switches the page through three languages and checks words, fonts and a node meant for one of
 * them. A number set going by "Collect" and a rolling title run on meanwhile, so their checks
 * depend on where they stand in this order.
 */
#include "host/canvas/Font.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Text.h"
#include "sample/tour/widgets/Page.h"

PAGE(4, "Language") {
  auto speaks = [&](const std::string& language, const std::string& words, const std::string& font) {
    tour.Tap(screen, "Page/Notice/" + language);
    tour.UntilShown(words);
    for (std::string name : {"Heading", "Motto"}) {
      auto* text = tour.Node(screen, "Page/Notice/" + name)->GetComponent<host::TextGraphic>();
      // The font may change later than the words, so this waits instead of checking at once.
      tour.Until(name + " is set in " + font, [&] { return text->Font() && text->Font()->Name() == font; });
    }
    // Compares two truths: the node must show in English, and must not in the others.
    tour.Check(tour.Shows("Only those who read English") == (language == "English"), "one node is for English alone");
    tour.Wait(0.5f);
  };
  auto* title = tour.Node(screen, "Page/Roller/Mask/Text")->transform()->rectTransform();
  // Kept from before the switches, to compare with at the end.
  float start = title->AnchoredPosition().x;

  speaks("Chinese", "已有48位宾客到场", "TitleSans");
  tour.Picture("language-chinese");
  tour.TapText("Collect");
  speaks("Arabic", "وليمة الحصاد", "TitleSans");
  tour.Check(!tour.Shows("1200") && !tour.Shows("5000"), "the number is on its way");
  tour.Picture("language-arabic");
  speaks("English", "48 guests have come", "TitleSerif");
  tour.UntilShown("5000");
  tour.Check(title->AnchoredPosition().x < start, "the long title rolls");
  tour.Picture("language");
}
