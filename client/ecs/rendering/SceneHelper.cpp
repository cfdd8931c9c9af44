/*
 * Holds static view settings and picks the camera to render with, testing its state anew at each
 * call rather than remembering it.
 */
#include "ecs/rendering/SceneHelper.h"

#include "host/draw/Camera.h"

namespace ECS {

bool SceneHelper::IsViewportEnable = false;
Ref<host::Camera> SceneHelper::Camera;
Vec3 SceneHelper::CurrentViewCenterGroundPos{0};

host::Camera* SceneHelper::RenderCamera() {
  host::Camera* camera = Camera ? Camera.get() : host::Camera::Main();
  return camera && camera->Enabled() && camera->CullingMask() ? camera : nullptr;
}

}  // namespace ECS
