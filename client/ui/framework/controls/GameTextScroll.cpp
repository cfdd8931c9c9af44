#include "ui/framework/controls/GameTextScroll.h"

#include "engine/core/TimerMod.h"
#include "host/base/Clock.h"

namespace VlkGame {

float GameTextScroll::scrollOffset = 100;

void GameTextScroll::StartRun(float speed, float parentRootWidth, host::RectTransform* parentRoot, bool isDirectPlay) {
  if (!Widget()) return;
  width_ = parentRootWidth > 0 && !parentRoot ? parentRootWidth : (parentRoot ? parentRoot : Widget())->Size().x;
  if (!std::exchange(known_, true)) original_ = UIPosition();
  Stop();
  speed_ = scrollOffset * speed;
  direct_ = isDirectPlay;
  TimerMod::SetTimeout({this, &GameTextScroll::Begin}, 0.5f);
}

void GameTextScroll::Stop() {
  if (known_) UIPosition(original_);
  TimerMod::RemoveTimeaction({this, &GameTextScroll::Begin});
  TimerMod::RemoveTimeaction({this, &GameTextScroll::Step});
}

void GameTextScroll::Begin() {
  if (!Shown()) return;
  float text = Shown()->PreferredWidth();
  if (!direct_ && text <= width_ + 30) return;  // as good as fitting
  end_ = !direct_ ? text - width_ : Shown()->BestFit() ? width_ : text;
  start_ = original_ + host::Vec2(end_, 0);
  UIPosition(start_);
  TimerMod::SetTimeInterval({this, &GameTextScroll::Step}, 0.1f);
}

void GameTextScroll::Step() {
  if (!Widget()) return TimerMod::RemoveTimeaction({this, &GameTextScroll::Step});
  X(X() - speed_ * host::Clock::DeltaTime());
  if (X() <= -end_) UIPosition(start_);
}

}  // namespace VlkGame
