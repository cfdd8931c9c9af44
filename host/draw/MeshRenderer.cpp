#include "host/draw/MeshRenderer.h"

#include "host/draw/DrawList.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(MeshFilter);
REGISTER(MeshRenderer);

Mesh* MeshRenderer::Mesh() const {
  if (!filter_) filter_ = GetComponent<MeshFilter>();
  return filter_ ? filter_->SharedMesh() : nullptr;
}

Bounds MeshRenderer::Bounds() const {
  host::Mesh* mesh = Mesh();
  return mesh ? mesh->Bounds().Transformed(transform()->World()) : host::Bounds{transform()->Position()};
}

void MeshRenderer::Collect(DrawList& list) {
  host::Mesh* mesh = Mesh();
  if (!mesh) return;
  // Materials beyond the last submesh draw that one again.
  for (size_t i = 0; i < materials_.size(); ++i)
    if (materials_[i]) list.AddMesh(*mesh, std::min(int(i), mesh->SubmeshCount() - 1), *materials_[i], transform()->World());
}

}  // namespace host
