#pragma once
#include "host/particles/StripRenderer.h"

namespace host {

// A strip that starts at its object and ends where that was some time ago.
class TrailRenderer : public StripRenderer {
  DESCRIBE(TrailRenderer, StripRenderer)

 public:
  float Time() const { return time_; }  // seconds that a point lasts
  void Time(float seconds) { time_ = seconds; }
  int PositionCount() const { return int(points_.size()); }
  // For an object that is put elsewhere.
  void Clear() { points_.clear(); }

  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Point {
    Vec3 position;
    double time;  // when the object was there
  };
  static void FollowAll();
  static const bool inFrame_;
  void Follow(double now);
  std::span<const Vec3> WorldPoints() const override;

  std::vector<Point> points_;  // the oldest first
  float time_ = 1, minVertexDistance_ = 0.1f;
};

}  // namespace host
