#pragma once
#include "worldmap/scene/systems/SystemBase.h"
#include "worldmap/view/batching/IBatchRenderingInterface.h"

namespace Velkin::BigSceneFx {

// The map's door to the batch renderer, which lives in the node world. Without a map, calls do nothing and answer -1.
class BatchRenderingSystem : public SystemBase {
 public:
  static BatchRenderingSystem& Inst();

  int AddBatchingGroup(const InstancingBatchGroup& data);
  int AddBatch(int groupId, const InstancingBatch& batch);
  void SetBatchingGroupActive(int id, bool active);
  void RemoveBatchingGroup(int id);
  std::string GetDebugString() const;

  void Initialize(class Scene* scene, const SceneInitParam& para) override;  // throws where the node world has no renderer
  void Clear() override;
  void Dispose() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<IBatchRenderingInterface> _batchingInterface;
};

}  // namespace Velkin::BigSceneFx
