/*
 * Changes layers and materials of scene objects and wraps scene loading in callbacks. The object
 * helpers work at once and accept null, doing nothing or answering false. Loading runs as a
 * coroutine that nobody awaits, so its errors end here in the console.
 */
#include "facade/Assets.h"
#include "host/base/Log.h"
#include "host/draw/Material.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "util/CommonUtil.h"

namespace SlgGame {

void CommonUtil::SetLayer(host::GameObject* go, int layer, int excludeLayerFlag, bool recursion) {
  if (!go) return;
  // The mask is tested against the layer number itself: with mask 4, layer 6 is kept and layer 2
  // is replaced. Children of a kept object are still visited.
  if (!(go->Layer() & excludeLayerFlag)) go->Layer(layer);
  if (!recursion) return;
  for (host::Transform* child : go->transform()->Children()) SetLayer(child->gameObject(), layer, excludeLayerFlag, true);
}

bool CommonUtil::Contains(const host::GameObject* root, const host::GameObject* child) {
  return root && child && child->transform()->IsChildOf(root->transform());
}

void CommonUtil::SetMaterialRenderingMode(host::Material* material, RenderingMode mode) {
  struct Mode {
    const char *tag, *keyword;
    int srcBlend, dstBlend, zWrite, queue;
  };
  static constexpr Mode modes[] = {
      {"", "_EMISSION", 1, 0, 1, -1},
      {"TransparentCutout", "_ALPHATEST_ON", 1, 0, 1, 2450},
      {"Transparent", "_ALPHABLEND_ON", 5, 10, 0, 3000},
      {"Transparent", "_ALPHAPREMULTIPLY_ON", 1, 10, 1, 3000},
  };
  // A negative mode turns into a huge size_t, so one comparison covers both ends.
  if (!material || size_t(mode) >= std::size(modes)) return;
  const Mode& chosen = modes[size_t(mode)];
  material->SetOverrideTag("RenderType", chosen.tag);
  material->SetInt("_SrcBlend", chosen.srcBlend);
  material->SetInt("_DstBlend", chosen.dstBlend);
  material->SetInt("_ZWrite", chosen.zWrite);
  // Turns the chosen keyword on and the other three off, so nothing is left from an earlier mode.
  for (const Mode& other : modes) material->Keyword(other.keyword, &other == &chosen);
  material->RenderQueue(chosen.queue);
  if (mode == RenderingMode::Transparent) material->SetColor("_BaseColor", {1, 1, 1, 0.3f});
}

void CommonUtil::LoadSceneAsync(std::string name, bool additive, Func<void> callBack) {
  // The values are parameters, not captures: the lambda object is gone after this statement, while
  // parameters live in the coroutine frame across the wait.
  [](std::string name, bool additive, Func<void> callBack) -> STTask<> {
    try {
      co_await Facade::Assets::LoadScene(name, additive);
      if (callBack) callBack();
    } catch (const Velkin::Tasks::OperationCanceled&) {
    } catch (...) {
      host::Console::WriteException(std::current_exception());
    }
  }(std::move(name), additive, std::move(callBack));
}

void CommonUtil::UnloadSceneAsync(host::Scene* scene, const Func<void>& callBack) {
  if (scene) host::Scene::Unload(scene);  // or it is gone already
  if (callBack) callBack();
}

}  // namespace SlgGame
