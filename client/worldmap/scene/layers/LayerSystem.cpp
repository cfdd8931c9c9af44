/*
 * Owns the layers of the loaded map, finds them by id, name or map object type, and drives them
 * each frame through the root. A layer's id is its index in _layerList and both maps store that
 * id, so layers are only appended until Dispose empties the list. Initialize comes first, as it
 * makes the root, which later layers without a parent hang from. Disposed layers are kept aside
 * until the next Update.
 */
#include "worldmap/scene/layers/LayerSystem.h"

#include "engine/core/D.h"
#include "host/base/Guarded.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/layers/ContentSystem.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace Velkin::BigSceneFx {

using VlkGame::D;

LayerSystem& LayerSystem::Inst() {
  // Never deleted, so no destructor runs at exit when other statics may be gone.
  static LayerSystem* system = new LayerSystem;
  return *system;
}

void LayerSystem::Initialize(class Scene* scene, const SceneInitParam& para) {
  SystemBase::Initialize(scene, para);
  // Follows the base call because Add refuses while _initialized is unset. No root exists yet, so
  // this layer gets id 0 and no parent.
  CreateLayer("LayerRoot");
}

void LayerSystem::Dispose() {
  // Goes by index and reads the size anew each time, so the loop stays valid if a Dispose hook
  // changes the list.
  for (size_t i = 0; i < _layerList.size(); ++i) host::Guarded([&] { _layerList[i]->Dispose(); });
  // What a later one's contents have brought to an earlier one.
  for (size_t i = 0; i < _layerList.size(); ++i) _layerList[i]->ClearContent();
  // The live list is empty from here on, so Root and GetLayer answer null although the objects
  // still exist.
  disposed_ = std::exchange(_layerList, {});
  _layerMap.clear();
  _objTypeDic.clear();
  SystemBase::Dispose();
}

void LayerSystem::Update() {
  disposed_.clear();
  if (Layer* root = Root()) root->RunUpdate();
}

void LayerSystem::LateUpdate() {
  if (Layer* root = Root()) root->RunLateUpdate();
}

Layer* LayerSystem::Add(const char* operation, const std::string& name, Handler handler, Layer* parent) {
  // It would become the root of the next map.
  if (!_initialized) return D::Error("[LayerSystem.{0}] no map is loaded : {1}", operation, name), nullptr;
  if (_layerMap.contains(name)) return D::Error("[LayerSystem.{0}] layer name exist : {1}", operation, name), nullptr;
  // The limit keeps ids within 0 to 63, one bit each in the mask of SetLayerVisibleByMask.
  if (LayerCount() >= MAX_LAYER) return D::Error("[LayerSystem.{0}] layer num beyond limit: {1}", operation, MAX_LAYER), nullptr;
  // The id is the count before the append below, which makes it the layer's index.
  auto layer = std::make_unique<Layer>(name, LayerCount(), std::move(handler));
  if (Layer* above = parent ? parent : Root()) above->AddChild(layer.get());
  _layerMap.emplace(name, layer->ID);
  return _layerList.emplace_back(std::move(layer)).get();
}

Layer* LayerSystem::CreateLayer(const std::string& name, Handler handler, Layer* parent) {
  if (!name.starts_with("Layer"))
    return D::Error("[LayerSystem.CreateLayer] layer name must startwith ‘Layer’ : {0}", name), nullptr;
  return Add("CreateLayer", name, std::move(handler), parent);
}

Layer* LayerSystem::CreateMapObjLayer(Handler handler, Layer* parent, const std::vector<eMapObjType>& types) {
  if (types.empty()) return D::Error("[LayerSystem.CreateMapObjLayer] eMapObjType 为空"), nullptr;
  Layer* layer = Add("CreateMapObjLayer", "Layer" + SlgGame::NameOf(types[0]), std::move(handler), parent);
  if (!layer) return nullptr;
  // Each type leads to the same layer: {Castle, City} makes LayerCastle, and City finds it too.
  for (eMapObjType type : types)
    if (!_objTypeDic.emplace(type, layer->ID).second) throw std::invalid_argument(SlgGame::NameOf(type) + " has its layer already");
  return layer;
}

int LayerSystem::LayerNameToID(std::string_view name) const {
  auto found = _layerMap.find(name);
  return found == _layerMap.end() ? -1 : found->second;
}

int LayerSystem::MapObjTypeToId(eMapObjType type) const {
  auto found = _objTypeDic.find(type);
  return found == _objTypeDic.end() ? -1 : found->second;
}

void LayerSystem::ActionVisit(const Func<void, Layer*>& action) const {
  // The count is fixed at the start, so layers that the action adds are left out; Contains ends
  // the loop if the action unloads the map.
  for (int id = 0, count = LayerCount(); id < count && Contains(id); ++id) action(GetLayer(id));
}

void LayerSystem::SetLayerVisibleByMask(uint64_t mask) {
  // Bit n stands for layer n, so a mask of 1 << 40 shows layer 40 and hides the rest.
  for (auto& layer : _layerList) _scene->SetLayerVisibleImpl(layer.get(), mask >> layer->ID & 1, false);
}

void LayerSystem::GetDebugString(std::string& text) const {
  text += Format("TotalNodeCount:{0}\n", NodeHelper::NodeCount());
  for (auto& layer : _layerList) {
    int showing = 0, loading = 0, unloading = 0;
    // A layer without a queue is listed with 0/0/0.
    if (layer->ContentQueueIndex() >= 0) ContentSystem::Inst().GetCounts(layer->ContentQueueIndex(), showing, loading, unloading);
    text += Format("{0}: Enable:{1} Content:{2}/{3}/{4}\n", layer->Name, layer->EnableView(), showing, loading, unloading);
  }
}

}  // namespace Velkin::BigSceneFx
