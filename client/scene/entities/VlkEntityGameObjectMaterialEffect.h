#pragma once
#include <map>

#include "scene/entities/MaterialEffectInstance.h"

namespace Velkin::Entities::Materials {

class IEntityMaterialEffect {
  DESCRIBE(IEntityMaterialEffect)

 public:
  virtual ~IEntityMaterialEffect() = default;
  // After somebody has given the entity other materials.
  virtual void RefreshMaterialEffectBasicMaterial() = 0;
};

// Puts one effect at a time in place of the first material of each mesh and skin. It may be asked for before the load, and lasts
// through a reload; the materials of each are kept under its name.
class VlkEntityGameObjectMaterialEffect : public VlkEntityComponent, public IEntityMaterialEffect {
  DESCRIBE(VlkEntityGameObjectMaterialEffect, VlkEntityComponent, IEntityMaterialEffect)

 public:
  void RefreshMaterialEffectBasicMaterial() override;
  // What the renderers have without an effect.
  virtual const ByRenderer<Ref<host::Material>>& GetEffectOriRendererMaterials() const { return mNewMatDic; }
  virtual void ApplyMaterialEffect(const MaterialEffectInfo& info);
  virtual void ClearMaterialEffect();
  virtual const std::string& GetCurrentMaterialEffectName() const { return currentEffect.Name; }

  void Start() override { go = Entity()->GetComponent<VlkEntityGameObject>(); }
  void OnDestroy() override;
  void OnPostLoad() override;

 private:
  void RecordBasicMaterials();
  void RestoreBasicMaterials();

  std::map<std::string, GameObjectMaterialEffectaInstance> mMatEffectDic;
  ByRenderer<Ref<host::Material>> mNewMatDic;
  VlkEntityGameObject* go = nullptr;
  MaterialEffectInfo currentEffect;
  bool clearMaterialEffectInfoFlag = true;
};

struct VlkEntityMaterialEffectExtensions {
  static void RefreshMaterialEffectBasicMaterial(IEntity* entity) {
    if (auto* own = ComponentOf<IEntityMaterialEffect>(entity)) own->RefreshMaterialEffectBasicMaterial();
  }
};

}  // namespace Velkin::Entities::Materials
