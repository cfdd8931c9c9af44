#pragma once
#include <memory>
#include <optional>

#include "worldmap/scene/height/IHeightQuery.h"

namespace Velkin::BigSceneFx {

// Where a ray meets the ground. Where it doesn't, `hitPos` stays.
class IGround {
 public:
  virtual ~IGround() = default;
  virtual bool GetRayHitGroundPos(const host::Ray& ray, Vec3& hitPos) = 0;
};

// Samples the heights under the ray, from where it has come down to the highest ground there is.
class GroundImpl_Height : public IGround {
 public:
  explicit GroundImpl_Height(std::shared_ptr<IHeightQuery> heights) : _hi(std::move(heights)) {}

  float SceneMinHeight = 100, SceneMaxHeight = 125;
  float StepDist = 1;  // along the ground

  bool GetRayHitGroundPos(const host::Ray& ray, Vec3& hitPos) override;
  // Of p1-p2, which is `length` long, with p3-p4.
  static std::optional<Vec2> IntersectSegment(Vec2 p1, Vec2 p2, float length, Vec2 p3, Vec2 p4);

 private:
  std::optional<Vec3> March(const host::Ray& ray) const;

  std::shared_ptr<IHeightQuery> _hi;
  host::Ray _lastRay;
  std::optional<Vec3> _lastHitPosCache;
};

// Asks the colliders of the ground's render layer.
class GroundImpl_Collider : public IGround {
 public:
  float RayDist = 120;

  bool GetRayHitGroundPos(const host::Ray& ray, Vec3& hitPos) override;
};

}  // namespace Velkin::BigSceneFx
