/*
 * Runs the show-case of the widget pages, with a button for each registered title and one page
 * open at a time. TurnTo destroys the open screen before it shows the next, so a page starts
 * afresh whenever the player comes back to it. Pages speak through GalleryPage::Say, which reaches
 * the gallery that was opened last.
 */
#include "sample/hotfix/widgets/Gallery.h"

#include "sample/hotfix/showcase/Showcase.h"
#include "ui/framework/facade/UI.h"

using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

class Gallery;
Ref<Gallery> gallery;

class Gallery : public Showcase {
 public:
  using Showcase::Say;
  bool KeepsTown() const override { return true; }

  void Open() override {
    gallery = this;
    for (const auto& [number, title] : GalleryPage::Titles()) {
      Button(title, {this, [this, title] { TurnTo(title); }});
      // The map is sorted by number, so the page with the lowest one opens first. After that
      // screen_ is filled, and the other titles only get their buttons.
      if (screen_.empty()) TurnTo(title);
    }
  }

  void Close() override {
    // The name is taken out before the screen goes, so a second Close finds nothing to do.
    if (!screen_.empty()) UI::HideUIAndDestroy(std::exchange(screen_, ""));
  }
  bool CloseDialog() override { return page_ && page_->CloseDialog(); }

 private:
  void TurnTo(const std::string& title) {
    if (GalleryPage::ScreenOf(title) == screen_) return;
    Close();
    Say("Widgets: " + title);
    screen_ = GalleryPage::ScreenOf(title);
    page_ = static_cast<GalleryPage*>(UI::ShowUI(screen_, {}, {}, false));
  }

  std::string screen_;
  Ref<GalleryPage> page_;
};
SHOWCASE("Widgets", Gallery);

}  // namespace

// The pages register while statics are being initialised, in no fixed order between files. A
// static inside the function is made at the first call, so the map is there for whichever page
// comes first. Numbers must differ: emplace keeps the first title of a number and drops the
// second.
std::map<int, std::string>& GalleryPage::Titles() {
  static std::map<int, std::string> titles;
  return titles;
}

void GalleryPage::Say(const std::string& caption) {
  if (gallery) gallery->Say(caption);
}

}  // namespace SlgGame::Hotfix
