#pragma once
// Smooth paths through way points, one curve between two neighbours. A path position counts the curves: 2.5 is the middle
// of the third one. Distances are those of the straight lines between way points.
#include <span>
#include <string>
#include <vector>

#include "host/base/Math.h"

namespace Utils {

class BezierPathBase {
 public:
  using Vec3 = host::Vec3;
  using Vec4 = host::Vec4;

  virtual ~BezierPathBase() = default;

  int Id() const { return id_; }
  void Id(int id) { id_ = id; }

  // Zero without way points.
  virtual Vec3 StartPoint() const { return wayPoints_.empty() ? Vec3(0) : Vec3(wayPoints_.front()); }
  virtual Vec3 EndPoint() const { return wayPoints_.empty() ? Vec3(0) : Vec3(wayPoints_.back()); }
  virtual int WayPointsCount() const { return int(wayPoints_.size()); }
  virtual int WaySegCount() const;
  virtual Vec3 GetWayPoint(int index) const { return Vec3(wayPoints_.at(size_t(index))); }
  virtual Vec3 GetControlPoint1(int index) const { return Vec3(control1_.at(size_t(index))); }
  virtual Vec3 GetControlPoint2(int index) const { return Vec3(control2_.at(size_t(index))); }
  virtual float GetWayPointDist(int index) const { return distances_.at(size_t(index)); }
  virtual float GetTotalDist() const { return distances_.empty() ? 0 : distances_.back(); }

  // To be called after way points were added, before the path is asked for anything else.
  void PrecomputeData() {
    CalcControlPoints();
    CalcPointsToOriginDistance();
  }
  void CalcControlPoints();
  void CalcPointsToOriginDistance();

  // The way points at both ends of the curve; one and the same at the end of the path. Gives `pos` back.
  float GetBoundingIndices(float pos, int& indexA, int& indexB) const;
  // Throws std::out_of_range beyond the path.
  virtual Vec3 EvaluatePosition(float pos) const;
  // The path position after this part, 0 to 1, of the whole distance.
  float GetPathPosByMovePercent(float percent) const;
  virtual Vec3 GetPositionByMovePercent(float percent) const { return EvaluatePosition(GetPathPosByMovePercent(percent)); }

  // The path as a row of points, `Resolution` a curve, and how long that is. Made anew when asked for after a change.
  const std::vector<Vec3>& SectionPos() const {
    ResamplePath();
    return sections_;
  }
  float PathLength() const {
    ResamplePath();
    return pathLength_;
  }
  void ResamplePath() const;
  int Resolution() const { return resolution_; }
  void Resolution(int resolution);
  virtual std::string ToString() const;
  virtual void Clear();

 protected:
  Vec4 Evaluate(float t, int indexA, int indexB) const;
  void Init(std::vector<Vec4> wayPoints, int resolution);
  void Add(const Vec4& wayPoint);

  std::vector<Vec4> wayPoints_, control1_, control2_;  // w is the roll
  std::vector<float> distances_;
  bool isLoop_ = false;
  mutable bool isDirty_ = false;

 private:
  int id_ = 0, resolution_ = 1;
  mutable std::vector<Vec3> sections_;
  mutable float pathLength_ = 0;
};

class BezierPath : public BezierPathBase {
 public:
  explicit BezierPath(int resolution = 20) { Resolution(resolution); }
  void InitPath(std::span<const Vec3> points, int resolution = 20);
  void AddWayPoint(const Vec3& point) { Add(Vec4(point, 0)); }
  Vec3 EvaluatePosition(float pos) const override;
};

// Leads back to its first way point when it is a loop.
class BezierPathLoop : public BezierPath {
 public:
  using BezierPath::BezierPath;
  bool IsLoop() const { return isLoop_; }
  void IsLoop(bool loop);
  std::vector<Vec3> WayPoints() const;
  bool TryGetWayPoint(int index, Vec3& point) const;
  // Gives the part of the curve, 0 to 1. In a loop, what lies beyond the path is its first way point.
  float GetBoundingIndices(float pos, int& indexA, int& indexB) const;
  // Where that fails: zero, and an error in the log.
  Vec3 EvaluatePosition(float pos) const override;
  void Clear() override;
};

// Also tells how something lies on the path that rolls about its own forward axis.
class BezierPathWithRoll : public BezierPathBase {
 public:
  struct Waypoint {
    Vec3 position{0};
    float roll = 0;  // degrees
    Vec4 AsVector4() const { return {position, roll}; }
    static Waypoint FromVector4(const Vec4& v) { return {Vec3(v), v.w}; }
  };

  explicit BezierPathWithRoll(int resolution = 1) { Resolution(resolution); }
  BezierPathWithRoll(int id, int resolution) : BezierPathWithRoll(resolution) { Id(id); }
  // Without rolls all are 0; too few throw.
  void InitPath(std::span<const Vec3> points, std::span<const float> rolls = {}, int resolution = 1);
  void AddWayPoint(const Vec3& point, float roll = 0) { Add(Vec4(point, roll)); }
  void AddWayPoint(const Waypoint& point) { Add(point.AsVector4()); }

  Vec3 EvaluateTangent(float pos) const;  // as long as it is fast
  host::Quat EvaluateOrientation(float pos) const;
  Vec3 GetTangentByMovePercent(float percent) const { return EvaluateTangent(GetPathPosByMovePercent(percent)); }
  host::Quat GetOrientationByMovePercent(float percent) const { return EvaluateOrientation(GetPathPosByMovePercent(percent)); }
  void Clear() override;
};

}  // namespace Utils
