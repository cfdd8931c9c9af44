#pragma once
#include <string>

#include "engine/core/GameObjectUtil.h"

namespace VkGUI {
class UITweener;
}

namespace VlkGame::UIUtil {

class GameObjectUtil : public Utils::GameObjectUtil {
 public:
  static void impGameObjectlayer(host::GameObject* node, int layer);  // of the object alone
  // Of every active renderer from the object down; an order below 0 leaves theirs.
  static void SetSortingLayer(host::GameObject* node, int sortingLayer, int sortingOrder);
  // Renderers below an EffectOrder are drawn so much after the base order as that says.
  static void RefreshSortingOrder(host::GameObject* node, int sortingLayer, int baseOrder);
  // "//root//parent//name"; empty for none.
  static std::string GetFullNameForDebug(const host::GameObject* node);
  static std::string GetFullNameForDebug(const host::Transform* transform);
};

class AnimUtil {
 public:
  static void ResetAndPlayForward(VkGUI::UITweener* tween, float delay = 0);
};

}  // namespace VlkGame::UIUtil

namespace VlkGame {

class CameraUtil {
 public:
  // How far to turn from looking along z to looking that way, in radians from 0.
  static float GetAngleByDir(float dirx, float dirz);
};

}  // namespace VlkGame
