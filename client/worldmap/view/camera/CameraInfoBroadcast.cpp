/*
 * Turns the height of its object into one value for all shaders in each update, provided a camera
 * sits on that object.
 */
#include "worldmap/view/camera/CameraInfoBroadcast.h"

#include "host/draw/Shader.h"
#include "host/objects/GameObject.h"

namespace Velkin::BigSceneFx {

REGISTER(CameraInfoBroadcast);

void CameraInfoBroadcast::Start() { _default_camera = GetComponent<host::Camera>(); }

void CameraInfoBroadcast::Update() {
  static const host::PropertyId FadeFactorId("_FadeFactor");
  if (!_default_camera) return;
  float height = transform()->Position().y;
  // At 165, between 120 and 210, this is 0.5, and the shaders get 0.25. Equal limits never reach
  // the division.
  float left = height <= _fadeBegin ? 1 : height >= _fadeEnd ? 0 : (_fadeEnd - height) / (_fadeEnd - _fadeBegin);
  host::Shader::Globals().SetFloat(FadeFactorId, left * left);
}

}  // namespace Velkin::BigSceneFx
