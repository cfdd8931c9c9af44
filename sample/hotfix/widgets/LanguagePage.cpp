/*
 * Switches the language of the game from three buttons and rolls a gold counter up to a new total.
 * The line about the guests is set by key and parameter instead of finished words, so that it can
 * be written anew in another language. Collect keeps the true total in owned_, while the roller
 * only shows the way there.
 */
#include "localization/LocalizationMod.h"
#include "sample/hotfix/widgets/Gallery.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/widgets/text/NumberRoller.h"

using namespace VlkGame;

namespace SlgGame::Hotfix {
namespace {

class LanguagePage : public GalleryPage {
 public:
  void OnInit() override {
    GalleryPage::OnInit();
    guests_->SetLanguageParams("widgets_guests", 48);
    Offer("English", GameLanguage::English);
    Offer("Chinese", GameLanguage::ChineseSimplified);
    Offer("Arabic", GameLanguage::Arabic);
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Page:Notice:Guests", guests_);
    ui("Page:Counter:Gold", gold_);
    ui("Page:Counter:Collect", collect_, {this, [this](GameObject*) { Collect(); }});
  }

 private:
  void Offer(const std::string& button, GameLanguage language) {
    Make<GameButton>("Page:Notice:" + button)->AddClickCallBack([language](GameObject*) {
      LocalizationMod::Inst().SetLang(language, false);
    });
  }

  void Collect() {
    // The exchange stores the new total and gives back the old one: the first tap rolls from 1200
    // to 5000, the second from 5000 to 8800. The total is complete before the roll starts, so a
    // tap during a roll loses nothing.
    int64_t before = std::exchange(owned_, owned_ + 3800);
    gold_->GetComponent<NumberRoller>()->RollingNumberInTime(gold_->gameObject, before, owned_, 1, true);
  }

  Ptr<GameLabel> guests_, gold_;
  Ptr<GameButton> collect_;
  int64_t owned_ = 1200;
};
GALLERY_PAGE(4, "Language", LanguagePage);

}  // namespace
}  // namespace SlgGame::Hotfix
