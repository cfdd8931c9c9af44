/*
 * Keeps templates under short names in one map for the whole program. Entries come from
 * RegistPrefab, or in bulk through ReadConfig, and the pool managers look them up with GetPrefab,
 * so a name must be registered before it is used.
 */
#include "resources/pools/GameObjectPoolPrefabMap.h"

#include <stdexcept>

namespace Dorrel {

REGISTER(GameObjectPoolPrefabConfig);

void GameObjectPoolPrefabEntry::Fields(host::FieldList& f) {
  f("keyName", keyName);
  f("prefab", prefab);
}

GameObjectPoolPrefabMap& GameObjectPoolPrefabMap::Instance() {
  static auto* instance = new GameObjectPoolPrefabMap;
  return *instance;
}

void GameObjectPoolPrefabMap::RegistPrefab(const std::string& keyName, host::GameObject* prefab) {
  if (keyName.empty()) throw std::invalid_argument("prefab key name is invalid");
  if (!prefab) throw std::invalid_argument("prefab");
  // A new name gets an empty entry here, and one whose template was destroyed reads as empty too,
  // so both can be filled.
  auto& known = mPrefabMap[keyName];  // empty again after a restart
  if (known) throw std::invalid_argument("There is a prefab with the key " + keyName);
  known = prefab;
}

void GameObjectPoolPrefabMap::RemovePrefab(const std::string& keyName) {
  if (keyName.empty()) throw std::invalid_argument("prefab key name[" + keyName + "] is invalid");
  mPrefabMap.erase(keyName);
}

host::GameObject* GameObjectPoolPrefabMap::GetPrefab(const std::string& keyName) const {
  if (keyName.empty()) throw std::invalid_argument("prefab key name [" + keyName + "] is invalid");
  auto found = mPrefabMap.find(keyName);
  if (found == mPrefabMap.end()) throw std::out_of_range("Key [" + keyName + "] is a invalid prefab key,try regist it before use");
  return found->second;
}

void GameObjectPoolPrefabMap::ReadConfig(const GameObjectPoolPrefabConfig& config) {
  // A bad or taken name throws out of the loop, with the entries before it already registered.
  for (auto& entry : config.prefabs) RegistPrefab(entry.keyName, entry.prefab);
}

}  // namespace Dorrel
