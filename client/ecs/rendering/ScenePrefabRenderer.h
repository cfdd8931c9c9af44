#pragma once
#include "ecs/rendering/FrustumPlanes.h"
#include "ecs/rendering/ScenePrefabInfo.h"

namespace ECS {

// Draws a ScenePrefabInfo: one instanced draw for each group and submesh, of what is in sight and not hidden.
class ScenePrefabRenderer {
 public:
  struct BatchGroup {
    int32_t InstanceOffset, InstanceCount;
    host::Bounds LocalBounds, WorldBounds, MeshBounds;
    int32_t DisableQualityMask, visibleCount, batchGroupDataIndex, subMeshIndex;
  };
  struct BatchInstance {
    // Seen from above. A radius of 0 meets nothing.
    bool IntersectCircle(const Vec3& center, float radius) const;

    host::Bounds WorldBounds;
    Mat4 LocalToRoot;
    bool Visible, DisableApplyHideArea;
  };
  static int MaxInstancePerBatch;

  ~ScenePrefabRenderer() { Destroy(); }

  // Where a mesh or a material is missing, that is logged and nothing at all is drawn.
  void Init(const ScenePrefabInfo& info, host::Transform* transform);
  void Destroy();
  void Update();
  void UpdateTransform();
  void SetEnable(bool b) { mTransformChanged = std::exchange(mEnabled, b) != b; }
  void SetTransformDirty() { mTransformChanged = true; }
  void SetHideArea(const Vec3& center, float hideArea) {
    mHideCenter = center;
    mHideAreaRadius = hideArea;
  }
  // Whether it can be drawn.
  bool AddBatchRendererGroup(const BatchGroupData& data, int subMeshIndex) const;
  // Another way to draw: from now on the main camera draws all instances as they stand now, hidden or not.
  void DrawMeshInstance();

 private:
  void Cull(BatchGroup& group, int32_t qualityLevelFlag);
  void RemovePass();

  const ScenePrefabInfo* scenePrefabInfo = nullptr;
  Ref<host::Transform> mTransform;
  std::vector<BatchGroup> mBatchGroups;
  std::vector<BatchInstance> mBatchInstances;
  std::vector<Mat4> mBatchInstanceMatrices, mDrawBatchInstanceMatrices;
  std::vector<FrustumPlanes::PlanePacket4> planes_;
  bool mEnabled = false, mTransformChanged = false;
  Vec3 mHideCenter{0};
  float mHideAreaRadius = 0;
  Ref<host::Camera> passCamera_;
  std::string passName_;
};

}  // namespace ECS
