/*
 * Flattens a prefab's groups into arrays and draws them instanced in one of two ways. Init gives
 * each pairing of group and submesh its own contiguous run of instances, and matrices share the
 * index of their instance. Update refreshes world matrices and bounds once a change was flagged,
 * culls against the render camera, packs the surviving matrices at the front of each run and draws
 * that front part. DrawMeshInstance skips culling and hands the main camera a pass with copied
 * matrices. Both look up meshes and materials in the ScenePrefabInfo given to Init, which is kept
 * by pointer and must outlive that use.
 */
#include "ecs/rendering/ScenePrefabRenderer.h"

#include "ecs/rendering/SceneHelper.h"
#include "ecs/world/Math.h"
#include "engine/core/D.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/RenderPass.h"
#include "host/objects/Transform.h"
#include "render/quality/QualityMod.h"

namespace ECS {
namespace {

using VlkGame::D;

struct RecordedDraws : host::RenderPass {
  struct Draw {
    Ref<host::Mesh> mesh;
    Ref<host::Material> material;
    int submesh;
    std::vector<Mat4> worlds;
  };

  explicit RecordedDraws(std::string_view name) : RenderPass(name, host::PassEvent::AfterOpaques) {}
  void Run(host::PassContext& context) override {
    for (const Draw& draw : draws)
      if (draw.mesh && draw.material) context.DrawInstanced(*draw.mesh, draw.worlds, *draw.material, draw.submesh);
  }

  std::vector<Draw> draws;
};

}  // namespace

int ScenePrefabRenderer::MaxInstancePerBatch = 512;

bool ScenePrefabRenderer::BatchInstance::IntersectCircle(const Vec3& center, float radius) const {
  // The box counts as a circle as wide as its larger horizontal extent. Extents (4, 1, 2) and
  // radius 3 give a reach of 7; a center exactly 7 away no longer meets it, as the comparison is
  // strict.
  float reach = std::max(WorldBounds.extents.x, WorldBounds.extents.z) + radius;
  return radius > 0.001f && Math::SqrDistanceXZ(center, WorldBounds.center) < reach * reach;
}

bool ScenePrefabRenderer::AddBatchRendererGroup(const BatchGroupData& data, int subMeshIndex) const {
  std::string_view name = mTransform ? std::string_view(mTransform->Name()) : "";
  if (!data.SharedMesh) return D::Error("ScenePrefab {0} has null mesh", name), false;
  // The cast turns a negative index into a huge one, so one comparison rejects both ends of the
  // range.
  if (size_t(subMeshIndex) < data.SharedMaterials.size() && data.SharedMaterials[subMeshIndex]) return true;
  D::Error("ScenePrefab {0} Mesh {1} Material {2} is null", name, data.SharedMesh->Name(), subMeshIndex);
  return false;
}

void ScenePrefabRenderer::Init(const ScenePrefabInfo& info, host::Transform* transform) {
  // The info pointer doubles as the mark of being initialized. Destroy resets it, after which Init
  // works again.
  if (scenePrefabInfo) return D::Error("ScenePrefabRenderer.Init repeat!");
  scenePrefabInfo = &info;
  mTransform = transform;
  for (int index = 0; index < std::ssize(info.BatchGroups); ++index) {
    const BatchGroupData& data = info.BatchGroups[index];
    int count = int(data.Instances.size());
    if (count > MaxInstancePerBatch) {
      D::Error("ScenePrefab {0} BatchGroup {1} instance count {2} > {3}", transform->Name(), index, count, MaxInstancePerBatch);
      count = MaxInstancePerBatch;
    }
    // The test for 0 runs the body once even without materials, so an empty list is reported and
    // fails Init rather than leaving the group out silently.
    for (int submesh = 0; submesh == 0 || submesh < std::ssize(data.SharedMaterials); ++submesh) {
      // One bad submesh also drops the groups added before it.
      if (!AddBatchRendererGroup(data, submesh)) return Destroy();
      // The offset is read before the instances are appended. Instances repeat for each submesh: 3
      // instances with 2 materials make two runs at offsets 0 and 3, so each submesh can pack its
      // visible matrices without touching the other's.
      mBatchGroups.push_back({int(mBatchInstances.size()), count, data.Bounds, data.Bounds, data.MeshBounds,
                              data.DisableQualityMask, 0, index, submesh});
      for (int i = 0; i < count; ++i)
        mBatchInstances.push_back({{}, data.Instances[i].LocalToRoot, true, data.Instances[i].DisableApplyHideArea});
    }
  }
  mBatchInstanceMatrices.resize(mBatchInstances.size());
  mDrawBatchInstanceMatrices.resize(mBatchInstances.size());
  // The matrices are only sized so far; the raised flag makes the first Update fill them.
  mEnabled = mTransformChanged = true;
}

void ScenePrefabRenderer::Destroy() {
  // Also reached from a failed Init and from the destructor, and harmless to repeat: without a
  // camera the removal does nothing. The null transform set below turns later updates and draws
  // into no-ops.
  RemovePass();
  mBatchGroups.clear();
  mBatchInstances.clear();
  mBatchInstanceMatrices.clear();
  mDrawBatchInstanceMatrices.clear();
  scenePrefabInfo = nullptr;
  mTransform = nullptr;
}

void ScenePrefabRenderer::UpdateTransform() {
  if (!mTransform) return;
  const Mat4& world = mTransform->World();
  for (BatchGroup& group : mBatchGroups) {
    group.WorldBounds = group.LocalBounds.Transformed(world);
    for (int i = group.InstanceOffset; i < group.InstanceOffset + group.InstanceCount; ++i) {
      BatchInstance& instance = mBatchInstances[i];
      // LocalToRoot applies first, then the root's world matrix. The bounds need this result, and
      // the hide test needs the bounds, so the order of these three steps matters.
      mBatchInstanceMatrices[i] = world * instance.LocalToRoot;
      instance.WorldBounds = group.MeshBounds.Transformed(mBatchInstanceMatrices[i]);
      instance.Visible = instance.DisableApplyHideArea || !instance.IntersectCircle(mHideCenter, mHideAreaRadius);
    }
  }
}

void ScenePrefabRenderer::Cull(BatchGroup& group, int32_t qualityLevelFlag) {
  using Result = FrustumPlanes::IntersectResult;
  group.visibleCount = 0;
  Result seen = qualityLevelFlag & group.DisableQualityMask ? Result::Out : FrustumPlanes::Intersect2(planes_, group.WorldBounds);
  if (seen == Result::Out) return;
  // A group wholly in sight needs no further tests, and for a single instance the group's own test
  // is taken as enough.
  bool testEach = seen == Result::Partial && group.InstanceCount > 1;
  // Visible matrices close up at the front of the run. With offset 10 and count 4, if only
  // instances 11 and 13 pass, they land in slots 10 and 11 and visibleCount is 2.
  for (int i = group.InstanceOffset; i < group.InstanceOffset + group.InstanceCount; ++i) {
    const BatchInstance& instance = mBatchInstances[i];
    if (instance.Visible && (!testEach || FrustumPlanes::Intersect2NoPartial(planes_, instance.WorldBounds)))
      mDrawBatchInstanceMatrices[group.InstanceOffset + group.visibleCount++] = mBatchInstanceMatrices[i];
  }
}

void ScenePrefabRenderer::Update() {
  if (!mTransform) return;
  if (std::exchange(mTransformChanged, false)) UpdateTransform();
  const host::Camera* camera = SceneHelper::RenderCamera();
  if (!camera) return;
  FrustumPlanes::BuildSOAPlanePackets(camera->FrustumPlanes(), planes_);
  for (BatchGroup& group : mBatchGroups) {
    // The level becomes a single bit to test against the group's mask: level 2 gives 4, which a
    // mask of 5 disables and a mask of 3 does not.
    Cull(group, 1 << int(SlgGame::QualityMod::Inst().Level()));
    if (group.visibleCount == 0) continue;
    const BatchGroupData& data = scenePrefabInfo->BatchGroups.at(group.batchGroupDataIndex);
    host::Graphics::DrawInstanced(data.SharedMesh, group.subMeshIndex, data.SharedMaterials.at(group.subMeshIndex),
                                  std::span(mDrawBatchInstanceMatrices).subspan(group.InstanceOffset, group.visibleCount), nullptr,
                                  data.Layer, nullptr, {data.CastShadows, data.ReceiveShadows});
  }
}

void ScenePrefabRenderer::RemovePass() {
  // The pass leaves the camera it was added to, even if another is the main one by now. The
  // exchange makes a second call do nothing.
  if (host::Camera* camera = std::exchange(passCamera_, nullptr)) camera->RemovePass(passName_);
}

void ScenePrefabRenderer::DrawMeshInstance() {
  // Any earlier pass goes first, so this renderer has at most one registered, and none if the
  // checks below fail.
  RemovePass();
  if (!mTransform || !host::Camera::Main()) return;
  passCamera_ = host::Camera::Main();
  passName_ = Format("ScenePrefabRenderer {0}", mTransform->InstanceId());
  auto pass = std::make_shared<RecordedDraws>(passName_);
  for (const BatchGroup& group : mBatchGroups) {
    const BatchGroupData& data = scenePrefabInfo->BatchGroups.at(group.batchGroupDataIndex);
    auto first = mBatchInstanceMatrices.begin() + group.InstanceOffset;
    // The iterator pair copies the group's matrices, so later transform updates do not move what
    // the pass draws until this method is called again.
    pass->draws.push_back(
        {data.SharedMesh, data.SharedMaterials.at(group.subMeshIndex), group.subMeshIndex, {first, first + group.InstanceCount}});
  }
  passCamera_->AddPass(std::move(pass));
}

}  // namespace ECS
