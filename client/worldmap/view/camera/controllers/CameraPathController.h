#pragma once
#include <vector>

#include "host/base/Action.h"
#include "host/base/AnimationCurve.h"
#include "worldmap/view/camera/controllers/CameraController.h"

namespace Velkin::BigSceneFx {

// Places and rotations for the camera to fly through. Add the waypoints, then set the total time.
class CameraPath : public std::enable_shared_from_this<CameraPath> {
 public:
  static std::shared_ptr<CameraPath> Get();
  void Recycle();
  void Clear();  // the waypoints; times and curve stay

  void AddPos(const Vec3& pos, const Quat& rot);
  int Count() const { return int(_posList.size()); }
  bool GetPos(int index, Vec3& pos, Quat& rot) const;
  std::vector<Vec3>& PosList() { return _posList; }
  std::vector<Quat>& RotationList() { return _rotList; }
  std::vector<float>& TimeList() { return _timeList; }  // how long the way to each waypoint takes

  float TotalTime() const { return _totalTime; }
  void TotalTime(float seconds);  // shared out by the lengths

  host::AnimationCurve lerpCurve;  // eases a path of exactly two waypoints, where it has keys

 private:
  std::vector<Vec3> _posList;
  std::vector<Quat> _rotList;
  std::vector<float> _timeList;
  float _totalTime = 0;
};

// Flies along a path, and leaves the camera at its end.
class CameraPathController : public CameraController {
 public:
  // A path that is being played goes back to the pool, without its callback.
  void SetPath(std::shared_ptr<CameraPath> pathData, Func<void> completeCallback);
  void Stop();

  void Start(SlgCamera*) override {}
  void Update(CameraControllerContext& context) override;
  void OnDisable() override {
    _curPath = nullptr;
    _completeCallback = nullptr;
  }

 private:
  std::shared_ptr<CameraPath> _curPath;
  Func<void> _completeCallback;
  double _startTime = 0;  // of the segment
  int _curPathIndex = 0;
};

}  // namespace Velkin::BigSceneFx
