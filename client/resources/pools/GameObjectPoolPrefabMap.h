#pragma once
#include <string>
#include <unordered_map>

#include "host/objects/DataAsset.h"
#include "host/objects/GameObject.h"

namespace Dorrel {

struct GameObjectPoolPrefabEntry {
  std::string keyName;
  Ref<host::GameObject> prefab;
  void Fields(host::FieldList& f);
};

class GameObjectPoolPrefabConfig : public host::DataAsset {
  DESCRIBE_AS("Dorrel.GameObjectPoolPrefabConfig", GameObjectPoolPrefabConfig, DataAsset)

 public:
  std::vector<GameObjectPoolPrefabEntry> prefabs;
  void Fields(host::FieldList& f) override { f("prefabs", prefabs); }
};

// Templates by short names, for all pools. Empty names and templates, names that are taken and unknown ones are thrown at.
class GameObjectPoolPrefabMap {
 public:
  static GameObjectPoolPrefabMap& Instance();

  void RegistPrefab(const std::string& keyName, host::GameObject* prefab);
  void RemovePrefab(const std::string& keyName);  // one that isn't there may be named too
  host::GameObject* GetPrefab(const std::string& keyName) const;
  void ReadConfig(const GameObjectPoolPrefabConfig& config);
  void Cleanup() { mPrefabMap.clear(); }

 private:
  std::unordered_map<std::string, Ref<host::GameObject>> mPrefabMap;
};

}  // namespace Dorrel
