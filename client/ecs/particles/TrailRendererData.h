#pragma once
#include "ecs/assets/EntityData.h"

namespace ECS {

// A trail of its own. Its entity brings translation, CCullingState, the vertex and index buffers and CDynamicBatch; its
// owner switches the sampling on and gives the points their width.
struct TrailRendererData final : IConvertToComponent {
  bool Valid() const override { return SharedMaterial && Width > 1e-10f && Time > 1e-10f; }
  void AddComponentData(EntityManager& dstManager, Entity entity, EntityAssetParam param) override;
  void Fields(host::FieldList& f);

  Ref<host::Material> SharedMaterial;
  float Width = 0, Time = 0, MinVertexDistance = 0;
};

}  // namespace ECS
