/*
 * Attaches decal prefabs to a unit, one for each resource name, and hands each the unit's
 * transform once it has loaded. AddDecal files the attachment in a map that the two removing
 * methods empty again; GetChildFromCache looks up nodes of the unit by name.
 */
#include "scene/battle/CardBattleEntityDecalComponent.h"

#include "render/effects/DecalSkinnedAssetData.h"
#include "scene/base/GameObjectUtils.h"
#include "scene/base/Services.h"
#include "scene/entities/VlkEntityAttachment.h"
#include "scene/entities/VlkEntityGameObject.h"

namespace Velkin::Entities {

void CardBattleEntityDecalComponent::AddDecal(const std::string& resourceName) {
  if (resourceName.empty() || keyValuePairs.contains(resourceName)) return;
  Scenes::Base::Guarded([&] {
    EntityPtr decal = VlkEntityAttachmentExtensions::AddAttach(Entity(), resourceName, "self");
    if (!decal) throw std::logic_error(Entity()->Name() + " takes no attachments: " + resourceName);
    // Filed before the load, so a load that throws still leaves the decal removable by name.
    keyValuePairs[resourceName] = decal;
    // Connected before the load starts, in case it ends at once.
    decal->OnLoadResourceObj() += {this, [this](IEntity* loaded) {
                                     host::GameObject *object = VlkEntityGameObject::Of(loaded),
                                                      *unit = VlkEntityGameObject::Of(Entity());
                                     auto* data = object && unit ? object->GetComponent<DecalSkinnedAssetData>() : nullptr;
                                     if (data) data->ApplyDecalAssetData(unit->transform());
                                   }};
    decal->Load(false);
  });
}

void CardBattleEntityDecalComponent::RemoveDecal(const std::string& resourceName) {
  if (auto held = keyValuePairs.extract(resourceName)) VlkEntityAttachmentExtensions::RemoveAttach(Entity(), held.mapped().get());
}

void CardBattleEntityDecalComponent::RemoveAllDecal() {
  // The map is emptied before the first removal, so the loop runs over a separate copy.
  for (auto& [name, decal] : std::exchange(keyValuePairs, {})) VlkEntityAttachmentExtensions::RemoveAttach(Entity(), decal.get());
}

host::Transform* CardBattleEntityDecalComponent::GetChildFromCache(const std::string& name) {
  auto [child, fresh] = cacheChildDict.try_emplace(name);
  // A miss is cached as well, and the search is not repeated.
  if (fresh) child->second = Scene::Utils::GameObjectUtils::GetBindPoint(VlkEntityGameObject::Of(Entity()), name);
  return child->second;
}

}  // namespace Velkin::Entities
