#pragma once
// For tests and benchmarks: the engine with an empty map loaded, a camera bound under the profile "BigMap", and the view's modules.
// Nothing is drawn but into `gpu`.
#include "host/base/LogLines.h"
#include "host/base/Ref.h"
#include "host/draw/RecordingGpu.h"
#include "resources/testing/ResourcesTest.h"
#include "worldmap/view/ViewMath.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Velkin {
class IApplication;
}

namespace Velkin::BigSceneFx {

class BigSceneFx;
class CameraControlComponent;

class ViewRig {
 public:
  using Files = Resources::ResourcesTest::Files;
  static constexpr Vec3 kStart{500, 105, 500};
  static constexpr int kWidth = 1280, kHeight = 720;

  explicit ViewRig(Files files = {});
  virtual ~ViewRig();

  void Enter();
  void Frames(int count = 1, float seconds = 0.05f);
  void Seconds(float seconds);
  // Lets loads end; no time passes.
  bool Until(const std::function<bool()>& ready) { return resources.Run(ready); }

  template <class T>
  T& Part() const {
    return *MapCamera().GetComponent<T>();
  }
  SlgCamera& MapCamera() const;
  CameraControlComponent& Control() const;
  host::Camera& Eye() const { return *MapCamera().Camera(); }
  // Lives as long as the rig.
  template <class T, class... Args>
  T* Make(Args... args) {
    return static_cast<T*>(things_.emplace_back(new T(args...)).get());
  }

  host::RecordingGpu gpu;
  host::LogLines log;
  Resources::ResourcesTest resources;
  BigSceneFx* map;
  std::shared_ptr<CameraProfile> profile;

 private:
  std::unique_ptr<IApplication> application_;
  std::vector<Ref<host::Object>> things_;
};

}  // namespace Velkin::BigSceneFx
