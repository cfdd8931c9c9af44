/*
 * Builds the settings screen and handles the back key. Each row of options reads its current value
 * from the module that owns it and writes a choice straight back, so the screen keeps no copy of
 * the settings. SettingsMod joins GoBack to the key event between Start and Dispose, and GoBack
 * closes one thing at each press.
 */
#include "sample/hotfix/settings/SettingsMod.h"

#include "app/GameMain.h"
#include "facade/Audio.h"
#include "facade/Game.h"
#include "game/GameState.h"
#include "host/canvas/Slider.h"
#include "localization/Lang.h"
#include "localization/LocalizationMod.h"
#include "render/quality/QualityMod.h"
#include "sample/hotfix/battle/BattleWatch.h"
#include "sample/hotfix/login/ConfirmUI.h"
#include "sample/hotfix/map/MapOrders.h"
#include "sample/hotfix/map/MapPlay.h"
#include "sample/hotfix/map/MapTouch.h"
#include "sample/hotfix/map/Sights.h"
#include "sample/hotfix/map/SiteSearch.h"
#include "sample/hotfix/map/Trial.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "sample/hotfix/world/WorldMod.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/facade/UI.h"

using namespace VlkGame;
using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

// The first serves the login alone.
void Restart() {
  GameState::CurrentState() == GameState::LOGIN ? GameMain::RestartGame() : SlgGame::Facade::Game::QuiteGame2Rsync();
}

class SettingsUI : public UILogicBase {
 public:
  void OnInit() override {
    UILogicBase::OnInit();
    Offer(
        "Quality", {QualityLevel::Low, QualityLevel::Medium, QualityLevel::High, QualityLevel::VeryHigh},
        [] { return QualityMod::Inst().Level(); }, [](QualityLevel level) { QualityMod::Inst().Level(level); });
    Offer(
        "Rate", {FPSLevel::Low, FPSLevel::Medium, FPSLevel::High}, [] { return QualityMod::Inst().FPS(); },
        [](FPSLevel level) { QualityMod::Inst().FPS(level); });
    Offer(
        "Language", {GameLanguage::English, GameLanguage::ChineseSimplified, GameLanguage::Arabic},
        [] { return LocalizationMod::Inst().CurrentLanguage(); },
        [](GameLanguage language) { LocalizationMod::Inst().SetLang(language, false); });
    for (std::string group : {"Music", "Sound"}) {
      auto* slider = FindChild("Box/" + group + "/Volume")->GetComponent<host::Slider>();
      // Set before the handler is attached, so that showing the stored volume does not write it
      // back.
      slider->Value(Facade::Audio::GetVolume(group));
      slider->OnValueChanged += {this, [group](float volume) { Facade::Audio::SetVolume(group, volume); }};
    }
  }

  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    // The values may have changed while the screen was hidden, so the marks are read again at each
    // show.
    markChosen_();
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Shade", shade_, {this, &SettingsUI::onClickClose});
    ui("Box:Close", close_, {this, &SettingsUI::onClickClose});
    // Nothing restarts at the click itself: Restart runs only when the player agrees to the
    // question.
    ui("Box:Restart", restart_, [](GameObject*) {
      Question{.title = Lang::Get("settings_restart_ask"),
               .text = Lang::Get("settings_restart_about"),
               .yes = Lang::Get("settings_restart"),
               .agreed = &Restart}
          .Ask();
    });
  }

 private:
  // Joins a row of buttons to a list of values by position. The prefab must number its options
  // from 0 in the same order: High, the third quality, is "Box:Quality:Option2".
  template <class T>
  void Offer(const char* row, std::initializer_list<T> values, auto current, auto choose) {
    for (int i = 0; T value : values) {
      auto option = Make<GameButton>(host::Format("Box:{0}:Option{1}", row, i++));
      // The marks are set from what current returns and not from the clicked value, so they show
      // what really holds after the choice.
      option->AddClickCallBack({this, [=, this](GameObject*) {
                                  choose(value);
                                  markChosen_();
                                }});
      // Every option adds its own check, so one call of markChosen_ updates the marks of all three
      // rows and also clears the one chosen before.
      markChosen_ += [=, mark = FindChild(option->gameObject, "Chosen")] { mark->SetActive(current() == value); };
    }
  }

  Action<> markChosen_;
  Ptr<GameButton> shade_, close_, restart_;
};
REGISTER_UI(SettingsMod::ScreenName, SettingsUI);

// The order of the tests is the order of what lies on top, and the first that applies ends the
// press. A new dialog or mode must be put in at its proper height.
void GoBack() {
  // The key does nothing while the waiting screen shows.
  if (UI::IsVisible(WorldMod::WaitingName)) return;
  // The question comes before the settings because it is asked from there: the first press hides
  // the question, the second the settings.
  for (const char* dialog : {Question::ScreenName, SettingsMod::ScreenName, ShowcaseMod::MenuName})
    if (UI::IsVisible(dialog)) return UI::HideUI(dialog);
  if (ShowcaseMod::Inst().IsOpen()) return ShowcaseMod::Inst().GoBack();
  if (BattleWatch::Inst().IsOpen()) return BattleWatch::Inst().Leave();
  // The exchange closes the list and tells whether it was open. If TakeBack had something to take
  // back, the list is not touched and waits for the next press.
  if (MapTouch::Inst().TakeBack() || std::exchange(Sights::Inst().ListOpen, false)) return;
  if (Trial::Inst().Runs()) {
    Trial::Inst().Leave();
    return MapPlay::Inst().GoHome();
  }
  if (SiteSearch::Inst().IsOn()) return SiteSearch::Inst().End();
  if (!MapOrders::Inst().Menu().empty()) return MapOrders::Inst().Select(nullptr);
  // Without the world screen there is nothing left to go back from, as at the login.
  if (!UI::IsVisible(WorldMod::ScreenName)) return;
  GameState::HomeState() == EHomeState::InHome ? MapPlay::Inst().GoHome() : SettingsMod::Open();
}

}  // namespace

SettingsMod& SettingsMod::Inst() {
  static SettingsMod inst;
  return inst;
}

void SettingsMod::Open() { UI::ShowUI(ScreenName); }

// Both sides name the same plain function, so Dispose can find and remove what Start added.
void SettingsMod::Start() { SlgGame::Facade::Game::OnAndroidKeyEscape += &GoBack; }
void SettingsMod::Dispose() { SlgGame::Facade::Game::OnAndroidKeyEscape -= &GoBack; }

}  // namespace SlgGame::Hotfix
