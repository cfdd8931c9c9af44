#pragma once
#include <optional>

#include "ecs/assets/EntityData.h"
#include "ecs/rendering/CMeshRenderer.h"

namespace ECS {

// The levels from 1 on. What an item leaves out is that of level 0.
struct LodGroupData {
  struct ItemData {
    Ref<host::Mesh> SharedMesh;
    MaterialArray SharedMaterials;
    size_t Hash() const { return SharedMesh.Id() ^ std::hash<MaterialArray>()(SharedMaterials); }
    void Fields(host::FieldList& f);
  };

  bool Valid() const { return !Items.empty(); }
  // The nearest there is; none where that is empty.
  const ItemData* GetItem(int n) const;
  size_t Hash() const { return std::hash<const void*>()(Items.data()); }
  void Fields(host::FieldList& f);

  std::vector<std::optional<ItemData>> Items;
};

// Copies of an asset's materials, for each level and each material effect's keyword. Files hold it empty; it is filled
// when the first effect shows.
class MaterialGroupData {
 public:
  struct EffectMaterialData {
    void Init(const MaterialArray& baseMaterials, const std::string& keyword);
    void Destroy();
    size_t Hash() const { return std::hash<MaterialArray>()(SharedMaterials); }

    MaterialArray SharedMaterials;
  };
  struct LodMaterialData {
    void Init(const MaterialArray& baseMaterials);
    MaterialArray GetMaterials(int iEffect) const;
    void Destroy();
    size_t Hash() const { return EffectMaterials ? std::hash<const void*>()(EffectMaterials->data()) : 0; }

    std::optional<std::vector<EffectMaterialData>> EffectMaterials;
  };

  MaterialGroupData() = default;
  MaterialGroupData(const MaterialGroupData&) = delete;
  ~MaterialGroupData() { Destroy(); }

  bool Valid() const { return !Materials.empty(); }
  void Init(const MaterialArray& materials, const LodGroupData* lodGroup);
  MaterialArray GetMaterials(int iLod, int iEffect) const;
  void Destroy();
  size_t Hash() const { return std::hash<const void*>()(Materials.data()); }
  void Fields(host::FieldList&) {}

  std::vector<LodMaterialData> Materials;
};

struct MeshRendererData final : IConvertToComponent {
  bool Valid() const override { return SharedMesh && SharedMaterials && !SharedMaterials->empty(); }
  void AddComponentData(EntityManager& dstManager, Entity entity, EntityAssetParam param) override;
  void OnCreate() {}
  void OnFree();
  void Fields(host::FieldList& f);

  Ref<host::Mesh> SharedMesh;
  MaterialArray SharedMaterials;
  std::shared_ptr<LodGroupData> LodGroup;
  std::shared_ptr<MaterialGroupData> MaterialGroup;  // without one, material effects show nothing
  float Radius = 0, Height = 0;
};

}  // namespace ECS
