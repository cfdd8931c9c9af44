#pragma once
#include <map>

#include "scene/entities/IEntity.h"

namespace host {
class Transform;
}

namespace Velkin::Entities {

// Puts skinned decals on a unit: attachments that follow its bones. They go when it loads anew.
class CardBattleEntityDecalComponent : public VlkEntityComponent {
  DESCRIBE(CardBattleEntityDecalComponent, VlkEntityComponent)

 public:
  // One of each name. Before the unit has loaded it is refused, with a line in the log.
  void AddDecal(const std::string& resourceName);
  void RemoveDecal(const std::string& resourceName);
  void RemoveAllDecal();
  // Of the unit's object; misses are remembered too.
  host::Transform* GetChildFromCache(const std::string& name);

  void OnLoadRes() override { OnDestroy(); }
  void OnDestroy() override {
    cacheChildDict.clear();
    RemoveAllDecal();
  }

 private:
  std::map<std::string, EntityPtr> keyValuePairs;
  std::map<std::string, Ref<host::Transform>> cacheChildDict;
};

struct CardBattleEntityDecalComponentExtensions {
  static void AddDecal(IEntity* entity, const std::string& resourceName) {
    if (auto* own = ComponentOf<CardBattleEntityDecalComponent>(entity)) own->AddDecal(resourceName);
  }
  static void RemoveDecal(IEntity* entity, const std::string& resourceName) {
    if (auto* own = ComponentOf<CardBattleEntityDecalComponent>(entity)) own->RemoveDecal(resourceName);
  }
  static void RemoveAllDecal(IEntity* entity) {
    if (auto* own = ComponentOf<CardBattleEntityDecalComponent>(entity)) own->RemoveAllDecal();
  }
};

}  // namespace Velkin::Entities
