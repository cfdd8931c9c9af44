/*
 * Shows a screen of interface controls, each card driven by buttons, timers or lists, with
 * captions that tell what has just happened. ControlsShow opens the screen, passes its Say on to
 * its own captions and offers buttons that call NextDay, Forge and Ask. The screen binds its
 * controls in Controllers, sets them up once in OnInit, and starts what has to run anew in OnShow.
 * A small dialog can lie on top, and is closed apart from the screen.
 */
#include "host/base/Format.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/UIState.h"
#include "ui/framework/controls/GameCheckBox.h"
#include "ui/framework/controls/GameColorMaskImage.h"
#include "ui/framework/controls/GameCountDown.h"
#include "ui/framework/controls/GameJumpNumber.h"
#include "ui/framework/controls/GamePanelExpander.h"
#include "ui/framework/controls/GameProgressBar.h"
#include "ui/framework/controls/GameTextScroll.h"
#include "ui/framework/facade/UI.h"
#include "ui/framework/lists/GameScrollView.h"
#include "ui/framework/lists/GameTileLoop2.h"
#include "ui/framework/lists/GameTileLoopPer.h"

using namespace VlkGame;
using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

constexpr char kScreen[] = "UI-Controls.prefab", kAsk[] = "UI-Ask.prefab";

struct Line : GameTileItem {
  void OnInit() override {
    GameTileItem::OnInit();
    text = TryMake<GameLabel>("Text");
  }
  Ptr<GameLabel> text;
};

// Each card shows a few controls at their work.
class ControlsUI : public UILogicBase {
 public:
  Action<const std::string&> Say;

  void OnInit() override {
    UILogicBase::OnInit();
    for (int i = 0; i < 3; ++i) {
      auto quest = Make<GameUIState>(host::Format("Page:Quests:Chapter:Quest{0}", i));
      auto done = [=, this] { Say(host::Format("Quest {0} is done", i + 1)); };
      // The callback is stored in the quest, so it holds the quest by plain pointer; an owning one
      // would keep the quest alive through itself. It reads day_ at the click, not now: on day 2
      // quests 0 and 1 respond and quest 2 does not.
      quest->AddClickCallBack({this, [=, this, own = quest.get()](GameObject*) {
                                 if (i < day_) own->SetState("Done", {this, done});
                               }});
    }
    // day_ starts at 0, so this call opens day 1.
    NextDay();

    sword_->SetMaskColor(host::ToColor({14, 22, 38, 230}));
    // The mask covers what is still to be done: with the work at 0.25, it stands at 0.75.
    work_->OnValueChanged += {this, [this](float done) { sword_->SetMaskProgress(1 - done); }};
    time_->SetEndCallBack({this, [this] { time_->Text("Forged"); }});

    drawer_->Direction(PanelExpandDirection::Left);
    arrow_->Direction(PanelExpandRotation::LeftRotation);
    shelf_->Direction(PanelExpandWidth::AddWidth);
    note_->AlphaShowWay(PanelExpandAlpha::AddAlpha);

    mail_->SetClickCD(1, {this, [this] { Say("The scout is still saddling"); }});
    ride_->AddChangeCallBack({this, [this](bool ready) { Say(ready ? "The horses are saddled" : "The horses rest"); }});

    muster_->onUpdateItem = {this, [this](GameObject* node, int index) {
                               muster_->GetComponentByObjectRecursion<GameTileItem>(node)->Text(std::to_string(index + 1));
                             }};
    muster_->OnEnsureSizeEnd += {this, [this] { Say("The muster is complete"); }};
    muster_->perAddNum = 4;
    scroll_->AddVerticalAutoHide(up_, down_);

    // Every third line, from index 0 on, is 96 high and the others 60. The same height goes to the
    // widget and back to the list, and the two must agree or the lines would overlap or gape.
    log_->AddListener<std::string, Line>({this, [](const Ptr<std::string>& text, const Ptr<Line>& line, int index) {
                                            float height = index % 3 == 0 ? 96 : 60;
                                            line->Widget()->SizeDelta({line->Widget()->SizeDelta().x, height});
                                            line->text->Text(*text);
                                            return height;
                                          }});
    for (int i = 1; i <= 40; ++i) Log(host::Format("Day {0}: all is quiet", i));
  }

  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    muster_->EnsureSize<GameTileItem>(500);
    news_->StartRun(5, 0, FindChild("Page/Camp/News")->transform()->rectTransform());
    // Takes up work that was under way: a bar at 0.4 has 1.8 seconds left. At 0 nothing was begun,
    // and at 1 it is finished, so neither starts again.
    if (work_->Value() > 0 && work_->Value() < 1) Forge(work_->Value());  // hidden bars stop
  }

  void NextDay() {
    // Runs 1, 2, 3, 4 and then 1 again.
    day_ = day_ % 4 + 1;
    chapter_->SetGroup(host::Format("Day {0}", day_), {this, [this] { Say(host::Format("Day {0} has begun", day_)); }});
  }
  // The whole work takes 3 seconds, so starting at 0.5 leaves 1.5. The clock and the bar get the
  // same time and end together; the gold and power numbers start only when the bar is full.
  void Forge(float done) {
    const float left = 3 * (1 - done);
    work_->Value(done);
    time_->StartRun(left, ECountDownOpt::MinuteValid | ECountDownOpt::SecondValid);
    work_->TweenValueWithTime(1, left, swords_, 2000, {this, [this] {
                                                         gold_->StartRun(0, 12'500, 1, 0.05f);
                                                         power_->StartRun(2, {"", "K", "M"}, 0, 4'560'000, 1, 0.05f);
                                                       }});
  }
  void Ask() { ShowFrameByPanel(kAsk); }

 protected:
  // OnInit uses these fields straight after the base's OnInit, so a control it touches needs its
  // path here.
  void Controllers(UIControllerList& ui) override {
    ui("Page:Quests:Chapter", chapter_);
    ui("Page:Forge:Sword", sword_);
    ui("Page:Forge:Time", time_);
    ui("Page:Forge:Work", work_);
    ui("Page:Forge:Swords", swords_);
    ui("Page:Forge:Gold", gold_);
    ui("Page:Forge:Power", power_);
    ui("Page:Store:Open", open_, {this, &ControlsUI::Open});
    ui("Page:Store:Arrow", arrow_);
    ui("Page:Store:Shelf", shelf_);
    ui("Page:Store:Note", note_);
    ui("Page:Store:Room:Drawer", drawer_);
    // A number below zero counts as none, so the first click shows 1 and each later one adds 1.
    ui("Page:Camp:Mail", mail_, {this, [this](GameObject*) { mail_->ShowSign(true, std::max(mail_->Number(), 0) + 1); }});
    ui("Page:Camp:Ride", ride_);
    ui("Page:Camp:News:Text", news_);
    ui("Page:Muster:List:Content", muster_);
    ui("Page:Muster:List", scroll_);
    ui("Page:Muster:Up", up_);
    ui("Page:Muster:Down", down_);
    ui("Page:Log:List:Content", log_);
  }

 private:
  // Each of the four is toggled without being told a state, so they have to be toggled together to
  // stay in step.
  void Open(GameObject*) {
    drawer_->Toggle();
    arrow_->Toggle();
    shelf_->Toggle();
    note_->Toggle();
  }
  // The text goes in as a shared pointer to a string, the type that the listener in OnInit is
  // registered for.
  void Log(std::string text) { log_->AddData(std::make_shared<std::string>(std::move(text))); }

  Ptr<GameGroup> chapter_;
  Ptr<GameColorMaskImage> sword_;
  Ptr<GameCountDown> time_;
  Ptr<GameProgressBar> work_;
  Ptr<GameLabel> swords_, up_, down_;
  Ptr<GameJumpNumber> gold_;
  Ptr<GameCurrencyJumpNumber> power_;
  Ptr<GameButton> open_;
  Ptr<GamePanelExpander> drawer_;
  Ptr<GamePanelTweenRotation> arrow_;
  Ptr<GamePanelTweenWidth> shelf_;
  Ptr<GamePanelAplha> note_;
  Ptr<GameIndicateButton> mail_;
  Ptr<GameCheckBox> ride_;
  Ptr<GameTextScroll> news_;
  Ptr<GameTileLoopPer> muster_;
  Ptr<GameScrollView> scroll_;
  Ptr<GameTileLoop2> log_;
  int day_ = 0;  // of four; the quests beyond its number are locked
};
REGISTER_UI(kScreen, ControlsUI);

// It is closed by its own button or by ControlsShow::CloseDialog.
class AskUI : public UILogicBase {
 public:
  void OnInit() override {
    UILogicBase::OnInit();
    SetCloseBtnID("Box:Close");
  }
};
REGISTER_UI(kAsk, AskUI);

class ControlsShow : public Showcase {
 public:
  bool KeepsTown() const override { return true; }
  void Open() override {
    // The cast holds because kScreen is registered with ControlsUI. The buttons below call
    // straight into this object, so it has to be there before they are made.
    screen_ = static_cast<ControlsUI*>(UI::ShowUI(kScreen, {}, {}, false));
    screen_->Say += {this, [this](const std::string& caption) { Say(caption); }};
    Button("Next day", {screen_.get(), &ControlsUI::NextDay});
    Button("Forge", {this, [this] { screen_->Forge(0); }});
    Button("Ask", {screen_.get(), &ControlsUI::Ask});
  }
  void Close() override {
    // The dialog goes before the screen that showed it.
    UI::HideUIAndDestroy(kAsk);
    UI::HideUIAndDestroy(kScreen);
  }
  // Hides the dialog only if it can be seen, and then answers true through the comma; with no
  // dialog open it answers false and does nothing.
  bool CloseDialog() override { return UI::IsVisible(kAsk) && (UI::HideUI(kAsk), true); }

 private:
  Ref<ControlsUI> screen_;
};
SHOWCASE("Controls", ControlsShow);

}  // namespace
}  // namespace SlgGame::Hotfix
