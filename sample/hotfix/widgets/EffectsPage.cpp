/*
 * Plays the kit's effects, each started by the button of its card. OnInit binds the buttons,
 * mostly through Go, and most handlers look up their widget in the page's tree when they are
 * tapped. Award tips and routes are chains: FillTip asks for the next tip, and the end of one
 * route starts the next. The dialog and the cards take turns, as ShowDialog switches one off and
 * the other on.
 */
#include "facade/Cam.h"
#include "game/TimeMod.h"
#include "host/canvas/Text.h"
#include "host/draw/Camera.h"
#include "host/draw/post/Volume.h"
#include "sample/hotfix/widgets/Gallery.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/media/GameUIEffect.h"
#include "ui/widgets/anim/AnimatorPlayCall.h"
#include "ui/widgets/anim/BezierFly.h"
#include "ui/widgets/anim/GameSmoothProgressBar.h"
#include "ui/widgets/anim/MapTranscript.h"
#include "ui/widgets/effects/Backdrops.h"
#include "ui/widgets/effects/UIAwardTipsMgr.h"
#include "ui/widgets/effects/UIEffectSuperHexagon.h"

using namespace VlkGame;

namespace SlgGame::Hotfix {
namespace {

class EffectsPage : public GalleryPage {
 public:
  void OnInit() override {
    GalleryPage::OnInit();
    bar_ = Make<GameSmoothProgressBar>("Page:Cards:Bar:Stage:Bar");
    bar_->StopOnHide = false;  // the troops go on training behind another page
    frost_ = Make<GameUIEffect>("Page:Cards:Sparks:Stage:Round:Effect");
    frost_->Maskable(true);
    frost_->PrefabName("UIFrost.prefab");
    The<UIAwardTipsMgr>()->SetData(this, {this, &EffectsPage::FillTip});

    Go("Blur", [this] { ShowDialog(true); });
    Make<GameButton>("Page:Dialog:Close")->AddClickCallBack({this, [this](GameObject*) { ShowDialog(false); }});
    Go("Wipe", [this] {
      GameObject* wipe = The<UIEffectSuperHexagon>()->gameObject();
      // Off first, since switching on an object that is on already changes nothing, and a second
      // tap would show no wipe.
      wipe->SetActive(false);
      wipe->SetActive(true);
    });
    Go("Tips", [this] {
      // A new tap starts the awards over, even if the last run isn't through.
      given_ = 0;
      The<UIAwardTipsMgr>()->AddTip();
    });
    Go("Flight", [this] { Fly(); });
    Go("Route", [this] { March(0); });
    Go("Bar", [this] {
      constexpr int64_t kMilliseconds = 3000;
      // The bar gets its end in server time and its length, both from the same 3000 ms, so that
      // its start falls on the moment of the tap.
      bar_->StartPlay(TimeMod::Inst().GetServerTimeMS() + kMilliseconds, kMilliseconds, [] { Say("The troops are trained"); });
    });
    Go("Banner",
       [this] { VkGUI::AnimatorExtension::SetTrigger(The<host::Animator>(), "cheer", [] { Say("The cheer is over"); }); });
  }
  void OnShow(const std::any& param) override {
    GalleryPage::OnShow(param);
    frost_->Visible(true);  // effects hide with their screen
  }
  // Its objects stay awake for a while, and would blur what comes next.
  void OnHide() override {
    ShowDialog(false);
    GalleryPage::OnHide();
  }
  // True only if there was a dialog to close: an inactive blur ends the test at once, and
  // otherwise the comma closes the dialog and yields true.
  bool CloseDialog() override { return The<UIBlur>()->gameObject()->ActiveSelf() && (ShowDialog(false), true); }

 private:
  template <class T>
  T* The() const {
    // The argument includes inactive objects. ShowDialog(false) switches the blur's object off,
    // and without it the next dialog couldn't find it again. The first match counts, and callers
    // use it untested, so the screen must hold each type that is asked for.
    return Root()->GetComponentInChildren<T>(true);
  }
  void Go(const std::string& card, Func<void> action) {
    Make<GameButton>("Page:Cards:" + card + ":Go")->AddClickCallBack({this, [action](GameObject*) { action(); }});
  }

  // The cards are off and the blur's object is on before MakeBlur runs. Hiding needs none of the
  // camera's part and returns before it.
  void ShowDialog(bool show) {
    Transform()->Find("Page/Cards")->gameObject()->SetActive(!show);
    The<UIBlur>()->gameObject()->SetActive(show);
    if (!show) return;
    // Later dialogs find the Volume that the first one put on the main camera, so no second one is
    // added.
    Facade::Cam::GetMainCamera()->gameObject()->GetOrAddComponent<host::Volume>();
    The<UIBlur>()->MakeBlur();
  }

  void FillTip(GameObject* tip) {
    constexpr const char* kAwards[] = {"1,200 food", "800 wood", "35 gems", "A speed-up"};
    // The awards go by given_: at 0 the tip reads "1,200 food" and given_ becomes 1, which is
    // below 4 and asks for another. The fourth tip raises it to 4 and ends the chain. It is raised
    // before AddTip, so the next tip finds the right number even if it is filled at once.
    tip->GetComponentInChildren<host::Text>()->text(kAwards[given_++ % std::size(kAwards)]);
    if (given_ < std::size(kAwards)) The<UIAwardTipsMgr>()->AddTip();
  }

  void Fly() {
    auto middleOf = [&](const std::string& name) {
      // Corners 0 and 2 lie opposite each other, so half their sum is the middle, wherever the
      // pivot is.
      auto corners = Transform()->Find("Page/Cards/Flight/Stage/" + name)->rectTransform()->WorldCorners();
      return (corners[0] + corners[2]) / 2.0f;
    };
    BezierFly* star = The<BezierFly>();
    star->transform()->Position(middleOf("Mine"));
    // The speed grows with the distance, so the flight takes about as long on a large screen as on
    // a small one: 600 units apart give a speed of 400.
    star->FlySpeed = glm::distance(middleOf("Mine"), middleOf("Castle")) / 1.5f;
    star->Fly(middleOf("Castle"), [](BezierFly*) { Say("The star has arrived"); });
  }

  void March(int line) {
    MapTranscript* routes = The<MapTranscript>();
    if (line == 0) {
      routes->SwitchLine(0, false);
      routes->SwitchLine(1, false);
    }
    routes->PlayCoverAnimation(line, true, 0.7f, {this, [this, line] { March(line + 1); }});
  }

  Ptr<GameSmoothProgressBar> bar_;
  Ptr<GameUIEffect> frost_;
  size_t given_ = 0;
};
GALLERY_PAGE(7, "Effects", EffectsPage);

}  // namespace
}  // namespace SlgGame::Hotfix
