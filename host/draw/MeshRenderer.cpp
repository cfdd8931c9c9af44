/*
 * Finds the mesh through the object's MeshFilter, which is kept once found and sought again while
 * missing.
 */
#include "host/draw/MeshRenderer.h"

#include "host/objects/GameObject.h"

namespace host {

REGISTER(MeshFilter);
REGISTER(MeshRenderer);

Mesh* MeshRenderer::Mesh() const {
  if (!filter_) filter_ = GetComponent<MeshFilter>();
  return filter_ ? filter_->SharedMesh() : nullptr;
}

}  // namespace host
