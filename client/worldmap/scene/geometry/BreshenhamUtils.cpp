/*
 * Walks a grid line in whole numbers, one cell per step along its longer axis, and collects the
 * cells in one static list.
 */
#include "worldmap/scene/geometry/BreshenhamUtils.h"

namespace Velkin::BigSceneFx {

const std::vector<Int2>& BreshenhamUtils::DrawLine(Int2 from, Int2 to) {
  static std::vector<Int2> points;
  points.assign(1, from);
  Int2 delta = to - from, length = glm::abs(delta), step{delta.x > 0 ? 1 : -1, delta.y > 0 ? 1 : -1};
  int major = length.x >= length.y ? 0 : 1, minor = 1 - major;
  // From (0, 0) to (4, 2) this is 2 * 2 - 4 = 0, so y steps at once and (0, 1) follows the start.
  int error = 2 * length[minor] - length[major];
  for (Int2 at = from; at[major] != to[major]; at[major] += step[major]) {
    if (error >= 0) {
      at[minor] += step[minor];
      error -= 2 * length[major];
    }
    error += 2 * length[minor];
    points.push_back(at);
  }
  // The loop stops one step short of the end, except where both ends are the same cell.
  if (points.back() != to) points.push_back(to);
  return points;
}

}  // namespace Velkin::BigSceneFx
