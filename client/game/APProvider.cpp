/*
 * Works out the frame rate and drawing scale from the stored settings and hands both to the
 * engine. The setters store their value and go through resetFpsAndScale, which starts afresh from
 * the whole state, so factors never pile up from call to call.
 */
#include "game/APProvider.h"

#include "host/device/Device.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/objects/Loop.h"

namespace SlgGame {
namespace {

constexpr int kMovingFps = 60;
constexpr float kDesktopScale = 1.5f;

Ref<APProvider> instance;

}  // namespace

REGISTER(APProvider);

APProvider* APProvider::Instance() { return instance; }

void APProvider::Awake() {
  curMaxScale = MaxRenderScale;
  instance = this;
  host::PipelineAsset::Current().renderScale = 1;
  host::Loop::TargetFrameRate(_targetFrameRate);  // for the launch screen
}

void APProvider::CurrentScale(float scale) {
  // With the default limits, 0.3 becomes 0.5 and 2 becomes 1.
  curMaxScale = scale < MinRenderScale ? MinRenderScale : std::min(scale, MaxRenderScale);
  resetFpsAndScale();
}

void APProvider::resetFpsAndScale() {
  int rate = _targetFrameRate;
  float scale = _uiMode ? curMaxScale * UIModeRenderScale : curMaxScale;
  if (_enableSmartFps) {
    switch (_fpsMode) {
      case E_FPS_MODE::HIGH: rate = HighFps; break;
      case E_FPS_MODE::NORMAL: rate = NormalFps; break;
      case E_FPS_MODE::STANDBY: rate = StandbyFps; break;
    }
    if (_fpsMode != E_FPS_MODE::HIGH) scale *= StandbyRtScale;
    // A moving camera replaces the rate and scale chosen above, standby factor included: 1 * 0.8
    // gives 0.8, never below MinRenderScale.
    if (_cameraMoving && !_uiMode) {
      rate = kMovingFps;
      scale = std::max(curMaxScale * SmartRtScale, MinRenderScale);
    }
  }
  // Zero or less leaves the scale as it is.
  if (customModeScale > 0) scale *= customModeScale;
  // Comes after the limits, so a desktop may pass MaxRenderScale: 0.8 becomes 1.2.
  if (!host::Device::Current().IsMobile()) scale *= kDesktopScale;
  host::Loop::TargetFrameRate(rate);
  host::PipelineAsset::Current().renderScale = scale;
}

void APProvider::Fields(host::FieldList& f) {
  f("DebugFPS", DebugFPS);
  f("MinRenderScale", MinRenderScale);
  f("MaxRenderScale", MaxRenderScale);
  f("UIModeRenderScale", UIModeRenderScale);
  f("SmartRtScale", SmartRtScale);
  f("StandbyRtScale", StandbyRtScale);
  f("HighFps", HighFps);
  f("NormalFps", NormalFps);
  f("StandbyFps", StandbyFps);
  f("TargetFrameRate", _targetFrameRate);
}

}  // namespace SlgGame
