/*
 * Each update turns the input axes into degrees and swings the virtual camera's follow offset
 * around its target, keeping the offset's length.
 */
#include "host/rig/RigFreeLook.h"

#include "host/objects/GameObject.h"
#include "host/rig/VirtualCamera.h"
#include "host/window/Input.h"

namespace host {

REGISTER(RigFreeLook);

Func<float, std::string_view> RigFreeLook::GetInputAxis = &Input::GetAxis;

void RigFreeLook::Update() {
  auto* camera = GetComponent<VirtualCamera>();
  if (!camera || !GetInputAxis) return;
  Vec2 swing = Vec2(GetInputAxis("Mouse X"), GetInputAxis("Mouse Y")) * speed;
  if (swing == Vec2(0)) return;
  Vec3 offset = camera->followOffset;
  // The angles are read back from the offset itself: {0, 0, -10} is 0 around and 0 high.
  float around = glm::degrees(std::atan2(-offset.x, -offset.z)) + swing.x;
  float height = glm::degrees(std::atan2(offset.y, std::hypot(offset.x, offset.z))) - swing.y;
  camera->followOffset =
      FromEuler({glm::clamp(height, heightAngles.x, heightAngles.y), around, 0}) * Vec3(0, 0, -glm::length(offset));
}

}  // namespace host
