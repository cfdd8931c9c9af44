#pragma once
#include <vector>

#include "ecs/Ecs.h"
#include "host/base/Ref.h"

namespace ECS {

struct LodGroupData;
class MaterialGroupData;
struct MeshRendererData;

// One for each submesh. Renderers are alike only where they hold the very same array.
using MaterialArray = std::shared_ptr<std::vector<Ref<host::Material>>>;

// What an entity is drawn with; all that have an equal one are drawn together. To change Lod or MatEffectId: take a
// copy, set it, update mesh and materials, and set the shared value.
struct CMeshRenderer {
  static constexpr bool kShared = true;
  static CMeshRenderer Create(host::Mesh* mesh, MaterialArray materials, int32_t layer);
  static CMeshRenderer Create(const MeshRendererData& data, int32_t layer, bool enableShadowCast);

  Ref<host::Mesh> GetMesh() const;
  MaterialArray GetMaterials() const;
  void UpdateMesh() { CurrentMesh = GetMesh(); }
  void UpdateMaterials() { CurrentMaterials = GetMaterials(); }

  bool operator==(const CMeshRenderer& other) const {
    return CurrentMesh.Same(other.CurrentMesh) && CurrentMaterials == other.CurrentMaterials && Layer == other.Layer &&
           EnableShadowCast == other.EnableShadowCast;
  }
  size_t Hash() const {
    return CurrentMesh.Id() ^ std::hash<MaterialArray>()(CurrentMaterials) ^ size_t(Layer) ^ size_t(EnableShadowCast);
  }

  Ref<host::Mesh> SharedMesh;
  MaterialArray SharedMaterials;
  int32_t Layer = 0;
  bool EnableShadowCast = false;
  Ref<host::Mesh> CurrentMesh;
  MaterialArray CurrentMaterials;
  std::shared_ptr<LodGroupData> LodGroup;
  std::shared_ptr<MaterialGroupData> MaterialGroup;
  int32_t Lod = 0;
  int32_t MatEffectId = 0;  // from 1 on: a keyword of EntitySettings::MatEffectKeywords
};

}  // namespace ECS
