/*
 * Keeps a list of material effects and applies it to copies of the render's materials, at once
 * when the visual is loaded or else from OnLoadRes.
 */
#include "worldmap/view/visuals/components/GameObjectMaterialEffect.h"

#include "worldmap/view/visuals/IGameObj.h"
#include "worldmap/view/visuals/components/GameObjectRender.h"

namespace Velkin::BigSceneFx::View {

void GameObjectMaterialEffect::AddMaterialEffect(SlgGame::MaterialEffectParameterInfo info) {
  _effects.Add(info);
  if (Owner()->IsLoaded()) OnLoadRes();
}

void GameObjectMaterialEffect::AddShaderKeyWordEffect(const std::string& keyWord, bool isEnable, const std::string& tag,
                                                      const std::string& excludeNameKey) {
  AddMaterialEffect(SlgGame::MaterialEffectList::KeywordEffect(keyWord, isEnable, tag, excludeNameKey));
}

void GameObjectMaterialEffect::OnLoadRes() {
  // Copies are made once; a further effect finds them and goes no further than Add.
  if (_effects.IsEmpty() || _effects.HasCopies()) return;
  if (GameObjectRender* render = RequireRender()) _effects.CopyAndApply(render->GetAllRenderers());
}

void GameObjectMaterialEffect::OnDestroy(bool isReload) {
  ClearMaterialEffect();
  // A reload keeps the list, so OnLoadRes can apply it to the next instance.
  if (!isReload) _effects.Clear();
}

}  // namespace Velkin::BigSceneFx::View
