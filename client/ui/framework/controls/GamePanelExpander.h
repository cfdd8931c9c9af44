#pragma once
// Panels that unfold and fold up with the two tweens on their node. Which one is which follows from the direction, which
// is set once, before the panel is used.
#include "ui/framework/GameUIComponent.h"

namespace VlkGame {

enum class PanelExpandDirection { Left, Right, Up, Down };
enum class PanelExpandAlpha { AddAlpha, ReduceApha };
enum class PanelExpandWidth { AddWidth, ReduceWidth };
enum class PanelExpandRotation { LeftRotation, RightRotation };

class FoldingPanel : public GameUIComponent {
 public:
  Ref<VkGUI::UITweener> expandAnim, collapseAnim;
  bool Expanded = false;

  void Expand() { Fold(true); }
  void Collapse() { Fold(false); }
  void Toggle() { Fold(!Expanded); }

 protected:
  // Of the two tweens of that kind, the one that starts at the larger value unfolds, or the other one.
  template <class Tween, class Value>
  bool Choose(Value value, bool larger);
  virtual bool ShowsToUnfold() const { return true; }
  void Fold(bool expand);
};

// Moves.
class GamePanelExpander : public FoldingPanel {
 public:
  bool AutoHide = true;  // once it is folded up
  void Direction(PanelExpandDirection direction);
  void SetExpaned(bool expanded);  // at once

 private:
  void Collapsed();
};

// Fades, and stays.
class GamePanelAplha : public FoldingPanel {
 public:
  void AlphaShowWay(PanelExpandAlpha way);

 protected:
  bool ShowsToUnfold() const override { return false; }
};

class GamePanelTweenWidth : public FoldingPanel {
 public:
  void Direction(PanelExpandWidth direction);
};

class GamePanelTweenRotation : public FoldingPanel {
 public:
  void Direction(PanelExpandRotation direction);
};

}  // namespace VlkGame
