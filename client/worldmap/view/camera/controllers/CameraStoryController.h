#pragma once
#include "worldmap/view/camera/controllers/CameraController.h"

namespace host {
class Camera;
}

namespace Velkin::BigSceneFx {

class Scene;

// Leaves the camera to a story, which moves it itself.
class CameraStoryController : public CameraController {
 public:
  // False outside the story mode, and without a map.
  bool GetScreenCenterGroundPos(Vec3& pos) const;

  void Start(SlgCamera* owner) override { _owner = owner; }
  void Update(CameraControllerContext& context) override;
  void OnDisable() override {
    _camera = nullptr;
    _scene = nullptr;
  }

 private:
  SlgCamera* _owner = nullptr;
  Ref<host::Camera> _camera;
  Ref<Scene> _scene;
};

}  // namespace Velkin::BigSceneFx
