#pragma once
#include "worldmap/view/batching/BatchingAsset.h"
#include "worldmap/view/batching/IBatchRenderingInterface.h"
#include "worldmap/view/batching/StoredRender.h"
#include "worldmap/view/visuals/ResourceCopy.h"

namespace Velkin::BigSceneFx::View {

// Shows a BatchingAssetObject as one batching group. Of its placement only the position counts, and that only until it is built.
class BatchingObjectRender : public StoredRender {
  DESCRIBE_AS("Velkin.BigSceneFx.View.BatchingObjectRender", BatchingObjectRender, StoredRender)

 public:
  enum class EState : int32_t {
    None,
    AssetLoaded,
    DataCanceled,  // nothing to show, until the next load
    DataReady,     // matrices and materials are made
    BatchReady,    // the renderer has them
    Rendering,
  };
  EState State() const { return _state; }

  // Read when the data is built: once, and again after a change of the density. A destroy or a reload resets the flags.
  bool PerInstancingCulling = true, CanOverride = false, CanFall = false, CanFire = false;
  ESceneResType SceneResType = ESceneResType::Default;  // trees and grass are thinned by the scene's densities
  void SetCanOverride(bool can) override { CanOverride = can; }
  void SetCanFall(bool can) override { CanFall = can; }
  void SetCanFire(bool can) override { CanFire = can; }
  void SetResType(int resType) override { SceneResType = ESceneResType(resType); }

  void SetVisible(bool visible);
  bool Visible() const override { return _visible; }
  void Visible(bool visible) override { SetVisible(visible); }
  bool RenderVisible() const override { return _visible; }
  void RenderVisible(bool visible) override { SetVisible(visible); }
  bool IsLoaded() const override { return _state != EState::None; }
  IBindingPoint* GetBindingPoint(const std::string&) override { return nullptr; }
  void SetTransparent(float alpha) override;
  void SetOpaque() override { SetTransparent(1); }

  // The steps from state to state.
  void ProcessBatchingData();
  void SetBatch(bool registered);
  void SetRenderingState(bool draw);

  void Start() override;
  void OnLoad() override;
  void OnLoadRes() override;
  void OnDestroy(bool isReload) override;
  void OnEnterCacheState() override;
  void OnExitCacheState() override;

 private:
  void Show();
  void Unregister();
  void DropData();
  void FollowDensity();
  uint32_t DensityPercent() const;
  void BuildMatrices(const Vec3& anchor);
  void BuildBatches();

  Resources::Copy::ObjectResource _resObj;
  Ref<BatchingAssetObject> _assetObj;
  InstancingBatchGroup _batchGroup;
  std::vector<InstancingBatch> _batchingData;
  uint32_t density_ = 100;  // with which the data was built
  int _batchGroupId = 0;
  EState _state = EState::None;
  float _transparent = 1;
  bool _visible = true, _cached = false;
};

}  // namespace Velkin::BigSceneFx::View
