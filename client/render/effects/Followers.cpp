/*
 * Each frame these components set their object's rotation or position from a camera, a point, a
 * speed or another transform.
 */
#include "render/effects/Followers.h"

#include "host/base/Clock.h"

using host::Camera;

REGISTER(BillBoard);
REGISTER(LookAtPosition);
REGISTER(LookAtCamera);
REGISTER(RotateGameObject);
REGISTER(CopyPosition);

void BillBoard::Update() {
  if (Camera* camera = Camera::Main()) transform()->Rotation(camera->transform()->Rotation());
}

void LookAtPosition::Update() {
  // Compares the squared length, so a point within 0.00001 of the origin counts as unset.
  if (glm::dot(_lookPos, _lookPos) >= 1e-10f) transform()->LookAt(_lookPos);
}

void RotateGameObject::Update() {
  float degrees = (RotateDirection ? speed : -speed) * host::Clock::DeltaTime();
  // Multiplied from the left, the turn is about the world's axis even for a tilted object;
  // normalizing stops rounding errors from adding up.
  transform()->Rotation(glm::normalize(host::FromEuler({0, degrees, 0}) * transform()->Rotation()));
}

void CopyPosition::Update() {
  if (targetTransform) transform()->Position(targetTransform->Position());
}
