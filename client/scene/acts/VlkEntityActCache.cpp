/*
 * Keeps idle runs by act name and numbers the step classes that can be created. A released run
 * waits in its pool until AccuireAct hands it out; one that is unusable or finds no room is
 * destroyed, which returns its act data. The numbers serve as bits in the ignore masks and as part
 * of the parameter keys, so all of these must come from the same numbering.
 */
#include "scene/acts/VlkEntityActCache.h"

#include "host/base/Format.h"

using Velkin::Entities::Act::EntityActComponent;

namespace Velkin::Scenes::Act {

ActPtr VlkEntityActCache::AccuireAct(const std::string& actName) {
  auto pool = cache.find(actName);
  if (pool == cache.end()) return nullptr;
  // One may have been given back while it was loading, and have failed since.
  while (ActPtr act = pool->second.Alloc()) {
    if (act->IsUsable()) return act;
    act->Destroy();
  }
  return nullptr;
}

void VlkEntityActCache::ReleaseAct(const ActPtr& act) {
  // The index operator makes the pool at the first release, and from then on HasAct is true for
  // that name.
  if (!act->IsUsable() || !cache[act->ActName()].Free(act)) act->Destroy();
}

const std::unordered_map<const Type*, int>& VlkEntityActCache::Numbers() {
  // The size before each insertion is the number, so they run from 0 without gaps. They stay until
  // Start clears them.
  if (componentIDMapping.empty())
    for (const Type* type : Type::Derived(TypeOf<EntityActComponent>()))
      if (type->CanCreate()) componentIDMapping.emplace(type, int(componentIDMapping.size()));
  return componentIDMapping;
}

int VlkEntityActCache::GetActComponentTypeID(const Type& type) {
  auto found = Numbers().find(&type);
  if (found == Numbers().end()) throw std::out_of_range(type.Name() + " was no act step when the first act played");
  return found->second;
}

Common::LongBitSet VlkEntityActCache::CreateActComponentTypeMask(const std::vector<const Type*>& types) {
  Common::LongBitSet mask(int(Numbers().size()));
  for (const Type* type : types) {
    if (!type->Is(TypeOf<EntityActComponent>()) || !type->CanCreate())
      throw std::logic_error(Format("Type {0} is not supported", type->Name()));
    mask.SetBit(GetActComponentTypeID(*type), true);
  }
  return mask;
}

void VlkEntityActCache::OnLeave() {
  // The map is emptied first, so nothing can be handed out from it while its runs are destroyed.
  for (auto& [name, pool] : std::exchange(cache, {}))
    while (ActPtr act = pool.Alloc()) act->Destroy();
}

VlkEntityActCache& VlkEntityActCacheExtensions::Of(ISceneManager* manager) {
  Common::IVlkContainer* scene = manager ? manager->Scene() : nullptr;
  auto* found = scene ? scene->GetComponent<VlkEntityActCache>() : nullptr;
  if (!found) throw std::logic_error("The scene has no VlkEntityActCache");
  return *found;
}

}  // namespace Velkin::Scenes::Act
