#include "util/math/BezierPath.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "util/math/PathHelper.h"

using namespace host;

namespace Utils {

int BezierPathBase::WaySegCount() const { return isLoop_ ? WayPointsCount() : std::max(WayPointsCount() - 1, 0); }

void BezierPathBase::Resolution(int resolution) {
  resolution = std::max(resolution, 1);
  isDirty_ |= resolution != resolution_;
  resolution_ = resolution;
}

void BezierPathBase::Init(std::vector<Vec4> wayPoints, int resolution) {
  wayPoints_ = std::move(wayPoints);
  PrecomputeData();
  Resolution(resolution);
  isDirty_ = true;
}

void BezierPathBase::Add(const Vec4& wayPoint) {
  wayPoints_.push_back(wayPoint);
  isDirty_ = true;
}

void BezierPathBase::CalcControlPoints() {
  if (isLoop_) PathHelper::ComputeSmoothControlPointsLooped<Vec4>(wayPoints_, control1_, control2_);
  else PathHelper::ComputeSmoothControlPoints<Vec4>(wayPoints_, control1_, control2_);
}

void BezierPathBase::CalcPointsToOriginDistance() {
  distances_.clear();
  if (WaySegCount() < 1) return;
  distances_.push_back(0);
  for (int i = 1; i <= WaySegCount(); ++i)
    distances_.push_back(distances_.back() + glm::distance(GetWayPoint(i - 1), GetWayPoint(i % WayPointsCount())));
}

float BezierPathBase::GetBoundingIndices(float pos, int& indexA, int& indexB) const {
  indexA = std::abs(pos) < 1e9f ? int(std::floor(pos)) : -1;
  indexB = indexA == WaySegCount() ? indexA : indexA + 1;
  return pos;
}

Vec4 BezierPathBase::Evaluate(float t, int indexA, int indexB) const {
  size_t a = size_t(indexA), b = size_t(indexB);
  return a == b ? wayPoints_.at(a) : PathHelper::Bezier3(t, wayPoints_.at(a), control1_.at(a), control2_.at(a), wayPoints_.at(b));
}

Vec3 BezierPathBase::EvaluatePosition(float pos) const {
  int a, b;
  GetBoundingIndices(pos, a, b);
  return Vec3(Evaluate(pos - float(a), a, b));
}

float BezierPathBase::GetPathPosByMovePercent(float percent) const {
  if (percent <= 0 || distances_.empty()) return 0;
  if (percent >= 1) return float(WaySegCount());
  float distance = GetTotalDist() * percent;
  auto next = std::upper_bound(distances_.begin(), distances_.end(), distance);
  float index = float(next - distances_.begin() - 1);
  return next == distances_.end() ? index : index + (distance - next[-1]) / (next[0] - next[-1]);
}

void BezierPathBase::ResamplePath() const {
  if (!isDirty_) return;
  isDirty_ = false;
  sections_.clear();
  pathLength_ = 0;
  if (wayPoints_.empty()) return;
  sections_.push_back(EvaluatePosition(0));
  for (int i = 0; i < WaySegCount(); ++i) {
    for (int j = 1; j <= resolution_; ++j) {
      sections_.push_back(EvaluatePosition(float(i) + float(j) / float(resolution_)));
      pathLength_ += glm::distance(sections_.end()[-2], sections_.back());
    }
  }
}

std::string BezierPathBase::ToString() const {
  std::string text;
  for (const Vec3& point : sections_) text += Format("({0:F2}, {1:F2}, {2:F2})", point.x, point.y, point.z);
  return text;
}

void BezierPathBase::Clear() {
  sections_.clear();
  pathLength_ = 0;
  isDirty_ = false;
}

void BezierPath::InitPath(std::span<const Vec3> points, int resolution) {
  std::vector<Vec4> wayPoints;
  for (const Vec3& point : points) wayPoints.emplace_back(point, 0);
  Init(std::move(wayPoints), resolution);
}

Vec3 BezierPath::EvaluatePosition(float pos) const {
  int a, b;
  GetBoundingIndices(pos, a, b);
  if (a < 0 || b > WayPointsCount()) Console::Write(LogType::Error, "BUG");
  return Vec3(Evaluate(pos - float(a), a, b));
}

void BezierPathLoop::IsLoop(bool loop) {
  isDirty_ |= loop != isLoop_;
  isLoop_ = loop;
}

std::vector<Vec3> BezierPathLoop::WayPoints() const { return {wayPoints_.begin(), wayPoints_.end()}; }

bool BezierPathLoop::TryGetWayPoint(int index, Vec3& point) const {
  bool found = index >= 0 && index < WayPointsCount();
  point = found ? GetWayPoint(index) : Vec3(0);
  return found;
}

float BezierPathLoop::GetBoundingIndices(float pos, int& indexA, int& indexB) const {
  BezierPath::GetBoundingIndices(pos, indexA, indexB);
  if (isLoop_) {
    if (indexA >= WaySegCount()) indexA = 0;
    if (indexB >= WaySegCount()) indexB = 0;
  }
  return pos - std::floor(pos);
}

Vec3 BezierPathLoop::EvaluatePosition(float pos) const {
  int a, b;
  float t = GetBoundingIndices(pos, a, b);
  try {
    return Vec3(Evaluate(t, a, b));
  } catch (const std::exception&) {
    Console::Write(LogType::Error, Format("WaySegCount:{0} pos:{1} indexA:{2} indexB:{3}", WaySegCount(), pos, a, b));
    Console::Write(LogType::Error, ExceptionText());
    return Vec3(0);
  }
}

void BezierPathLoop::Clear() {
  BezierPath::Clear();
  wayPoints_.clear();
  distances_.clear();
}

void BezierPathWithRoll::InitPath(std::span<const Vec3> points, std::span<const float> rolls, int resolution) {
  if (!rolls.empty() && rolls.size() < points.size()) throw std::out_of_range("BezierPathWithRoll.InitPath: too few rolls");
  std::vector<Vec4> wayPoints;
  for (size_t i = 0; i < points.size(); ++i) wayPoints.emplace_back(points[i], rolls.empty() ? 0 : rolls[i]);
  Init(std::move(wayPoints), resolution);
}

Vec3 BezierPathWithRoll::EvaluateTangent(float pos) const {
  int indexA, indexB;
  GetBoundingIndices(pos, indexA, indexB);
  if (indexB == 0 && indexA == 0) return Vec3(0);  // a single point leads nowhere
  if (indexA == indexB) --indexA;                  // the end belongs to the last curve
  size_t a = size_t(indexA), b = size_t(indexB);
  return Vec3(
      PathHelper::BezierTangent3(pos - float(indexA), wayPoints_.at(a), control1_.at(a), control2_.at(a), wayPoints_.at(b)));
}

Quat BezierPathWithRoll::EvaluateOrientation(float pos) const {
  int a, b;
  GetBoundingIndices(pos, a, b);
  return LookRotation(EvaluateTangent(pos)) * FromEuler({0, 0, Evaluate(pos - float(a), a, b).w});
}

void BezierPathWithRoll::Clear() {
  BezierPathBase::Clear();
  wayPoints_.clear();
  distances_.clear();
}

}  // namespace Utils
