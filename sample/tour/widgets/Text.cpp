/*
 * Taps a link in each of three languages, and then types text with tags and a listed word to see
 * how it comes out.
 */
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "sample/tour/widgets/Page.h"
#include "ui/widgets/text/AdvancedText.h"

PAGE(3, "Text") {
  for (std::string language : {"Arabic", "Chinese", "English"}) {
    auto* words = tour.Node(screen, "Page/" + language + "/Words")->GetComponent<VkGUI::AdvancedText>();
    tour.Until("the image font has come", [&] { return words->ImageFont() != nullptr; });
    // One more frame after the font has come, before the link's boxes are read.
    tour.Frame();
    const VkGUI::HrefInfo& link = words->Hrefs().at(0);
    tour.Check(link.boxes.size() >= 2, "the link in " + language + " lies on several lines");
    tour.Check(words->text().find("**") != std::string::npos, "a listed word in " + language + " is starred");
    // The link is tapped in its second box, which lies on a later line than the first. The box is
    // in the text's own space, so its middle goes to the world and then to the screen.
    host::Vec3 middle = words->transform()->TransformPoint({link.boxes[1].Center(), 0});
    tour.Tap(host::RectTransform::WorldToScreen(words->Canvas()->EventCamera(), middle));
    tour.UntilShown("The link leads to: " + link.name);
  }
  tour.Tap(screen, "Page/Own/Input");
  tour.Type("A [potion] and a [shield] for that <color=orange>turnip</color> of a <b>[knight] in armour");
  tour.UntilShown("that ****** of a");
  tour.Picture("text");
}
