/*
 * Keeps an index from each object's id to the ids near it, grouped by layer. Between Start and
 * Dispose, NodeHelper's near and far events feed it, and each pair is written or taken out under
 * both ids. The queries by id or layer copy from the index into one shared list, so what a
 * returned pointer shows lasts only until the next such query. Turning ids into objects is left to
 * the registry and, for some lookups, the task spaces.
 */
#include "worldmap/objects/sync/NearObjectMgrMod.h"

#include <algorithm>

#include "engine/core/ClearMode.h"
#include "worldmap/objects/kinds/client/DynamicClientObjectMgrMod.h"
#include "worldmap/objects/kinds/client/MapSpace.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using Velkin::BigSceneFx::NodeHelper;

// Created on first use and never destroyed, so it can still be reached while other statics are
// torn down at exit.
NearObjectMgrMod& NearObjectMgrMod::Inst() {
  static auto* inst = new NearObjectMgrMod;
  return *inst;
}

void NearObjectMgrMod::Start() {
  NodeHelper::OnNearTargetAction += {this, &NearObjectMgrMod::OnNearTargetAction};
  NodeHelper::OnFarTargetAction += {this, &NearObjectMgrMod::OnFarTargetAction};
}

void NearObjectMgrMod::Dispose() {
  NodeHelper::OnNearTargetAction -= {this, &NearObjectMgrMod::OnNearTargetAction};
  NodeHelper::OnFarTargetAction -= {this, &NearObjectMgrMod::OnFarTargetAction};
}

void NearObjectMgrMod::Clear(int mode) {
  // Other modes keep the index, so nearness outlasts a reconnect.
  if (mode == ClearMode::ForLogin) {
    _nearByDic.clear();
    _allTargetList.clear();
  }
}

void NearObjectMgrMod::OnNearTargetAction(int32_t watcherLayer, int64_t watcherId, int32_t targetLayer, int64_t targetId) {
  Link(watcherId, targetLayer, targetId);
  Link(targetId, watcherLayer, watcherId);
}

void NearObjectMgrMod::OnFarTargetAction(int32_t watcherLayer, int64_t watcherId, int32_t targetLayer, int64_t targetId) {
  Unlink(watcherId, targetLayer, targetId);
  Unlink(targetId, watcherLayer, watcherId);
}

void NearObjectMgrMod::Link(int64_t objId, int32_t layer, int64_t otherId) {
  auto& layers = _nearByDic[objId];
  auto found = std::ranges::find(layers, layer, &OnLayer::layer);
  // A repeated near event adds nothing, so a single far event is enough to end the pair.
  if (found == layers.end()) layers.push_back({layer, {otherId}});
  else if (!std::ranges::count(found->ids, otherId)) found->ids.push_back(otherId);
}

void NearObjectMgrMod::Unlink(int64_t objId, int32_t layer, int64_t otherId) {
  auto entry = _nearByDic.find(objId);
  if (entry == _nearByDic.end()) return;
  auto& layers = entry->second;
  auto found = std::ranges::find(layers, layer, &OnLayer::layer);
  if (found == layers.end()) return;
  std::erase(found->ids, otherId);
  // Emptied layers go first, then the emptied entry. HasNearObj relies on this: it takes the mere
  // presence of an entry as proof of a neighbour. The reference layers is dead after the last
  // erase.
  if (found->ids.empty()) layers.erase(found);
  if (layers.empty()) _nearByDic.erase(entry);
}

const NearObjectMgrMod::Ids* NearObjectMgrMod::Find(int64_t objId, int32_t layerId) const {
  auto entry = _nearByDic.find(objId);
  if (entry == _nearByDic.end()) return nullptr;
  auto found = std::ranges::find(entry->second, layerId, &OnLayer::layer);
  return found == entry->second.end() ? nullptr : &found->ids;
}

bool NearObjectMgrMod::HasNearObj(int64_t objId, int32_t ignoreLayerId) const {
  return _nearByDic.contains(objId) && !Find(objId, ignoreLayerId);
}

const NearObjectMgrMod::Ids* NearObjectMgrMod::GetNearByObjId(int64_t objId) {
  // Cleared even when null is returned, so a pointer from an earlier query then shows an empty
  // list.
  _allTargetList.clear();
  auto entry = _nearByDic.find(objId);
  if (entry == _nearByDic.end()) return nullptr;
  for (const OnLayer& on : entry->second) _allTargetList.insert(_allTargetList.end(), on.ids.begin(), on.ids.end());
  return &_allTargetList;
}

const NearObjectMgrMod::Ids* NearObjectMgrMod::GetNearByLayerObjId(int64_t objId, int32_t layerId) {
  _allTargetList.clear();
  const Ids* ids = Find(objId, layerId);
  return ids ? &(_allTargetList = *ids) : nullptr;
}

ObjectDataBase* NearObjectMgrMod::FindAny(int64_t id) {
  ObjectDataBase* obj = MapObjMgrMod::Inst().GetObject(id);
  // The registry comes first; only an id it does not hold is looked up among the task spaces.
  return obj ? obj : DynamicClientObjectMgrMod::Inst().GetMapSpaceOfTask(id);
}

std::string NearObjectMgrMod::GetDebugString() const {
  std::string text;
  for (const auto& [objId, layers] : _nearByDic) {
    text += Format("ObjId:{0}\n", objId);
    for (const OnLayer& on : layers) {
      text += Format("\t∟layerId:{0}\n", on.layer);
      for (int64_t id : on.ids) text += Format("\t\t∟targetObjId:{0}\n", id);
    }
    text += "---------------------------------------------------\n";
  }
  return text;
}

}  // namespace SlgGame
