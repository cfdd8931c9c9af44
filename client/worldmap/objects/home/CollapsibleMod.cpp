/*
 * Keeps a map from object id to root, and gives a state machine only to the root that CanExpand
 * allows, that of the player's own castle. Raycast results and the home scene hooks meet in
 * OnCentralRaycastResult and AimOwnCastle; Update then moves the machines on each frame, and
 * RelayStateChange passes their changes on under the object's id. Roots and machines come from
 * pools, so a released one has to leave the lists here before its pool gets it back.
 */
#include "worldmap/objects/home/CollapsibleMod.h"

#include "engine/core/ClearMode.h"
#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "util/ListExt.h"
#include "worldmap/objects/home/CollapsibleHelper.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/home/CollapsibleStateMachine.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/pools/ObjectPool.h"

namespace SlgGame::Collapsiable {

using Velkin::BigSceneFx::BigSceneUtils;
using MapHooks = Velkin::BigSceneFx::Facade::Common;
using Roots = Velkin::BigSceneFx::ObjectPool<CollapsibleRoot>;
using Machines = Velkin::BigSceneFx::ObjectPool<CollapsibleStateMachine>;

CollapsibleMod& CollapsibleMod::Inst() {
  static auto* inst = new CollapsibleMod;
  return *inst;
}

void CollapsibleMod::Start() {
  MapHooks::EnterHomeScene += {this, &CollapsibleMod::EnterHomeScene};
  MapHooks::ExitHomeScene += {this, &CollapsibleMod::ExitHomeScene};
  MapHooks::ExitHomeSceneEx += {this, &CollapsibleMod::ExitHomeSceneEx};
}

void CollapsibleMod::Dispose() {
  _activeStateMachines.clear();
  walk_.clear();
  _rootMap.clear();
  _centralRoots.clear();
  Clear(ClearMode::ForLogin);
  MapHooks::EnterHomeScene -= {this, &CollapsibleMod::EnterHomeScene};
  MapHooks::ExitHomeScene -= {this, &CollapsibleMod::ExitHomeScene};
  MapHooks::ExitHomeSceneEx -= {this, &CollapsibleMod::ExitHomeSceneEx};
}

// Nobody who waited in one world is called in the next, and no lock of a guide that ended with it holds the home shut.
void CollapsibleMod::Clear(int mode) {
  if (mode != ClearMode::ForLogin) return;
  ExitHomeCallBack = nullptr;
  CollapsibleStateController::Locked = false;
}

void CollapsibleMod::Update() {
  // Updating a machine may allocate or release others, so the loop runs over a copy. One that is
  // added meanwhile has its first turn in the next frame.
  walk_ = _activeStateMachines;
  for (size_t i = 0; i < walk_.size(); ++i)
    if (CollapsibleStateMachine* machine = walk_[i]; machine && machine->AimState != eCollapsibleState::None)
      CollapsibleStateController::UpdateStateMachine(machine, host::Clock::DeltaTime());
}

CollapsibleRoot* CollapsibleMod::Find(int64_t objId) const {
  auto found = _rootMap.find(objId);
  return found == _rootMap.end() ? nullptr : found->second;
}

CollapsibleRoot* CollapsibleMod::GetCollapsibleRoot(int64_t objId) {
  CollapsibleRoot* root = Find(objId);
  if (root) return root;
  // One that waited under an object which has been destroyed since is of no more use.
  do root = Roots::Inst().CreateObject();
  while (!root->GetGameObject());
  root->ObjId = objId;
  // Entered in the map before a machine is allocated, so that a lookup of this id from there finds
  // this root and doesn't make a second one.
  _rootMap[objId] = root;
  // The id may have become central before it had a root: a hit is kept in _centralRoots even when
  // Find gives nothing.
  root->IsCentral = IsCentralObject(objId);
  if (CanExpand(root)) AllocStateMachine(root, CollapsibleHelper::StateAfterAllocFSM);
  return root;
}

CollapsibleRoot* CollapsibleMod::ChangeCollapsibleRootID(int64_t oldId, int64_t newId) {
  CollapsibleRoot* root = Find(oldId);
  if (!root || oldId == newId) return root;
  // emplace refuses an id that is taken and leaves both roots under their old ids; nothing else
  // has been touched by then.
  if (!_rootMap.emplace(newId, root).second) {
    VlkGame::D::Error("[CollapsibleMod.ChangeCollapsibleRootID] {0} can't become {1}, which has a root", oldId, newId);
    return nullptr;
  }
  _rootMap.erase(oldId);
  // Replaced in place to keep the order: with 5 and 7 central, changing 5 to 9 leaves 9 and 7, and
  // 9 is still the nearest.
  std::ranges::replace(_centralRoots, oldId, newId);
  root->ObjId = newId;
  root->IsCentral = IsCentralObject(newId);
  return root;
}

bool CollapsibleMod::CanExpand(const CollapsibleRoot* root) const {
  const auto& player = PlayerBaseDataMain::Inst();
  // While the watched server is also the destination, nothing opens, not even a root that has the
  // own castle's id.
  if (player.InWatchServer() && player.DestServerId == player.WatchServerID()) return false;
  return MapCastle::MyCastle && root->ObjId == MapCastle::MyCastle->id;
}

void CollapsibleMod::AllocStateMachine(CollapsibleRoot* root, eCollapsibleState initState) {
  CollapsibleStateMachine* machine = Machines::Inst().CreateObject();
  machine->OnCreate();
  // Hooked up and listed before the root gets it, so that a change raised while the initial state
  // is set is relayed too.
  machine->OnCollapsibleStateChanged += {this, &CollapsibleMod::RelayStateChange};
  _activeStateMachines.push_back(machine);
  root->SetStateMachine(machine, initState);
}

void CollapsibleMod::ReleaseStateMachine(CollapsibleRoot* root) {
  // The root lets go first and gives null if it had no machine, so a second call does nothing.
  CollapsibleStateMachine* machine = root->ReleaseStateMachine();
  if (!machine) return;
  machine->OnCollapsibleStateChanged -= {this, &CollapsibleMod::RelayStateChange};
  ListExt::RemoveBySwap(_activeStateMachines, machine);
  // Overwritten with null and not erased, because Update may be in the middle of this list and
  // goes by index.
  std::ranges::replace(walk_, machine, nullptr);
  Machines::Inst().Release(machine);
}

void CollapsibleMod::Release(int64_t objId, CollapsibleRoot* root) {
  RemoveCentralRoot(objId);
  ReleaseStateMachine(root);
  // The id may belong to another root by now, whose entry must stay.
  if (Find(objId) == root) _rootMap.erase(objId);
  Roots::Inst().Release(root);
}

bool CollapsibleMod::IsCentralObject(int64_t objId) const { return std::ranges::count(_centralRoots, objId); }

void CollapsibleMod::ClearCentralInfo() {
  for (size_t i = 0; i < _centralRoots.size(); ++i) GetCollapsibleRoot(_centralRoots[i])->IsCentral = false;
  _centralRoots.clear();
}

void CollapsibleMod::AddCentralRoot(int64_t objId) {
  // A repeated hit neither moves the id in the list nor raises the event again.
  if (IsCentralObject(objId)) return;
  _centralRoots.push_back(objId);
  OnCentralObjectChanged();
}

void CollapsibleMod::RemoveCentralRoot(int64_t objId) {
  if (!std::erase(_centralRoots, objId)) return;
  // The view distance goes back only with the last central object; while another remains, the
  // closer limit stays.
  if (_centralRoots.empty()) BigSceneUtils::SetMinViewDist(CollapsibleHelper::GetMinmumDist(false));
  OnCentralObjectChanged();
}

void CollapsibleMod::OnCentralRaycastResult(int32_t, int64_t objId, bool hit) {
  hit ? AddCentralRoot(objId) : RemoveCentralRoot(objId);
  CollapsibleRoot* root = Find(objId);
  // No root is made for a hit. GetCollapsibleRoot reads the list when it makes one later.
  if (!root) return;
  root->IsCentral = hit;
  // Being central isn't enough: a hit on somebody else's castle marks its root, but leaves it
  // without a machine.
  if (!CanExpand(root)) return ReleaseStateMachine(root);
  if (!root->StateMachine) AllocStateMachine(root, eCollapsibleState::Collapsed);
  BigSceneUtils::SetMinViewDist(CollapsibleHelper::GetMinmumDist(true));
}

void CollapsibleMod::RelayStateChange(CollapsibleRoot* root, eCollapsibleState previous) {
  OnCollapsibleStateChanged(root->ObjId, root->CurrentState(), previous);
}

void CollapsibleMod::AimOwnCastle(eCollapsibleState state, const char* error) {
  if (!MapCastle::MyCastle) return;
  if (CollapsibleRoot* root = Find(MapCastle::MyCastle->id))
    CollapsibleStateController::StateMachineToState(root->StateMachine, state);
  else VlkGame::D::Error(error);
}

void CollapsibleMod::EnterHomeScene(bool first) {
  // On the first entry the own castle counts as hit, which gives its root a machine before
  // AimOwnCastle needs one. A missing root isn't made here, so AimOwnCastle still reports it.
  if (first && MapCastle::MyCastle) OnCentralRaycastResult(0, MapCastle::MyCastle->id, true);
  AimOwnCastle(eCollapsibleState::Expanded, "EnterHomeScene Find Root Error");
}

void CollapsibleMod::ExitHomeScene() { AimOwnCastle(eCollapsibleState::Collapsed, "ExitHomeScene Find Root Error"); }

void CollapsibleMod::ExitHomeSceneEx(Func<void> callback) {
  // Unless the player is already out, the callback waits for InvokeExitHomeCallBack. It is taken
  // out before it is added, so one that is passed twice runs once.
  if (GameState::HomeState() != EHomeState::OutHome) {
    ExitHomeScene();
    (ExitHomeCallBack -= callback) += callback;
  } else if (callback) {
    callback();
  }
}

// Emptied before the call, so that a callback which registers a new one doesn't lose it.
void CollapsibleMod::InvokeExitHomeCallBack() { std::exchange(ExitHomeCallBack, nullptr)(); }

}  // namespace SlgGame::Collapsiable
