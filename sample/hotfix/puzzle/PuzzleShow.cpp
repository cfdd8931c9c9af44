/*
 * Offers three puzzle levels as one show-case, each on a fresh LinkUI. Open creates the Spine
 * singletons before the first screen needs them, Play swaps screens and passes their captions on
 * to the frame, and Close undoes it all in reverse.
 */
#include "localization/Lang.h"
#include "puzzle/spine/SpineManager.h"
#include "puzzle/spine/SpineResMgr.h"
#include "resources/TheResources.h"
#include "sample/hotfix/puzzle/LinkUI.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "ui/framework/facade/UI.h"

using Chess::Common::SpineManager;
using Chess::Utility::SpineResMgr;
using Velkin::Resources::TheResources;
using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

constexpr std::array kLevels = {"default.bytes", "quarry.bytes", "stalemate.bytes"};
constexpr int32_t kSeed = 7;

class PuzzleShow : public Showcase {
 public:
  bool KeepsTown() const override { return true; }

  void Open() override {
    SpineResMgr::Create();
    SpineManager::Create();
    TheResources()->MaxInstantiateCount(0);  // or tiles and chips would appear one after another
    // Goes through screen_ at each click, since Play replaces the screen.
    Button(Lang::Get("puzzle_guide"), {this, [this] { screen_->ToggleGuide(); }});
    Button(Lang::Get("puzzle_again"), {this, [this] { Play(level_); }});
    // Wraps around: after level 2 comes (2 + 1) % 3 = 0.
    Button(Lang::Get("puzzle_next"), {this, [this] { Play((level_ + 1) % kLevels.size()); }});
    Play(0);
  }

  void Update() override {
    if (screen_) screen_->EachFrame();
  }

  void Close() override {
    CloseScreen(LinkUI::ScreenName);
    TheResources()->MaxInstantiateCount(instances_);
    SpineManager::ReleaseSingle();
    SpineResMgr::ReleaseSingle();
  }

 private:
  void Play(size_t level) {
    // Destroys the old screen, so life and gauges start anew.
    CloseScreen(LinkUI::ScreenName);
    screen_ = static_cast<LinkUI*>(UI::ShowUI(LinkUI::ScreenName, {}, {}, false));
    // Joined before Begin, so that no caption from the loading is lost.
    screen_->Say += {this, [this](const std::string& caption) { Say(caption); }};
    screen_->Begin(kLevels[level_ = level], kSeed);
  }

  Ref<LinkUI> screen_;
  size_t level_ = 0;
  // Read when the object is made, before Open sets 0, so Close can restore it.
  const int instances_ = TheResources()->MaxInstantiateCount();  // a frame
};
SHOWCASE("Puzzle", PuzzleShow);

}  // namespace
}  // namespace SlgGame::Hotfix
