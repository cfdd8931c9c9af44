#pragma once
#include "ui/widgets/tween/UITweener.h"

// Plays the animations of a screen that comes or goes.
class UIAnimationControlRunTime : public host::Component {
  DESCRIBE(UIAnimationControlRunTime, host::Component)

 public:
  // For OnShow or OnHide. How many seconds they take.
  virtual float OnEnterStyle(VkGUI::UITweener::Style style) = 0;
};
