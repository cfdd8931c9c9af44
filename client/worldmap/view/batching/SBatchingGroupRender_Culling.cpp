/*
 * Tells the host which instances of each batch to draw in one pass. OnPerformCulling drops
 * inactive groups and those outside the planes, then builds a GroupView, which works out once for
 * the group its nearest and farthest distance and the planes that cut its box. With these, Pick
 * skips the tests that are settled for the whole group and writes the numbers of the surviving
 * instances into the batch's own stretch of visibleIndices.
 */
#include <numeric>

#include "ecs/rendering/LODGroupExtensions.h"
#include "worldmap/view/batching/NodeViewport.h"
#include "worldmap/view/batching/SBatchingGroupRender.h"

namespace Velkin::BigSceneFx {

using namespace host::entities;
using ECS::FrustumPlanes;
using ECS::LODGroupExtensions;

namespace {

// What one pass makes of a group that it sees.
class GroupView {
 public:
  GroupView(const CBatchingGroup& group, std::span<const host::Plane> planes, const LODGroupExtensions::LODParams& lod,
            uint32_t hidden)
      : lod_(lod), hidden_(hidden) {
    // Widens the box a little, so that rounding leaves no instance outside nearest_ and farthest_.
    constexpr float kRounding = 0.01f;
    // The offset to the centre is made positive on each axis, since its sign doesn't change a
    // distance. With the centre 10 away along x and an extent of 3, the nearest offset is 6.99 and
    // the farthest 13.01; a camera within the box gets 0 as the nearest.
    Vec3 way = host::Abs(lod.cameraPos - group.ReferenceBounds.center), extents = group.ReferenceBounds.extents + kRounding;
    nearest_ = LODGroupExtensions::CalculateDistanceSqr(lod.cameraPos + glm::max(way - extents, Vec3(0)), lod);
    farthest_ = LODGroupExtensions::CalculateDistanceSqr(lod.cameraPos + way + extents, lod);
    for (const host::Plane& plane : planes) {
      Side side{plane.normal, host::Abs(plane.normal), plane.distance};
      // Negative extents give the least reach of the box. Below zero, part of it lies beyond this
      // plane and the instances need the test; otherwise the plane is settled for the whole group.
      if (side.Reach({group.WorldBounds.center, -group.WorldBounds.extents}) < 0) cutting_[cuts_++] = side;
    }
  }

  // One test after the other, each only where the group's box leaves it open, and without a branch that a random forest would
  // get wrong every other time.
  int Pick(const CBufferBatching& batch, std::span<const CBufferBatchingInstBounds> instances,
           std::span<const CBufferBatchingInstState> states, std::span<int> picked) const {
    if (nearest_ >= batch.MaxDistSqr || farthest_ < batch.MinDistSqr) return 0;
    picked = picked.first(std::min(instances.size(), picked.size()));
    std::iota(picked.begin(), picked.end(), 0);
    auto keep = [&](auto passes) {
      size_t count = 0;
      // Each number is written before its test, and a failing one is overwritten by the next. With
      // 0, 1, 2, 3 and 1 failing, this leaves 0, 2, 3. The count never passes the place being
      // read, so one span serves as source and target.
      for (int k : picked) {
        picked[count] = k;
        count += passes(size_t(k));
      }
      picked = picked.first(count);
    };

    if (hidden_) keep([&](size_t k) { return !(hidden_ >> k % 10 & 1); });
    if (batch.CheckOverride && states.size() >= instances.size()) keep([&](size_t k) { return !states[k].IsOverride(); });
    for (size_t i = 0; i < cuts_ && batch.PerInstCulling; ++i)
      keep([&, side = cutting_[i]](size_t k) { return side.Reach(instances[k].WorldBounds) >= 0; });
    if (!(nearest_ >= batch.MinDistSqr && farthest_ < batch.MaxDistSqr)) {
      keep([&, lod = lod_, min = batch.MinDistSqr, max = batch.MaxDistSqr](size_t k) {
        float distance = LODGroupExtensions::CalculateDistanceSqr(instances[k].WorldReferencePos, lod);
        // The single & runs both comparisons, which spares the branch that && could bring.
        return (distance >= min) & (distance < max);
      });
    }
    return int(picked.size());
  }

 private:
  struct Side {
    Vec3 normal, size;
    float distance;
    // How far the box gets to the inner side.
    float Reach(const host::Bounds& box) const { return glm::dot(normal, box.center) + glm::dot(size, box.extents) + distance; }
  };

  // Refers to the caller's parameters, which must outlive the view.
  const LODGroupExtensions::LODParams& lod_;
  uint32_t hidden_;
  float nearest_, farthest_;  // no instance's scaled distance, squared, lies outside these
  std::array<Side, 6> cutting_;
  size_t cuts_ = 0;
};

}  // namespace

// On the calling thread: waking the workers takes longer than a pass does.
void SBatchingGroupRender::OnPerformCulling(host::BatchGroup::Culling& pass) {
  const CViewport* viewport = EnabledViewport(Entities());
  if (!viewport || !_enable || pass.batches.empty()) return;
  uint32_t hiddenTrees = HiddenBits[size_t(GetTreeHiddenBitIndex(viewport->ViewDist))];
  uint32_t hiddenGrass = HiddenBits[size_t(GetGrassHiddenBitIndex(viewport->ViewDist))];
  FrustumPlanes::BuildSOAPlanePackets(pass.planes, _planes);
  LODGroupExtensions::LODParams lod = LODGroupExtensions::CalculateLODParams(pass.lod);

  _cullingGroup.ForEach([&](const CBatchingGroup& group, Buffer<const CBufferBatching> batches,
                            Buffer<const CBufferBatchingInstBounds> instances, Buffer<const CBufferBatchingInstState> states) {
    if (!group.Active || !FrustumPlanes::Intersect2NoPartial(_planes, group.WorldBounds)) return;
    uint32_t hidden = group.ResType == ESceneResType::Tree ? hiddenTrees : group.ResType == ESceneResType::Grass ? hiddenGrass : 0;
    GroupView view(group, pass.planes, lod, hidden);
    for (const CBufferBatching& batch : batches) {
      // The pass lists its batches by external id, while the group's buffer holds the lasting
      // internal one.
      host::BatchGroup::Visibility& record = pass.batches[size_t(_byInternalId[size_t(batch.InternalBatchId)].external)];
      record.visibleCount = view.Pick(batch, {instances.data(), instances.size()}, {states.data(), states.size()},
                                      pass.visibleIndices.subspan(size_t(record.offset), size_t(record.instanceCount)));
    }
  });
}

}  // namespace Velkin::BigSceneFx
