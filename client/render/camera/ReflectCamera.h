#pragma once
#include "host/draw/Camera.h"
#include "host/objects/Transform.h"

namespace SlgGame {

// Before each camera with perspective, draws what a flat mirror shows it, for shaders to read as "_ReflectCamTex". Only on
// tiers whose shader level is 300 or more.
class ReflectCamera : public host::Component {
  DESCRIBE(ReflectCamera, host::Component)

 public:
  enum class RTDepthType { _0 = 0, _16 = 16, _24 = 24, _32 = 32 };  // all but the first give the device's usual depth

  Ref<host::Transform> PlaneTrans;  // the mirror faces up from it; none: the world's floor
  Ref<host::Camera> ReflectCam;     // disabled, for this alone
  uint32_t ReflectCamCullingMask = 0;
  int RTScale = 2;  // so many times smaller than the picture
  RTDepthType RTDepth = RTDepthType::_16;

  static host::Mat4 CalReflectMat(const host::Vec4& plane);
  void OnQualitySettingChanged();
  void OnBeginCameraRendering(host::Camera& camera);
  void ReleaseRT();

  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Mirror(const host::Camera& camera);

  Ref<host::RenderTexture> _RT;
  bool _GlobalEnabled = true;
};

}  // namespace SlgGame
