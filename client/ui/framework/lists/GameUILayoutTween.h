#pragma once
#include <vector>

#include "host/base/Action.h"
#include "ui/widgets/tween/UITweener.h"

namespace VlkGame {

class GameUIContainer;

// Lets the items of a container come one after the other, as its LayoutTweenConfig says.
class GameUILayoutTween : public host::Tracked {
 public:
  explicit GameUILayoutTween(GameUIContainer& container) : container_(container) {}
  ~GameUILayoutTween() { End(); }
  void RunTween();
  // How many items the first row or column has; 0 without a layout.
  static int GetGroupCount(GameUIContainer& container);

 private:
  void End();
  GameUIContainer& container_;
  std::vector<Ref<VkGUI::UITweener>> tweens_;
};

// Plays how one item goes, as its container's LayoutItemRemoveTweenConfig says; in reverse it comes back.
class GameUILayoutItemRemoveTween : public host::Tracked {
 public:
  explicit GameUILayoutItemRemoveTween(GameUIContainer& container) : container_(container) {}
  ~GameUILayoutItemRemoveTween() { Stop(); }
  // The callback comes once, at once where there is nothing to play. It may destroy this.
  void RunTween(host::GameObject* item, const Func<void>& callBack, bool isReverse = false);
  void ClearTweens();  // to the end, now

 private:
  void Stop();
  GameUIContainer& container_;
  std::vector<Ref<VkGUI::UITweener>> tweens_;
  Func<void> callBack_;
};

}  // namespace VlkGame
