/*
 * Copies one part of a model into a description with its own clone of the material, compares such
 * descriptions, and destroys the clone when told to.
 */
#include "worldmap/view/batching/RenderMesh.h"

namespace Velkin::BigSceneFx {

void RenderMesh::Fields(host::FieldList& f) {
  f("mesh", mesh);
  f("subMeshIndex", subMeshIndex);
  f("material", material);
  f("shadowCasting", shadowCasting);
  f("receiveShadows", receiveShadows);
  f("localBounds", localBounds);
  f("layer", layer);
}

SCDRenderMesh SCDRenderMesh::Create(const RenderMesh& source) {
  // A clone lets the effects set keywords and values without touching the source's material.
  // Without a material the copy has none either.
  host::Material* own = source.material ? source.material->Clone() : nullptr;
  return {source.mesh, source.subMeshIndex, own, source.shadowCasting, source.receiveShadows, source.layer};
}

void SCDRenderMesh::Destroy() const { host::Destroy(material); }

bool SCDRenderMesh::Equals(const SCDRenderMesh& other) const {
  return mesh.Same(other.mesh) && material.Same(other.material) && subMeshIndex == other.subMeshIndex &&
         shadowCasting == other.shadowCasting && receiveShadows == other.receiveShadows && layer == other.layer;
}

}  // namespace Velkin::BigSceneFx
