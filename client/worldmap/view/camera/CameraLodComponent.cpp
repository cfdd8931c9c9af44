/*
 * Sorts the view distance into a view level, derives the coarser map level from it, and tells the
 * profile when the map level changes. The limits come from the profile and, for two of them, from
 * Scene; both ways of filling them make the next lookup start afresh. LateUpdate does the work,
 * and is also called directly after a new profile and on a change of mode. A lock keeps both
 * levels as they were given.
 */
#include "worldmap/view/camera/CameraLodComponent.h"

#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "host/objects/Transform.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/GroundAxes.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Velkin::BigSceneFx {

void CameraLodComponent::Start() {
  CameraComponent::Start();
  _controller = Owner()->GetComponent<CameraControlComponent>();
  // Removed before it is added, so a second start doesn't leave two subscriptions.
  Facade::Common::OnSceneQualityRefreshd -= {this, &CameraLodComponent::OnSceneQualityChanged};
  Facade::Common::OnSceneQualityRefreshd += {this, &CameraLodComponent::OnSceneQualityChanged};
}

void CameraLodComponent::OnDestroy() {
  Facade::Common::OnSceneQualityRefreshd -= {this, &CameraLodComponent::OnSceneQualityChanged};
}

void CameraLodComponent::OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) {
  _camProfile = profile;
  _lodProfile = profile->lodProfile;
  if (!_lodProfile) return Enable(false);
  const MapLodProfiles& lod = *_lodProfile;
  _viewlodDistArray[1] = lod.Lod1_RelativeDist;
  _viewlodDistArray[2] = lod.Lod2_RelativeDist * lod.Lod2SplitRatio;
  // The lookup takes the first limit that isn't exceeded, so the limits have to rise with the
  // index; a split ratio above 1 would break that here.
  _viewlodDistArray[3] = lod.Lod2_RelativeDist;
  _viewlodDistArray[5] = lod.Lod3_RelativeDist;
  _viewlodDistArray[7] = std::numeric_limits<float>::max();
  FillMargins();
  _profileIsNew = true;
}

void CameraLodComponent::FillMargins() {
  // Only these two limits use Scene's distances, so a change of quality needs to redo no others.
  _viewlodDistArray[4] = _lodProfile->Lod2_RelativeDist + Scene::Lod3Distance;
  _viewlodDistArray[6] = _lodProfile->Lod3_RelativeDist + Scene::Lod4Distance;
  _lastViewDist = -1;  // the same distance may be another level now
}

void CameraLodComponent::Update() {
  // Settles the level for a new profile during the update, without waiting for the end of the
  // frame.
  if (std::exchange(_profileIsNew, false)) LateUpdate();
}

void CameraLodComponent::OnSceneQualityChanged() {
  if (!_lodProfile) return;
  FillMargins();
  BigSceneUtils::OnSceneQualityChanged();
}

void CameraLodComponent::OnCameraControlModeChanged(CameraControlMode mode) {
  // Asked before Enable changes it: a component that goes off now still has to take in the last
  // distance.
  bool wasOn = Enable();
  Enable(mode == CameraControlMode::StandardSlg || mode == CameraControlMode::Story || mode == CameraControlMode::CameraRig);
  if (wasOn) LateUpdate();  // of a jump right before: the map stays at this level beneath a timeline
}

// Two view levels share a map level: 2 and 3 give 2, 4 and 5 give 3.
int CameraLodComponent::ViewLodToMapLod(int viewLod) { return viewLod >= 1 && viewLod <= 5 ? viewLod / 2 + 1 : 4; }

int CameraLodComponent::CalcualteViewLod() {
  float dist = _controller->ViewDist();
  // Remembers the new distance and compares it with the old one in a single step.
  if (dist == std::exchange(_lastViewDist, dist)) return _lastViewLodCache;
  auto level = std::ranges::find_if(_viewlodDistArray, [dist](float limit) { return dist <= limit; });
  // A distance that fits no limit, such as NaN, ends up at 7 and not past the array.
  return _lastViewLodCache = std::min(int(level - _viewlodDistArray.begin()), 7);
}

float CameraLodComponent::GetViewLodDistValue(int viewLod) const {
  if (viewLod >= 1 && viewLod <= 7) return _viewlodDistArray[size_t(viewLod)];
  VlkGame::D::Error("[GetViewLodDistValue] invalid arguments: {0}", viewLod);
  return 0;
}

void CameraLodComponent::LateUpdate() {
  if (!_lodProfile) return Enable(false);
  if (_lodLocked || CalcualteViewLod() == _curViewLod) return;
  int before = _curLod;
  RefreshLod();
  // A step from view level 2 to 3 stays at map level 2 and isn't reported. The copied pointer
  // keeps the profile alive should the call replace it.
  if (_curLod != before) std::shared_ptr(_camProfile)->OnLodChanged(_curLod);
}

void CameraLodComponent::SetLodLocked(int lod, int viewLod) {
  _curLod = lod;
  _curViewLod = viewLod;
  _lodLocked = true;
}

void CameraLodComponent::CancelLodLocked() {
  // Must come first, since RefreshLod does nothing while locked.
  _lodLocked = false;
  RefreshLod();
}

void CameraLodComponent::RefreshLod() {
  if (_lodLocked) return;
  _curViewLod = CalcualteViewLod();
  _curLod = ViewLodToMapLod(_curViewLod);
}

float CameraLodComponent::CameraHeightFromBaseFlat() const {
  const host::Transform* camera = Owner()->CameraTransform();
  // Uses the real camera and the profile's ground, or 0 before there is a profile;
  // CameraHeightFromCurFlat instead compares two points of the context.
  return (camera ? camera->Position() : _controller->CameraPosInCurPlane()).y - (_camProfile ? _camProfile->terrainFlat : 0);
}

float CameraLodComponent::CameraHeightFromCurFlat() const {
  return _controller->CameraPosInCurPlane()[GroundAxes::Now().flat] - CurFlat();
}

float CameraLodComponent::CurFlat() const { return _controller->CurPlane(); }

std::string CameraLodComponent::GetDebugString() const {
  return Format("Lod:{0} ViewLod:{1} _lodProfile:{2}", _curLod, _curViewLod, _lodProfile ? "instance" : "null");
}

}  // namespace Velkin::BigSceneFx
