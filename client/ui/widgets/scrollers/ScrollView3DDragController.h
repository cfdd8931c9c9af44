#pragma once
#include "host/objects/GameObject.h"

namespace host {
class Camera;
}

namespace VkGUI {

// For carousels of things in a scene. The object whose collider a finger came down on gets messages (see
// host/objects/Message.h): "OnEnhanceViewDrag" with each movement as a Vec2, then "OnEnhaneViewDragEnd".
class ScrollView3DDragController : public host::Component {
  DESCRIBE(ScrollView3DDragController, host::Component)

 public:
  void SetTargetCameraAndMask(host::Camera* camera, int mask);
  // One frame of the first finger, or of the left mouse button. By itself it follows the finger.
  void ProcessTouchInput();
  void ProcessMouseInput();

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override { ProcessTouchInput(); }

 private:
  host::GameObject* RayCast(const host::Vec2& screenPoint) const;
  void Moved(const host::Vec2& delta);
  void Ended();

  Ref<host::Camera> targetCamera;
  Ref<host::GameObject> dragTarget;
  host::Vec2 lastPosition{0};
  int rayCastMask = 0;
  bool dragStart = false;
};

}  // namespace VkGUI
