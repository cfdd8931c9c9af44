#include "host/draw/MeshRenderer.h"

#include "host/objects/GameObject.h"

namespace host {

REGISTER(MeshFilter);
REGISTER(MeshRenderer);
REGISTER(SkinnedMeshRenderer);

Mesh* MeshRenderer::Mesh() const {
  if (!filter_) filter_ = GetComponent<MeshFilter>();
  return filter_ ? filter_->SharedMesh() : nullptr;
}

void SkinnedMeshRenderer::Fields(FieldList& f) {
  Renderer::Fields(f);
  f("mesh", mesh_);
}

}  // namespace host
