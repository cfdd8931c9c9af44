/*
 * Turns touches or the mouse into a spin about the vertical axis that fades out, and into taps.
 * Update builds one touch from either source, IsTap turns its movement into an angle and decides
 * whether its end was a tap, and the rest of Update applies and damps the angle.
 */
#include "render/camera/GameObjectRotator.h"

#include "host/base/Clock.h"
#include "host/canvas/EventSystem.h"
#include "host/window/Input.h"

using host::Input;

REGISTER(GameObjectRotator);

void GameObjectRotator::Update() {
  // The mouse is followed even while turning is off, so that the first movement afterwards is no
  // jump.
  host::Vec2 mouse = Input::MousePosition(), before = std::exchange(mouse_, mouse);
  if (!IsCanRotate) return;
  std::optional<host::Touch> touch;
  if (Input::TouchCount() > 0) touch = Input::GetTouch(0);
  else if (Input::MouseButtonUp(0)) touch = {host::kMouseLeft, host::TouchPhase::Ended, mouse, mouse, mouse - before};
  else if (Input::MouseButton(0))
    touch = Input::MouseButtonDown(0) ? host::Touch{host::kMouseLeft, host::TouchPhase::Began, mouse, mouse}
                                      : host::Touch{host::kMouseLeft, host::TouchPhase::Moved, mouse, mouse, mouse - before};
  if (touch) {
    // The one before may have ended on a widget.
    if (touch->phase == host::TouchPhase::Began) {
      _isCanInovkeClick = true;
      _isDown = false;
    }
    host::EventSystem* screens = host::EventSystem::Current();
    if (!IsRevUIEvent && screens && screens->IsPointerOverGameObject(touch->fingerId)) return;
    if (IsTap(touch->position, touch->deltaPosition.x, touch->phase == host::TouchPhase::Ended)) return ClickAction();
  }
  if (!_isCanRotate) return;
  _isCanRotate = std::abs(_angle) > 0.001f;
  if (!_isCanRotate) return;
  // The angle shrinks with every frame: from 1 degree it falls below 0.001 after 31 frames, and
  // the spin stops.
  _angle *= 0.8f;
  transform()->Rotation(glm::normalize(host::FromEuler({0, -_angle, 0}) * transform()->Rotation()));
}

bool GameObjectRotator::IsTap(host::Vec2 point, float moved, bool ended) {
  bool inside = CanRotateLeft < point.x && point.x < CanRotateRight;
  if (inside) _isCanRotate = _isDown = true;
  if (_isCanRotate) {
    // A finger that rests gives 0 and so stops a spin. A drag that began inside goes on outside
    // while the object still turns.
    _angle = moved * host::Clock::DeltaTime() * 15;
    if (IsCanClick && std::abs(_angle) > 1e-5f) _isCanInovkeClick = false;
  }
  if (!ended || !_isDown || !IsCanClick) return false;
  _isDown = false;
  // Any turn since the touch began has cleared this flag; it is set again here for the next touch.
  const bool stayed = std::exchange(_isCanInovkeClick, true);
  return stayed && inside && point.y > CanRotateBottom;
}

void GameObjectRotator::Fields(host::FieldList& f) {
  f("IsCanRotate", IsCanRotate);
  f("IsCanClick", IsCanClick);
  f("IsRevUIEvent", IsRevUIEvent);
  f("CanRotateLeft", CanRotateLeft);
  f("CanRotateRight", CanRotateRight);
  f("CanRotateBottom", CanRotateBottom);
}
