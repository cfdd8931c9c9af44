#pragma once
#include <vector>

#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

struct BreshenhamUtils {
  // The cells along a line, both ends included; the first may come twice. The next call overwrites the list.
  static const std::vector<Int2>& DrawLine(Int2 from, Int2 to);
  static const std::vector<Int2>& DrawLine(int x1, int y1, int x2, int y2) { return DrawLine({x1, y1}, {x2, y2}); }
};

}  // namespace Velkin::BigSceneFx
