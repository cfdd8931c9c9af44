/*
 * Finds the node's UIEffect on first use and decides what assigning a name sets off.
 */
#include "scene/screens/GameEffect.h"

namespace VlkGame {

UIEffect& GameEffect::Effect() const {
  if (!m_UIEffect) m_UIEffect = GetComponent<UIEffect>();
  if (!m_UIEffect) throw std::logic_error("[GameEffect] its node has no UIEffect");
  return *m_UIEffect;
}

void GameEffect::PrefabName(const std::string& name) {
  UIEffect& effect = Effect();
  // Compared with their endings, so "fire" and "fire.prefab" are the same. A new name is dropped
  // while the control is hidden.
  if (UIEffect::FileOf(name) == UIEffect::FileOf(effect.PrefabName)) {
    if (effect.IsLoadFinish && effect.ActorGameObject()) effect.OnLoadFinish(effect.ActorGameObject());
  } else if (Visible() && !name.empty()) {
    effect.PrefabName = name;
    effect.LoadEffect(true, false);
  }
}

}  // namespace VlkGame
