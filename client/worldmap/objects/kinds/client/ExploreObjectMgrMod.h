#pragma once
#include "worldmap/objects/MapComponent.h"
#include "worldmap/objects/display/layers/ClientObjBase.h"

namespace SlgGame {

// Knows from how far the icons of explored things show. This map has no such objects.
class ExploreObjectMgrMod : public MapComponent {
 public:
  static ExploreObjectMgrMod& Inst();

  void Start() override;
  void Dispose() override;
  void OnEnterBigSceneFirst() override;
  void OnExitBigScene() override { ClearData(); }
  void InitializeData() { _isInitialized = true; }
  void ClearData() { _isInitialized = false; }

  float ExploreIconViewDist();  // -1 before the first map
  ClientObjBase* GetObject(int64_t id) const { return nullptr; }
  ClientObjBase* GetObject(int32_t type, int64_t id) const { return nullptr; }

 private:
  void OnSceneQualityRefreshd() { _exploreIconViewDist = -1; }

  bool _isInitialized = false;
  float _exploreIconViewDist = -1;
};

}  // namespace SlgGame
