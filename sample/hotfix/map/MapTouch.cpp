#include "sample/hotfix/map/MapTouch.h"

#include "facade/Touch.h"
#include "facade/Wiring.h"
#include "host/window/Input.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/settings/SettingsMod.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "ui/framework/facade/UI.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/camera/TouchBridgeComponent.h"

namespace SlgGame::Hotfix {
namespace {

using Bridge = Velkin::BigSceneFx::TouchBridgeComponent;

Bridge& Touches() { return *MapMod::Engine().Camera->GetComponent<Bridge>(); }

// Unlike one finger, two and the wheel are told through any screen.
bool IsCovered() { return ShowcaseMod::Inst().CoversMap() || VlkGame::Facade::UI::IsVisible(SettingsMod::ScreenName); }

}  // namespace

MapTouch& MapTouch::Inst() {
  static MapTouch inst;
  return inst;
}

void MapTouch::Wire(bool on) {
  using Touch = Facade::Touch;
  const Wiring wire{on};
  wire(Touch::OnSceneClicked, {&Touches(), &Bridge::OnSceneClicked});
  wire(Touch::OnSingleTouchBegin, {this, &MapTouch::Down});
  wire(Touch::OnSingleTouchMoved, {this, &MapTouch::Moves});
  wire(Touch::OnSingleTouchEnd, {this, &MapTouch::Up});
  wire(Touch::OnSingleTouchEndIgnoreUI, {this, &MapTouch::Gone});
  wire(Touch::OnTouchZoomBegin, {&Touches(), &Bridge::OnTouchZoomBegin});
  wire(Touch::OnTouchZoomed, {this, &MapTouch::Pinched});
  wire(Touch::OnTwoTouchRotate, {this, &MapTouch::Turned});
  WireWheel(on);
}

void MapTouch::WireWheel(bool on) {
  const Wiring wire{on};
  wire(Facade::Touch::OnScrollWheelZoomed, {this, &MapTouch::Wheeled});
  wire(Facade::Touch::OnTouchZoomBegin, {this, &MapTouch::ZoomBegins});
}

void MapTouch::Down(int x, int y) {
  taken_ = Takes && Takes(x, y);
  if (!taken_) Touches().OnSingleTouchBegin(x, y);
}

void MapTouch::Moves(int x, int y) {
  if (taken_) return Moved(x, y, false);
  // That ends all touches too.
  if (StopsFollowing && StopsFollowing()) Touches().OnSingleTouchBegin(x, y);
  Touches().OnSingleTouchMoved(x, y);
}

void MapTouch::Up(int x, int y, bool moved) {
  std::exchange(taken_, false) ? Moved(x, y, true) : Touches().OnSingleTouchEnd(x, y, moved);
}

// One that didn't let go: a second finger came, or the phone took it.
void MapTouch::Gone(int x, int y, bool moved) { std::exchange(taken_, false) ? Lost() : Touches().OnSingleTouchEnd(x, y, moved); }

bool MapTouch::TakeBack() {
  if (!std::exchange(taken_, false)) return false;
  Lost();
  const glm::ivec2 at(host::Input::MousePosition());
  Touches().OnSingleTouchBegin(at.x, at.y);
  return true;
}

void MapTouch::Pinched(int x, int y, float share, float step) {
  if (!IsCovered()) Touches().OnTouchZoomed(x, y, share, step);
}

void MapTouch::Turned(float angle) {
  if (!IsCovered()) Touches().OnTwoTouchRotate(angle);
}

// The camera counts in the pixels of a pinch.
void MapTouch::Wheeled(int x, int y, float value, float notches) {
  constexpr float kPixelsANotch = 40;
  if (!IsCovered()) Touches().OnScrollWheelZoomed(x, y, value, notches * kPixelsANotch);
}

// A notch after a pause only begins a zoom, so that a slow wheel would do nothing.
void MapTouch::ZoomBegins(int x, int y) {
  if (float notches = host::Input::ScrollDelta().y) Wheeled(x, y, 1, notches);
}

}  // namespace SlgGame::Hotfix
