/*
 * Runs late in the frame to compare the controller's view position, distance and pitch, the
 * scene's far plane distance and the level of detail with what an earlier pass acted on. A moved
 * position raises the profile's position hook; a change in one of the others can set fog, field of
 * view and clip planes from the lod profile, then raises the distance hook and refreshes the
 * zooming speed. Events that may have disturbed the lens in between, such as a new profile or a
 * reverted ambience, set ForceUpdateOnce to get a full pass.
 */
#include "worldmap/view/camera/CameraPostEffectComponent.h"

#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "host/draw/Camera.h"
#include "host/draw/light/Environment.h"
#include "render/quality/GraphicsSettingMod.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/CameraLodComponent.h"
#include "worldmap/view/camera/GroundAxes.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Velkin::BigSceneFx {

void CameraPostEffectComponent::Start() {
  CameraComponent::Start();
  _controller = Owner()->GetComponent<CameraControlComponent>();
  _lodComponent = Owner()->GetComponent<CameraLodComponent>();
  Facade::Common::OnBigMapAmbientProfilesRevert += {this, &CameraPostEffectComponent::OnAmbientReverted};
}

// The subscription made in Start refers to this object, so it has to end before the object does.
void CameraPostEffectComponent::OnDestroy() {
  Facade::Common::OnBigMapAmbientProfilesRevert -= {this, &CameraPostEffectComponent::OnAmbientReverted};
}

void CameraPostEffectComponent::OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) {
  _profile = profile;
  _lodProfile = profile->lodProfile;
  _toldOfClamps = false;
  ForceUpdateOnce = true;
}

// Takes effect at once instead of at the next change of distance, and needs the controller that
// Start looks up. Switching it off leaves the shared scroll speed at its last value.
void CameraPostEffectComponent::UpdateTouchZoomingSpeed(bool on) {
  _updateTouchZoomingSpeed = on;
  RefreshZoomingSpeed(_controller->ViewDist());
}

void CameraPostEffectComponent::RefreshZoomingSpeed(float viewDist) const {
  if (_updateTouchZoomingSpeed && _lodProfile && !_lodProfile->ZoomingSpeedCurve.keys.empty())
    CameraProfile::ScrollSpeedControlParam = _lodProfile->ZoomingSpeedCurve.Evaluate(viewDist);
}

void CameraPostEffectComponent::LateUpdate() {
  const Scene* scene = ActiveScene();
  // Leaving before ForceUpdateOnce is taken keeps a pending request alive until there is a view to
  // apply it to.
  if (!scene || !scene->currentKnow.IsViewportEnable) return;
  std::shared_ptr<CameraProfile> profile = _profile;  // a hook may apply another
  bool force = std::exchange(ForceUpdateOnce, false);

  if (Vec3 pos = _controller->ViewPos(); force || glm::any(glm::greaterThan(host::Abs(pos - _lastViewPos), Vec3(0.001f)))) {
    _lastViewPos = pos;
    float second = pos[GroundAxes::Now().second];
    if (profile) profile->OnViewPosChanged(pos.x, second, pos.x, second);
  }

  // The clip planes go by the level of detail, which can be fixed and freed while the camera rests.
  force |= std::exchange(_lastLod, _lodComponent->CurrentLod()) != _lodComponent->CurrentLod();
  float dist = _controller->ViewDist(), pitch = _controller->RotationEuler().x, far = scene->currentKnow.CameraToFarPlaneDistance;
  // The last values are stored only when a pass goes through, so slow drift adds up: a pitch that
  // turns 0.06 a frame is skipped once and acted on at 0.12.
  if (!force && std::abs(dist - _lastViewDist) <= 0.001f && std::abs(pitch - _lastPitch) <= 0.1f &&
      std::abs(far - _lastCameraToFarPlaneDistance) <= 0.1f)
    return;
  _lastViewDist = dist;
  _lastPitch = pitch;
  _lastCameraToFarPlaneDistance = far;
  if (_autoUpdateCameraPara && _controller->CurrentMode() == CameraControlMode::Timeline) UpdateFog(dist);  // it has its own lens
  else if (_autoUpdateCameraPara) UpdateCameraPara(dist, far);
  // Shadows are measured through the lens. Shows see to their own.
  if (_controller->CurrentMode() == CameraControlMode::StandardSlg) SlgGame::GraphicsSettingMod::Inst().OnViewDistChanged(dist);
  if (profile) profile->OnCameraDistChanged(dist);
  RefreshZoomingSpeed(dist);
}

void CameraPostEffectComponent::UpdateFog(float viewDist) const {
  if (!_lodProfile || _lodProfile->LinearFogStartCurve.keys.empty() || _lodProfile->LinearFogEndCurve.keys.empty()) return;
  host::Environment::Current().fogStartDistance = _lodProfile->LinearFogStartCurve.Evaluate(viewDist);
  host::Environment::Current().fogEndDistance = _lodProfile->LinearFogEndCurve.Evaluate(viewDist);
}

void CameraPostEffectComponent::UpdateCameraPara(float viewDist, float cameraFarPlaneDistance) {
  host::Camera* camera = Owner()->Camera();
  if (!camera || !_lodProfile) return;
  const MapLodProfiles& lod = *_lodProfile;
  UpdateFog(viewDist);
  if (_autoUpdateFov && !lod.CameraFOVCurve.keys.empty()) camera->FieldOfView(lod.CameraFOVCurve.Evaluate(viewDist));
  if (!_autoUpdateClip) return;

  if (lod.CameraNearClipClampValuePerLod.size() < 4 || lod.CameraFarClipClampValuePerLod.size() < 4) {
    // This runs again with every pass, so the flag limits the message to one for each time a
    // profile is applied.
    if (!std::exchange(_toldOfClamps, true))
      VlkGame::D::Error("[CameraPostEffectComponent.UpdateCameraPara] {0} needs four near and four far clip clamps", lod.Name());
    return;
  }
  // Levels 1 to 4 become indices 0 to 3; a level of 0, as before the first one is worked out, uses
  // the first pair.
  size_t level = size_t(std::clamp(_lodComponent->CurrentLod() - 1, 0, 3));
  Vec2 near = lod.CameraNearClipClampValuePerLod[level], far = lod.CameraFarClipClampValuePerLod[level];
  // With a multiplier of 0.1, a view distance of 30 asks for a near plane at 3, which the level's
  // pair then limits.
  camera->NearClip(host::Limit(lod.CameraNearClipMultiplierParam * viewDist, near.x, near.y));
  camera->FarClip(host::Limit(cameraFarPlaneDistance, far.x, far.y));
}

}  // namespace Velkin::BigSceneFx
