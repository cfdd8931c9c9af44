#pragma once
#include "engine/core/MemoryPool.h"
#include "scene/acts/EntityActInstance.h"
#include "scene/scenes/ISceneManager.h"

namespace Velkin::Scenes::Act {

using Velkin::Entities::Act::ActPtr;

// Keeps up to ten idle runs of each act until the scene is left. It also numbers the step classes, when the first act asks for
// that: by then those of the hot-update half are known.
class VlkEntityActCache : public SceneComponent {
  DESCRIBE(VlkEntityActCache, SceneComponent)

 public:
  bool HasAct(const std::string& actName) const { return cache.contains(actName); }
  // None where none is idle.
  ActPtr AccuireAct(const std::string& actName);
  void ReleaseAct(const ActPtr& act);

  // Throws std::out_of_range for a class without a number.
  int GetActComponentTypeID(const Type& type);
  Common::LongBitSet CreateActComponentTypeMask(const std::vector<const Type*>& types);

  void Start() override { componentIDMapping.clear(); }
  void OnLeave() override;

 private:
  const std::unordered_map<const Type*, int>& Numbers();

  std::unordered_map<std::string, Common::MemoryPool<ActPtr>> cache;
  std::unordered_map<const Type*, int> componentIDMapping;
};

// Of the manager's scene; these throw std::logic_error where that has no such component.
struct VlkEntityActCacheExtensions {
  static ActPtr AccuireAct(ISceneManager* manager, const std::string& actName) { return Of(manager).AccuireAct(actName); }
  static void ReleaseAct(ISceneManager* manager, const ActPtr& act) { Of(manager).ReleaseAct(act); }
  static bool HasAct(ISceneManager* manager, const std::string& actName) { return Of(manager).HasAct(actName); }
  static Common::LongBitSet CreateActComponentTypeMask(ISceneManager* manager, const std::vector<const Type*>& types) {
    return Of(manager).CreateActComponentTypeMask(types);
  }
  static int GetActComponentTypeID(ISceneManager* manager, const Type& type) { return Of(manager).GetActComponentTypeID(type); }

 private:
  static VlkEntityActCache& Of(ISceneManager* manager);
};

}  // namespace Velkin::Scenes::Act
