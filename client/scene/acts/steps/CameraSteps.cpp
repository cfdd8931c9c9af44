/*
 * Starts a shake or a zoom on the scene's camera and takes it back when the act ends. The camera's
 * components do the work; the run's state keeps only what is needed to find the effect again, a
 * reference to the shake or the version of the zoom. Later calls check that this play has
 * triggered before they use that state.
 */
#include "scene/acts/steps/CameraSteps.h"

#include "host/objects/Fields.h"
#include "scene/base/Services.h"
#include "scene/cameras/CameraZoomComponent.h"

using Velkin::Camera::CameraZoomComponentExtensions;
using Velkin::Scenes::Base::TheScenes;

namespace Velkin::Entities::Act {

REGISTER(EntityActCameraShake);
REGISTER(EntityActCameraZoom);

void EntityActCameraShake::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("force", force);
  f("spring", spring);
  f("attenuation", attenuation);
  f("lifeTime", lifeTime);
  f("shakeType", shakeType);
  f("isTargetOnly", isTargetOnly);
  f("groupId", groupId);
}

void EntityActCameraShake::OnTrigger(Run& run) {
  auto& state = TakeState<State>(run);
  state.shaker = TheScenes()->Camera()->GetComponent<Shaker>();
  if (state.shaker) state.shake = state.shaker->StartShake(shakeType, force, spring, attenuation, lifeTime, isTargetOnly, groupId);
  else Vlk::Root()->LogWarning("摄像机上无法找到CameraShakeComponent组件");
  // The shake has been given its own lifeTime and the step has nothing to update, so it turns
  // itself off, also when there was no shaker.
  EntityActComponentExtensions::SetEnable(*this, run, false);
}

Camera::CameraShakeComponent::CameraShakeInfo* EntityActCameraShake::Shake(Run& run) const {
  // The trigger is checked first, since a state may be left from an earlier play. The shaker is
  // checked before the shake, which is of no use once its component is gone.
  auto* state = HasTriggered(run) ? FindState<State>(run) : nullptr;
  return state && state->shaker && state->shake.IsValid() ? &state->shake.Value() : nullptr;
}

void EntityActCameraShake::Pause(Run& run) {
  if (auto* shake = Shake(run)) shake->Pause = true;
}

void EntityActCameraShake::Resume(Run& run) {
  if (auto* shake = Shake(run)) shake->Pause = false;
}

void EntityActCameraShake::DestroyAct(Run& run) {
  if (auto* shake = Shake(run)) shake->Stop();
}

void EntityActCameraZoom::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("curveIn", curveIn);
  f("curveOut", curveOut);
  f("inTime", inTime);
  f("outTime", outTime);
  f("zoomTarget", zoomTarget);
  f("maxTime", maxTime);
  f("noAutoDestory", noAutoDestory);
}

void EntityActCameraZoom::OnTrigger(Run& run) {
  auto& state = TakeState<CameraZoomState>(run);
  state.Time = 0;
  state.Version = CameraZoomComponentExtensions::StartZoom(TheScenes()->Camera(), curveIn, zoomTarget, inTime);
}

// With a maxTime of 0 the zoom has no end of its own and lasts as long as the act.
void EntityActCameraZoom::UpdateAct(Run& run) { Age(run, TakeState<CameraZoomState>(run).Time, maxTime); }

void EntityActCameraZoom::DestroyAct(Run& run) {
  auto* state = HasTriggered(run) ? FindState<CameraZoomState>(run) : nullptr;
  if (!state) return;
  // With noAutoDestory, maxTime 3 and a stop after 1 second, zooming out waits 2 more. Without it,
  // or without a maxTime, it starts at once. The max keeps a time that ran slightly over from
  // giving a negative delay.
  float delay = noAutoDestory && maxTime > 0 ? std::max(maxTime - state->Time, 0.0f) : 0;
  CameraZoomComponentExtensions::RestoreZoom(TheScenes()->Camera(), curveOut, outTime, state->Version, delay);
}

}  // namespace Velkin::Entities::Act
