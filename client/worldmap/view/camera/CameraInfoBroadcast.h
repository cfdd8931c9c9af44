#pragma once
#include "host/draw/Camera.h"

namespace Velkin::BigSceneFx {

// Tells all shaders how high the camera of its object is: "_FadeFactor" is 1 up to the begin, and 0 from the end on.
class CameraInfoBroadcast : public host::Component {
  DESCRIBE_AS("CameraInfoBroadcast", CameraInfoBroadcast, host::Component)

 public:
  void Fields(host::FieldList& f) override {
    f("_fadeBegin", _fadeBegin);
    f("_fadeEnd", _fadeEnd);
  }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;

 private:
  Ref<host::Camera> _default_camera;
  float _fadeBegin = 120, _fadeEnd = 210;
};

}  // namespace Velkin::BigSceneFx
