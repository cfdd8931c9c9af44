/*
 * Runs a line leftwards through its box and sets it back to the right when it is out. StartRun
 * notes the box and the resting place, Begin follows after half a second, and Step then measures
 * and moves until Stop. The list `running` is shared, so a new control can stop an older one on
 * the same node.
 */
#include "ui/framework/controls/GameTextScroll.h"

#include "engine/core/TimerMod.h"
#include "host/base/Clock.h"

namespace VlkGame {

float GameTextScroll::scrollOffset = 100;

static std::vector<Ref<GameTextScroll>> running;  // each has its line away from its place

void GameTextScroll::StartRun(float speed, float parentRootWidth, host::RectTransform* parentRoot, bool isDirectPlay) {
  if (!Widget()) return;
  if (parentRoot) width_ = parentRoot->Size().x;
  else width_ = parentRootWidth > 0 ? parentRootWidth : Widget()->Size().x;
  // The line may have got a new control while it runs.
  for (const Ref<GameTextScroll>& one : std::vector(running))
    if (one && one->gameObject.Same(gameObject)) one->Stop();
  // Read after the stops above, which put the line back; before them, a place halfway through a
  // run would be kept as its own.
  original_ = UIPosition();
  running.emplace_back(this);
  speed_ = scrollOffset * speed;
  direct_ = isDirectPlay;
  TimerMod::SetTimeout({this, &GameTextScroll::Begin}, 0.5f);
}

void GameTextScroll::Stop() {
  if (std::erase(running, this)) UIPosition(original_);
  std::erase(running, nullptr);
  TimerMod::RemoveTimeaction({this, &GameTextScroll::Begin});
  TimerMod::RemoveTimeaction({this, &GameTextScroll::Step});
}

void GameTextScroll::Begin() {
  if (!Shown()) return;
  end_ = 0;
  Measure();
  TimerMod::SetTimeInterval({this, &GameTextScroll::Step}, 0.1f);
}

// Also on the way: its font may come late, and the language change.
void GameTextScroll::Measure() {
  // In a box of 100 a text of 130 stays put, while one of 131 starts 31 to the right of its place.
  constexpr float kAsGoodAsFitting = 30;
  const float text = Shown()->PreferredWidth();
  float end = 0;
  if (direct_) end = Shown()->BestFit() ? width_ : text;
  else if (text > width_ + kAsGoodAsFitting) end = text - width_;
  if (end == end_) return;
  end_ = end;
  start_ = original_ + host::Vec2(end, 0);
  UIPosition(start_);
}

void GameTextScroll::Step() {
  if (!Widget() || !Shown()) return TimerMod::RemoveTimeaction({this, &GameTextScroll::Step});
  Measure();
  if (end_ == 0) return;
  X(X() - speed_ * host::Clock::DeltaTime());
  if (X() <= -end_) UIPosition(start_);
}

}  // namespace VlkGame
