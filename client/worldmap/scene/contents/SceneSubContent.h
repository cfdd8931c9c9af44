#pragma once
#include "host/objects/Transform.h"
#include "worldmap/scene/data/ResInfoCarrier.h"
#include "worldmap/scene/data/SceneData.h"
#include "worldmap/scene/layers/Content.h"

namespace Velkin::BigSceneFx {

// Holds one loaded part, and keeps it while it waits in NamedObjectPool<SubContentRes> under the part's name.
class SubContentRes : public host::Tracked {
 public:
  bool IsResLoaded = false;
  bool IsFree() const { return isFree; }
  void IsFree(bool free) { isFree = free; }
  std::string ResName() const;  // of the loaded object; empty without one

  // Shows it below `parent`, at once where it is loaded already.
  void Init(const SceneAssetInstance& instance, const SceneSubAssetInfo& record, host::Transform* parent);
  void OnShow();
  void OnHide();
  // Back to the pool.
  void Free(bool removeFromParent);
  void Dispose(bool force = true);

 private:
  void OnLoadFinished(int handle);
  void Place();

  int _objHandle = 0;
  std::string _resName;
  SceneSubAssetInfo _resData;
  Ref<host::Transform> _parent, _resTransform;
  bool isFree = false, _disposed = false;
};

// One part of a block. It shows only once the game's additional content is there.
class SceneSubContent : public Content {
 public:
  void InitData(const SceneAssetInstance& instance, SceneSubAssetInfo record, host::Transform* parent);
  void ReleaseRes();

  void OnInit() override;
  void OnShow() override;
  void OnHide() override;
  void OnRelease() override;
  void OnRemove() override;
  void Free() override;

 private:
  void OnDisposed() {
    OnRemove();
    Free();
  }
  void WaitForDownload(bool wait);
  void ShowRes();

  SceneAssetInstance _instInfo;
  SceneSubAssetInfo _resData;
  Ref<host::Transform> _parent;
  SubContentRes* _res = nullptr;
  bool _waits = false;
};

}  // namespace Velkin::BigSceneFx
