/*
 * Keeps a list of profiles without two of the same name and puts one in force by writing its fixed
 * lens values to the camera, then telling the owner. Applying needs a bound camera; adding and
 * removing don't. The current profile is held apart from the list, so it can stay in force after
 * another of its name has taken its place there.
 */
#include "worldmap/view/camera/CameraProfileComponent.h"

#include "engine/core/VlkRoot.h"
#include "host/base/Format.h"
#include "host/draw/Camera.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Velkin::BigSceneFx {

// A profile of the same name is replaced, and the new one goes to the end of the list, which
// matters to GetDefaultProfile when it falls back on the first.
void CameraProfileComponent::AddProfile(std::shared_ptr<CameraProfile> profile, bool apply) {
  if (!profile) return Vlk::Root()->LogError("[CameraProfileComponent.AddProfile] profile is null!");
  std::erase_if(_profiles, [&](const auto& listed) { return listed->Equals(*profile); });
  _profiles.push_back(profile);
  // Without a camera the profile is only listed, with no error; binding one later applies the
  // default profile, which needn't be this one.
  if (apply && Owner()->Camera()) ApplyProfile(std::move(profile));
}

void CameraProfileComponent::RemoveProfile(const std::string& profileName) {
  std::shared_ptr<CameraProfile> listed = GetProfile(profileName);  // keeps the name alive, which may be its own
  // An unknown name gives null here, which erases nothing, as AddProfile lets no null into the
  // list.
  std::erase(_profiles, listed);
  if (_curCameraProfile && _curCameraProfile->Name() == profileName) _curCameraProfile = nullptr;
}

std::shared_ptr<CameraProfile> CameraProfileComponent::GetProfile(const std::string& profileName) const {
  auto found = std::ranges::find(_profiles, profileName, &CameraProfile::Name);
  return found != _profiles.end() ? *found : nullptr;
}

std::shared_ptr<CameraProfile> CameraProfileComponent::GetDefaultProfile() const {
  std::shared_ptr<CameraProfile> bigMap = GetProfile("BigMap");
  // With an empty list the null result is returned as it is, so that front() is never called on an
  // empty vector.
  return bigMap || _profiles.empty() ? bigMap : _profiles.front();
}

void CameraProfileComponent::ApplyProfile(std::shared_ptr<CameraProfile> profile) {
  if (!profile) return Vlk::Root()->LogError("[CameraProfileComponent.ApplyProfile] profile is null!");
  host::Camera* camera = Owner()->Camera();
  if (!camera) return Vlk::Root()->LogError("[CameraProfileComponent.ApplyProfile] Camera is null!");
  // Set before the owner is told, so that whoever asks for the current profile during that call
  // already gets the new one.
  _curCameraProfile = profile;
  // The mask is stored signed but used as bits: -1 becomes a mask with all 32 layers set.
  camera->CullingMask(unsigned(profile->cullingMask));
  camera->NearClip(profile->nearClip);
  camera->FarClip(profile->farClip);
  camera->FieldOfView(profile->fov);
  Owner()->OnCameraProfileApply(profile);
}

void CameraProfileComponent::ApplyProfile(const std::string& profileName) {
  if (auto profile = GetProfile(profileName)) ApplyProfile(std::move(profile));
  else Vlk::Root()->LogError("[CameraProfileComponent.ApplyProfile] profile not found: {0}", {profileName});
}

void CameraProfileComponent::SaveCameraStateToProfile(const std::string& profileName) {
  if (auto profile = GetProfile(profileName)) Owner()->SaveCameraCurrentState(*profile);
  else Vlk::Root()->LogError("[CameraProfileComponent.SaveCameraStateToProfile] profile not found: {0}", {profileName});
}

void CameraProfileComponent::OnCameraBind() {
  CameraComponent::OnCameraBind();
  // A profile that is already current is not applied again here, even though the camera may be
  // another one.
  if (auto profile = GetDefaultProfile(); profile && !_curCameraProfile) ApplyProfile(std::move(profile));
}

std::string CameraProfileComponent::GetDebugString() const {
  if (!_curCameraProfile) return {};
  const CameraProfile& p = *_curCameraProfile;
  return Format("{0} isBigScene:{1} flat:{2}\n", p.Name(), p.isBigSceneProfile, p.terrainFlat) +
         Format(" limitDist:{0} {1} to {2}\n rebound:{3}, {4}\n", p.limitDist, p.minDist, p.maxDist, p.reboundDistMin,
                p.reboundDistMax) +
         Format(" useWorldBounds:{0}\n down:{1} to {2}\n up:{3} to {4}", p.useWorldBounds, DebugText(p.worldMinDown),
                DebugText(p.worldMaxDown), DebugText(p.worldMinUp), DebugText(p.worldMaxUp));
}

}  // namespace Velkin::BigSceneFx
