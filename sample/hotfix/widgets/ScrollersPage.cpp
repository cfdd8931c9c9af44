/*
 * Ties the scrolling widgets of its screen to the caption, so that each choice or turn is told,
 * and draws a radar of three polygons. The page keeps no state: the widgets are found in the tree,
 * and their handlers carry at most a name. The list of the drop-down counts as the page's dialog.
 */
#include "host/base/Format.h"
#include "sample/hotfix/widgets/Gallery.h"
#include "ui/framework/controls/GameDropdown.h"
#include "ui/framework/controls/GameTexture.h"
#include "ui/framework/lists/GameScrollPage.h"
#include "ui/widgets/scrollers/Carousel.h"
#include "ui/widgets/scrollers/ScrollRectCenter.h"

using namespace VlkGame;

namespace SlgGame::Hotfix {
namespace {

class ScrollersPage : public GalleryPage {
 public:
  void OnInit() override {
    GalleryPage::OnInit();
    // Inactive ones are hooked up too. Each handler keeps a copy of the parent's name, which tells
    // the carousels apart in the caption.
    for (auto* carousel : Root()->GetComponentsInChildren<VkGUI::Carousel>(true))
      carousel->SelectItem = [name = carousel->transform()->Parent()->Name()](int item) {
        Say(Format("{0}: item {1}", name, item + 1));
      };
    for (int i = 0; i < 5; ++i)
      Make<GameScrollPage>(Format("Page:Pages:List:Content:Shelf{0}", i))->OnPageChange +=
          [](int page) { Say(Format("Turned to page {0}", page + 1)); };
    auto troops = Make<GameDropdown>("Page:Choices:Troops");
    troops->AddChangeCallBack([](int choice) { Say(Format("Troop {0} is chosen", choice + 1)); });
    Root()->GetComponentInChildren<ScrollRectCenter>(true)->OnAdaptationPosEnd = [](GameObject* row) {
      Say("The rally starts at " + row->Name());
    };
    Radar("Outer", {1, 1, 1, 1, 1});
    Radar("Inner", {0.5f, 0.5f, 0.5f, 0.5f, 0.5f});
    Radar("Values", {0.95f, 0.6f, 0.35f, 0.7f, 0.85f});
  }
  bool CloseDialog() override {
    auto* troops = Root()->GetComponentInChildren<host::Dropdown>();
    // The list exists only while the drop-down is open, so a closed one gives false and leaves the
    // call to others.
    return troops->List() && (troops->Hide(), true);
  }

 private:
  // One corner for each value, where 1 reaches the full radius of 140 and 0 the middle.
  void Radar(const std::string& name, const std::vector<float>& values) {
    std::vector<host::Vec3> corners;
    for (float value : values) {
      // The corners made so far give the index of the next. Sine for x and cosine for y start at
      // the top and go clockwise: with five values a step is 72 degrees, and corner 1 at full
      // value lies near (133, 43).
      float angle = glm::two_pi<float>() * float(corners.size()) / float(values.size());
      corners.push_back(140 * value * host::Vec3(std::sin(angle), std::cos(angle), 0));
    }
    Make<GamePolygon>("Page:Radar:" + name)->SetPositions(corners);
  }
};
GALLERY_PAGE(6, "Scrollers", ScrollersPage);

}  // namespace
}  // namespace SlgGame::Hotfix
