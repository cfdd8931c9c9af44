/*
 * Skips drawing on some frames so that pictures come at the target rate. Each Update compares the
 * rate reached with the target and works out a new interval only when they differ; OnDisable puts
 * the shared interval back to 1.
 */
#include "render/camera/CSOnDemandRendering.h"

#include "host/base/Numbers.h"
#include "host/device/Screen.h"
#include "host/draw/RenderQuality.h"
#include "host/objects/Loop.h"

REGISTER(CSOnDemandRendering);

static int GameRate() { return host::Loop::TargetFrameRate() < 1 ? 60 : host::Loop::TargetFrameRate(); }

void CSOnDemandRendering::Start() { TargetRenderFrameRate = GameRate(); }

void CSOnDemandRendering::OnDisable() { host::RenderQuality::Current().renderFrameInterval = 1; }

void CSOnDemandRendering::Update() {
  host::RenderQuality& quality = host::RenderQuality::Current();
  EffectiveRenderFrameRate = quality.EffectiveRenderFrameRate();
  if (EffectiveRenderFrameRate == TargetRenderFrameRate) return;
  int rate = quality.vSyncCount > 0 ? host::RoundToInt(host::Screen::RefreshRate()) / quality.vSyncCount : GameRate();
  // Whole division: 60 over 30 gives 2, so every second frame is drawn. 30 over 60 gives 0, which
  // the next line raises to 1.
  RenderFrameInterval = TargetRenderFrameRate > 0 ? rate / TargetRenderFrameRate : 0;
  quality.renderFrameInterval = std::max(RenderFrameInterval, 1);
}
