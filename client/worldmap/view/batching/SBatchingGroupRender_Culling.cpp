#include "ecs/rendering/LODGroupExtensions.h"
#include "worldmap/view/batching/NodeViewport.h"
#include "worldmap/view/batching/SBatchingGroupRender.h"

namespace Velkin::BigSceneFx {

using namespace host::entities;
using ECS::FrustumPlanes;
using ECS::LODGroupExtensions;

namespace {

// What one pass makes of one group.
struct GroupView {
  const LODGroupExtensions::LODParams& lod;
  std::span<const FrustumPlanes::PlanePacket4> planes;
  std::span<const CBufferBatchingInstBounds> instances;
  std::span<const CBufferBatchingInstState> states;
  uint32_t hidden;
  bool partial;
  float nearest = 0, farthest = 0;  // no instance's scaled distance, squared, lies outside these

  void Measure(const host::Bounds& positions) {
    constexpr float kRounding = 0.01f;
    Vec3 way = host::Abs(lod.cameraPos - positions.center), extents = positions.extents + kRounding;
    nearest = LODGroupExtensions::CalculateDistanceSqr(lod.cameraPos + glm::max(way - extents, Vec3(0)), lod);
    farthest = LODGroupExtensions::CalculateDistanceSqr(lod.cameraPos + way + extents, lod);
  }

  // Most groups lie wholly inside the view and within one level of detail, and their instances need not be looked at.
  int Pick(const CBufferBatching& batch, std::span<int> picked) const {
    if (nearest >= batch.MaxDistSqr || farthest < batch.MinDistSqr) return 0;
    bool byDistance = !(nearest >= batch.MinDistSqr && farthest < batch.MaxDistSqr);
    bool byFrustum = partial && batch.PerInstCulling, byOverride = batch.CheckOverride && states.size() >= instances.size();
    size_t count = 0, total = std::min(instances.size(), picked.size());
    for (size_t k = 0, digit = 0; k < total; ++k, digit = digit == 9 ? 0 : digit + 1) {
      if (hidden >> digit & 1 || (byOverride && states[k].IsOverride())) continue;
      if (byDistance) {
        float distance = LODGroupExtensions::CalculateDistanceSqr(instances[k].WorldReferencePos, lod);
        if (!(distance >= batch.MinDistSqr && distance < batch.MaxDistSqr)) continue;
      }
      if (!byFrustum || FrustumPlanes::Intersect2NoPartial(planes, instances[k].WorldBounds)) picked[count++] = int(k);
    }
    return int(count);
  }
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
    using enum FrustumPlanes::IntersectResult;
    auto seen = group.Active ? FrustumPlanes::Intersect2(_planes, group.WorldBounds) : Out;
    if (seen == Out) return;
    uint32_t hidden = group.ResType == ESceneResType::Tree ? hiddenTrees : group.ResType == ESceneResType::Grass ? hiddenGrass : 0;
    GroupView view{lod, _planes, {instances.data(), instances.size()}, {states.data(), states.size()}, hidden, seen == Partial};
    view.Measure(group.ReferenceBounds);
    for (const CBufferBatching& batch : batches) {
      host::BatchGroup::Visibility& record = pass.batches[size_t(_byInternalId[size_t(batch.InternalBatchId)].external)];
      record.visibleCount = view.Pick(batch, pass.visibleIndices.subspan(size_t(record.offset), size_t(record.instanceCount)));
    }
  });
}

}  // namespace Velkin::BigSceneFx
