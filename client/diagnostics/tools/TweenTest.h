#pragma once
#include "ui/widgets/tween/UITweener.h"

// Plays again the tweens of one style that were below its object when it started, and restarts some effects.
class TweenTest : public host::Component {
  DESCRIBE(TweenTest, host::Component)

 public:
  VkGUI::UITweener::Style style = VkGUI::UITweener::Style::Once;
  std::vector<Ref<host::GameObject>> EffectObjs;

  void playTweens();
  void Fields(host::FieldList& f) override;

 protected:
  void Start() override;

 private:
  std::vector<Ref<VkGUI::UITweener>> tweens;
};
