/*
 * Passes requests for batching groups on to the renderer that lives as a system in the node world.
 * Initialize looks the renderer up and Dispose lets go of it; between the two, each request goes
 * straight through. The groups are held by the renderer, while this class keeps just the pointer,
 * which the forwarding methods check first, so a call outside that span does nothing.
 */
#include "worldmap/view/batching/BatchRenderingSystem.h"

#include "host/base/Format.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"
#include "worldmap/view/batching/SBatchingGroupRender.h"
#include "worldmap/view/batching/SSimpleRender.h"

namespace Velkin::BigSceneFx {

BatchRenderingSystem& BatchRenderingSystem::Inst() {
  // Created on first use and never deleted, so its destructor does not run at program exit.
  static auto* inst = new BatchRenderingSystem;
  return *inst;
}

void BatchRenderingSystem::Initialize(class Scene* scene, const SceneInitParam& para) {
  SystemBase::Initialize(scene, para);
  // A second call without a Dispose in between keeps the renderer already found.
  if (_batchingInterface) return;
  host::entities::World* world = NodeWorldySystem::Inst().World();
  _batchingInterface = world ? world->GetExistingSystem<SBatchingGroupRender>() : nullptr;
  if (!_batchingInterface) throw std::runtime_error("[BatchRenderingSystem.Initialize] get batching interface failed!");
  // An OnEnable that came before the lookup had no renderer to switch, so the current state is
  // handed over here.
  _batchingInterface->Enable(Enable());
}

void BatchRenderingSystem::Clear() {
  if (_batchingInterface) _batchingInterface->Clear();
}

void BatchRenderingSystem::Dispose() {
  SystemBase::Dispose();
  if (host::entities::World* world = NodeWorldySystem::Inst().World())
    if (auto* treeEffects = world->GetExistingSystem<SSimpleRender>()) treeEffects->Clear();
  // With the pointer empty, the next Initialize looks the renderer up afresh.
  _batchingInterface = nullptr;
}

void BatchRenderingSystem::OnEnable() {
  if (_batchingInterface) _batchingInterface->Enable(true);
}

void BatchRenderingSystem::OnDisable() {
  if (_batchingInterface) _batchingInterface->Enable(false);
}

int BatchRenderingSystem::AddBatchingGroup(const InstancingBatchGroup& data) {
  return _batchingInterface ? _batchingInterface->AddBatchingGroup(data) : -1;
}

int BatchRenderingSystem::AddBatch(int groupId, const InstancingBatch& batch) {
  return _batchingInterface ? _batchingInterface->AddBatch(groupId, batch) : -1;
}

void BatchRenderingSystem::SetBatchingGroupActive(int id, bool active) {
  if (_batchingInterface) _batchingInterface->SetBatchingGroupActive(id, active);
}

void BatchRenderingSystem::RemoveBatchingGroup(int id) {
  if (_batchingInterface) _batchingInterface->RemoveBatchingGroup(id);
}

std::string BatchRenderingSystem::GetDebugString() const {
  if (!_batchingInterface) return "Null";
  return Format("Enable={0}, {1}, {2}, GrassDensityPercent={3}, TreeDensityPercent={4}", Enable(), _batchingInterface->Enable(),
                _batchingInterface->GetDebugString(), _scene->GrassDensityPercent, _scene->TreeDensityPercent);
}

}  // namespace Velkin::BigSceneFx
