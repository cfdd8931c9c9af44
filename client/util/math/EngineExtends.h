#pragma once
#include "host/base/Math.h"

struct EngineExtends {
  // Edges that touch count as inside.
  static bool Contains(const host::Rect& rect, const host::Rect& other) {
    return other.x >= rect.x && other.y >= rect.y && other.xMax() <= rect.xMax() && other.yMax() <= rect.yMax();
  }
};
