/*
 * Casts a ray where a finger or the left mouse button comes down and keeps the object it hits
 * until the release. The Process methods do nothing without a camera and take one frame's input a
 * call; Moved and Ended turn it into messages to dragTarget. dragStart records that a movement was
 * sent, so a tap ends without a message.
 */
#include "ui/widgets/scrollers/ScrollView3DDragController.h"

#include "host/draw/Camera.h"
#include "host/objects/Message.h"
#include "host/physics/Collider.h"
#include "host/window/Input.h"

using host::Input;

namespace VkGUI {

REGISTER(ScrollView3DDragController);

void ScrollView3DDragController::SetTargetCameraAndMask(host::Camera* camera, int mask) {
  targetCamera = camera;
  rayCastMask = mask;
}

void ScrollView3DDragController::ProcessTouchInput() {
  if (!targetCamera || Input::TouchCount() == 0) return;
  host::Touch touch = Input::GetTouch(0);
  if (touch.phase == host::TouchPhase::Began) dragTarget = RayCast(touch.position);
  else if (touch.phase == host::TouchPhase::Moved) Moved(touch.deltaPosition);
  else if (touch.phase >= host::TouchPhase::Ended) Ended();
}

void ScrollView3DDragController::ProcessMouseInput() {
  if (!targetCamera) return;
  // Kept up to date with the button up too, so a press doesn't begin with the way the mouse came.
  host::Vec2 position = Input::MousePosition(), delta = position - std::exchange(lastPosition, position);
  if (Input::MouseButtonDown(0)) dragTarget = RayCast(position);
  else if (Input::MouseButton(0)) Moved(delta);
  else if (Input::MouseButtonUp(0)) Ended();
}

void ScrollView3DDragController::Moved(const host::Vec2& delta) {
  if (!dragTarget) return;
  // Once a drag has begun, frames without movement are sent as well.
  dragStart |= delta != host::Vec2(0);
  if (dragStart) host::SendMessage(dragTarget, "OnEnhanceViewDrag", delta);
}
void ScrollView3DDragController::Ended() {
  Ref<host::GameObject> target = std::exchange(dragTarget, nullptr);
  if (std::exchange(dragStart, false)) host::SendMessage(target, "OnEnhaneViewDragEnd");
}

host::GameObject* ScrollView3DDragController::RayCast(const host::Vec2& screenPoint) const {
  constexpr float kReach = 100;
  host::Vec3 point = targetCamera->ScreenToViewportPoint({screenPoint, 0});
  // A point outside the camera's picture takes hold of nothing.
  if (!(point.x >= 0 && point.x <= 1 && point.y >= 0 && point.y <= 1)) return nullptr;
  host::RaycastHit hit;
  bool hits = host::Physics::Raycast(targetCamera->ScreenPointToRay(screenPoint), hit, kReach, uint32_t(rayCastMask));
  return hits ? hit.collider->gameObject() : nullptr;
}

}  // namespace VkGUI
