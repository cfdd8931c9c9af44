/*
 * Drives two managers as a pair through one life cycle. Start creates them, InitializeData and
 * ClearData load and empty them under one shared flag, and Dispose takes them away. Calls that
 * come before Start or after Dispose find no managers and do nothing.
 */
#include "worldmap/objects/kinds/client/DynamicClientObjectMgrMod.h"

#include "worldmap/objects/kinds/client/MapAssistMark.h"
#include "worldmap/objects/kinds/client/MapSpace.h"

namespace SlgGame {

DynamicClientObjectMgrMod::DynamicClientObjectMgrMod() = default;
// Defined here because the unique_ptr members need the full manager types, which the header only
// declares.
DynamicClientObjectMgrMod::~DynamicClientObjectMgrMod() = default;

DynamicClientObjectMgrMod& DynamicClientObjectMgrMod::Inst() {
  static auto* inst = new DynamicClientObjectMgrMod;
  return *inst;
}

void DynamicClientObjectMgrMod::Start() {
  (_mapAssistMarkMgr = std::make_unique<MapAssistMarkMgr>())->Start();
  (_mapSpaceMgr = std::make_unique<MapSpaceMgr>())->Start();
}

void DynamicClientObjectMgrMod::Dispose() {
  _isInitialized = false;
  // The member is already null while Dispose runs, so MarkMgr gives null to whatever asks during
  // it.
  if (auto marks = std::move(_mapAssistMarkMgr)) marks->Dispose();
  if (auto spaces = std::move(_mapSpaceMgr)) spaces->Dispose();
}

void DynamicClientObjectMgrMod::InitializeData() {
  // The manager is tested first, so a call before Start leaves the flag unset and a later one can
  // still load.
  if (_mapSpaceMgr && !std::exchange(_isInitialized, true)) {
    _mapAssistMarkMgr->LoadData();
    _mapSpaceMgr->LoadData();
  }
}

void DynamicClientObjectMgrMod::ClearData() {
  if (std::exchange(_isInitialized, false)) {
    _mapAssistMarkMgr->Clear();
    _mapSpaceMgr->Clear();
  }
}

void DynamicClientObjectMgrMod::OnLodChanged(int lod) {
  if (_mapSpaceMgr) {
    _mapAssistMarkMgr->OnLodChanged(lod);
    _mapSpaceMgr->OnLodChanged(lod);
  }
}

MapSpace* DynamicClientObjectMgrMod::GetMapSpaceOfTask(int64_t taskId) const {
  // The flag is only set while the managers exist, so it also guards the pointer.
  return _isInitialized ? _mapSpaceMgr->GetObject(taskId) : nullptr;
}

}  // namespace SlgGame
