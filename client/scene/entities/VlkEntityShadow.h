#pragma once
#include "scene/entities/VlkEntityGameObject.h"

namespace Velkin::Entities {

enum class EntityShadowTypes : int32_t { None, RealShadow, FakeShadow };

// A fake shadow is a blot that hangs on the entity; a real one is a second material, which lays each mesh on the ground.
class VlkEntityShadow : public VlkEntityComponent {
  DESCRIBE(VlkEntityShadow, VlkEntityComponent)

 public:
  // Puts the fake shadow on, which throws before the load, or takes it off. For the real one call the two below.
  EntityShadowTypes ShadowType() const { return curShadowType; }
  void ShadowType(EntityShadowTypes type);
  void AddRealShadow();
  void RemoveRealShadow();

  void OnPostLoad() override { go = Entity()->GetComponent<VlkEntityGameObject>(); }
  void OnDestroy() override;

 private:
  // Into the second slot of every mesh.
  void PutSecond(const host::Material* material);

  VlkEntityGameObject* go = nullptr;
  EntityShadowTypes curShadowType = EntityShadowTypes::None;
  EntityPtr fakeShadow;
};

struct CalvaneEntityShadowExtensions {
  static void SetShadowType(IEntity* entity, EntityShadowTypes type) {
    if (auto* own = ComponentOf<VlkEntityShadow>(entity)) own->ShadowType(type);
  }
  static EntityShadowTypes GetShadowType(const IEntity* entity) {
    auto* own = ComponentOf<VlkEntityShadow>(entity);
    return own ? own->ShadowType() : EntityShadowTypes::None;
  }
};

}  // namespace Velkin::Entities
