#include "sample/hotfix/looks/LooksMod.h"

#include <map>

#include "facade/Game.h"
#include "game/APProvider.h"
#include "game/OpStateMain.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Device.h"
#include "host/device/Preferences.h"
#include "host/device/Screen.h"
#include "render/quality/QualityMod.h"
#include "render/quality/VkQualitySetting.h"
#include "sample/hotfix/login/ConfirmUI.h"
#include "sample/hotfix/world/WorldMod.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/facade/UI.h"

using VlkGame::Facade::UI;
using VlkGame::Facade::UICommonConfig;

namespace SlgGame::Hotfix {
namespace {

// The smart frame rate takes no notice of the player's choice by itself.
void FollowFpsLevel() {
  APProvider& provider = *APProvider::Instance();
  provider.HighFps = provider.TargetFrameRate();
  provider.NormalFps = std::min(provider.HighFps, 30);
  provider.EnableSmartFps(true);
}

// Dialogs lie over a darkened game.
std::optional<UICommonConfig> ConfigOf(const std::string& screen) {
  static const std::map<std::string, int> dark{
      {Question::ScreenName, 160}, {WorldMod::WaitingName, 160}, {"UI-Ask.prefab", 160}, {"UI-Film.prefab", 200}};
  auto found = dark.find(screen);
  return found == dark.end() ? std::nullopt : std::optional(UICommonConfig{true, found->second});
}

// The wider of the strips that a notch takes at the sides.
float CutoutOfScreen() {
  const host::Rect area = host::Screen::SafeArea();
  return std::max(area.x, float(host::Screen::Width()) - area.xMax());
}

void Fit(VlkGame::UILogicBase* logic) { LooksMod::KeepClearOfNotch(*logic->Root()->transform()); }

}  // namespace

LooksMod& LooksMod::Inst() {
  static LooksMod inst;
  return inst;
}

// What lies at an edge of its screen lies beside the notch. What reaches from edge to edge stays, or has its own fitter.
void LooksMod::KeepClearOfNotch(const host::Transform& screen) {
  const float strip = CutoutOfScreen() / float(host::Screen::Width());
  if (strip <= 0) return;
  auto beside = [strip](const host::Vec2& anchor) { return host::Vec2(glm::mix(strip, 1 - strip, anchor.x), anchor.y); };
  for (host::Transform* child : screen.Children()) {
    host::RectTransform* rect = child->rectTransform();
    const bool fills = rect->AnchorMax().x - rect->AnchorMin().x == 1 && rect->SizeDelta().x == 0;
    if (!fills) rect->Anchors(beside(rect->AnchorMin()), beside(rect->AnchorMax()));
  }
}

void LooksMod::Start() {
  constexpr char kRated[] = "SampleRatedDevice";
  QualityMod& quality = QualityMod::Inst();
  // Every desktop is rated VeryHigh, which is too much for one without a graphics processor.
  if (!host::Preferences::HasKey(kRated) && host::Device::Current().graphicsName.find("llvmpipe") != std::string::npos)
    quality.Level(QualityLevel::High);
  host::Preferences::SetInt(kRated, 1);
  VkQualitySettingMgr::RegiestEvent();
  Facade::Game::OnGameTargetFramerateChanged += &FollowFpsLevel;
  quality.InitFPSLevel();
  OpStateMain::CurrentState = eOpState::Normal;
  UI::Externals::FunGetUICommonCfg = &ConfigOf;
  UI::Externals::GetScreenCutoutHeight = &CutoutOfScreen;
  UI::InitFrame += &Fit;
}

void LooksMod::Dispose() {
  Facade::Game::OnGameTargetFramerateChanged -= &FollowFpsLevel;
  UI::Externals::FunGetUICommonCfg = nullptr;
  UI::Externals::GetScreenCutoutHeight = nullptr;
  UI::InitFrame -= &Fit;
}

}  // namespace SlgGame::Hotfix
