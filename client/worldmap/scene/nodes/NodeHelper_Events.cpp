/*
 * Passes on what happens to a node to the code behind its layer and object. Visibility goes to the
 * layer's handler, ray hits to the facade, and nearness first to one of two actions, then to the
 * contents of both nodes.
 */
#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "worldmap/scene/events/SceneEvents.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace Velkin::BigSceneFx {
namespace {

Layer* LayerOf(int32_t layerId, const char* operation) {
  Layer* layer = LayerSystem::Inst().GetLayer(layerId);
  if (!layer) VlkGame::D::Error("[NodeHelper.{0}] layer is null: {1}", operation, layerId);
  return layer;
}

// A null layer is passed over silently, because LayerOf has logged it.
void TellHandler(Layer* layer, int64_t objId, bool visible) {
  if (!layer) return;
  if (layer->LogicHandler() && layer->IsBuilt()) layer->LogicHandler()->ProcessCullingResult(objId, visible);
  else layer->ComplainOnce("handler that was built");
}

// A missing layer or content is no error here. The event is released right after OnEvent, so a
// receiver should copy what it wants to keep.
template <class Event, class Fill>
void TellContent(int32_t layerId, int64_t objId, Fill fill) {
  Layer* layer = LayerSystem::Inst().GetLayer(layerId);
  Content* content = layer ? layer->GetContentByKey(objId) : nullptr;
  if (!content) return;
  Event* event = Event::Get();
  fill(*event);
  content->OnEvent(*event);
  event->Release();
}

}  // namespace

Action<int32_t, int64_t, int32_t, int64_t> NodeHelper::OnNearTargetAction, NodeHelper::OnFarTargetAction;

void NodeHelper::OnNodeVisible(int32_t layerId, int64_t objId) { TellHandler(LayerOf(layerId, "OnNodeVisible"), objId, true); }

void NodeHelper::OnNodeInVisible(int32_t layerId, int64_t objId) { TellHandler(LayerOf(layerId, "OnNodeInVisible"), objId, false); }

void NodeHelper::OnNodeCentralRaycastHit(int32_t layerId, int64_t objId, bool isHit) {
  if (LayerOf(layerId, "OnNodeCentralRaycastHit")) Facade::Common::OnCentralRaycastHit(layerId, objId, isHit);
}

void NodeHelper::OnNodeNearTarget(int32_t watcherLayer, int64_t watcherObjId, int32_t targetLayer, int64_t targetObjId,
                                  bool isNear) {
  (isNear ? OnNearTargetAction : OnFarTargetAction)(watcherLayer, watcherObjId, targetLayer, targetObjId);
  TellContent<SlgGame::NearTargetEvent>(watcherLayer, watcherObjId, [&](auto& event) {
    event.TargetLayerId = targetLayer;
    event.TargetObjId = targetObjId;
    event.IsNear = isNear;
  });
  // Looked up only after the watcher's side was told, so a target content that is gone by then is
  // skipped. With watcher 5 and target 9, content 9 reads WatcherObjId 5.
  TellContent<SlgGame::BeingWatchedEvent>(targetLayer, targetObjId, [&](auto& event) {
    event.WatcherLayerId = watcherLayer;
    event.WatcherObjId = watcherObjId;
    event.IsNear = isNear;
  });
}

}  // namespace Velkin::BigSceneFx
