/*
 * Lists the registered show-cases in a menu and runs one at a time under a common frame. Open
 * hides the menu or the map, shows the frame and then makes and opens the show; Leave closes it
 * and brings back the screen it came from. The shows reach the frame's caption and buttons through
 * the shared frame reference, which Open sets before they run.
 */
#include "sample/hotfix/showcase/Showcase.h"

#include "sample/hotfix/login/LoginMod.h"
#include "sample/hotfix/town/TownMod.h"
#include "sample/hotfix/world/WorldMod.h"
#include "ui/framework/FrameMgr.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/facade/UI.h"
#include "ui/framework/lists/GameUIContainer.h"

using namespace VlkGame;
using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

struct ButtonItem : GameUIComponent {
  void Controllers(UIControllerList& ui) override { ui("Label", label); }
  Ptr<GameLabel> label;
  // Kept in the item and not in the click handler, so that a reused item can get a new action.
  Func<void> action;
};

class MenuUI : public UILogicBase {
 public:
  void OnInit() override {
    UILogicBase::OnInit();
    // Runs once for each menu object, so a show must be registered before that. The map sorts the
    // entries by title.
    for (auto& [title, make] : ShowcaseMod::Inst().all)
      AddButton(*list_, title, {this, [title] { ShowcaseMod::Inst().Open(title); }});
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Box:List", list_);
    ui("Box:Close", close_, {this, &MenuUI::onClickClose});
  }

 private:
  Ptr<GameUIContainer> list_;
  Ptr<GameButton> close_;
};
REGISTER_UI(ShowcaseMod::MenuName, MenuUI);

class FrameUI : public UILogicBase {
 public:
  Ptr<GameUIContainer> buttons;
  Ptr<GameLabel> caption;

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Buttons", buttons);
    ui("Caption:Text", caption);
    ui("Back", back_, {this, [](GameObject*) { ShowcaseMod::Inst().Leave(); }});
  }

 private:
  Ptr<GameButton> back_;
};
REGISTER_UI(ShowcaseMod::FrameName, FrameUI);

// May be empty, so Button, Say and Frame test it first and then do nothing or give null.
Ref<FrameUI> frame;

}  // namespace

void AddButton(GameUIContainer& list, const std::string& label, Func<void> action) {
  auto item = list.AddChild<ButtonItem>();
  item->label->Text(label);
  item->action = std::move(action);
  // An item from the pool still has its handler, and a second one would run the action twice. The
  // action is copied before the call, because it may clear the list or replace the very action
  // that is running.
  if (!item->FromPool) item->AddClickCallBack({item.get(), [own = item.get()](host::GameObject*) { Func<void>(own->action)(); }});
}

void Showcase::Button(const std::string& label, Func<void> action) {
  if (frame) AddButton(*frame->buttons, label, std::move(action));
}

void Showcase::Say(const std::string& caption) {
  if (frame) frame->caption->Text(caption);
}

host::Transform* Showcase::Frame() { return frame ? frame->Root()->transform() : nullptr; }

void Showcase::CloseScreen(const std::string& name) {
  UI::HideUI(name);
  FrameMgr::Inst().DestroyFrameByName(name);
}

ShowcaseMod& ShowcaseMod::Inst() {
  static ShowcaseMod inst;
  return inst;
}

void ShowcaseMod::Open(const std::string& title) {
  if (open_) return;
  // Must be asked before the next line hides the screen; Leave relies on it to choose the way
  // back.
  overMap_ = UI::IsVisible(WorldMod::ScreenName);
  UI::HideUI(overMap_ ? WorldMod::ScreenName : MenuName, {}, false, true);
  frame = static_cast<FrameUI*>(UI::ShowUI(FrameName, {}, {}, false));
  if (frame) {
    frame->caption->Text(title);
    frame->buttons->Clear();
  }
  // The title must be a key of all, since at throws otherwise.
  open_ = all.at(title)();
  if (!open_->KeepsTown()) TownMod::Inst().Hide();
  open_->Open();
}

void ShowcaseMod::Leave() {
  // The show closes while its frame still exists, so Close can still use it.
  Dispose();
  if (frame) frame->buttons->Clear();  // its object serves the next one
  UI::HideUIAndDestroy(FrameName);
  if (overMap_) return void(UI::ShowUI(WorldMod::ScreenName));
  TownMod::Inst().Build();
  UI::ShowUI(LoginMod::ServerListName);
  UI::ShowUI(MenuName, {}, {LoginMod::ServerListName}, false);
}

void ShowcaseMod::GoBack() {
  // Needs an open show; the back key handler asks IsOpen first.
  if (!open_->CloseDialog()) Leave();
}

void ShowcaseMod::Update() {
  if (open_) open_->Update();
}

void ShowcaseMod::Dispose() {
  // Moved out first, so IsOpen is already false while Close runs, and a second Dispose finds
  // nothing to close. The show is destroyed right after Close.
  if (auto open = std::move(open_)) open->Close();
}

}  // namespace SlgGame::Hotfix
