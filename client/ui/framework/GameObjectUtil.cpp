/*
 * Sets the layers and drawing order of nodes, names a node's path, replays a tween after a delay
 * and turns a direction into an angle. The helpers are static and keep no state; the delayed start
 * waits with the UI timers.
 */
#include "ui/framework/GameObjectUtil.h"

#include <numbers>

#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"
#include "ui/framework/facade/UI.h"
#include "ui/widgets/effects/EffectOrder.h"
#include "ui/widgets/tween/UITweener.h"
#include "ui/widgets/tween/VkGUITools.h"

namespace VlkGame::UIUtil {

void GameObjectUtil::impGameObjectlayer(host::GameObject* node, int layer) { node->Layer(layer); }

void GameObjectUtil::SetSortingLayer(host::GameObject* node, int sortingLayer, int sortingOrder) {
  if (!node) return;
  // Below an inactive node there is no active renderer to find, so then inactive ones are taken
  // too.
  for (host::Renderer* renderer : node->GetComponentsInChildren<host::Renderer>(!node->ActiveInHierarchy())) {
    renderer->SortingLayer(sortingLayer);
    if (sortingOrder >= 0) renderer->SortingOrder(sortingOrder);
  }
}

void GameObjectUtil::RefreshSortingOrder(host::GameObject* node, int sortingLayer, int baseOrder) {
  if (!node) return;
  for (EffectOrder* mark : node->GetComponentsInChildren<EffectOrder>(true))
    for (host::Renderer* renderer : mark->gameObject()->GetComponentsInChildren<host::Renderer>(true)) {
      renderer->SortingLayer(sortingLayer);
      // With base order 100 and CustomOrder 3 the renderer gets 103.
      renderer->SortingOrder(baseOrder + mark->CustomOrder);
    }
}

std::string GameObjectUtil::GetFullNameForDebug(const host::GameObject* node) {
  return node ? GetFullNameForDebug(node->transform()) : "";
}
std::string GameObjectUtil::GetFullNameForDebug(const host::Transform* transform) {
  return transform ? GetFullNameForDebug(transform->Parent()) + "//" + transform->Name() : "";
}

void AnimUtil::ResetAndPlayForward(VkGUI::UITweener* tween, float delay) {
  if (!tween) return;
  const Func<void> play{tween, &VkGUI::UITweener::ResetAndPlayForward};
  // A start still pending from an earlier call is dropped, or the tween would start twice. During
  // the wait it rests at its beginning.
  Facade::UI::Externals::Cancel(play);
  tween->Enabled(false);
  VkGUI::VkGUITools::ToStart(*tween);
  Facade::UI::Externals::After(delay, play, false);  // at once without a delay
}

}  // namespace VlkGame::UIUtil

namespace VlkGame {

float CameraUtil::GetAngleByDir(float dirx, float dirz) {
  // Here (1, 0) gives pi/2, while (-1, 0) gives -pi/2, which becomes 3pi/2.
  float angle = std::atan2(dirx, dirz);
  return angle < 0 ? angle + 2 * std::numbers::pi_v<float> : angle;
}

}  // namespace VlkGame
