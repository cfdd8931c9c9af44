/*
 * Works out from the current settings which frames are drawn and what rates they aim for.
 */
#include "host/draw/RenderQuality.h"

#include <algorithm>

#include "host/base/Clock.h"
#include "host/device/Screen.h"
#include "host/objects/Loop.h"

namespace host {

RenderQuality& RenderQuality::Current() {
  static RenderQuality quality;
  return quality;
}

bool RenderQuality::DrawsThisFrame() const { return renderFrameInterval <= 1 || Clock::FrameCount() % renderFrameInterval == 0; }

int RenderQuality::FrameRate() const {
  int target = Loop::TargetFrameRate();
  // The refresh rate is rounded first: 59.94 becomes 60, and a vSyncCount of 2 then gives 30.
  return vSyncCount > 0 ? int(Screen::RefreshRate() + 0.5f) / vSyncCount : target > 0 ? target : 60;
}

int RenderQuality::EffectiveRenderFrameRate() const { return FrameRate() / std::max(renderFrameInterval, 1); }

}  // namespace host
