/*
 * Flattens an object tree into records, one for each submesh with its material; a mesh whose
 * submesh and material counts differ is logged and left out.
 */
#include "worldmap/scene/systems/ResUtils.h"

#include "engine/core/D.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "worldmap/view/batching/RenderMesh.h"

namespace Velkin::BigSceneFx {

int ResUtils::TryFetchRenderMeshData(host::GameObject* object, std::vector<RenderMesh>& list, const host::Bounds& localBounds,
                                     bool includeInactive, int layer) {
  if (!object) return 0;
  // The list may already hold records of other objects, so the answer is how much it grows from
  // here.
  size_t before = list.size();
  for (host::MeshFilter* filter : object->GetComponentsInChildren<host::MeshFilter>(includeInactive)) {
    host::Mesh* mesh = filter->SharedMesh();
    auto* renderer = filter->GetComponent<host::MeshRenderer>();
    if (!mesh || !renderer || renderer->SharedMaterials().empty()) continue;
    const auto& materials = renderer->SharedMaterials();
    if (mesh->SubmeshCount() != int(materials.size())) {
      VlkGame::D::Error("[TryFetchRenderMeshData] go={0};mesh={1};subMesh={2};matcount={3}", object->Name(), mesh->Name(),
                        mesh->SubmeshCount(), materials.size());
      continue;
    }
    // Submeshes and materials pair up by index, which the check on the counts makes valid. Every
    // record gets the caller's bounds, not those of its own mesh.
    for (int i = 0; i < mesh->SubmeshCount(); ++i)
      list.push_back({mesh, i, materials[size_t(i)], renderer->CastShadows(), renderer->ReceiveShadows(), localBounds,
                      layer == -1 ? object->Layer() : layer});
  }
  return int(list.size() - before);
}

}  // namespace Velkin::BigSceneFx
