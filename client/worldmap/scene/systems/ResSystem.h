#pragma once
#include <tsl/ordered_map.h>

#include "host/objects/GameObject.h"
#include "resources/IResourceManager.h"
#include "worldmap/scene/data/SceneData.h"
#include "worldmap/scene/systems/SystemBase.h"

namespace Velkin::BigSceneFx {

// Loads the assets of the map, by name or by the number that the scene data gives them. A number that it lacks is logged,
// and nobody is called.
class ResSystem : public SystemBase {
 public:
  using LoadPriority = Resources::LoadPriority;
  template <class T>
  using Callback = Resources::IResourceManager::Callback<T>;

  static ResSystem& Inst();

  // Lasts until the map is unloaded.
  const SceneAssetInfo* TryGetResInfo(uint16_t guid) const;
  auto begin() const { return _resInfoMap.begin(); }
  auto end() const { return _resInfoMap.end(); }

  template <class T>
  void Instantiate(const std::string& name, Callback<T> callback, LoadPriority priority = LoadPriority::Default) {
    _resMgr->Instantiate<T>(name, std::move(callback), priority);
  }
  template <class T>
  void Instantiate(uint16_t guid, Callback<T> callback, LoadPriority priority = LoadPriority::Default) {
    if (auto* info = Known(guid, "Instantiate")) Instantiate<T>(info->ResName, std::move(callback), priority);
  }
  template <class T>
  void LoadAsset(const std::string& name, Callback<T> callback, LoadPriority priority = LoadPriority::Default) {
    _resMgr->GetAsset<T>(name, std::move(callback), priority);
  }
  template <class T>
  void LoadAsset(uint16_t guid, Callback<T> callback, LoadPriority priority = LoadPriority::Default) {
    if (auto* info = Known(guid, "LoadAsset")) LoadAsset<T>(info->ResName, std::move(callback), priority);
  }

  void ReleaseAsset(const std::string& name) { _resMgr->ReleaseAsset(name); }
  void ReleaseAsset(uint16_t guid);
  void ReleaseInstance(const std::string& name, host::Object* object) { _resMgr->ReleaseInstance(name, object); }
  void ReleaseInstance(uint16_t guid, host::Object* object);  // destroys that of an unknown number

  void Initialize(class Scene* scene, const SceneInitParam& para) override;
  void Dispose() override;

 private:
  ResSystem() { UpdateMode = eUpdateMode::No; }
  const SceneAssetInfo* Known(uint16_t guid, const char* operation) const;

  tsl::ordered_map<uint16_t, SceneAssetInfo> _resInfoMap;
  Resources::IResourceManager* _resMgr = nullptr;
};

// What is known of one asset in use.
struct ObjectResCache {
  std::string name;
  Ref<host::Object> obj;
  Ref<host::GameObject> gameObj;
  const SceneAssetInfo* resInfo = nullptr;
  bool isLoaded = false, isLoading = false;
  float touchTime = 0;
  int referenceCount = 0;
};

}  // namespace Velkin::BigSceneFx
