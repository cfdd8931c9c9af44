#pragma once
#include <span>
#include <string>

#include "host/base/Math.h"

// An edge between two vertices of a mesh.
struct LineSegment {
  host::Vec2 Start{0}, End{0};
  int StartIndex = 0, EndIndex = 0;

  void Set(const host::Vec2& start, const host::Vec2& end) {
    Start = start;
    End = end;
  }
  // Above 0 where the way through the three turns left.
  static float Cross(const host::Vec2& p1, const host::Vec2& p2, const host::Vec2& p3) {
    return (p2.x - p1.x) * (p3.y - p1.y) - (p2.y - p1.y) * (p3.x - p1.x);
  }
  bool ContainIndex(int index) const { return index == StartIndex || index == EndIndex; }
  // Touching counts, unless they share an end.
  bool IsIntersect(const LineSegment& other) const;
  bool IsIntersect(std::span<const LineSegment> others) const { return GetIntersectCount(others) > 0; }
  int GetIntersectCount(std::span<const LineSegment> others) const;

  // The same line, whichever way round and whatever the indices; Equals compares all four fields.
  bool operator==(const LineSegment& other) const;
  bool Equals(const LineSegment& other) const;
  std::string ToString() const;
};
