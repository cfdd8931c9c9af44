#pragma once
#include "host/particles/StripRenderer.h"

namespace host {

// A strip through the points that it is given.
class LineRenderer : public StripRenderer {
  DESCRIBE(LineRenderer, StripRenderer)

 public:
  int PositionCount() const { return int(points_.size()); }
  void PositionCount(int count) { points_.resize(size_t(std::max(count, 0)), Vec3(0)); }
  // An index that isn't there throws.
  const Vec3& GetPosition(int index) const { return points_.at(size_t(index)); }
  void SetPosition(int index, const Vec3& point) { points_.at(size_t(index)) = point; }
  std::span<const Vec3> Positions() const { return points_; }
  // Sets their number too.
  void SetPositions(std::span<const Vec3> points) { points_.assign(points.begin(), points.end()); }
  // Otherwise the points are in the object's space.
  bool UseWorldSpace() const { return worldSpace_; }
  void UseWorldSpace(bool world) { worldSpace_ = world; }

  void Fields(FieldList& f) override;

 private:
  std::span<const Vec3> WorldPoints() const override;
  std::vector<Vec3> points_;
  bool worldSpace_ = true;
};

}  // namespace host
