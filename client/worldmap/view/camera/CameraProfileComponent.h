#pragma once
#include <vector>

#include "worldmap/view/camera/CameraComponent.h"
#include "worldmap/view/camera/CameraProfile.h"

namespace Velkin::BigSceneFx {

// Keeps the camera's profiles, one a name, and puts one of them in force.
class CameraProfileComponent : public CameraComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.CameraProfileComponent", CameraProfileComponent, CameraComponent)

 public:
  void AddProfile(std::shared_ptr<CameraProfile> profile, bool apply);
  void RemoveProfile(const std::string& profileName);  // the camera keeps its settings
  std::shared_ptr<CameraProfile> GetProfile(const std::string& profileName) const;
  // "BigMap", or else the first. A camera that is bound while none is current gets it.
  std::shared_ptr<CameraProfile> GetDefaultProfile() const;

  void ApplyProfile(std::shared_ptr<CameraProfile> profile);
  void ApplyProfile(const std::string& profileName);
  void SaveCameraStateToProfile(const std::string& profileName);

  CameraProfile* CurrentProfile() const { return _curCameraProfile.get(); }
  std::string GetCurrentProfileName() const { return _curCameraProfile ? _curCameraProfile->Name() : ""; }
  float TerrainFlat() const { return _curCameraProfile ? _curCameraProfile->terrainFlat : 100; }

  void OnCameraBind() override;
  std::string GetDebugString() const override;

 private:
  std::vector<std::shared_ptr<CameraProfile>> _profiles;
  std::shared_ptr<CameraProfile> _curCameraProfile;
};

}  // namespace Velkin::BigSceneFx
