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
  end_ = 0;
  Measure();
  TimerMod::SetTimeInterval({this, &GameTextScroll::Step}, 0.1f);
}

// Also on the way: its font may come late, and the language change.
void GameTextScroll::Measure() {
  const float text = Shown()->PreferredWidth(), more = text > width_ + 30 ? text - width_ : 0,  // or it is as good as fitting
      end = !direct_             ? more
            : Shown()->BestFit() ? width_
                                 : text;
  if (std::exchange(end_, end) == end) return;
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
