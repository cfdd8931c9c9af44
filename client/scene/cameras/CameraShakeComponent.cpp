/*
 * Moves the camera in two ways, on damped springs and along a curve, both worked out in fixed
 * steps of a sixtieth of a second. StartShake puts a spring into the ring buffer and enables the
 * component; Update advances the springs, drops finished ones from the front and disables the
 * component once none is left. Directions come in later, when UpdateCameraOffset adds the shakes
 * to the camera's offset.
 */
#include "scene/cameras/CameraShakeComponent.h"

#include "host/base/Clock.h"

using namespace Velkin::Scenes::Base;
using host::Clock;

namespace Velkin::Camera {

namespace {
constexpr float kStep = 1.0f / 60;  // the same swing at every frame rate
}

Utils::DisplayNameAttribute CameraShakeComponent::DisplayName(CameraShakeType type) {
  static constexpr std::array kNames{"竖向震动", "横向震动", "旋转震动（暂时无效）", "前后震动"};
  return Utils::DisplayNameAttribute(kNames.at(size_t(type)));
}

// Force is only the first acceleration; from then on the spring pulls back by pull times Spring.
// With Force 1024 and Spring 256 the first step gives a pull of 1024 / 3600 = 0.284 and an
// acceleration of about -73. Time short of a step waits in accumulatedTime for the next call.
void CameraShakeComponent::CameraShakeInfo::CalculateOffset(float deltaTime) {
  // A pause holds the life too, so a paused shake does not run out.
  if (Pause) return;
  time += deltaTime;
  // Without the lower bound an Attenuation above 60 would reverse the velocity at each step.
  float damping = std::max(0.0f, 1 - Attenuation * kStep);
  for (accumulatedTime += deltaTime; accumulatedTime >= kStep; accumulatedTime -= kStep) {
    float undamped = velocity + acceleration * kStep;
    velocity = undamped * damping;
    pull += undamped * kStep;
    acceleration = -pull * Spring;
  }
}

CameraShakeComponent::ShakeReference CameraShakeComponent::StartShake(CameraShakeType type, float force, float spring,
                                                                      float attenuation, float time, bool isTargetOnly,
                                                                      int groupId) {
  for (int i = 0; i < shakeInfos.Count(); ++i)
    if (shakeInfos.GetRef(i).GroupID == groupId) shakeInfos.GetRef(i).Stop();
  CameraShakeInfo info;
  InitializeShakeInfo(info, type, force, spring, attenuation, time);
  info.IsTargetOffsetOnly = isTargetOnly;
  info.GroupID = groupId;
  info.Start();
  Enable(true);
  shakeInfos.Add(std::move(info));
  return shakeInfos.GetElementReference(shakeInfos.Count() - 1);
}

void CameraShakeComponent::InitializeShakeInfo(CameraShakeInfo& info, CameraShakeType type, float force, float spring,
                                               float attenuation, float time) {
  info.Force = force;
  info.Spring = spring;
  info.Attenuation = attenuation;
  info.ExistTime = time;
  switch (type) {
    case CameraShakeType::HorizontalShake:
      info.ShakeUpdateOnce = {this, [this](Vec3& sum, float by) { sum += Camera()->Right() * by; }};
      break;
    // It moves nothing but has to be set, as UpdateCameraOffset calls it unchecked.
    case CameraShakeType::SpinShake: info.ShakeUpdateOnce = [](Vec3&, float) {}; break;
    case CameraShakeType::ZoomShake:
      info.ShakeUpdateOnce = {this, [this](Vec3& sum, float by) { sum += Camera()->Forward() * by; }};
      info.NeedPositionOffset = true;
      break;
    default: info.ShakeUpdateOnce = [](Vec3& sum, float by) { sum += host::kUp * by; };
  }
}

void CameraShakeComponent::Update() {
  int finished = 0;
  // Counts only the unbroken run of finished shakes at the head, where the buffer gives up places:
  // over, over, running, over makes two.
  for (int i = 0; i < shakeInfos.Count(); ++i) {
    CameraShakeInfo& info = shakeInfos.GetRef(i);
    if (!info.LifeOver()) info.CalculateOffset(Clock::RealDeltaTime() * Clock::TimeScale());
    else if (finished == i) ++finished;
  }
  shakeInfos.RemoveHead(finished);
  if (shakeInfos.Count() == 0) Enable(false);
}

void CameraShakeComponent::UpdateCameraOffset(Vec3& offset) {
  for (const CameraShakeInfo& info : shakeInfos)
    if (!info.IsTargetOffsetOnly || info.NeedPositionOffset) info.ShakeUpdateOnce(offset, info.Offset());
}

Utils::DisplayNameAttribute CameraSlowShakeComponent::DisplayName(CameraShakeType type) {
  static constexpr std::array kNames{"", "缓慢震动_竖向", "缓慢震动_横向", "缓慢震动_前后"};
  return Utils::DisplayNameAttribute(kNames.at(size_t(type)));
}

// The direction is chosen here, so a Type that is changed while enabled counts from the next
// enabling.
void CameraSlowShakeComponent::OnEnabled() {
  lastRemainingTime = time = offset = 0;
  if (Type == CameraShakeType::SlowShake_Zoom) actionShakeUpdateOnce = [this](Vec3& sum) { sum += Camera()->Forward() * offset; };
  else if (Type == CameraShakeType::SlowShake_Horizontal)
    actionShakeUpdateOnce = [this](Vec3& sum) { sum += host::kRight * offset; };
  else actionShakeUpdateOnce = [this](Vec3& sum) { sum += host::kUp * offset; };
}

void CameraSlowShakeComponent::Update() {
  if (time > ExistTime) return Enable(false);
  for (lastRemainingTime += Clock::DeltaTime(); lastRemainingTime >= kStep; lastRemainingTime -= kStep) CalculateOffset();
}

void CameraSlowShakeComponent::CalculateOffset() {
  time += kStep;
  // Keeps the surplus, so that a loop loses no time: with an ExistTime of 1, 1.01 becomes 0.01.
  if (time > ExistTime && IsLoop) time -= ExistTime;
  offset = AnimationCurve.Evaluate(ExistTime > 0 ? time / ExistTime : 1);
}

void CameraSlowShakeComponent::UpdateCameraOffset(Vec3& sum) {
  if (actionShakeUpdateOnce) actionShakeUpdateOnce(sum);
}

}  // namespace Velkin::Camera
