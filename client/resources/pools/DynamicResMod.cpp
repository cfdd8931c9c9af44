/*
 * Keeps shared objects by name and small pools of copies that hang, inactive, under one root
 * object which survives scene changes. A pool gives out a free copy or clones its template, and
 * what comes back is kept up to the pool's room and destroyed beyond it. Clearing destroys named
 * things, templates and free copies; copies that are out are not tracked.
 */
#include "resources/pools/DynamicResMod.h"

#include "engine/core/ClearMode.h"
#include "engine/core/D.h"
#include "host/objects/Scene.h"

namespace SlgGame {

using host::GameObject;

DynamicResMod& DynamicResMod::Inst() {
  static DynamicResMod inst;
  return inst;
}

void DynamicResMod::Start() {
  // Can be called repeatedly: the pool methods call it before they use the root, and a new one is
  // made only if none is alive.
  if (_gameObjectRoot) return;
  _gameObjectRoot = GameObject::Create("DynamicResMod");
  host::Scene::DontDestroyOnLoad(_gameObjectRoot);
}

void DynamicResMod::Dispose() {
  ClearAllRes();
  ClearAllGameObjectPool();
}

void DynamicResMod::Clear(int mode) {
  if (mode == ClearMode::ForLogin) Dispose();
}

void DynamicResMod::AddRes(const std::string& name, host::Object* res) {
  if (!res) return;
  // A slot whose object has been destroyed counts as empty and can be filled again.
  auto& kept = _resDict[name];
  if (kept) host::Console::Write(host::LogType::Error, "[DynamicResMod.AddRes] res key exist: " + name);
  else kept = res;
}

host::Object* DynamicResMod::GetRes(const std::string& name) const {
  auto found = _resDict.find(name);
  return found == _resDict.end() ? nullptr : found->second.get();
}

void DynamicResMod::RemoveRes(const std::string& name) {
  if (auto entry = _resDict.extract(name)) host::Destroy(entry.mapped());
}

void DynamicResMod::ClearAllRes() {
  // The map is emptied before anything is destroyed, so code that runs meanwhile finds no dying
  // entries.
  for (auto& [name, res] : std::exchange(_resDict, {})) host::Destroy(res);
}

void DynamicResMod::InitGameObject(const std::string& name, GameObject* gameObject, int maxPoolCount) {
  if (!gameObject) return;
  if (_gameObjectPoolCache.contains(name))
    return host::Console::Write(host::LogType::Error, "[DynamicResMod.AddGameObject] name exist = " + name);
  // A negative count becomes 0 before the cast; -1 would otherwise turn into a huge room.
  _gameObjectPoolCache[name] = {gameObject, {}, size_t(std::max(maxPoolCount, 0))};
  Start();  // for who comes before the module
  gameObject->transform()->Parent(_gameObjectRoot->transform());
  gameObject->SetActive(false);
  VlkGame::D::Log("[DynamicResMod.InitGameObject] {0} - {1}", name, maxPoolCount);
}

GameObject* DynamicResMod::GetGameObject(const std::string& name) {
  auto found = _gameObjectPoolCache.find(name);
  if (found == _gameObjectPoolCache.end()) return nullptr;
  Pool& pool = found->second;
  while (!pool.free.empty()) {
    GameObject* inst = pool.free.back();
    pool.free.pop_back();
    if (inst) return inst;
  }
  return pool.model ? GameObject::Instantiate(pool.model) : nullptr;
}

void DynamicResMod::ReleaseGameObject(const std::string& name, GameObject* inst) {
  if (!inst) return;
  auto found = _gameObjectPoolCache.find(name);
  // With room for 2 and two free, a third copy is destroyed, as is one whose pool was cleared
  // while it was out.
  if (found == _gameObjectPoolCache.end() || found->second.free.size() >= found->second.room) return host::Destroy(inst);
  Start();
  inst->transform()->Parent(_gameObjectRoot->transform());
  inst->SetActive(false);
  found->second.free.push_back(inst);
}

void DynamicResMod::Destroy(Pool& pool) {
  host::Destroy(pool.model);
  for (auto& inst : pool.free) host::Destroy(inst);
}

void DynamicResMod::ClearGameObject(const std::string& name) {
  if (auto entry = _gameObjectPoolCache.extract(name)) Destroy(entry.mapped());
}

void DynamicResMod::ClearAllGameObjectPool() {
  for (auto& [name, pool] : std::exchange(_gameObjectPoolCache, {})) Destroy(pool);
}

}  // namespace SlgGame
