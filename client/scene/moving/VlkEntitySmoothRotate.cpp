/*
 * Slerps an entity from its present rotation to a target over game time, and snaps onto the target
 * at the end.
 */
#include "scene/moving/VlkEntitySmoothRotate.h"

#include "host/base/Clock.h"

namespace Velkin::Entities {

void VlkEntitySmoothRotate::StartRotation(const Quat& target, float time) {
  mStart = Entity()->Rotation();
  mTarget = target;
  if (IsRotationSpeedUniform) {
    float nearness = std::fabs(glm::dot(mTarget, mStart));
    // A quaternion and its negative are one rotation, hence the fabs. A quarter turn gives a
    // nearness of 0.707, so 90 degrees and half the time; near 1, rounding could push acos out of
    // its range.
    time *= nearness > 0.999999f ? 0 : glm::degrees(2 * std::acos(nearness)) / 180;
  }
  mTotalTime = time;
  mCurTime = 0;
  m_bBegin = true;
  Enable(true);
}

void VlkEntitySmoothRotate::Abort() {
  InterruptRotation();
  Entity()->Rotation(mTarget);
}

void VlkEntitySmoothRotate::Update() {
  if (!m_bBegin || paused) return;
  mCurTime += host::Clock::DeltaTime();
  if (mTotalTime > mCurTime) Entity()->Rotation(glm::normalize(glm::slerp(mStart, mTarget, mCurTime / mTotalTime)));
  else Abort();
}

void VlkEntitySmoothRotate::OnLoadRes() {
  if (m_bBegin) Abort();
}

}  // namespace Velkin::Entities
