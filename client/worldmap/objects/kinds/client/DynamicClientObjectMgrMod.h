#pragma once
#include <memory>

#include "worldmap/objects/MapComponent.h"

namespace SlgGame {

class MapAssistMarkMgr;
class MapSpace;
class MapSpaceMgr;

// Runs the managers of the marks and of the tasks' spaces.
class DynamicClientObjectMgrMod : public MapComponent {
 public:
  static DynamicClientObjectMgrMod& Inst();

  void Start() override;
  void Dispose() override;
  void OnEnterBigSceneFirst() override { InitializeData(); }
  void OnExitBigScene() override { ClearData(); }
  void OnLodChanged(int lod) override;
  void InitializeData();
  void ClearData();

  MapSpace* GetMapSpaceOfTask(int64_t taskId) const;  // none without a map
  MapAssistMarkMgr* MarkMgr() const { return _mapAssistMarkMgr.get(); }

 private:
  DynamicClientObjectMgrMod();
  ~DynamicClientObjectMgrMod() override;

  bool _isInitialized = false;
  std::unique_ptr<MapAssistMarkMgr> _mapAssistMarkMgr;
  std::unique_ptr<MapSpaceMgr> _mapSpaceMgr;
};

}  // namespace SlgGame
