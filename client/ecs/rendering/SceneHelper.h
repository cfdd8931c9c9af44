#pragma once
#include "ecs/Ecs.h"
#include "host/base/Ref.h"

namespace ECS {

class SceneHelper {
 public:
  static bool IsViewportEnable;
  static Ref<host::Camera> Camera;
  static Vec3 CurrentViewCenterGroundPos;

  // `Camera`, else the main one. None where that is disabled or sees no layer: systems that need one skip the frame.
  static host::Camera* RenderCamera();
};

}  // namespace ECS
