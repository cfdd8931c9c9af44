/*
 * Drives a bar from server time. StartPlay stores end and length, shows the present fraction and
 * starts a repeating tick while that is below 1. OnTick computes the value anew from the clock
 * instead of adding steps, so late ticks cause no drift.
 */
#include "ui/widgets/anim/GameSmoothProgressBar.h"

#include "engine/core/TimerMod.h"
#include "game/TimeMod.h"
#include "host/base/Numbers.h"

using VlkGame::TimerMod;

namespace SlgGame {

void GameSmoothProgressBar::StartPlay(int64_t endTimeMS, int64_t needTimeMS, Func<void> callback, bool isTransToMS) {
  constexpr float kTickSeconds = 0.03f;
  MaxValue(1);
  StopPlay();
  int64_t unit = isTransToMS ? 1000 : 1;
  _endTimeMS = host::WrapMul(endTimeMS, unit);
  _needTimeMS = host::WrapMul(needTimeMS, unit);
  _endTimeCallBack = std::move(callback);
  float progress = CalcProgress();
  Value(progress);
  if (progress < 1) TimerMod::SetTimeIntervalScaled({this, &GameSmoothProgressBar::OnTick}, kTickSeconds);
}

void GameSmoothProgressBar::StopPlay() {
  TimerMod::RemoveTimeaction({this, &GameSmoothProgressBar::OnTick});
  Value(0);
}

float GameSmoothProgressBar::CalcProgress() const {
  int64_t now = TimeMod::Inst().GetServerTimeMS();
  // A length of 0 counts as full, which also keeps the division below from dividing by zero.
  if (_endTimeMS <= 0 || now >= _endTimeMS || _needTimeMS == 0) return 1;
  // End 10000, length 4000 and now 9000 give 1 - 1000 / 4000 = 0.75.
  return float(1 - (double(_endTimeMS) - double(now)) / double(_needTimeMS));
}

void GameSmoothProgressBar::OnTick() {
  float progress = CalcProgress();
  Value(progress);
  if (progress < 1) return;
  StopPlay();  // first: the callback may begin the next run
  // Taken out before the call, so a callback stored by a StartPlay inside it isn't lost.
  if (Func<void> callback = std::exchange(_endTimeCallBack, nullptr)) callback();
}

void GameSmoothProgressBar::OnHide() {
  GameProgressBar::OnHide();
  if (StopOnHide) StopPlay();
}
void GameSmoothProgressBar::Dispose() {
  GameProgressBar::Dispose();
  _endTimeMS = _needTimeMS = -1;
  _endTimeCallBack = nullptr;
  StopPlay();
}

}  // namespace SlgGame
