#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "host/objects/DataAsset.h"

namespace SlgGame::World {

// Short numbers for the names of the scene's templates; 0 is the empty name.
class ScenePrefabNamesData : public host::DataAsset {
  DESCRIBE(ScenePrefabNamesData, host::DataAsset)

 public:
  std::vector<std::string> PrefabNameList;

  // Loading does it.
  void Init();
  // Throws where all numbers are taken.
  uint16_t AddString(const std::string& s);
  const std::string& GetString(uint16_t id) const { return PrefabNameList.at(id); }

  void Fields(host::FieldList& f) override { f("PrefabNameList", PrefabNameList); }
  std::string Loaded() override {
    Init();
    return "";
  }

 private:
  std::unordered_map<std::string, uint16_t> _prefabNameMap;
};

}  // namespace SlgGame::World
