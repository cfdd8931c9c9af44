/*
 * Sets a layer up from its profile and turns culling and raycast results into calls on the layer's
 * contents. OnBuild stores the owner layer that later calls rely on, so it has to run before
 * results arrive. A result comes in either for the owner itself or, with a layer id, for another
 * layer, whose handler HandlerOf looks up. OnDispose drops the owner and the culling tables.
 */
#include "worldmap/scene/layers/LayerLogicHandler.h"

#include "engine/core/D.h"
#include "worldmap/scene/events/SceneEvents.h"
#include "worldmap/scene/layers/ContentSystem.h"
#include "worldmap/scene/layers/LayerSystem.h"

namespace Velkin::BigSceneFx {

using VlkGame::D;

const LayerProfiles::LayerInfo* LayerLogicHandler::GetLayerConfig(const Layer* layer) {
  // The walk starts at the layer itself, so its own entry wins over a parent's. A null layer or
  // unset profiles end it at once with null.
  for (; layer && LayerProfiles::Inst; layer = layer->ParentLayer)
    if (auto* config = LayerProfiles::Inst->GetConfig(layer->Name)) return config;
  return nullptr;
}

void LayerLogicHandler::OnBuild(Layer* layer, const SceneInitParam&) {
  _ownerLayer = layer;
  const LayerProfiles::LayerInfo* config = GetLayerConfig(layer);
  // The owner is set by now, so a layer without a profile can still take results, but it keeps its
  // default load settings and gets no queue here.
  if (!config) return D::Error("InitLayerConfig not found layer: {0}", layer->Name);
  layer->DefaultLoadPriority = config->loadPriority;
  layer->DefaultReleaseMode = config->releaseMode;
  layer->DefaultDelayReleaseTime = config->delayReleaseTime;
  if (!config->needCreateContentQueue) return;
  // A layer that inherits its profile still gets a queue of its own; only the settings are shared
  // with the parent.
  int index = ContentSystem::Inst().CreateQueue(int(config->loadPriority), Layer::kContentCapacity);
  layer->ContentQueueIndex(index);
  if (index >= 0) ContentSystem::Inst().SetQueueContentSortType(index, config->sortType);
}

void LayerLogicHandler::OnDispose() {
  _cullingRadiusPerLayer = {};
  _enableViewPerLayer = {};
  _ownerLayer = nullptr;
}

void LayerLogicHandler::InitCullingConfig() {
  auto layers = size_t(LayerSystem::Inst().LayerCount());
  _maxCullingRadius = _ownerLayer->MaxCullingRadius;
  // Both tables get a slot for each layer that exists now, so the children must be made before
  // this call. Slots start with the owner's values and direct children replace them: with an owner
  // radius of 3, a child without one and a child with 8 end up as 3 and 8, and the maximum becomes
  // 8.
  _cullingRadiusPerLayer.assign(layers, _maxCullingRadius);
  _enableViewPerLayer.assign(layers, _ownerLayer->EnableView());
  for (const Layer* child : _ownerLayer->ChildLayers()) {
    _enableViewPerLayer[size_t(child->ID)] = child->EnableView();
    if (child->MaxCullingRadius <= 0) continue;
    _cullingRadiusPerLayer[size_t(child->ID)] = child->MaxCullingRadius;
    _maxCullingRadius = std::max(_maxCullingRadius, child->MaxCullingRadius);
  }
}

bool LayerLogicHandler::ProcessCullingResult(int64_t key, bool visible) {
  Content* content = _ownerLayer->GetContentByKey(key);
  // A missing content is made only on coming into view; one that goes out of view unseen isn't
  // worth making.
  if (!content && visible) {
    content = LazyCreateContent(key);
    if (content) _ownerLayer->AddContent(content, key);
  }
  if (content && visible) content->OnVisible();
  else if (content) content->OnInvisible();
  else if (PrintErrorWhenContentNotFound)
    D::Error("[LayerLogicHandler.ProcessCullingResult] not get content, entityId={0} visible={1}", key, visible);
  return visible;
}

void LayerLogicHandler::ProcessRaycastHitResult(int32_t key, bool hit) {
  Content* content = _ownerLayer->GetContentByKey(key);
  if (!content) return;
  // Only a content that wants updates has its per-frame update switched by the hit.
  if (content->NeedUpdate()) content->UpdatePerframe = hit;
  auto* event = SlgGame::CenteralRaycastHitChangedEvent::Get();
  event->IsHit = hit;
  content->OnEvent(*event);
  // The event goes back right after the call, so a content must not keep a pointer to it.
  event->Release();
}

LayerLogicHandler* LayerLogicHandler::HandlerOf(int layerId, const char* operation) {
  Layer* layer = _ownerLayer && _ownerLayer->ID == layerId ? _ownerLayer : LayerSystem::Inst().GetLayer(layerId);
  if (!layer) D::Error("{0} not found layer:layerId={1}", operation, layerId);
  // An unknown layer is logged, while one that isn't built yet gives null without a message.
  return layer && layer->IsBuilt() ? layer->LogicHandler() : nullptr;
}

bool LayerLogicHandler::DefaultCullingResultChangedHandler(int layerId, int32_t key, bool visible) {
  LayerLogicHandler* handler = HandlerOf(layerId, "DefaultCullingResultChangedHandler");
  return handler ? handler->ProcessCullingResult(key, visible) : visible;
}

void LayerLogicHandler::DefaultRaycastResultChangedHandler(int layerId, int32_t key, bool hit) {
  if (LayerLogicHandler* handler = HandlerOf(layerId, "DefaultRaycastResultChangedHandler"))
    handler->ProcessRaycastHitResult(key, hit);
}

}  // namespace Velkin::BigSceneFx
