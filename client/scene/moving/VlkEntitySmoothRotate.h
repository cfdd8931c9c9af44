/*
 * Declares a component that turns its entity over time, and static helpers through which others
 * use it without asking whether the entity has one. StartRotation enables the component, Update
 * moves the turn on, and InterruptRotation or Abort ends it, leaving the entity where it is or at
 * the target. On an entity without the component the helpers do nothing, answer false, or give the
 * entity's own rotation.
 */
#pragma once
#include "scene/entities/IEntity.h"

namespace Velkin::Entities {

// Turns its entity over a time.
class VlkEntitySmoothRotate : public VlkEntityComponent {
  DESCRIBE(VlkEntitySmoothRotate, VlkEntityComponent)

 public:
  float DefaultRotationTime = 0.3f;
  bool IsRotationSpeedUniform = false;  // times are then those of half a turn
  bool IsRotateSmoothEnabled = false;   // the movers turn through this one

  // A turn that is under way is replaced: the new one starts from the rotation reached so far.
  void StartRotation(const Quat& target, float time);
  // Stops where it is.
  void InterruptRotation() {
    m_bBegin = false;
    Enable(false);
  }
  // Stops at the target.
  void Abort();
  bool IsBegin() const { return m_bBegin; }
  const Quat& Target() const { return mTarget; }

  void Update() override;
  void OnLoadRes() override;
  // The turn stays begun while paused, and goes on from the same angle.
  void Pause() override { paused = true; }
  void Resume() override { paused = false; }

 private:
  float mTotalTime = 0, mCurTime = 0;
  Quat mTarget = host::kNoRotation, mStart = host::kNoRotation;
  bool m_bBegin = false, paused = false;
};

struct VlkEntitySmoothRotateExtensions {
  // A time below 0 is the default one.
  static void StartSmoothRotation(IEntity* entity, const Quat& target, float time = -1) {
    // A time of 0 is kept as it is: the turn then ends in the next Update.
    if (auto* own = Of(entity)) own->StartRotation(target, time < 0 ? own->DefaultRotationTime : time);
  }
  static void AbortSmoothRotation(IEntity* entity) {
    if (auto* own = Of(entity)) own->Abort();
  }
  static void InterruptSmoothRotation(IEntity* entity) {
    if (auto* own = Of(entity)) own->InterruptRotation();
  }
  static bool GetIsRotateSmoothing(const IEntity* entity) { return Of(entity) && Of(entity)->IsBegin(); }
  // Where it is turning to, if it is.
  static Quat GetRealRotation(const IEntity* entity) {
    // During a turn this is already the final rotation, so a caller that builds on it doesn't pick
    // up a half-way angle.
    return GetIsRotateSmoothing(entity) ? Of(entity)->Target() : entity->Rotation();
  }
  static bool GetIsRotationSmoothEnabled(const IEntity* entity) { return Of(entity) && Of(entity)->IsRotateSmoothEnabled; }
  static void SetIsRotationSmoothEnabled(IEntity* entity, bool enabled) {
    if (auto* own = Of(entity)) own->IsRotateSmoothEnabled = enabled;
  }
  static bool GetIsRotationSpeedUniform(const IEntity* entity) { return Of(entity) && Of(entity)->IsRotationSpeedUniform; }
  static void SetIsRotationSpeedUniform(IEntity* entity, bool uniform) {
    if (auto* own = Of(entity)) own->IsRotationSpeedUniform = uniform;
  }
  static void SetDefaultSmoothRotationTime(IEntity* entity, float time) {
    if (auto* own = Of(entity)) own->DefaultRotationTime = time;
  }

 private:
  static VlkEntitySmoothRotate* Of(const IEntity* entity) { return ComponentOf<VlkEntitySmoothRotate>(entity); }
};

}  // namespace Velkin::Entities
