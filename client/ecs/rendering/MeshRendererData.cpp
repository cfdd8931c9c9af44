/*
 * Sets up an entity's renderer and finds the mesh and materials for its level and effect. Level 0
 * is the renderer's own mesh and materials; level n takes item n - 1 of the LOD group. Effect
 * materials are clones with a keyword switched on, made when first asked for and kept in the
 * material group, which has to destroy them. Renderers that share a group thus get the same arrays
 * and can be drawn together.
 */
#include "ecs/rendering/MeshRendererData.h"

#include "ecs/helper/EntityHelper.h"
#include "ecs/world/EntitySettings.h"
#include "engine/core/D.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/entities/EntityManager.h"

namespace ECS {

using VlkGame::D;

CMeshRenderer CMeshRenderer::Create(host::Mesh* mesh, MaterialArray materials, int32_t layer) {
  // At level 0 without an effect the current mesh and materials are the shared ones, so no update
  // is needed after creation.
  return {mesh, materials, layer, false, mesh, materials};
}

CMeshRenderer CMeshRenderer::Create(const MeshRendererData& data, int32_t layer, bool enableShadowCast) {
  return {data.SharedMesh, data.SharedMaterials, layer,         enableShadowCast,
          data.SharedMesh, data.SharedMaterials, data.LodGroup, data.MaterialGroup};
}

Ref<host::Mesh> CMeshRenderer::GetMesh() const {
  if (Lod <= 0 || !LodGroup || !LodGroup->Valid()) return SharedMesh;
  const LodGroupData::ItemData* item = LodGroup->GetItem(Lod - 1);
  // An empty item means no mesh at this level, whereas an item that merely lacks a mesh falls back
  // to the shared one.
  if (!item) return nullptr;
  return item->SharedMesh ? item->SharedMesh : SharedMesh;
}

MaterialArray CMeshRenderer::GetMaterials() const {
  // Without an effect the level's own materials are used where it has some. With one, the choice
  // is left to the material group, or to the shared materials if there is no group.
  if (MatEffectId < 1) {
    const LodGroupData::ItemData* item = Lod > 0 && LodGroup ? LodGroup->GetItem(Lod - 1) : nullptr;
    return item && item->SharedMaterials ? item->SharedMaterials : SharedMaterials;
  }
  if (!MaterialGroup) return SharedMaterials;
  if (!MaterialGroup->Valid()) MaterialGroup->Init(SharedMaterials, LodGroup.get());
  // Effects count from 1 and their arrays from 0. The level is passed as it is, since the group's
  // entry 0 is the base.
  return MaterialGroup->GetMaterials(Lod, MatEffectId - 1);
}

const LodGroupData::ItemData* LodGroupData::GetItem(int n) const {
  if (Items.empty()) return nullptr;
  // Levels past the end use the last item: with two items, 5 becomes 1.
  const auto& item = Items[std::clamp(n, 0, int(Items.size()) - 1)];
  return item ? &*item : nullptr;
}

void LodGroupData::ItemData::Fields(host::FieldList& f) {
  f("SharedMesh", SharedMesh);
  f("SharedMaterials", SharedMaterials);
}
void LodGroupData::Fields(host::FieldList& f) { f("Items", Items); }

void MaterialGroupData::EffectMaterialData::Init(const MaterialArray& baseMaterials, const std::string& keyword) {
  Destroy();
  if (!baseMaterials) return;
  // The array is copied before its entries are replaced, since other renderers hold the base array
  // and must keep their plain materials. Empty slots stay empty, so the order of submeshes holds.
  SharedMaterials = std::make_shared<MaterialArray::element_type>(*baseMaterials);
  for (Ref<host::Material>& material : *SharedMaterials) {
    if (!material) continue;
    material = material->Clone();
    material->EnableKeyword(keyword);
  }
}

void MaterialGroupData::EffectMaterialData::Destroy() {
  // The member is emptied first, so a second call finds nothing to destroy.
  if (MaterialArray copies = std::exchange(SharedMaterials, nullptr))
    for (host::Material* material : *copies) host::Destroy(material);
}

void MaterialGroupData::LodMaterialData::Init(const MaterialArray& baseMaterials) {
  Destroy();
  EffectMaterials.emplace();
  // One set of clones for each keyword, in the order of the list: effect id n finds its set at n -
  // 1.
  for (const std::string& keyword : EntitySettings::MatEffectKeywords) EffectMaterials->emplace_back().Init(baseMaterials, keyword);
}

MaterialArray MaterialGroupData::LodMaterialData::GetMaterials(int iEffect) const {
  if (!EffectMaterials) return D::Error("null EffectMaterials"), nullptr;
  // The cast turns a negative index into a huge one, so this one test covers both ends.
  if (size_t(iEffect) >= EffectMaterials->size()) return D::Error("invalid effect id {0}", iEffect), nullptr;
  return (*EffectMaterials)[iEffect].SharedMaterials;
}

void MaterialGroupData::LodMaterialData::Destroy() {
  if (EffectMaterials)
    for (EffectMaterialData& effect : *EffectMaterials) effect.Destroy();
  EffectMaterials.reset();
}

void MaterialGroupData::Init(const MaterialArray& materials, const LodGroupData* lodGroup) {
  Destroy();
  // Entry 0 is the base and entry n belongs to item n - 1; two items make three entries. Levels
  // without materials of their own get clones of the base's.
  Materials.emplace_back().Init(materials);
  if (!lodGroup) return;
  for (const auto& item : lodGroup->Items)
    Materials.emplace_back().Init(item && item->SharedMaterials ? item->SharedMaterials : materials);
}

MaterialArray MaterialGroupData::GetMaterials(int iLod, int iEffect) const {
  return Valid() ? Materials[std::clamp(iLod, 0, int(Materials.size()) - 1)].GetMaterials(iEffect) : nullptr;
}

void MaterialGroupData::Destroy() {
  for (LodMaterialData& level : Materials) level.Destroy();
  Materials.clear();
}

void MeshRendererData::AddComponentData(EntityManager& dstManager, Entity entity, EntityAssetParam param) {
  dstManager.AddSharedComponentData(entity, CMeshRenderer::Create(*this, param.IntParam, param.BoolParam));
  dstManager.AddComponentData(entity, CBounds::Create({}, Radius, Height));
  dstManager.AddComponentData(entity, CCullingState{});
  // The base mesh is a level too, hence the one added: two items make three levels. Without a
  // valid group the entity gets no CLodGroup, and SUpdateLod passes it by.
  if (LodGroup && LodGroup->Valid())
    dstManager.AddComponentData(
        entity, EntitySettings::CreatLodGroup(int(LodGroup->Items.size()) + 1, EntityHelper::GetEntityScale(entity) * Radius));
}

void MeshRendererData::OnFree() {
  // Only the clones are destroyed; the shared mesh and materials are left as they are.
  if (MaterialGroup) MaterialGroup->Destroy();
}

void MeshRendererData::Fields(host::FieldList& f) {
  f("SharedMesh", SharedMesh);
  f("SharedMaterials", SharedMaterials);
  f("LodGroup", LodGroup);
  f("MaterialGroup", MaterialGroup);
  f("Radius", Radius);
  f("Height", Height);
}

}  // namespace ECS
