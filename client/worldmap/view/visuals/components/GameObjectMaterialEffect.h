#pragma once
#include "resources/handles/MaterialEffectComponent.h"
#include "worldmap/view/visuals/IGameObjectComponent.h"

namespace Velkin::BigSceneFx::View {

class IMaterialEffect {
 public:
  virtual ~IMaterialEffect() = default;
  virtual void AddMaterialEffect(SlgGame::MaterialEffectParameterInfo info) = 0;
  virtual void ClearMaterialEffect() = 0;
};

// Changes the look of one visual, on copies of its materials. The effects last until it is destroyed: a clear gives the shared
// materials back, but the next effect, or a reload, brings all earlier ones with it.
class GameObjectMaterialEffect : public IGameObjectComponent, public IMaterialEffect {
  DESCRIBE_AS("Velkin.BigSceneFx.View.GameObjectMaterialEffect", GameObjectMaterialEffect, IGameObjectComponent)

 public:
  void AddMaterialEffect(SlgGame::MaterialEffectParameterInfo info) override;
  void AddShaderKeyWordEffect(const std::string& keyWord, bool isEnable, const std::string& tag, const std::string& excludeNameKey);
  void ClearMaterialEffect() override { _effects.RestoreMaterials(); }

  void OnLoadRes() override;
  void OnDestroy(bool isReload) override;

 private:
  SlgGame::MaterialEffectList _effects;
};

}  // namespace Velkin::BigSceneFx::View
