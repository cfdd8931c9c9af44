#include "sample/hotfix/looks/LooksMod.h"

#include "facade/Game.h"
#include "game/APProvider.h"
#include "game/OpStateMain.h"
#include "host/device/Device.h"
#include "host/device/Preferences.h"
#include "render/quality/QualityMod.h"
#include "render/quality/VkQualitySetting.h"

namespace SlgGame::Hotfix {
namespace {

// The smart frame rate takes no notice of the player's choice by itself.
void FollowFpsLevel() {
  APProvider& provider = *APProvider::Instance();
  provider.HighFps = provider.TargetFrameRate();
  provider.NormalFps = std::min(provider.HighFps, 30);
  provider.EnableSmartFps(true);
}

}  // namespace

LooksMod& LooksMod::Inst() {
  static LooksMod inst;
  return inst;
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
}

void LooksMod::Dispose() { Facade::Game::OnGameTargetFramerateChanged -= &FollowFpsLevel; }

}  // namespace SlgGame::Hotfix
