#pragma once
#include <vector>

#include "host/base/Action.h"
#include "ui/widgets/tween/UITweener.h"

namespace VkGUI {
struct LayoutTweenData;
}

namespace VlkGame {

class GameUIComponent;
class GameUIContainer;

// Lets the items of a container come one after the other: as its LayoutTweenConfig says, or with their own tweens.
class GameUILayoutTween : public host::Tracked {
 public:
  using Style = VkGUI::UITweener::Style;

  explicit GameUILayoutTween(GameUIContainer& root);
  ~GameUILayoutTween() { DoDispose(); }

  // With the same items as before, and without `forceSort`, the last run plays again. `root` takes the container's place.
  void RunTween(bool forceSort = false, GameUIContainer* root = nullptr);
  // The first `defalutCount` items, all for 0. The first one leads; `groupCount` more follow every `spaceTime` seconds.
  void RunTween(float allDelayTime, float spaceTime, int groupCount, int defalutCount, bool bForceReFresh, bool forceSort,
                Style defaultStyle, const VkGUI::LayoutTweenData* TweenTemplate);
  void checkTween();  // all to their end, now
  void DoDispose();   // and forgets them; who listens to them is let go
  void Dispose() { DoDispose(); }
  // How many items the first row or column has; 0 without a layout.
  static int GetGroupCount(GameUIContainer& container);

 private:
  void Collect(host::GameObject* item, Style style, const VkGUI::LayoutTweenData* settings);
  void ShowEnds(std::vector<Ref<VkGUI::UITweener>> tweens);

  Ref<GameUIContainer> container_;
  std::vector<Ref<VkGUI::UITweener>> tweens_;  // of the last run
  std::vector<Ref<host::GameObject>> items_;   // and whose they are
  int runs_ = 0;                               // a start callback may begin the next one, or end this
};

// Plays how one item goes: as its container's LayoutItemRemoveTweenConfig says, or with its own tweens. In reverse it
// comes back.
class GameUILayoutItemRemoveTween : public host::Tracked {
 public:
  explicit GameUILayoutItemRemoveTween(GameUIComponent& rootComponent);
  ~GameUILayoutItemRemoveTween() { DoDispose(); }

  // The callback comes once, at once where there is nothing to play. It may destroy this.
  void RunTween(host::GameObject* item, const Func<void>& callBack, bool isReverse = false);
  void ClearTweens();  // to the end, now
  void StopTweens();   // where they are, and nobody hears of it
  void ReleaseItem();  // it is as it was; the callback still comes at its time
  void DoDispose();
  void Dispose() { DoDispose(); }

 private:
  Ref<GameUIComponent> container_;
  std::vector<Ref<VkGUI::UITweener>> tweens_;
  Func<void> callBack_;
  int runs_ = 0;
};

}  // namespace VlkGame
