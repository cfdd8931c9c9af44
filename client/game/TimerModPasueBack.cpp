#include "game/TimerModPasueBack.h"

#include <algorithm>

#include "engine/core/facade/Common.h"
#include "host/base/Clock.h"

using VlkGame::Facade::Common;

namespace SlgGame {

std::vector<TimerModPasueBack::TimeFunc> TimerModPasueBack::funs_;
bool TimerModPasueBack::pause_ = false;

TimerModPasueBack& TimerModPasueBack::Inst() {
  static auto* inst = new TimerModPasueBack;
  return *inst;
}

void TimerModPasueBack::SetTimeout(Func<void> fun, float time, bool loop, bool canPause) {
  if (!(time > 0)) {
    fun();
    return;
  }
  TimeFunc entry{fun, host::Clock::RealTimeDouble() + time, time, loop, canPause};
  if (auto found = std::ranges::find(funs_, fun, &TimeFunc::handler); found != funs_.end()) *found = std::move(entry);
  else funs_.push_back(std::move(entry));
  Inst().Enable(true);
}

bool TimerModPasueBack::HaveTimeaction(const Func<void>& fun) {
  return std::ranges::find(funs_, fun, &TimeFunc::handler) != funs_.end();
}

void TimerModPasueBack::RemoveTimeaction(const Func<void>& fun) {
  Common::External::NextFrameExecute -= fun;
  std::erase_if(funs_, [&](const TimeFunc& entry) { return entry.handler == fun; });
}

void TimerModPasueBack::ClearAllCanPaused() {
  std::erase_if(funs_, [](const TimeFunc& entry) { return entry.canPause; });
}

void TimerModPasueBack::ClearAllActions() {
  for (const TimeFunc& entry : funs_) Common::External::NextFrameExecute -= entry.handler;
  funs_.clear();
}

void TimerModPasueBack::Update() {
  if (funs_.empty()) {
    Enable(false);
    return;
  }
  double now = host::Clock::RealTimeDouble();
  std::erase_if(funs_, [&](TimeFunc& entry) {
    if ((entry.canPause && pause_) || now < entry.time) return false;
    Common::External::NextFrameExecute += entry.handler;
    entry.time = now + entry.maxTime;
    return !entry.loop;
  });
}

}  // namespace SlgGame
