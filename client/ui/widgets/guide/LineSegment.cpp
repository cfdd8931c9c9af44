/*
 * Tells whether two mesh edges cross and whether they are the same line. IsIntersect tries shared
 * ends first, then bounding boxes, then sides; the form for many lines counts through it.
 */
#include "ui/widgets/guide/LineSegment.h"

#include <algorithm>

#include "host/base/Format.h"
#include "host/base/Vectors.h"

bool LineSegment::IsIntersect(const LineSegment& other) const {
  // Lines from one vertex meet there, and would otherwise block each other.
  if (other.ContainIndex(StartIndex) || other.ContainIndex(EndIndex)) return false;
  if (host::Same(Start, other.Start) || host::Same(Start, other.End) || host::Same(End, other.Start) || host::Same(End, other.End))
    return false;
  // Boxes apart on either axis can't meet. This also parts segments on one straight line, where
  // every cross product is 0.
  auto before = [](const LineSegment& a, const LineSegment& b) {
    return glm::any(glm::lessThan(glm::max(a.Start, a.End), glm::min(b.Start, b.End)));
  };
  // For a line (0, 0)-(4, 0), the ends (2, -1) and (2, 1) give -4 and 4; the product -16 means
  // opposite sides.
  auto straddles = [](const LineSegment& a, const LineSegment& line) {
    return Cross(line.Start, line.End, a.Start) * Cross(line.Start, line.End, a.End) <= 0;
  };
  return !before(*this, other) && !before(other, *this) && straddles(other, *this) && straddles(*this, other);
}
int LineSegment::GetIntersectCount(std::span<const LineSegment> others) const {
  return int(std::ranges::count_if(others, [&](const LineSegment& other) { return IsIntersect(other); }));
}

bool LineSegment::operator==(const LineSegment& other) const {
  return (host::Same(Start, other.Start) && host::Same(End, other.End)) ||
         (host::Same(Start, other.End) && host::Same(End, other.Start));
}
bool LineSegment::Equals(const LineSegment& other) const {
  return Start == other.Start && End == other.End && StartIndex == other.StartIndex && EndIndex == other.EndIndex;
}
std::string LineSegment::ToString() const {
  return Format("LineSegment:Start({0:F2}, {1:F2}),End:({2:F2}, {3:F2})", Start.x, Start.y, End.x, End.y);
}
