/*
 * Turns a curved section into points, distances and control points in the direction of travel, and
 * caches the result by id and direction. The two directions of a road are thus separate entries.
 */
#include "worldmap/scene/paths/BezierPathCache.h"

#include <unordered_map>

#include "engine/core/AtRestart.h"

namespace ECS::Zarn {
namespace {
std::unordered_map<int64_t, BlobBezierPath> mPathes;
}

BlobBezierPath BlobBezierPath::Create(const Utils::BezierPathBase& section, bool isReverse) {
  BlobBezierPath path{
      .Id = section.Id(), .TotalDistance = section.GetTotalDist(), .StartPos = section.StartPoint(), .EndPos = section.EndPoint()};
  if (isReverse) std::swap(path.StartPos, path.EndPos);
  for (int i = 0, last = section.WayPointsCount() - 1; i <= last; ++i) {
    int at = isReverse ? last - i : i;
    float distance = section.GetWayPointDist(at);
    // Distances count from the end where travel starts: 0, 4 and 10 become 0, 6 and 10 in reverse.
    path.PathPoints.push_back({section.GetWayPoint(at), isReverse ? path.TotalDistance - distance : distance});
    // No curve starts at the last point, but an empty entry keeps both lists equally long. In
    // reverse, the curve is the one stored at the point before, with its control points swapped.
    if (i == last) path.ControlPoints.emplace_back();
    else if (isReverse)
      path.ControlPoints.push_back({true, true, section.GetControlPoint2(at - 1), section.GetControlPoint1(at - 1)});
    else path.ControlPoints.push_back({true, true, section.GetControlPoint1(at), section.GetControlPoint2(at)});
  }
  return path;
}

const BlobBezierPath* BezierPathCache::GetOrAddPath(const Utils::BezierPathBase& section, bool isReverse) {
  int64_t key = BlobBezierPath::GetId(section.Id(), isReverse);
  auto found = mPathes.find(key);
  if (found == mPathes.end()) found = mPathes.emplace(key, BlobBezierPath::Create(section, isReverse)).first;
  // An unordered_map does not move its elements when it grows, so earlier pointers stay good.
  return &found->second;
}

void BezierPathCache::Clear() { mPathes.clear(); }
static const VlkGame::AtRestart renew(&BezierPathCache::Clear);

}  // namespace ECS::Zarn
