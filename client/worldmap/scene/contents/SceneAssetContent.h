#pragma once
#include "worldmap/scene/data/SceneData.h"
#include "worldmap/scene/layers/Content.h"

namespace host {
class MeshRenderer;
}

namespace Velkin::BigSceneFx {

class SceneSubContent;

// One placed asset, or one quarter of a block with its parts. Its visual outlasts a release, and goes when it is freed. Take
// it from its pool.
class SceneAssetContent : public Content {
 public:
  static int AllSn;
  const int Psn = AllSn++;

  bool DontProcessHide = false;  // it stays drawn while it is hidden
  bool IsLoadFinished = false, IsSubContentsShow = false;
  bool IsResContent = false;  // it has parts
  Action<SceneAssetContent*, int32_t> OnSceneContentResLoad;
  int32_t assetContentKey = 0;

  void InitData(const SceneAssetInstance& instance, const SceneAssetInfo* assetInfo, int indexInBlock);
  void SetSceneContentResLoad(Action<SceneAssetContent*, int32_t> callback, int32_t key);
  // The first of its visual; none before that has loaded.
  host::MeshRenderer* TryGetAssetObjectMeshRenderer();

  Vec3 GetPosition() const override { return _instInfo.Pos; }
  bool IsLoaded() const override;
  void OnInit() override;
  void OnShow() override;
  void OnHide() override;
  void OnRelease() override;
  void OnRemove() override;
  void Free() override;

 private:
  void OnLoadFinish(int handle);
  void LoadParts();
  void DropParts();

  SceneAssetInstance _instInfo;
  const SceneAssetInfo* _resInfo = nullptr;  // until its visual is made
  int _idxInBlock = 0;
  int _objHandle = 0;
  Ref<host::MeshRenderer> _CacheMeshRenderer;
  std::vector<SceneSubContent*> _subContent;
  bool partsRead_ = false;
};

}  // namespace Velkin::BigSceneFx
