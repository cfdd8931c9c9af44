/*
 * Lets one finger at a time push a stick and tells its listeners how far and where to. A finger is
 * taken in OnPointerDown, straight from the event system or by way of TakeOver, and pointer_ holds
 * it until Release. In between, Follow turns its position into an axis and Push stores that and
 * raises the start and the end; Update repeats the move each frame. A Dynamic stick also looks for
 * its finger in Update.
 */
#include "game/input/Joystick.h"

#include "host/canvas/Canvas.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Screen.h"
#include "host/window/Input.h"

using host::PointerEventData;
using host::Vec2;

namespace Utils {

REGISTER(Joystick);

namespace {
constexpr float kDeadZone = 0.1f;
}

void Joystick::Destroy() {
  // Emptied before the objects go, so that a Release on the way out reaches no listener.
  OnJoystickMoveStart = OnJoystickMoveEnd = nullptr;
  OnJoystickMove = nullptr;
  host::Destroy(RootGameObject);
  host::Destroy(gameObject());
}

void Joystick::Visible(bool visible) {
  visible_ = visible;
  Show();
}
void Joystick::FourceVisible(bool visible) {
  forceVisible_ = visible;
  Show();
}
void Joystick::Show() {
  // Switches the graphics and not the object, since a hidden Dynamic stick must go on running
  // Update to find its finger.
  for (auto* graphic : gameObject()->GetComponentsInChildren<host::Graphic>(true)) graphic->Enabled(visible_ || forceVisible_);
}

void Joystick::JoystickType(Type type) {
  if (type == type_) return;
  // Before the type changes, because Release hides and moves the stick by the type it had.
  Release();
  type_ = type;
  if (type == Type::Dynamic) Visible(false);
}

void Joystick::RefreshAnchorPosition() {
  if (Anchor == Place::UserDefined) return;
  int place = int(Anchor) - 1;  // in rows of three, from below
  // For BottomRight, place is 2, at is (1, 0) and inwards is (-1, 1). With a size of 200 by 200
  // and an offset of (30, 40), the middle lies at (-130, 140) from that corner. Along a centred
  // direction inwards is 0, and the offset is taken as it is.
  Vec2 at{float(place % 3) * 0.5f, float(place / 3) * 0.5f}, inwards = Vec2(1) - 2.0f * at;
  Vec2 offset{inwards.x < 0 ? -AnchorOffset.x : AnchorOffset.x, inwards.y < 0 ? -AnchorOffset.y : AnchorOffset.y};
  rectTransform()->Anchors(at, at);
  rectTransform()->Pivot(Vec2(0.5f));
  rectTransform()->AnchoredPosition(rectTransform()->Size() * 0.5f * inwards + offset);
}

bool Joystick::Covers(const Vec2& point) const {
  if (DynamicArea == Area::UserDefined) {
    host::Canvas* canvas = UserArea ? UserArea->Canvas() : nullptr;
    return canvas && UserArea->Contains(point, canvas->EventCamera());
  }
  // Points are counted from the lower left. The exact middle belongs to the right and to the top.
  bool left = point.x * 2 < float(host::Screen::Width()), low = point.y * 2 < float(host::Screen::Height());
  switch (DynamicArea) {
    case Area::Left: return left;
    case Area::Right: return !left;
    case Area::Top: return !low;
    case Area::Bottom: return low;
    case Area::TopLeft: return left && !low;
    case Area::TopRight: return !left && !low;
    case Area::BottomLeft: return left && low;
    case Area::BottomRight: return !left && low;
    default: return true;
  }
}

void Joystick::Update() {
  if (pointer_) KeepHold();
  // Comes after KeepHold, so a finger let go there can be replaced in the same frame.
  if (type_ == Type::Dynamic && !pointer_) FindFinger();
  if (float distance = glm::length(axis_); distance > 0) OnJoystickMove(axis_ / distance, distance);
}

// The part of a screen that tells of the finger may be hidden while it is down.
void Joystick::KeepHold() {
  auto* events = host::EventSystem::Current();
  PointerEventData* data = events ? events->Pointer(*pointer_) : nullptr;
  if (data && data->down && !data->ended) Follow(data->position);
  else Release();
}

void Joystick::FindFinger() {
  auto* events = host::EventSystem::Current();
  auto look = [&](int id) {
    PointerEventData* data = events ? events->Pointer(id) : nullptr;
    // The first finger that fits wins, as pointer_ is set from then on. One with an element under
    // it is left to that element.
    if (!pointer_ && data && data->down && !data->pointerEnter && Covers(data->position)) TakeOver(*data);
  };
  if (!host::Input::TouchCount() && host::Input::MouseButtonDown(0)) look(host::kMouseLeft);
  for (int i = 0; i < host::Input::TouchCount(); ++i)
    if (host::Input::GetTouch(i).phase == host::TouchPhase::Began) look(host::Input::GetTouch(i).fingerId);
}

// A finger that came down elsewhere: from now on its moves and its end are told here.
void Joystick::TakeOver(PointerEventData& data) {
  data.pointerPress = data.pointerDrag = gameObject();
  OnPointerDown(data);
}

void Joystick::OnPointerDown(PointerEventData& data) {
  auto* under = data.currentRaycast.gameObject.get();
  if (pointer_ || !ActiveAndEnabled() || (under && under->Name() == ExcludeTouchUIObject)) return;
  pointer_ = data.pointerId;
  data.useDragThreshold = false;
  if (type_ == Type::Dynamic) {
    host::Canvas* canvas = rectTransform()->Canvas();
    host::Vec3 place;
    if (canvas && rectTransform()->ScreenToWorld(data.position, canvas->EventCamera(), place)) transform()->Position(place);
    Visible(true);
  }
  Vec2 at, center = rectTransform()->Rect().Center();
  // Within the circle the push counts from the middle, so with a radius of 100 a finger landing 60
  // to the right pushes 0.6 at once. One landing 150 away starts at zero and pushes only as it
  // moves. A Dynamic stick has been moved by now, so the finger is located against its new place.
  origin_ = Locate(data.position, at) && glm::distance(at, center) > Radius() ? at : center;
  Follow(data.position);
}
void Joystick::OnPointerEnter(PointerEventData& data) {
  // A finger that slides in while already down is taken too, unless it is dragging something else.
  if (data.down && !data.pointerDrag && !pointer_) TakeOver(data);
}
void Joystick::OnDrag(PointerEventData& data) {
  if (data.pointerId == pointer_) Follow(data.position);
}
void Joystick::OnPointerUp(PointerEventData& data) {
  if (data.pointerId == pointer_) Release();
}
void Joystick::OnDisable() {
  Release();
  UIBehaviour::OnDisable();
}

bool Joystick::Locate(const Vec2& point, Vec2& at) const {
  host::Canvas* canvas = rectTransform()->Canvas();
  return canvas && rectTransform()->ScreenToLocal(point, canvas->EventCamera(), at);
}
// Never below 1, as Follow divides by it.
float Joystick::Radius() const { return std::max(rectTransform()->Size().x * 0.5f, 1.0f); }

void Joystick::Follow(const Vec2& point) {
  Vec2 at;
  if (!Locate(point, at)) return;
  Vec2 axis = (at - origin_) / Radius();
  if (!EnableXAxis) axis.x = 0;
  if (!EnableYAxis) axis.y = 0;
  // After the axes are switched off, not before: (1.2, 1.6) without y becomes (1, 0), but
  // shortened first it would be only (0.6, 0).
  if (float length = glm::length(axis); length > 1) axis /= length;
  if (Thumb) Thumb->AnchoredPosition(axis * Radius());
  // The thumb moves within the dead zone as well; only the reported axis is zero there. It is not
  // stretched afterwards, so it sets in just above 0.1.
  Push(glm::length(axis) > kDeadZone ? axis : Vec2(0));
}

void Joystick::Push(const Vec2& axis) {
  bool moved = axis_ != Vec2(0), moves = axis != Vec2(0);
  // Stored before the actions are raised, so a listener that asks for Axis() gets the new value.
  // Sliding back into the dead zone raises the end although the finger is still down.
  axis_ = axis;
  if (Cursor) {
    Cursor->gameObject()->SetActive(moves);
    if (moves) Cursor->LocalRotation(glm::angleAxis(std::atan2(axis.y, axis.x), host::Vec3(0, 0, 1)));
  }
  if (moves && !moved) OnJoystickMoveStart();
  if (!moves && moved) OnJoystickMoveEnd();
}

void Joystick::Release() {
  // A second call does nothing, so the pointer's end, KeepHold and OnDisable may all come here for
  // the same touch.
  if (!pointer_) return;
  pointer_.reset();
  if (UpTouchThumbToZero && Thumb) Thumb->AnchoredPosition(Vec2(0));
  if (type_ == Type::Dynamic) {
    Visible(false);
    RefreshAnchorPosition();
  }
  Push(Vec2(0));
}

}  // namespace Utils
