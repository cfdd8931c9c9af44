#pragma once
// Keeps one entity for each batching group and one lasting batch for each of its meshes. Each time a camera looks, and again for its
// shadows, it picks the instances to draw: by frustum, distance, thinning and override.
#include <array>
#include <unordered_map>

#include "ecs/rendering/FrustumPlanes.h"
#include "host/draw/BatchGroup.h"
#include "host/entities/System.h"
#include "worldmap/view/batching/BatchingComponents.h"
#include "worldmap/view/batching/IBatchRenderingInterface.h"

namespace Velkin::BigSceneFx {

struct BlobBatchingInstance {
  struct Bounds {
    host::Bounds WorldBounds;
    Vec3 WorldReferencePos{0};
  };
  std::vector<Bounds> Data;
};

class SBatchingGroupRender : public host::entities::System, public IBatchRenderingInterface {
 public:
  // By thinning level: bit k hides the instances whose number ends in k.
  static constexpr std::array<uint32_t, 10> HiddenBits = {0, 512, 640, 672, 680, 682, 938, 1002, 1022, 1022};
  static int GetTreeHiddenBitIndex(float viewDist);
  static int GetGrassHiddenBitIndex(float viewDist);
  // None without matrices.
  static std::shared_ptr<const BlobBatchingInstance> BuildBatchingInstance(std::span<const host::Mat4> matrices,
                                                                           const host::Bounds& localBounds);

  void Clear() override;  // leaves it empty and usable
  bool Enable() const override { return _enable; }
  void Enable(bool enable) override { _enable = enable; }
  int AddBatchingGroup(const InstancingBatchGroup& data) override;
  void SetBatchingGroupActive(int id, bool active) override;
  void RemoveBatchingGroup(int id) override;
  int AddBatch(int groupId, const InstancingBatch& batch) override;
  std::string GetDebugString() const override;

  // A batch keeps its internal id, while its external one, its place among the host's batches, changes as others go.
  const RenderMesh* GetBatchRenderMesh(int internalBatchId) const;
  int InternalIndexRange() const;
  void RemoveExternalIdSwapWithBack(int external);  // in the id tables alone

  void OnPerformCulling(host::BatchGroup::Culling& pass);

 protected:
  void OnCreate() override;
  void OnDestroy() override { _batchRenderGroup.reset(); }

 private:
  struct Slot {
    int external = -1;
    RenderMesh meshData;
  };
  host::entities::Entity FindGroup(int id, const char* operation) const;

  host::entities::Query _cullingGroup;
  const host::entities::Archetype* _batchGroupEntityAt = nullptr;
  std::optional<host::BatchGroup> _batchRenderGroup;
  std::unordered_map<int, host::entities::Entity> _batchingGroupEntityMap;
  std::vector<Slot> _byInternalId;
  std::vector<int> m_ExternalToInternalIds, m_InternalIdFreelist;
  std::vector<ECS::FrustumPlanes::PlanePacket4> _planes;
  int _batchGroupAllocId = 0;
  bool _enable = true;
};

}  // namespace Velkin::BigSceneFx
