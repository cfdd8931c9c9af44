#pragma once
#include <memory>
#include <span>
#include <vector>

#include "util/math/BezierPath.h"

namespace ECS::Zarn {

// A point of a march's route.
struct BPVector3 {
  int64_t curId = 0, preId = 0;
  host::Vec3 pos{0};
  float speed = 0;                                  // on the way here; 0 or less is that of the march
  int64_t reachTime = 0;                            // server milliseconds
  float duration = 0;                               // seconds of its leg
  std::shared_ptr<::Utils::BezierPathBase> bezier;  // none for a straight leg
  bool bezierReverse = false;
  bool ignoreHeight = false;  // the leg keeps its own heights

  void Clear() { *this = {}; }
  BPVector3 Clone() const { return *this; }
  BPVector3* Clone(BPVector3* vec) const { return vec ? &(*vec = *this) : nullptr; }

  // Appends the route as a row of positions, with curves sampled. `ignoreHeights` is emptied, and then marks those of curves.
  // `segmentIndexs` gets the number of positions wherever straight and curved take turns, and at the end.
  static void ParseVector3(std::span<const BPVector3> points, std::vector<host::Vec3>& positions) {
    Parse(points, positions, nullptr, nullptr);
  }
  static void ParseVector3(std::span<const BPVector3> points, std::vector<host::Vec3>& positions,
                           std::vector<bool>& ignoreHeights) {
    Parse(points, positions, &ignoreHeights, nullptr);
  }
  static void ParseVector3(std::span<const BPVector3> points, std::vector<host::Vec3>& positions, std::vector<bool>& ignoreHeights,
                           std::vector<int>& segmentIndexs) {
    Parse(points, positions, &ignoreHeights, &segmentIndexs);
  }

 private:
  static void Parse(std::span<const BPVector3> points, std::vector<host::Vec3>& positions, std::vector<bool>* ignoreHeights,
                    std::vector<int>* segments);
};

// For points that stand alone; routes hold theirs by value. Main thread only.
struct BPVector3Pool {
  static std::unique_ptr<BPVector3> Alloc();
  static void Free(std::unique_ptr<BPVector3>& bp);
  static void DestroyAll();
};

}  // namespace ECS::Zarn
