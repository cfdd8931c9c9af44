/*
 * Shows how red-dot badges follow their categories. Each of three branches of one hero gets a
 * badge and three buttons that raise or reset its count, and a further badge listens to the hero's
 * category and tells its count in the caption. Buttons and badges don't know each other: they meet
 * in RedDotManager, by the same path.
 */
#include "sample/hotfix/widgets/Gallery.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/widgets/badges/RedDotCategoryNames.h"
#include "ui/widgets/badges/RedDotManager.h"
#include "ui/widgets/badges/UIRedDot.h"

using namespace VlkGame;

namespace SlgGame::Hotfix {
namespace {

class BadgesPage : public GalleryPage {
 public:
  void OnInit() override {
    GalleryPage::OnInit();
    constexpr int Hero = 7;
    Branch("Equipment", RedDotCategoryNames::HeroEquipFun(Hero));
    Branch("Talents", RedDotCategoryNames::HeroTalentFun(Hero));
    Branch("Summons", RedDotCategoryNames::HeroSummonFun(Hero));
    Make<UIRedDot>("Page:Menu:Hero:Badge")->Listen(RedDotCategoryNames::Hero(), -1, [](int32_t count) {
      Say(Format("Things that wait for the hero: {0}", count));
    });
  }

 private:
  void Branch(const std::string& name, const std::string& path) {
    // The three handlers keep this address, so the category must stay where it is for as long as
    // the buttons can be tapped.
    RedDotCategory* node = &RedDotManager::Inst().Category(path);
    // Goes up one at a time and reads the count anew at each step, so mark(50) makes fifty calls
    // of Set.
    auto mark = [node](int count) {
      while (count-- > 0) node->Set(node->GetCount() + 1);
    };
    std::string id = "Page:Menu:" + name;
    Make<UIRedDot>(id + ":Entry:Badge")->Listen(path);
    Make<GameButton>(id + ":One")->AddClickCallBack([mark](GameObject*) { mark(1); });
    Make<GameButton>(id + ":Many")->AddClickCallBack([mark](GameObject*) { mark(50); });
    Make<GameButton>(id + ":Clear")->AddClickCallBack([node](GameObject*) { node->Reset(); });
  }
};
GALLERY_PAGE(2, "Badges", BadgesPage);

}  // namespace
}  // namespace SlgGame::Hotfix
