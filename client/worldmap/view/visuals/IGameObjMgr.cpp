/*
 * Moves each visual between a live map, a cache by key and pools by archetype hash. Instantiate
 * takes from the cache, then the pool, then the heap; Destroy sends the visual to the cache or
 * through Retire to its pool. Update runs the live visuals that need it and now and then sweeps
 * the cache. Map entries travel as nodes, so an object must leave one map before it enters
 * another.
 */
#include "worldmap/view/visuals/IGameObjMgr.h"

#include "host/base/Clock.h"

namespace Velkin::BigSceneFx::View {

using host::Clock;

IGameObjMgr& IGameObjMgr::Inst() {
  static auto* inst = new IGameObjMgr;
  return *inst;
}

IGameObj* IGameObjMgr::Get(int64_t key) const {
  auto found = _activeObjMap.find(key);
  return found != _activeObjMap.end() ? found->second.get() : nullptr;
}

std::shared_ptr<IGameObj> IGameObjMgr::Instantiate(const IGameObjectArchetype& archetype, int64_t key) {
  if (_isDisposed) return nullptr;
  while (key == -1 || _activeObjMap.contains(key)) key = --_autoIdAlloc;
  ByKey::node_type entry = _cachedObjMap.extract(key);
  bool cached = !entry.empty();
  if (!cached) entry = Make(archetype, key);

  std::shared_ptr<IGameObj> obj = entry.mapped();
  _activeObjMap.insert(std::move(entry));
  if (obj->NeedUpdate) {
    obj->UpdateListIndex = int(_updateList.size());
    _updateList.push_back(obj.get());
  }
  if (cached) obj->ExitCacheState();
  return obj;
}

// The maps' entries serve again too, so that a warm visual comes and goes without the heap.
IGameObjMgr::ByKey::node_type IGameObjMgr::Make(const IGameObjectArchetype& archetype, int64_t key) {
  auto& pool = _objPoolMap[archetype.GetArchetypeHash()];
  if (pool.empty()) pool.push_back(std::make_shared<IGameObj>(archetype));
  if (_spareEntries.empty()) _spareEntries.push_back(ByKey{{0, nullptr}}.extract(0));
  ByKey::node_type entry = std::move(_spareEntries.back());
  _spareEntries.pop_back();
  // A key may be changed only while its node is outside a map.
  entry.key() = key;
  entry.mapped() = std::move(pool.back());
  pool.pop_back();
  // Init builds the components on the first use only; a pooled visual just gets its new key.
  entry.mapped()->Init(key);
  return entry;
}

void IGameObjMgr::Destroy(IGameObj* obj, bool enableCache) {
  if (!obj) return;
  if (_isDisposed) return obj->Destroy();
  // One from before a restart may bear the key of another by now.
  auto found = _activeObjMap.find(obj->Key);
  if (found == _activeObjMap.end() || found->second.get() != obj) return;
  ByKey::node_type entry = _activeObjMap.extract(found);
  StopUpdating(*obj);
  // With a delay of 10 and version 0, key 42 is cached but key -2 is retired.
  if (!enableCache || !(obj->DelayDestroyTime > 0) || obj->Key < 1 || obj->Version() < 0) return Retire(std::move(entry));
  obj->OnLoadResource(nullptr);  // it may still be loading, for whoever lets it go
  obj->CacheTime = Clock::Coarse(Clock::Time());
  _cachedObjMap.insert(std::move(entry));
  obj->EnterCacheState();
}

void IGameObjMgr::StopUpdating(IGameObj& obj) {
  // Leaves a gap instead of erasing, since Update may be walking the list by index at this moment.
  if (int index = std::exchange(obj.UpdateListIndex, -1); index >= 0) _updateList[size_t(index)] = nullptr;
}

void IGameObjMgr::Retire(ByKey::node_type entry) {
  std::shared_ptr<IGameObj> obj = std::move(entry.mapped());
  _spareEntries.push_back(std::move(entry));
  obj->Destroy();
  FreeObj(std::move(obj));
}

void IGameObjMgr::FreeObj(std::shared_ptr<IGameObj> obj) {
  obj->Version(-1);
  obj->OnLoadResource(nullptr);
  obj->LoadPriority(Resources::LoadPriority::Default);
  _objPoolMap[obj->Archetype().GetArchetypeHash()].push_back(std::move(obj));
}

void IGameObjMgr::Update() {
  if (_isDisposed) return;
  // Closes the gaps and renumbers: in A, null, B the index of B goes from 2 to 1.
  if (std::erase(_updateList, nullptr))
    for (size_t i = 0; i < _updateList.size(); ++i) _updateList[i]->UpdateListIndex = int(i);
  // The count is fixed beforehand, so visuals added during the pass wait for the next one. Dispose
  // clears the list, hence the check on each turn.
  for (size_t i = 0, count = _updateList.size(); i < count && !_isDisposed; ++i)
    if (IGameObj* obj = _updateList[i]) obj->Update();
  if (Clock::Time() - _lastCheckCacheTime > 5) SweepCache();
}

void IGameObjMgr::SweepCache() {
  _lastCheckCacheTime = Clock::Time();
  _cacheDelList.clear();
  for (const auto& [key, obj] : _cachedObjMap)
    if (_lastCheckCacheTime - obj->CacheTime > obj->DelayDestroyTime) _cacheDelList.push_back(key);
  // Keys were collected first because Retire runs component hooks; an entry that is gone by now is
  // skipped.
  for (int64_t key : _cacheDelList)
    if (auto entry = _cachedObjMap.extract(key)) Retire(std::move(entry));
}

void IGameObjMgr::Dispose() {
  // Set first, so that hooks and callbacks below get nothing from Instantiate, and Destroy
  // bypasses the maps.
  _isDisposed = true;
  _lastCheckCacheTime = 0;
  _updateList.clear();
  for (ByKey* map : {&_activeObjMap, &_cachedObjMap}) {
    for (const auto& [key, obj] : std::exchange(*map, {})) {
      obj->UpdateListIndex = -1;
      // Copied before Destroy runs the hooks. An owner that waits for the load to end still gets
      // its callback.
      const IGameObj::Callback end = obj->EndsOnceLoaded ? obj->OnLoadResource() : nullptr;
      obj->Destroy();
      if (end) end(obj->Handle);
    }
  }
  _objPoolMap.clear();
  _spareEntries.clear();
}

}  // namespace Velkin::BigSceneFx::View
