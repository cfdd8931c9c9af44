/*
 * Reads the fingers once per Update and turns them into the events of Facade::Touch. One finger
 * runs through BeginSingle, MoveSingle and EndSingle; a second finger ends that run, and
 * TwoTouches takes over with zooming, tilting and turning. FixedUpdate helps to decide whether a
 * touch still counts as a click. The wheel and the loss of focus arrive as callbacks. The same
 * Update also moves the save mode by the time since the last touch.
 */
#include "game/input/InputMod.h"

#include <cmath>

#include "facade/Game.h"
#include "facade/Touch.h"
#include "game/APProvider.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/InvokeEach.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/EventSystem.h"
#include "host/device/Screen.h"
#include "host/objects/GameObject.h"
#include "util/D2.h"
#include "util/SlowUpdateUtil.h"

using host::EventSystem;
using host::InvokeEach;
using host::TouchPhase;
using SlgGame::Facade::Touch;

namespace SlgGame {
namespace {

constexpr float kWheelPause = 0.1f;

// Between two directions, in degrees; 0 where one of them is none.
float Angle(host::Vec2 a, host::Vec2 b) {
  float lengths = glm::length(a) * glm::length(b);
  // Rounding can carry the quotient just past 1, where acos gives NaN; hence the clamp.
  return lengths < 1e-15f ? 0 : glm::degrees(std::acos(glm::clamp(glm::dot(a, b) / lengths, -1.0f, 1.0f)));
}

}  // namespace

InputMod& InputMod::Inst() {
  static auto* inst = new InputMod;
  return *inst;
}

InputMod::InputMod() {
  _inputAgent.mouseScrollEvent = {this, &InputMod::OnMouseScrollEvent};
  EventSystem* events = EventSystem::Current();
  int threshold = events ? events->PixelDragThreshold() : 10;
  // Scales the threshold up on dense screens and never lowers it: 10 pixels at 450 dpi become 15,
  // at 160 dpi they stay 10.
  PixelDragThreshold(std::max(threshold, int(host::Screen::Dpi() * float(threshold) / 300)));
  D2::LogImportant(host::Format("InputMod Set pixelDragThreshold={0}, dpi={1}", _pixelDragThreshold, host::Screen::Dpi()));
  host::Clock::FixedDeltaTime(0.033f);
}

void InputMod::PixelDragThreshold(int pixels) {
  _pixelDragThreshold = pixels;
  if (EventSystem* events = EventSystem::Current()) events->PixelDragThreshold(pixels);
  _inputAgent.PixelDragThreshold = float(pixels);
  // Has to come after any wish for the old map value, as it is overwritten here: 15 gives 7.
  _mapPixelDragThreshold = pixels / 2;
}
// Changes the map and the agent but leaves the event system's own threshold alone. A later
// PixelDragThreshold call overrides both.
void InputMod::MapPixelDragThreshold(int pixels) {
  _mapPixelDragThreshold = pixels;
  _inputAgent.PixelDragThreshold = float(pixels);
}

void InputMod::Start() {
  EnableFixedUpdated(true);
  Touch::DisableMouseScrollEvent = false;  // the list that held the wheel before a restart won't let it go
  Facade::Game::OnApplicationFocusLost += {this, &InputMod::OnAppFocusLost};
}
void InputMod::Dispose() { Facade::Game::OnApplicationFocusLost -= {this, &InputMod::OnAppFocusLost}; }

bool InputMod::IsTouchedUI(int fingerId) {
  EventSystem* events = EventSystem::Current();
  return events && events->IsPointerOverGameObject(fingerId);
}
bool InputMod::IsTouchedUI(bool) const { return IsTouchedUI(host::kMouseLeft) || IsPointerOverUIObjectTouch(); }
bool InputMod::IsPointerOverUIObjectTouch() {
  for (int i = 0; i < host::Input::TouchCount(); ++i)
    if (IsTouchedUI(host::Input::GetTouch(i).fingerId)) return true;
  return false;
}
bool InputMod::IsTouched3DUI() {
  EventSystem* events = EventSystem::Current();
  host::GameObject* selected = events ? events->CurrentSelected() : nullptr;
  // Goes by the selected object, not by a position: its parent canvas must have a name that starts
  // with "UI-3DUI".
  auto* canvas = selected ? selected->GetComponentInParent<host::Canvas>() : nullptr;
  return canvas && canvas->Name().starts_with("UI-3DUI");
}

void InputMod::Update() {
  _inputAgent.Update();
  RecordInputCount(TouchCount());
  // Stays true until three updates in a row have counted no finger, so a gap of one or two updates
  // does not end a touch.
  hasInput = !IsAllInputCountIsZero();
  if (!hasInput) {
    if (_isSingleTouching) EndSingle(_lastTouchPos, true);  // the phone has taken it: no click
    ResetTwoTouches();
  }
  CheckSaveMode();
  if (TouchCount() == 1) OneTouch();
  else if (TouchCount() > 1) TwoTouches();
}

void InputMod::FixedUpdate() {
  if (!hasInput || TouchCount() != 1 || !_isSingleTouching) return;
  // In short frames also a quick finger makes small steps, and none in some of them.
  const Vec2 before = std::exchange(_lastFixedPos, _inputAgent.GetTouch(0).position);
  CheckClickRange(before, _lastFixedPos);
}

// By its last step, not from where the finger came down: a slow finger still clicks.
void InputMod::CheckClickRange(Vec2 from, Vec2 to) {
  glm::ivec2 step = glm::ivec2(to) - glm::ivec2(from);
  // Compares squares, so no root is needed. With a threshold of 7, a step of (7, 0) gives 49 and
  // still clicks, while (5, 5) gives 50 and does not. The flag stays set until the touch ends or a
  // new one begins.
  if (step.x * step.x + step.y * step.y > _mapPixelDragThreshold * _mapPixelDragThreshold) _isMovingOutofClickRange = true;
}

void InputMod::OneTouch() {
  const host::Touch touch = _inputAgent.GetTouch(0);
  if (touch.phase == TouchPhase::Began) {
    // The phone has just taken the one before. The map would hop from there to here.
    if (_isSingleTouching) EndSingle(_lastTouchPos, true);
    BeginSingle(touch.position);
  } else if (touch.phase == TouchPhase::Moved && _isSingleTouching) {
    // The first move is passed on even within the same pixel, since _isMoving must be set; after
    // that, only a change of whole pixels counts.
    if (!_isMoving || glm::ivec2(touch.position) != _lastTouchPos) {
      CheckClickRange(_lastTouchPos, touch.position);
      MoveSingle(touch.position);
    }
  } else if (touch.phase == TouchPhase::Ended && _isSingleTouching) {
    EndSingle(touch.position, false);
  }
  // With one finger left of two, zooming is over, but that finger starts no drag:
  // _isSingleTouching is false until a touch begins anew.
  ResetTwoTouches();
}

void InputMod::BeginSingle(Vec2 at) {
  _isSingleTouching = true;
  _isMoving = _isTwoTouchZooming = _isMovingOutofClickRange = false;
  _lastTouchPos = _lastFixedPos = at;
  // Decided once, as the finger lands. A drag that began on the map stays with the map when it
  // slides over a widget, and the other way round.
  _touchFromUI = IsTouchedUI();
  if (!_touchFromUI) InvokeEach(Touch::OnSingleTouchBegin, _lastTouchPos.x, _lastTouchPos.y);
  InvokeEach(Touch::OnSingleClicked);
  InvokeEach(Touch::OnSingleTouchBeginIgnoreUI, _lastTouchPos.x, _lastTouchPos.y);
}

void InputMod::MoveSingle(Vec2 at) {
  _isMoving = true;
  _lastTouchPos = at;
  if (!_touchFromUI) InvokeEach(Touch::OnSingleTouchMoved, _lastTouchPos.x, _lastTouchPos.y);
  InvokeEach(Touch::OnSingleTouchMovedIgnoreUI, _lastTouchPos.x, _lastTouchPos.y);
}

// With toMulti the touch is broken off: no click and no OnSingleTouchEnd, but
// OnSingleTouchEndIgnoreUI is raised all the same, so its listeners see an end to every beginning.
void InputMod::EndSingle(Vec2 at, bool toMulti) {
  int x = int(at.x), y = int(at.y);
  // Read before any listener runs, because TouchFromUI can be set from outside. A slow drag whose
  // steps all stayed within the threshold is a click and has moved as well.
  bool click = !toMulti && !(_isMoving && _isMovingOutofClickRange), moved = _isMoving, fromUI = _touchFromUI;
  if (click) InvokeEach(Touch::OnSingleClicked);
  // The scene is clicked only if neither the start nor the end of the touch was over a widget.
  if (click && !fromUI && !IsTouchedUI()) InvokeEach(Touch::OnSceneClicked, x, y);
  if (!fromUI && !toMulti) InvokeEach(Touch::OnSingleTouchEnd, x, y, moved);
  InvokeEach(Touch::OnSingleTouchEndIgnoreUI, x, y, moved);
  _isSingleTouching = _isMoving = _isMovingOutofClickRange = _touchFromUI = false;
}

void InputMod::ResetTwoTouches() {
  _isTwoTouchZooming = _isTwoTouchMovingParallelVertical = false;
  _twoTouchPosCache.clear();
}

void InputMod::TwoTouches() {
  const host::Touch first = _inputAgent.GetTouch(0), second = _inputAgent.GetTouch(1);
  // The single touch must be closed first, so that its listeners do not go on dragging while the
  // zoom runs.
  if (_isSingleTouching) EndSingle(first.position, true);
  if (TouchCount() > 2) {
    ResetTwoTouches();
    InvokeEach(Touch::OnTouchZoomEnd);
    return;
  }
  Vec2 p0 = first.position, p1 = second.position;
  glm::ivec2 centre((p0 + p1) * 0.5f);
  float distance = glm::distance(p0, p1);
  // The first update with two fingers just notes where they are; zooming, tilting and turning are
  // measured from the next one on.
  if (!_isTwoTouchZooming) {
    _isTwoTouchZooming = true;
    _isMoving = false;
    _firstTwoTouchDist = _lastTwoTouchDist = distance;
    _twoTouchBeignPos = _twoTouchLastPos = {p0, p1};
    InvokeEach(Touch::OnTouchZoomBegin, centre.x, centre.y);
    return;
  }
  if (first.phase != TouchPhase::Moved && second.phase != TouchPhase::Moved) return;
  float step = std::abs(_lastTwoTouchDist - distance);
  // The last distance is kept until the change exceeds one pixel, so slow pinches add up: from
  // 200, a distance of 200.6 raises nothing, then 201.2 reports a change of 1.2.
  if (_lastTwoTouchDist > 0 && step > 1) {
    InvokeEach(Touch::OnTouchZoomed, centre.x, centre.y, _firstTwoTouchDist / _lastTwoTouchDist, distance - _lastTwoTouchDist);
    _lastTwoTouchDist = distance;
  }
  // Tilting is tried before turning and shuts it out for this update, so one movement never does
  // both.
  bool parallel = EnableTwoTouchPitch && CheckParallelVertical(p0, p1);
  if (!parallel && EnableTwoTouchRotate && step < TouchRotateCondition_MaxmumOffsetX) CheckRotate(p0, p1);
  _twoTouchLastPos = {p0, p1};
}

// Waits until the angles of both fingers, seen from the middle of their starting points, add up to
// more than the minimum: at 30, a turn of 16 degrees each is enough. What it then reports is the
// turn since the last positions, not the whole of it.
void InputMod::CheckRotate(Vec2 p0, Vec2 p1) {
  Vec2 middle = (_twoTouchBeignPos[0] + _twoTouchBeignPos[1]) * 0.5f;
  float turned = Angle(middle - _twoTouchBeignPos[0], middle - p0) + Angle(middle - _twoTouchBeignPos[1], middle - p1);
  if (turned <= TouchRotateCondition_MinmumAngle) return;
  Vec2 now = p1 - p0, before = _twoTouchLastPos[1] - _twoTouchLastPos[0];
  // The sign is that of the cross product: from (200, 0) to (200, 20) it is 4000, so the turn is
  // positive, about 5.7 degrees.
  InvokeEach(Touch::OnTwoTouchRotate, now.y * before.x - now.x * before.y >= 0 ? Angle(now, before) : -Angle(now, before));
}

// Collects positions of both fingers until there are enough to judge, then asks that they go the
// same way and mostly up or down. Once that holds, every call adds a sample and raises the newest
// step; the first failure clears the samples, and the collecting starts over.
bool InputMod::CheckParallelVertical(Vec2 p0, Vec2 p1) {
  auto& samples = _twoTouchPosCache;
  // At least two samples, as one step needs two positions.
  size_t needed = size_t(std::max(ANALYSIS_DATA_COUNT(), 2));
  if (samples.empty() || _isTwoTouchMovingParallelVertical ||
      (glm::distance(p0, samples.back()[0]) > POINT_DIST_THRESHOLD && glm::distance(p1, samples.back()[1]) > POINT_DIST_THRESHOLD))
    samples.push_back({p0, p1});
  if (samples.size() < needed) return false;
  // Keeps one sample more than needed, which gives as many steps as needed: with 5, at most 6
  // samples and 5 steps.
  if (samples.size() > needed + 1) samples.erase(samples.begin());

  bool parallel = true;
  Vec2 sum0{0}, sum1{0}, last0{0}, last1{0};
  for (size_t k = std::max<size_t>(1, samples.size() - needed); k < samples.size() && parallel; ++k) {
    Vec2 step0 = samples[k][0] - samples[k - 1][0], step1 = samples[k][1] - samples[k - 1][1];
    // Turning back spoils the start of a tilt, but is allowed once it runs, so the player can tilt
    // down and up again in one go.
    bool back = !_isTwoTouchMovingParallelVertical && (glm::dot(step0, last0) < 0 || glm::dot(step1, last1) < 0);
    parallel = !back && glm::dot(step0, step1) >= 0;
    sum0 += step0;
    sum1 += step1;
    last0 = step0;
    last1 = step1;
  }
  // Each finger must have gone more than four times as far vertically as sideways: (12, 60) passes
  // with 48 < 60, (15, 60) fails. Fingers that came to no net movement fail too.
  parallel = parallel && 4 * std::abs(sum0.x) < std::abs(sum0.y) && 4 * std::abs(sum1.x) < std::abs(sum1.y);
  if (parallel) InvokeEach(Touch::OnTwoTouchMovingParallelVertical, last0.y, last1.y);
  else samples.clear();
  return _isTwoTouchMovingParallelVertical = parallel;
}

void InputMod::OnMouseScrollEvent(int x, int y, float scroll) {
  double now = host::Clock::RealTime();
  // Events at most kWheelPause apart belong to one zoom. The first of a run only opens it and sets
  // the value back to 1; a following scroll of 0.1 makes it 0.9.
  if (now - _lastMouseScrollEventTime <= kWheelPause) {
    _mouseScrollWheelValue -= scroll;
    InvokeEach(Touch::OnScrollWheelZoomed, x, y, _mouseScrollWheelValue, scroll);
  } else {
    _mouseScrollWheelValue = 1;
    _isMoving = false;
    InvokeEach(Touch::OnTouchZoomBegin, x, y);
  }
  _lastMouseScrollEventTime = now;
}

void InputMod::OnAppFocusLost() {
  _inputAgent.ClearAllInputs();
  // Here toMulti is false, so OnSingleTouchEnd reaches the listeners. The flags are cleared by it,
  // and Update will not end the same touch again.
  if (_isSingleTouching || _isMoving) EndSingle(_lastTouchPos, false);
}

void InputMod::CheckSaveMode() {
  double now = host::Clock::RealTime();
  if (hasInput) {
    _lastInputTime = now;
    if (_saveMode != SaveMode::HIGH) EnterSaveMode(SaveMode::HIGH);
  } else if (_saveMode == SaveMode::HIGH && now > _lastInputTime + float(TimesOfEnterNormalMode)) {
    EnterSaveMode(SaveMode::NORMAL);
  } else if (_saveMode == SaveMode::NORMAL && now > _lastInputTime + float(TimesOfEnterStandbyMode)) {
    EnterSaveMode(SaveMode::STANDBY);
  }
}

void InputMod::EnterSaveMode(SaveMode mode) {
  _saveMode = mode;
  // The mode is cast by its number, so both enums must keep the same order.
  if (APProvider* provider = APProvider::Instance()) provider->FpsMode(APProvider::E_FPS_MODE(mode));
  SlowUpdateUtil::SetFrameTimeScale(mode == SaveMode::HIGH ? 1 : 5);
  // Also called on the way back from NORMAL, when no OnEnterSavingMode went before; listeners must
  // bear that.
  if (mode == SaveMode::HIGH) Facade::Game::OnExitSavingMode();
  else if (mode == SaveMode::STANDBY) Facade::Game::OnEnterSavingMode();
}

}  // namespace SlgGame
