/*
 * Leads the player from button to button on little stages. A tap tells the button's name on its
 * card and calls Lead for the next one, which moves the card's mask there. Lead goes by the
 * component that it finds on the mask, a light or a frame, and leaves a mask with neither as it
 * is.
 */
#include "host/base/Format.h"
#include "sample/hotfix/widgets/Gallery.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameLabel.h"
#include "ui/widgets/guide/GuideHightLightMask.h"
#include "ui/widgets/guide/NoviceGuideFilter.h"

using namespace VlkGame;

namespace SlgGame::Hotfix {
namespace {

// Three little tutorials. The first two lead on to the next button.
class GuidePage : public GalleryPage {
 public:
  void OnInit() override {
    GalleryPage::OnInit();
    for (std::string card : {"Light", "Frame", "Hole"}) {
      Ptr<GameLabel> heard = Make<GameLabel>("Page:" + card + ":Heard");
      for (int i = 0; i < kOrders; ++i)
        Make<GameButton>("Page:" + card + ":Stage:" + kNames[i])->AddClickCallBack({this, [=, this](GameObject*) {
                                                                                      heard->Text(
                                                                                          Format("{0} was tapped", kNames[i]));
                                                                                      // The last button leads back to the first: for
                                                                                      // "March" i is 2, and (2 + 1) % 3 is 0, "Build".
                                                                                      Lead(card, (i + 1) % kOrders);
                                                                                    }});
    }
  }
  void OnShow(const std::any& param) override {
    GalleryPage::OnShow(param);
    // Done at each showing, so the lessons start over when the page comes back: the light at
    // "Build", the frame at "March".
    Lead("Light", 0);
    Lead("Frame", 2);
  }

 private:
  static constexpr int kOrders = 3;
  static constexpr const char* kNames[kOrders] = {"Build", "Gather", "March"};

  // The order is an index into kNames and must be from 0 to 2. The names are also those of the
  // objects below the stage, so a button renamed in the prefab must be renamed in kNames too.
  void Lead(const std::string& card, int order) {
    host::Transform* stage = Transform()->Find("Page/" + card + "/Stage");
    host::RectTransform* button = stage->Find(kNames[order])->rectTransform();
    if (auto* light = stage->Find("Mask")->GetComponent<VkGUI::GuideHightPassEventLightMask>()) {
      // Anchored positions count from the anchors within the parent, so the arrow meets the button
      // only if both are anchored alike.
      light->arrow->AnchoredPosition(button->AnchoredPosition());
      light->AnimUI(button->gameObject());
      light->ClickHandOut([] { Say("That is beside the light"); });
    } else if (auto* frame = stage->Find("Mask")->GetComponent<NoviceGuideFilter>()) {
      // The new rectangle is set before the mask shows, or it could appear around the former
      // button.
      frame->ValidRect = button;
      frame->ShowMask(true);
    }
  }
};
GALLERY_PAGE(5, "Guide", GuidePage);

}  // namespace
}  // namespace SlgGame::Hotfix
