/*
 * Passes the pointer events of the area on to the joystick it refers to, and drops them when there
 * is none.
 */
#include "game/input/StickTouchArea.h"

REGISTER(StickTouchArea);

// If the finger lands outside the stick's circle, Joystick measures the push from that landing
// point.
void StickTouchArea::OnPointerDown(host::PointerEventData& data) {
  if (TargetJoystick) TargetJoystick->OnPointerDown(data);
}
void StickTouchArea::OnPointerUp(host::PointerEventData& data) {
  if (TargetJoystick) TargetJoystick->OnPointerUp(data);
}
void StickTouchArea::OnPointerEnter(host::PointerEventData& data) {
  if (TargetJoystick) TargetJoystick->OnPointerEnter(data);
}
void StickTouchArea::OnDrag(host::PointerEventData& data) {
  if (TargetJoystick) TargetJoystick->OnDrag(data);
}

void StickTouchArea::Fields(host::FieldList& f) {
  Graphic::Fields(f);
  f("targetJoystick", TargetJoystick);
}
