/*
 * Numbers template names both ways: the list gives a number's name, and a map rebuilt from it
 * gives a name's number.
 */
#include "render/quality/ScenePrefabNamesData.h"

#include "engine/core/D.h"

namespace SlgGame::World {

REGISTER(ScenePrefabNamesData);

void ScenePrefabNamesData::Init() {
  // An empty name goes in front unless one is there already: {"a", "b"} becomes {"", "a", "b"},
  // numbered 0, 1, 2.
  if (PrefabNameList.empty() || !PrefabNameList[0].empty()) PrefabNameList.emplace(PrefabNameList.begin());
  _prefabNameMap.clear();
  for (size_t id = 0; id < PrefabNameList.size() && id <= UINT16_MAX; ++id)
    if (!_prefabNameMap.emplace(PrefabNameList[id], uint16_t(id)).second)
      return VlkGame::D::Error("[ScenePrefabNamesData.Init] {0} is listed twice", PrefabNameList[id]);
}

uint16_t ScenePrefabNamesData::AddString(const std::string& s) {
  if (auto known = _prefabNameMap.find(s); known != _prefabNameMap.end()) return known->second;
  // At 65536 names the number 65535 is in use, and the next would wrap to 0.
  if (PrefabNameList.size() > UINT16_MAX) throw std::length_error("too many names of templates");
  PrefabNameList.push_back(s);
  return _prefabNameMap[s] = uint16_t(PrefabNameList.size() - 1);
}

}  // namespace SlgGame::World
