/*
 * Virtual cameras list themselves while they are enabled, and the brain takes the one with the
 * highest priority in each late update. It has that camera place itself first, by follow target,
 * confiner and look target in that order. Then it copies the pose, with the shake added, and the
 * lens to its own object.
 */
#include "host/rig/VirtualCamera.h"

#include "host/base/Clock.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "host/physics/Collider.h"
#include "host/rig/Impulse.h"

namespace host {

REGISTER(VirtualCamera);
REGISTER(RigConfiner);
REGISTER(RigBrain);

namespace {

std::vector<VirtualCamera*> live;

// A physical lens keeps the width its sensor sees: 60 degrees on 36 by 24 has a half width of
// 0.577 * 1.5 = 0.866, which at an aspect of 2 gives about 46.8 degrees.
float FieldOfViewFor(const VirtualCamera& lens, float aspect) {
  if (!lens.physical || lens.sensorSize.x <= 0 || lens.sensorSize.y <= 0) return lens.fieldOfView;
  float halfWidth = std::tan(glm::radians(lens.fieldOfView / 2)) * lens.sensorSize.x / lens.sensorSize.y;
  return 2 * glm::degrees(std::atan(halfWidth / aspect));
}

}  // namespace

Transform* VirtualCamera::Follow() const { return follow_; }
void VirtualCamera::Follow(Transform* target) { follow_ = target; }
Transform* VirtualCamera::LookAt() const { return lookAt_; }
void VirtualCamera::LookAt(Transform* target) { lookAt_ = target; }

void VirtualCamera::OnEnable() {
  // Joining at the end keeps the list in the order of enabling, by which Active settles ties.
  live.push_back(this);
  // The orbit starts from followOffset again at each enabling.
  enabledAt_ = Clock::Time();
}

void VirtualCamera::OnDisable() { std::erase(live, this); }

VirtualCamera* VirtualCamera::Active() {
  VirtualCamera* best = nullptr;
  for (VirtualCamera* one : live)
    if (!best || one->priority >= best->priority) best = one;
  return best;
}

void VirtualCamera::Aim() {
  Transform* place = transform();
  if (follow_)
    place->Position(follow_->Position() + FromEuler({0, orbitSpeed * float(Clock::Time() - enabledAt_), 0}) * followOffset);
  if (auto* confiner = GetComponent<RigConfiner>(); confiner && confiner->Enabled())
    place->Position(confiner->Confine(place->Position()));
  // Comes last, since following and confining change the place from which it looks.
  if (lookAt_) place->LookAt(lookAt_->Position());
}

void VirtualCamera::Fields(FieldList& f) {
  f("followOffset", followOffset);
  f("orbitSpeed", orbitSpeed);
  f("priority", priority);
  f("fieldOfView", fieldOfView);
  f("physical", physical);
  f("sensorSize", sensorSize);
  f("nearClip", nearClip);
  f("farClip", farClip);
  f("follow", follow_);
  f("lookAt", lookAt_);
}

void RigConfiner::BoundingVolume(CapsuleCollider* volume) { volume_ = volume; }

void RigConfiner::Fields(FieldList& f) { f("boundingVolume", volume_); }

Vec3 RigConfiner::Confine(const Vec3& position) const { return volume_ ? volume_->ClosestPoint(position) : position; }

void RigBrain::Follow() {
  VirtualCamera* active = ActiveVirtualCamera();
  if (!active) return;
  active->Aim();
  // The shake goes into the brain's object and not the virtual camera's, where it would add up if
  // no follow target set the position anew.
  transform()->Position(active->transform()->Position() + active->transform()->Rotation() * ImpulseSource::Offset());
  transform()->Rotation(active->transform()->Rotation());
  auto* camera = GetComponent<Camera>();
  if (!camera) return;
  if (active->fieldOfView > 0) camera->FieldOfView(FieldOfViewFor(*active, camera->Aspect()));
  if (active->nearClip > 0) camera->NearClip(active->nearClip);
  if (active->farClip > 0) camera->FarClip(active->farClip);
}

}  // namespace host
