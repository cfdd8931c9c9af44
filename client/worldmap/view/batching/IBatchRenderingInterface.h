#pragma once
// Many of one model are drawn as a group: AddBatchingGroup, AddBatch for each mesh of each level of detail, then
// SetBatchingGroupActive. The renderer copies what it is given. Failures are logged and answer -1.
#include <span>
#include <string>
#include <vector>

#include "worldmap/scene/Const.h"
#include "worldmap/view/batching/RenderMesh.h"

namespace Velkin::BigSceneFx {

struct InstancingBatchGroup {
  host::Bounds worldBounds;
  int32_t instanceCount = 0;
  bool perInstanceCulling = false;  // without it nothing is drawn
  bool checkOverride = false, CanFall = false, CanFire = false;
  ESceneResType ResType = ESceneResType::Default;  // trees and grass thin out with the view distance
  float minDistanceSqr = 0, maxDistanceSqr = 0;
  std::vector<host::Mat4> transforms;
  host::Bounds assetLocalBounds;

  void Dispose() { transforms = std::vector<host::Mat4>(); }
};

struct InstancingBatch {
  RenderMesh meshData;
  Ref<host::Material> clonedMaterial;  // instead of the mesh's own
  host::Bounds worldBounds;
  int32_t instanceCount = 0;
  bool perInstanceCulling = false, checkOverride = false, canFall = false;
  float minDistanceSqr = 0, maxDistanceSqr = 0;  // drawn from the first on, and below the second
  std::span<const host::Mat4> transforms;        // its group's
};

class IBatchRenderingInterface : public host::Tracked {
 public:
  virtual ~IBatchRenderingInterface() = default;
  virtual void Clear() = 0;
  virtual bool Enable() const = 0;
  virtual void Enable(bool enable) = 0;
  virtual int AddBatchingGroup(const InstancingBatchGroup& data) = 0;
  virtual void SetBatchingGroupActive(int id, bool active) = 0;
  virtual void RemoveBatchingGroup(int id) = 0;  // with its batches
  virtual int AddBatch(int groupId, const InstancingBatch& batch) = 0;
  virtual std::string GetDebugString() const = 0;
};

}  // namespace Velkin::BigSceneFx
