/*
 * Decides whether batching assets can be drawn and lists their fields by name for storage. The two
 * kinds of model share one check of their levels, and a patch adds the check of its instances.
 * Nothing is repaired here: a caller asks IsValid before it uses the lists as indexes into each
 * other.
 */
#include "worldmap/view/batching/BatchingAsset.h"

#include <algorithm>

namespace Velkin::BigSceneFx {
namespace {

// Level ends are exclusive: ends 1 and 2 with two meshes give each level one mesh. An end may
// therefore equal the number of meshes but not exceed it, and each end needs its own distance.
bool AreValidLevels(const std::vector<int32_t>& ends, const std::vector<float>& distances, const std::vector<RenderMesh>& meshes) {
  auto drawable = [](const RenderMesh& part) {
    // The mesh pointer is tested before its submeshes are counted.
    return part.mesh && part.material && part.subMeshIndex >= 0 && part.subMeshIndex < part.mesh->SubmeshCount();
  };
  auto withinMeshes = [&](int32_t end) { return end >= 0 && end <= std::ssize(meshes); };
  return !meshes.empty() && !ends.empty() && ends.size() == distances.size() && std::ranges::all_of(meshes, drawable) &&
         std::ranges::all_of(ends, withinMeshes);
}

}  // namespace

REGISTER(BatchingAsset);
REGISTER(BatchingAssetObject);

bool BatchingAsset::IsValid() const { return AreValidLevels(LodMeshIndexOffset, LodDistanceSqr, Meshes); }

bool BatchingAssetObject::IsValid() const {
  // All instances of a patch go into one batch, hence the upper limit.
  return !Transforms.empty() && Transforms.size() <= BatchConst::kMaxCountPerBatch && asset && asset->IsValid();
}

bool InstancingMeshAsset::IsValid() const {
  return !TransformData.empty() && AreValidLevels(LodMeshIndexOffset, LodDistanceSqr, LodMeshList);
}

void InstancingTransform::Fields(host::FieldList& f) {
  f("worldPos", worldPos);
  f("referencePos", referencePos);
  f("euler", euler);
  f("scale", scale);
}

void BatchingAsset::Fields(host::FieldList& f) {
  f("LodMeshIndexOffset", LodMeshIndexOffset);
  f("LodDistanceSqr", LodDistanceSqr);
  f("LocalReferencePos", LocalReferencePos);
  f("Meshes", Meshes);
  f("LocalBounds", LocalBounds);
}

void BatchingAssetObject::Fields(host::FieldList& f) {
  f("asset", asset);
  f("IsWorldSpace", IsWorldSpace);
  f("Bounds", Bounds);

  // Nine numbers an instance, so that a file can hold a forest as packed bytes.
  std::vector<glm::mat3> packed;
  // The columns are position, rotation and scale. Packing before and unpacking after the call
  // serves reading and writing alike.
  for (const InstTransformInfo& one : Transforms) packed.emplace_back(one.pos, one.rotation, one.scale);
  f("Transforms", packed);
  Transforms.clear();
  Transforms.reserve(packed.size());
  for (const glm::mat3& one : packed) Transforms.push_back({one[0], one[1], one[2]});
}

void InstancingMeshAsset::Fields(host::FieldList& f) {
  f("LodMeshIndexOffset", LodMeshIndexOffset);
  f("LodDistanceSqr", LodDistanceSqr);
  f("ReferencePos", ReferencePos);
  f("CanOverride", CanOverride);
  f("LocalBounds", LocalBounds);
  f("TotalWorldBounds", TotalWorldBounds);
  f("LodMeshList", LodMeshList);
  f("TransformData", TransformData);
}

void DecorationsRenderingData::Enable(bool enable) {
  if (enable == _enable) return;
  // Set before the hook runs, so that a hook asking Enable() gets the new answer.
  _enable = enable;
  enable ? OnEnable() : OnDisable();
}

}  // namespace Velkin::BigSceneFx
