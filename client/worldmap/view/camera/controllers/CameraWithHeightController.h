#pragma once
#include "worldmap/view/camera/MapLodProfiles.h"
#include "worldmap/view/camera/controllers/CameraController.h"

namespace Velkin::BigSceneFx {

class CameraControlComponent;
class StandardSlgCameraController;

// Keeps a low camera out of the ground, and brings the view to the height of what is on the screen when a gesture ends.
class CameraWithHeightController : public CameraController {
 public:
  void Start(SlgCamera* owner) override;
  void Update(CameraControllerContext& context) override;
  void OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) override;
  void OnDisable() override;

  void Update_AvoidEnterGround(CameraControllerContext& context, float /*baseHeight*/);
  void Update_BestFlat();
  float CalcBestFlat() const;

 private:
  CameraControlComponent* _control = nullptr;
  StandardSlgCameraController* _slgController = nullptr;
  Ref<MapLodProfiles> _lodProfiles;
  Vec3 _lastCameraPosCache{0};
  float _terrainFlat = 0, _lastTouchZoomOffset = 0;
};

}  // namespace Velkin::BigSceneFx
