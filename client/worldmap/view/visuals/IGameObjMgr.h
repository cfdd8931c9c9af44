#pragma once
// Makes and keeps the visuals: live ones by key, lately destroyed ones in a cache until their key comes back or their delay has
// run out, and spent ones in a pool for each archetype.
#include <unordered_map>

#include "engine/core/VlkModule.h"
#include "worldmap/view/visuals/IGameObj.h"

namespace Velkin::BigSceneFx::View {

class IGameObjMgr : public VlkGame::VlkModule {
 public:
  static IGameObjMgr& Inst();

  // None while it is disposed. For -1, and for a key that is live, the visual gets a fresh negative key. The archetype must outlive it.
  std::shared_ptr<IGameObj> Instantiate(const IGameObjectArchetype& archetype, int64_t key);
  // Cached only with a delay, a positive key and a version.
  void Destroy(IGameObj* obj, bool enableCache);
  IGameObj* Get(int64_t key) const;
  void FreeObj(std::shared_ptr<IGameObj> obj);

  void Start() override { _isDisposed = false; }
  void Update() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

 private:
  using ByKey = std::unordered_map<int64_t, std::shared_ptr<IGameObj>>;
  ByKey::node_type Make(const IGameObjectArchetype& archetype, int64_t key);
  void StopUpdating(IGameObj& obj);
  void Retire(ByKey::node_type entry);
  void SweepCache();

  ByKey _activeObjMap, _cachedObjMap;
  std::vector<ByKey::node_type> _spareEntries;
  std::vector<IGameObj*> _updateList;  // with gaps until the next pass
  std::unordered_map<int32_t, std::vector<std::shared_ptr<IGameObj>>> _objPoolMap;
  std::vector<int64_t> _cacheDelList;
  int64_t _autoIdAlloc = -1;
  double _lastCheckCacheTime = 0;
  bool _isDisposed = false;
};

}  // namespace Velkin::BigSceneFx::View
