#pragma once
#include <vector>

#include "host/objects/Component.h"

namespace host {

// A way without corners through points in the space of its object, for things that travel along it.
class SmoothPath : public Component {
  DESCRIBE(SmoothPath, Component)

 public:
  // What a place on it counts: way points (1.5 is between the second and the third), length, or 0 to 1 of the length.
  enum class PositionUnits { PathUnits, Distance, Normalized };

  const std::vector<Vec3>& Waypoints() const { return points_; }
  void Waypoints(std::vector<Vec3> points) {
    points_ = std::move(points);
    distances_.clear();
  }
  // Whether it leads from the last point back to the first.
  bool Looped() const { return looped_; }
  void Looped(bool looped) {
    looped_ = looped;
    distances_.clear();
  }

  float Length() const;
  // A place beyond the ends goes round a loop, and stops at the end of any other path.
  float Standardize(float place, PositionUnits units) const;
  // In the world. It looks along the way.
  Vec3 PositionAt(float place, PositionUnits units) const;
  Quat OrientationAt(float place, PositionUnits units) const;

  void Fields(FieldList& f) override;

 private:
  int Stretches() const { return points_.size() < 2 ? 0 : int(points_.size()) - !looped_; }
  float InPathUnits(float place, PositionUnits units) const;
  Vec3 Local(float place) const;

  std::vector<Vec3> points_;
  bool looped_ = false;
  mutable std::vector<float> distances_;  // from the start, a few for each stretch
};

}  // namespace host
