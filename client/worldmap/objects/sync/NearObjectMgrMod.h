#pragma once
#include <string>
#include <vector>

#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

// Which objects are near one another, as the map's watchers report it. It holds both ways.
class NearObjectMgrMod : public MapComponent {
 public:
  using Ids = std::vector<int64_t>;

  static NearObjectMgrMod& Inst();

  void Start() override;
  void Dispose() override;
  void Clear(int mode) override;

  void OnNearTargetAction(int32_t watcherLayer, int64_t watcherId, int32_t targetLayer, int64_t targetId);
  void OnFarTargetAction(int32_t watcherLayer, int64_t watcherId, int32_t targetLayer, int64_t targetId);

  // False too as soon as one of them is on that layer.
  bool HasNearObj(int64_t objId, int32_t ignoreLayerId) const;
  // None where there are none. Each query fills the same list anew.
  const Ids* GetNearByObjId(int64_t objId);
  const Ids* GetNearByLayerObjId(int64_t objId, int32_t layerId);
  // The first of the registry's that is a T.
  template <class T>
  T* GetNearByObj(int64_t objId) {
    if (const Ids* ids = GetNearByObjId(objId))
      for (int64_t id : *ids)
        if (T* obj = MapObjMgrMod::Inst().GetMapObj<T>(id)) return obj;
    return nullptr;
  }
  // Strongholds and the spaces of tasks too.
  template <class T>
  std::vector<T*> GetNearAllByObj(int64_t objId) {
    std::vector<T*> all;
    if (const Ids* ids = GetNearByObjId(objId))
      for (int64_t id : *ids)
        if (T* obj = dynamic_cast<T*>(FindAny(id))) all.push_back(obj);
    return all;
  }
  std::string GetDebugString() const;

 private:
  struct OnLayer {
    int32_t layer;
    Ids ids;
  };
  static ObjectDataBase* FindAny(int64_t id);
  const Ids* Find(int64_t objId, int32_t layerId) const;
  void Link(int64_t objId, int32_t layer, int64_t otherId);
  void Unlink(int64_t objId, int32_t layer, int64_t otherId);

  std::map<int64_t, std::vector<OnLayer>> _nearByDic;  // nothing in it is empty
  Ids _allTargetList;
};

}  // namespace SlgGame
