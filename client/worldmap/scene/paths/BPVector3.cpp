/*
 * Flattens a route of straight and curved legs into one row of positions, and keeps a free list of
 * single points for reuse. Parse serves the ParseVector3 overloads, which leave out the outputs
 * they don't need.
 */
#include "worldmap/scene/paths/BPVector3.h"

namespace ECS::Zarn {
namespace {
std::vector<std::unique_ptr<BPVector3>> mFreeBPVector3s;
}

void BPVector3::Parse(std::span<const BPVector3> points, std::vector<host::Vec3>& positions, std::vector<bool>* ignoreHeights,
                      std::vector<int>* segments) {
  if (ignoreHeights) ignoreHeights->clear();
  positions.reserve(positions.size() + points.size());
  bool curved = false;
  for (const BPVector3& point : points) {
    size_t before = positions.size();
    // Neighbouring curves share a segment. For two straight points, a curve of 10 samples and a
    // straight point, starting from empty lists, the entries are 2, 12 and 13.
    if (segments && curved != bool(point.bezier)) segments->push_back(int(before));
    curved = bool(point.bezier);
    if (!curved) positions.push_back(point.pos);
    else if (auto& samples = point.bezier->SectionPos(); point.bezierReverse)
      positions.insert(positions.end(), samples.rbegin(), samples.rend());
    else positions.insert(positions.end(), samples.begin(), samples.end());
    if (ignoreHeights) ignoreHeights->insert(ignoreHeights->end(), positions.size() - before, curved);
  }
  if (segments) segments->push_back(int(positions.size()));
}

std::unique_ptr<BPVector3> BPVector3Pool::Alloc() {
  if (mFreeBPVector3s.empty()) return std::make_unique<BPVector3>();
  auto point = std::move(mFreeBPVector3s.back());
  mFreeBPVector3s.pop_back();
  return point;
}

void BPVector3Pool::Free(std::unique_ptr<BPVector3>& bp) {
  // Clearing lets go of the shared curve and makes a reused point equal to a new one.
  if (bp) mFreeBPVector3s.emplace_back(std::move(bp))->Clear();
}

void BPVector3Pool::DestroyAll() { mFreeBPVector3s.clear(); }

}  // namespace ECS::Zarn
