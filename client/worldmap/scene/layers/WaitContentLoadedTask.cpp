/*
 * Polls its contents on each update and fires the callback once none is still loading or the time
 * has run out.
 */
#include "worldmap/scene/layers/WaitContentLoadedTask.h"

#include <algorithm>

#include "host/base/Clock.h"

namespace Velkin::BigSceneFx {

void WaitContentLoadedTask::Execute_OnUpdate() {
  double now = host::Clock::RealTimeNow();
  // Running again after it was over starts a new wait.
  const bool usedAgain = std::exchange(_isOver, false);
  if (usedAgain || _startTime <= 0) _startTime = now;
  bool waiting = std::ranges::any_of(_contentList, [](const Ref<Content>& content) { return content && !content->IsLoaded(); });
  if (waiting && now - _startTime <= MaxWaitTime) return;
  _contentList.clear();
  _isOver = true;
  std::exchange(CompleteCallback, nullptr)();
}

}  // namespace Velkin::BigSceneFx
