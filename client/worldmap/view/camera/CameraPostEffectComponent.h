#pragma once
#include "worldmap/view/camera/CameraComponent.h"
#include "worldmap/view/camera/CameraProfile.h"

namespace Velkin::BigSceneFx {

class CameraControlComponent;
class CameraLodComponent;

// Keeps fog, field of view and clip planes in step with the view distance, and raises the profile's view hooks.
class CameraPostEffectComponent : public CameraComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.CameraPostEffectComponent", CameraPostEffectComponent, CameraComponent)

 public:
  bool ForceUpdateOnce = false;  // the next pass with a live view acts as if everything had changed

  // Each change of the time of day switches this one off.
  bool AutoUpdateCameraPara() const { return _autoUpdateCameraPara; }
  void AutoUpdateCameraPara(bool on) { Switch(_autoUpdateCameraPara, on); }
  bool AutoUpdateFov() const { return _autoUpdateFov; }
  void AutoUpdateFov(bool on) { Switch(_autoUpdateFov, on); }
  bool AutoUpdateClip() const { return _autoUpdateClip; }
  void AutoUpdateClip(bool on) { Switch(_autoUpdateClip, on); }
  bool UpdateTouchZoomingSpeed() const { return _updateTouchZoomingSpeed; }
  void UpdateTouchZoomingSpeed(bool on);

  void UpdateCameraPara(float viewDist, float cameraFarPlaneDistance);
  // The curves of the map's profile have taken its place: it changes nothing.
  bool ApplyCameraLodParams(const CameraLodProfiles* /*profile*/, float /*viewDist*/, float /*pitch*/, float /*fov*/,
                            float /*nearClip*/, float /*farClip*/, float /*fogStart*/, float /*fogEnd*/) const {
    return false;
  }

  void Start() override;
  void LateUpdate() override;
  void OnDestroy() override;
  void OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) override;
  void OnCameraBind() override {
    CameraComponent::OnCameraBind();
    ForceUpdateOnce = true;
  }
  void OnCameraControlModeChanged(CameraControlMode) override { ForceUpdateOnce = true; }  // another lens may have been in use

 private:
  void Switch(bool& field, bool on) {
    if (field != on) ForceUpdateOnce = field = on;
  }
  void OnAmbientReverted() { ForceUpdateOnce = true; }
  void RefreshZoomingSpeed(float viewDist) const;
  void UpdateFog(float viewDist) const;

  CameraControlComponent* _controller = nullptr;
  CameraLodComponent* _lodComponent = nullptr;
  std::shared_ptr<CameraProfile> _profile;
  Ref<MapLodProfiles> _lodProfile;
  Vec3 _lastViewPos{0};
  float _lastViewDist = 0, _lastPitch = 0, _lastCameraToFarPlaneDistance = 0;
  int _lastLod = 0;
  bool _autoUpdateCameraPara = true, _autoUpdateFov = true, _autoUpdateClip = true, _updateTouchZoomingSpeed = false;
  bool _toldOfClamps = false;
};

}  // namespace Velkin::BigSceneFx
