#pragma once
#include "ui/framework/controls/GameLabel.h"

namespace VlkGame {

// One line that runs through its box when it is too long for it.
class GameTextScroll : public GameLabel {
 public:
  static float scrollOffset;  // units a second at speed 1

  // Begins after half a second. The box is as wide as told, or as `parentRoot`, or as the node itself. A direct play
  // runs whether the text is too long or not.
  void StartRun(float speed, float parentRootWidth = 0, host::RectTransform* parentRoot = nullptr, bool isDirectPlay = false);
  void Stop();  // back to its place
  using GameUIComponent::Dispose;
  void Dispose() override { Stop(); }

 private:
  void Begin();
  void Measure();
  void Step();
  host::Vec2 original_{0}, start_{0};
  float speed_ = 0, width_ = 0, end_ = 0;
  bool direct_ = false;
};

}  // namespace VlkGame
