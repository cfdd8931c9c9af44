#pragma once
// Keeps a root for each castle that is shown, and opens the player's own into the home base. Main thread only.
#include <unordered_map>
#include <vector>

#include "engine/core/VlkModule.h"
#include "host/base/Action.h"
#include "worldmap/objects/home/eCollapsibleState.h"

namespace SlgGame::Collapsiable {

class CollapsibleModel;
class CollapsibleRoot;
class CollapsibleStateMachine;

class CollapsibleMod : public VlkGame::VlkModule {
 public:
  static CollapsibleMod& Inst();

  // The hot-update half fills these.
  Action<int64_t, eCollapsibleState, eCollapsibleState> OnCollapsibleStateChanged;  // castle, now, before
  Action<CollapsibleRoot*> OnRefreshDataVersion, OnRequestChildData;
  Action<CollapsibleModel*> OnModelLoaded, OnModelUnload;  // not those of the main node
  Action<> OnCentralObjectChanged;
  Func<bool, CollapsibleRoot*> OnCheckCanExpand;

  // Those who wait for the way out of the home; the hot-update half says when it is over.
  Action<> ExitHomeCallBack;
  void InvokeExitHomeCallBack();

  CollapsibleRoot* GetCollapsibleRoot(int64_t objId);                      // makes it where there is none
  CollapsibleRoot* ChangeCollapsibleRootID(int64_t oldId, int64_t newId);  // none where nothing changes
  bool CanExpand(const CollapsibleRoot* root) const;
  void AllocStateMachine(CollapsibleRoot* root, eCollapsibleState initState);

  bool IsCentralObject(int64_t objId) const;
  bool IsNearestCentralObject(int64_t objId) const { return !_centralRoots.empty() && _centralRoots[0] == objId; }
  const std::vector<int64_t>& GetCentralObjectList() const { return _centralRoots; }
  void ClearCentralInfo();

  void Start() override;
  void Update() override;
  void Dispose() override;
  void Clear(int mode) override;
  bool NeedUpdate() const override { return true; }

 private:
  friend class CollapsibleRoot;
  void Release(int64_t objId, CollapsibleRoot* root);
  void ReleaseStateMachine(CollapsibleRoot* root);

  CollapsibleRoot* Find(int64_t objId) const;
  void AddCentralRoot(int64_t objId);
  void RemoveCentralRoot(int64_t objId);
  void OnCentralRaycastResult(int32_t layerId, int64_t objId, bool hit);
  void RelayStateChange(CollapsibleRoot* root, eCollapsibleState previous);
  void EnterHomeScene(bool first);
  void ExitHomeScene();
  void ExitHomeSceneEx(Func<void> callback);
  void AimOwnCastle(eCollapsibleState state, const char* error);

  std::unordered_map<int64_t, CollapsibleRoot*> _rootMap;
  std::vector<CollapsibleStateMachine*> _activeStateMachines;
  std::vector<CollapsibleStateMachine*> walk_;  // those of this frame; one that is released meanwhile is struck out
  std::vector<int64_t> _centralRoots;           // the nearest first
};

}  // namespace SlgGame::Collapsiable
