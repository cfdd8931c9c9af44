/*
 * Turns a loaded patch of instances into a batching group and moves it through the states of its
 * life. A finished load leads to Show, which builds matrices and materials, registers them with
 * the renderer and switches the group on. Hiding goes back one step, and entering the cache goes
 * back two, with the built data kept. A change of density drops the data and builds it again from
 * the asset. SetBatch and SetRenderingState act only from the state they expect, so Show can call
 * them in a row without asking how far it will get.
 */
#include "worldmap/view/batching/BatchingObjectRender.h"

#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "host/entities/World.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/batching/BatchRenderingSystem.h"
#include "worldmap/view/visuals/IGameObj.h"

namespace Velkin::BigSceneFx::View {

using VlkGame::D;

void BatchingObjectRender::Start() {
  _resObj.OnResLoaded = {Owner(), &IGameObj::CompleteLoadResource};
  Facade::Common::OnSceneQualityRefreshd += {this, &BatchingObjectRender::FollowDensity};
  Enable(true);
}

void BatchingObjectRender::OnLoad() {
  // The state stays None, so the visual does not count as loaded.
  if (ResName().empty()) return;
  _resObj.Name(ResName());
  _resObj.Priority = Owner()->LoadPriority();
  _resObj.Load();
}

void BatchingObjectRender::OnLoadRes() {
  // Null after a failed load and also for an asset of another type.
  _assetObj = dynamic_cast<BatchingAssetObject*>(_resObj.Object());
  if (!_assetObj) return D::Error("[BatchingObjectRender.OnLoadRes] load " + ResName() + " failed!");
  _state = EState::AssetLoaded;
  Show();
}

void BatchingObjectRender::Show() {
  // While hidden or cached, a fresh load waits in AssetLoaded, so position and flags set before
  // the first showing still count. After a refusal the state is DataCanceled, and the two calls
  // below do nothing.
  if (!_visible || _cached) return;
  if (_state == EState::AssetLoaded) ProcessBatchingData();
  SetBatch(true);
  SetRenderingState(true);
}

void BatchingObjectRender::SetVisible(bool visible) {
  // The exchange stores the new value and yields the old one, so a repeated call ends here.
  if (visible == std::exchange(_visible, visible)) return;
  if (visible) Show();
  else SetRenderingState(false);
}

void BatchingObjectRender::OnEnterCacheState() {
  _cached = true;
  // This order matters: SetBatch(false) acts only from BatchReady, which a drawn group reaches by
  // being switched off first.
  SetRenderingState(false);
  SetBatch(false);
}

void BatchingObjectRender::OnExitCacheState() {
  _cached = false;
  // A wood hidden before it was cached comes back visible.
  _visible = true;
  Show();
}

// What is drawn gives way to the new within one frame.
void BatchingObjectRender::FollowDensity() {
  // Before DataCanceled nothing has been built, and the build will read the new density itself.
  // Types other than trees and grass stay at 100 and so are never rebuilt.
  if (_state < EState::DataCanceled || density_ == DensityPercent()) return;
  DropData();
  // DropData leaves the state alone. From AssetLoaded, Show builds anew, or a hidden wood does so
  // when it is next shown.
  _state = EState::AssetLoaded;
  Show();
}

void BatchingObjectRender::ProcessBatchingData() {
  static constexpr const char* kStates[] = {"None", "AssetLoaded", "DataCanceled", "DataReady", "BatchReady", "Rendering"};
  // The state moves to DataCanceled at once, so each early return below leaves it there. Only the
  // last line makes it DataReady.
  if (EState was = std::exchange(_state, EState::DataCanceled); was != EState::AssetLoaded)
    return D::Error("[BatchingObjectRender.ProcessBatchingData] invalid state = {0}", kStates[size_t(was)]);
  density_ = DensityPercent();
  if (!_assetObj || !_assetObj->IsValid()) return D::Error("[BatchingObjectRender.ProcessBatchingData] data invalid: " + ResName());

  Vec3 anchor = _assetObj->IsWorldSpace ? Vec3(0) : Position();
  BuildMatrices(anchor);
  // The density left no instance, and an empty group is not offered to the renderer.
  if (_batchGroup.transforms.empty()) return;
  // The bounds of the whole patch serve a thinned one too: it can only be smaller.
  _batchGroup.worldBounds = {_assetObj->Bounds.center + anchor, _assetObj->Bounds.extents};
  _batchGroup.instanceCount = int32_t(_batchGroup.transforms.size());
  _batchGroup.perInstanceCulling = PerInstancingCulling;
  _batchGroup.checkOverride = CanOverride;
  _batchGroup.CanFall = CanFall;
  _batchGroup.CanFire = CanFire;
  _batchGroup.ResType = SceneResType;
  _batchGroup.maxDistanceSqr = BatchConst::MaxViewDistanceSqr;
  _batchGroup.assetLocalBounds = _assetObj->asset->LocalBounds;
  BuildBatches();
  _state = EState::DataReady;
}

uint32_t BatchingObjectRender::DensityPercent() const {
  const Scene* scene = ActiveScene();
  if (scene && SceneResType == ESceneResType::Tree) return scene->TreeDensityPercent;
  return scene && SceneResType == ESceneResType::Grass ? scene->GrassDensityPercent : 100;
}

void BatchingObjectRender::BuildMatrices(const Vec3& anchor) {
  // Needs its own exit, because a random 0 would pass the comparison below even at density 0.
  if (density_ == 0) return;
  const host::entities::World* world = NodeWorldySystem::Inst().World();
  // Without a node world a fixed seed stands in.
  host::entities::Xorshift random = world ? world->NewRandom() : host::entities::Xorshift(1);
  _batchGroup.transforms.reserve(_assetObj->Transforms.size());
  for (const InstTransformInfo& one : _assetObj->Transforms)
    if (density_ >= 100 || uint32_t(random.NextInt(100)) <= density_)
      _batchGroup.transforms.push_back(host::Compose(one.pos + anchor, host::FromEuler(one.rotation), one.scale));
}

void BatchingObjectRender::BuildBatches() {
  const BatchingAsset& asset = *_assetObj->asset;
  // With ends 1 and 2 and squared distances 900 and 160000, level 0 takes mesh 0 from 0 to 900 and
  // level 1 takes mesh 1 from 900 to 160000. Each mesh becomes a batch with all instances, and
  // only those of level 0 may fall.
  for (size_t level = 0; level < asset.LodMeshIndexOffset.size(); ++level) {
    for (int i = level ? asset.LodMeshIndexOffset[level - 1] : 0; i < asset.LodMeshIndexOffset[level]; ++i) {
      const RenderMesh& mesh = asset.Meshes[size_t(i)];
      // A copy for this visual alone, so that fading it leaves other users of the asset as they
      // are. DropData destroys it.
      host::Material* material = mesh.material->Clone();
      // SetTransparent reaches only materials that exist, so a fade begun before the build is
      // applied here.
      if (_transparent != 1) material->SetFloat(Const::ShaderPropertyID_HidePercent, 1 - _transparent);
      _batchingData.push_back({.meshData = mesh,
                               .clonedMaterial = material,
                               .worldBounds = _batchGroup.worldBounds,
                               .instanceCount = _batchGroup.instanceCount,
                               .perInstanceCulling = PerInstancingCulling,
                               .checkOverride = CanOverride,
                               .canFall = CanFall && level == 0,
                               .minDistanceSqr = level ? asset.LodDistanceSqr[level - 1] : 0,
                               .maxDistanceSqr = asset.LodDistanceSqr[level],
                               .transforms = _batchGroup.transforms});
    }
  }
}

void BatchingObjectRender::SetBatch(bool registered) {
  if (_state != (registered ? EState::DataReady : EState::BatchReady)) return;
  _state = registered ? EState::BatchReady : EState::DataReady;
  if (!registered) return Unregister();
  // The renderer may answer -1. The state moves on all the same, and Unregister passes over such
  // an id.
  _batchGroupId = BatchRenderingSystem::Inst().AddBatchingGroup(_batchGroup);
  for (const InstancingBatch& batch : _batchingData) BatchRenderingSystem::Inst().AddBatch(_batchGroupId, batch);
}

void BatchingObjectRender::Unregister() {
  // Resetting the id to 0 makes a second call harmless, as when a cached wood is destroyed.
  if (int id = std::exchange(_batchGroupId, 0); id > 0) BatchRenderingSystem::Inst().RemoveBatchingGroup(id);
}

void BatchingObjectRender::SetRenderingState(bool draw) {
  if (_state != (draw ? EState::BatchReady : EState::Rendering)) return;
  _state = draw ? EState::Rendering : EState::BatchReady;
  BatchRenderingSystem::Inst().SetBatchingGroupActive(_batchGroupId, draw);
}

void BatchingObjectRender::SetTransparent(float alpha) {
  if (std::abs(_transparent - alpha) < 0.000001f) return;
  // The shader takes the hidden share: alpha 0.25 becomes 0.75.
  _transparent = host::Clamp01(alpha);
  for (const InstancingBatch& batch : _batchingData)
    if (batch.clonedMaterial) batch.clonedMaterial->SetFloat(Const::ShaderPropertyID_HidePercent, 1 - _transparent);
}

void BatchingObjectRender::DropData() {
  // The group leaves the renderer before the materials its batches use are destroyed.
  Unregister();
  for (const InstancingBatch& batch : _batchingData) host::DestroyNow(batch.clonedMaterial);
  _batchingData.clear();
  _batchGroup.Dispose();
}

void BatchingObjectRender::OnDestroy(bool isReload) {
  DropData();
  _transparent = 1;
  PerInstancingCulling = true;
  CanOverride = CanFall = CanFire = false;
  _assetObj = nullptr;
  _resObj.Destroy();
  _state = EState::None;
  // A reload keeps name, position, type and visibility for the load that follows. Otherwise the
  // visual goes back to its defaults, so that its next user finds nothing of this one.
  if (isReload) return;
  _cached = false;
  _visible = true;
  SceneResType = ESceneResType::Default;
  Name("");
  ResName("");
  Position(Vec3(0));
}

}  // namespace Velkin::BigSceneFx::View
