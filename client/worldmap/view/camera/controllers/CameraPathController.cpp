/*
 * Flies the camera along waypoints in real time, one segment after another. A path comes from the
 * pool, gets its waypoints and then its total time, and goes to SetPath, which refuses it when
 * times and waypoints differ in number. Update places the camera within the current segment, and
 * Stop ends the flight and calls back; the Update after that turns the controller off unless a new
 * path was set.
 */
#include "worldmap/view/camera/controllers/CameraPathController.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"

namespace Velkin::BigSceneFx {

using host::Clamp01;
using host::kNoRotation;
using host::Mix;

namespace {
std::vector<std::shared_ptr<CameraPath>> sCachedCameraPath;
}

std::shared_ptr<CameraPath> CameraPath::Get() {
  if (sCachedCameraPath.empty()) return std::make_shared<CameraPath>();
  std::shared_ptr<CameraPath> path = std::move(sCachedCameraPath.back());
  sCachedCameraPath.pop_back();
  return path;
}

void CameraPath::Recycle() {
  Clear();
  _timeList.clear();
  lerpCurve = {};
  // A controller gives back the path that it drops, which its owner may do too.
  std::shared_ptr<CameraPath> self = shared_from_this();
  // In the pool twice, one path would be handed to two callers.
  if (!std::ranges::count(sCachedCameraPath, self)) sCachedCameraPath.push_back(self);
}

void CameraPath::Clear() {
  _posList.clear();
  _rotList.clear();
}

void CameraPath::AddPos(const Vec3& pos, const Quat& rot) {
  _posList.push_back(pos);
  _rotList.push_back(rot);
}

bool CameraPath::GetPos(int index, Vec3& pos, Quat& rot) const {
  // A negative index turns into a huge one here, so this refuses it as well.
  bool there = size_t(index) < std::min(_posList.size(), _rotList.size());
  pos = there ? _posList[size_t(index)] : Vec3(0);
  rot = there ? _rotList[size_t(index)] : kNoRotation;
  return there;
}

void CameraPath::TotalTime(float seconds) {
  if (_posList.empty()) return VlkGame::D::Error("[CameraPath]TotalTime必须在路点都添加完以后设置！");
  _timeList.assign(1, 0);
  float whole = 0;
  // Waypoints at 0, 3 and 4 on a line with 8 seconds: the lengths 0, 3, 1 add up to 4 and become
  // 0, 6 and 2 seconds. If all lie on one spot, 0 / 0 gives NaN, which Update looks out for.
  for (size_t i = 1; i < _posList.size(); ++i) whole += _timeList.emplace_back(glm::distance(_posList[i], _posList[i - 1]));
  for (size_t i = 1; i < _timeList.size(); ++i) _timeList[i] = _timeList[i] / whole * seconds;
  _totalTime = seconds;
}

void CameraPathController::SetPath(std::shared_ptr<CameraPath> pathData, Func<void> completeCallback) {
  if (!pathData || pathData->TimeList().empty() || std::ssize(pathData->TimeList()) != pathData->Count())
    return VlkGame::D::Error("[CameraPathController]SetPath Invalid Param!");
  if (_curPath && _curPath != pathData) _curPath->Recycle();
  _curPath = std::move(pathData);
  _completeCallback = std::move(completeCallback);
  _startTime = host::Clock::RealTime();
  _curPathIndex = 0;
  Enable(true);
}

void CameraPathController::Stop() {
  _curPath = nullptr;
  // Path and callback are let go before the call, so the callback may set the next path.
  if (Func<void> complete = std::exchange(_completeCallback, nullptr)) complete();
}

void CameraPathController::Update(CameraControllerContext& context) {
  if (!_curPath) return Enable(false);
  int last = std::min(_curPath->Count(), int(_curPath->TimeList().size())) - 1;
  if (_curPathIndex >= last) return;

  Vec3 from, to;
  Quat fromRot, toRot;
  _curPath->GetPos(_curPathIndex, from, fromRot);
  _curPath->GetPos(_curPathIndex + 1, to, toRot);
  auto place = [&](const Vec3& pos, const Quat& rot) {
    context.CameraPos(pos);
    context.Rotation(rot);
  };

  float duration = _curPath->TimeList()[size_t(_curPathIndex) + 1], elapsed = float(host::Clock::RealTime() - _startTime);
  if (std::isnan(duration)) {
    place(from, fromRot);
    return Stop();
  }
  if (duration > elapsed) {
    float progress = elapsed / duration;
    if (last == 1 && !_curPath->lerpCurve.keys.empty()) progress = _curPath->lerpCurve.Evaluate(progress);
    if (std::isnan(progress)) {
      place(Vec3(0), kNoRotation);
      return Stop();
    }
    if (progress < 0.99f) return place(from + (to - from) * Clamp01(progress), Mix(fromRot, toRot, progress));
  }
  place(to, toRot);
  // The next segment counts from now, so the time by which a frame ran over isn't made up.
  _startTime = host::Clock::RealTime();
  if (++_curPathIndex == last) Stop();
}

}  // namespace Velkin::BigSceneFx
