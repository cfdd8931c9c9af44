/*
 * Keeps the books between the callers' groups and the host's batches. AddBatchingGroup makes an
 * entity and hands out an id; AddBatch copies a mesh's matrices into a host batch and notes its
 * internal id in the group's buffer, where culling and removal find it. Two tables translate
 * between internal and external ids and must change together with the host's batches. A new group
 * starts inactive, so it can be filled before SetBatchingGroupActive shows it.
 */
#include "worldmap/view/batching/SBatchingGroupRender.h"

#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"
#include "worldmap/view/batching/BatchingAsset.h"
#include "worldmap/view/batching/SOverride.h"
#include "worldmap/view/camera/MapLodProfiles.h"

namespace Velkin::BigSceneFx {

using namespace host::entities;
using VlkGame::D;

REGISTER_SYSTEM(SBatchingGroupRender, .world = kNodeWorld, .group = "PresentationSystemGroup");

namespace {

// Gives 0 to 9, a valid index into HiddenBits. With start 100 and end 200, a distance of 150 gives
// 4.5, cut to 4, whose bits 680 hide the instances ending in 3, 5, 7 and 9. If start is not below
// end, the first two cases take every distance, so nothing is divided by zero.
int ThinningLevel(float viewDist, float start, float end) {
  return viewDist > end ? 9 : viewDist <= start ? 0 : host::Truncate(9 * (viewDist - start) / (end - start));
}

}  // namespace

int SBatchingGroupRender::GetTreeHiddenBitIndex(float viewDist) {
  const MapLodProfiles* lod = MapLodProfiles::Default;
  return lod ? ThinningLevel(viewDist, lod->TreeReduceStartDistance, lod->TreeReduceEndDistance) : 0;
}

int SBatchingGroupRender::GetGrassHiddenBitIndex(float viewDist) {
  const MapLodProfiles* lod = MapLodProfiles::Default;
  return lod ? ThinningLevel(viewDist, lod->GrassReduceStartDistance, lod->GrassReduceEndDistance) : 0;
}

std::shared_ptr<const BlobBatchingInstance> SBatchingGroupRender::BuildBatchingInstance(std::span<const host::Mat4> matrices,
                                                                                        const host::Bounds& localBounds) {
  if (matrices.empty()) return nullptr;
  auto blob = std::make_shared<BlobBatchingInstance>();
  // The fourth column of a matrix is its translation, so the reference position is the instance's
  // origin and not the middle of its box.
  for (const host::Mat4& matrix : matrices) blob->Data.push_back({localBounds.Transformed(matrix), Vec3(matrix[3])});
  return blob;
}

void SBatchingGroupRender::OnCreate() {
  _cullingGroup = WakeFor(QueryDesc().All<CBatchingGroup>());
  _batchGroupEntityAt =
      Entities().CreateArchetype<CBatchingGroup, CBufferBatchingInstBounds, CBufferBatchingInstState, CBufferBatching>();
  Clear();
}

// Destroys the group entities and replaces the host's batch group, which ends the old one, then
// empties the tables that pointed into both. _batchGroupAllocId runs on, so an id from before
// finds no group instead of a new one.
void SBatchingGroupRender::Clear() {
  Entities().DestroyEntity(_cullingGroup);
  _batchRenderGroup.emplace([this](host::BatchGroup::Culling& pass) { OnPerformCulling(pass); });
  _batchingGroupEntityMap.clear();
  _byInternalId.clear();
  m_ExternalToInternalIds.clear();
  m_InternalIdFreelist.clear();
}

int SBatchingGroupRender::AddBatchingGroup(const InstancingBatchGroup& data) {
  if (data.instanceCount < 1 || (data.perInstanceCulling && data.instanceCount > std::ssize(data.transforms))) {
    D::Error("AddBatchingGroup instCount={0}", data.instanceCount);
    return -1;
  }
  Entity group = Entities().CreateEntity(_batchGroupEntityAt);
  // One state for each instance, in the same order. Without them culling skips the override test.
  if (data.checkOverride) Entities().GetBuffer<CBufferBatchingInstState>(group).Resize(data.instanceCount);
  Vec3 low(std::numeric_limits<float>::max()), high = -low;
  if (data.perInstanceCulling) {
    auto instances = Entities().GetBuffer<CBufferBatchingInstBounds>(group);
    instances.Reserve(data.instanceCount);
    for (const host::Mat4& matrix : std::span(data.transforms).first(size_t(data.instanceCount))) {
      Vec3 position(matrix[3]);
      instances.Add({data.assetLocalBounds.Transformed(matrix), position, matrix});
      low = glm::min(low, position);
      high = glm::max(high, position);
    }
  }
  // Culling measures distances to the positions, not to the boxes, so it needs the bounds of the
  // positions.
  host::Bounds positions = data.perInstanceCulling ? host::Bounds::Between(low, high) : data.worldBounds;
  Entities().SetComponentData(
      group, CBatchingGroup{data.worldBounds, data.checkOverride, data.CanFall, data.CanFire, data.ResType, false, positions});
  // Ids start at 1, which lets AddBatch turn away 0 and below.
  _batchingGroupEntityMap[++_batchGroupAllocId] = group;
  SOverride::NeedRefresh = true;
  return _batchGroupAllocId;
}

Entity SBatchingGroupRender::FindGroup(int id, const char* operation) const {
  auto found = _batchingGroupEntityMap.find(id);
  if (found == _batchingGroupEntityMap.end()) D::Error("[SBatchingRender.{0}] not found entity: id={1}", operation, id);
  else if (!Entities().Exists(found->second)) D::Error("[SBatchingRender.{0}]batchGroupEntity not exist!id={1}", operation, id);
  else return found->second;
  return {};
}

int SBatchingGroupRender::AddBatch(int groupId, const InstancingBatch& batch) {
  if (groupId <= 0) return -1;
  if (m_ExternalToInternalIds.size() >= BatchConst::kMaxBatchCount) {
    D::Error("[SBatchingRender.AddBatch] batch beyond size, kMaxBatchCount={0}", BatchConst::kMaxBatchCount);
    return -1;
  }
  Entity group = FindGroup(groupId, "AddBatch");
  if (!Entities().Exists(group) || batch.instanceCount > std::ssize(batch.transforms)) return -1;

  const RenderMesh& mesh = batch.meshData;
  int external = _batchRenderGroup->AddBatch({.mesh = mesh.mesh,
                                              .submesh = mesh.subMeshIndex,
                                              .material = batch.clonedMaterial ? batch.clonedMaterial : mesh.material,
                                              .layer = mesh.layer,
                                              .castShadows = mesh.shadowCasting,
                                              .receiveShadows = mesh.receiveShadows,
                                              .bounds = batch.worldBounds,
                                              .instanceCount = batch.instanceCount});
  // Leaving here keeps the id tables and the free list as they were.
  if (external < 0) return -1;
  std::copy_n(batch.transforms.begin(), batch.instanceCount, _batchRenderGroup->Matrices(external).begin());

  if (m_InternalIdFreelist.empty()) {
    m_InternalIdFreelist.push_back(int(_byInternalId.size()));
    _byInternalId.emplace_back();
  }
  int internal = m_InternalIdFreelist.back();
  m_InternalIdFreelist.pop_back();
  _byInternalId[size_t(internal)] = {external, mesh};
  // The new entry's place must equal external, so this relies on the host numbering its batches
  // without gaps.
  m_ExternalToInternalIds.push_back(internal);
  Entities().AppendToBuffer(group, CBufferBatching{internal, batch.minDistanceSqr, batch.maxDistanceSqr, batch.perInstanceCulling,
                                                   batch.checkOverride, batch.canFall});
  return internal;
}

void SBatchingGroupRender::SetBatchingGroupActive(int id, bool active) {
  Entity group = FindGroup(id, "SetBatchingGroupActive");
  if (Entities().Exists(group) && Entities().Read<CBatchingGroup>(group).Active != active)
    Entities().Write<CBatchingGroup>(group).Active = active;
}

void SBatchingGroupRender::RemoveBatchingGroup(int id) {
  Entity group = FindGroup(id, "RemoveBatchingGroup");
  if (!Entities().Exists(group)) return;
  for (const CBufferBatching& batch : Entities().FindBuffer<CBufferBatching>(group)) {
    // Looked up anew for each batch, as the removal of an earlier one may have moved this one to
    // another place.
    int external = _byInternalId[size_t(batch.InternalBatchId)].external;
    _batchRenderGroup->RemoveBatch(external);
    RemoveExternalIdSwapWithBack(external);
    m_InternalIdFreelist.push_back(batch.InternalBatchId);
  }
  // After the loop, since the buffer it walks belongs to this entity.
  Entities().DestroyEntity(group);
  _batchingGroupEntityMap.erase(id);
}

// Fills the gap with the last batch. With internal ids 4, 7, 9, removing external 0 leaves 9, 7,
// and slot 9 now says external 0. The removed slot is cleared second: if the last batch goes, both
// lines write to the same slot, and it must end at -1. An index out of range throws.
void SBatchingGroupRender::RemoveExternalIdSwapWithBack(int external) {
  int removed = std::exchange(m_ExternalToInternalIds.at(size_t(external)), m_ExternalToInternalIds.back());
  _byInternalId[size_t(m_ExternalToInternalIds.back())].external = external;
  _byInternalId[size_t(removed)] = {};
  m_ExternalToInternalIds.pop_back();
}

const RenderMesh* SBatchingGroupRender::GetBatchRenderMesh(int internalBatchId) const {
  size_t id = size_t(internalBatchId);
  return id < _byInternalId.size() && _byInternalId[id].external >= 0 ? &_byInternalId[id].meshData : nullptr;
}

// One past the highest internal id in use, or 1 if there is none. Ids 0 and 2 give 3, and the
// freed id 1 between them has no mesh.
int SBatchingGroupRender::InternalIndexRange() const {
  return m_ExternalToInternalIds.empty() ? 1 : std::ranges::max(m_ExternalToInternalIds) + 1;
}

std::string SBatchingGroupRender::GetDebugString() const {
  return Format("BatchGroupCount={0}, BatchCount={1}", _batchingGroupEntityMap.size(), m_ExternalToInternalIds.size());
}

}  // namespace Velkin::BigSceneFx
