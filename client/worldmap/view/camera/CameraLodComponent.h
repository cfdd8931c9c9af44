#pragma once
#include <array>

#include "worldmap/view/camera/CameraComponent.h"
#include "worldmap/view/camera/CameraProfile.h"

namespace Velkin::BigSceneFx {

class CameraControlComponent;

// Turns the view distance into a view level (0 to 7), and that into the map level (1 to 4) that the profile's OnLodChanged tells.
class CameraLodComponent : public CameraComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.CameraLodComponent", CameraLodComponent, CameraComponent)

 public:
  int CurrentLod() const { return _curLod; }
  void CurrentLod(int lod) { _curLod = lod; }
  int CurrentViewLod() const { return _curViewLod; }
  void CurrentViewLod(int viewLod) { _curViewLod = viewLod; }
  static int ViewLodToMapLod(int viewLod);
  int CalcualteViewLod();
  // The greatest distance that still belongs to a view level from 1 to 7.
  float GetViewLodDistValue(int viewLod) const;

  // None of these three raises a hook.
  void SetLodLocked(int lod, int viewLod);
  void CancelLodLocked();
  void RefreshLod();  // unless locked

  float CameraHeightFromBaseFlat() const;
  float CameraHeightFromCurFlat() const;
  float CurFlat() const;

  void Start() override;
  void Update() override;
  void LateUpdate() override;
  void OnDestroy() override;
  void OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) override;
  void OnCameraControlModeChanged(CameraControlMode mode) override;
  void OnSceneQualityChanged();
  std::string GetDebugString() const override;

 private:
  void FillMargins();

  Ref<MapLodProfiles> _lodProfile;
  std::shared_ptr<CameraProfile> _camProfile;
  CameraControlComponent* _controller = nullptr;
  int _curLod = 0, _curViewLod = 0;
  bool _lodLocked = false;
  bool _profileIsNew = false;  // a map that has just opened mustn't see the last one's level in its first frame
  std::array<float, 8> _viewlodDistArray{};
  float _lastViewDist = 0;
  int _lastViewLodCache = 6;
};

}  // namespace Velkin::BigSceneFx
