/*
 * Resolves the numbers that scene data gives to assets into names, which is what the resource
 * manager works with. Initialize() must run before any load, since it fetches the manager and
 * fills the table that the other methods read.
 */
#include "worldmap/scene/systems/ResSystem.h"

#include "engine/core/D.h"
#include "resources/TheResources.h"
#include "worldmap/scene/SceneInitParam.h"

namespace Velkin::BigSceneFx {

ResSystem& ResSystem::Inst() {
  static ResSystem* system = new ResSystem;
  return *system;
}

void ResSystem::Initialize(class Scene* scene, const SceneInitParam& para) {
  SystemBase::Initialize(scene, para);
  _resMgr = Resources::TheResources();
  // Entries of an earlier scene would otherwise count as duplicates below.
  _resInfoMap.clear();
  _resInfoMap.reserve(para.sceneData->ResList.size());
  for (const SceneAssetInfo& info : para.sceneData->ResList)
    if (!_resInfoMap.emplace(info.Guid, info).second) throw std::invalid_argument(Format("guid {0} is listed twice", info.Guid));
}

void ResSystem::Dispose() {
  _resInfoMap.clear();
  SystemBase::Dispose();
}

const SceneAssetInfo* ResSystem::TryGetResInfo(uint16_t guid) const {
  auto found = _resInfoMap.find(guid);
  // Points into the table, so it is good only until the next Initialize() or Dispose().
  return found == _resInfoMap.end() ? nullptr : &found->second;
}

// For loads, which log an unknown number; the releases below look it up silently.
const SceneAssetInfo* ResSystem::Known(uint16_t guid, const char* operation) const {
  const SceneAssetInfo* info = TryGetResInfo(guid);
  if (!info) VlkGame::D::Error("[ResSystem.{0}] resguid={1} not found!!", operation, guid);
  return info;
}

void ResSystem::ReleaseAsset(uint16_t guid) {
  if (auto* info = TryGetResInfo(guid)) ReleaseAsset(info->ResName);
}

void ResSystem::ReleaseInstance(uint16_t guid, host::Object* object) {
  // Without a name the manager can't take it back, yet the object still has to go.
  if (auto* info = TryGetResInfo(guid)) ReleaseInstance(info->ResName, object);
  else host::Destroy(object);
}

}  // namespace Velkin::BigSceneFx
