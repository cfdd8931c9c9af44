#include "engine/core/facade/Common.h"

#include <algorithm>

#include "engine/core/D.h"
#include "engine/core/ModuleMgr.h"
#include "engine/core/facade/Audio.h"
#include "host/base/Log.h"

namespace VlkGame::Facade {

Action<> Common::External::NextFrameExecute;
std::unordered_set<std::string> Common::External::downloadOkCacheDict;
Func<Velkin::Criware::PlayAudioRequest, int> Audio::Externals::FunGetAudioConfig;

void Common::External::NextFrameOnce(const Func<void>& action) {
  NextFrameExecute -= action;
  NextFrameExecute += action;
}

static std::vector<Func<void>> due;  // of this frame

void Common::External::Withdraw(const Func<void>& action) {
  const size_t waiting = NextFrameExecute.Count();
  NextFrameExecute -= action;
  if (NextFrameExecute.Count() < waiting) return;
  if (auto found = std::ranges::find(due, action); found != due.end()) *found = nullptr;
}

// What they add waits for one frame more; one that throws takes nothing from the others. Where one takes the game down for a
// restart, the rest goes with it: it belongs to modules that have ended.
void Common::External::RunNextFrame() {
  NextFrameExecute.ForEach([](const Func<void>& action) { due.push_back(action); });
  NextFrameExecute.Clear();
  const auto& modules = ModuleMgr::Inst().AllMods();
  const bool playing = !modules.empty();
  for (size_t i = 0; i < due.size() && !(playing && modules.empty()); ++i) {
    const Func<void> action = std::exchange(due[i], nullptr);
    try {
      if (action) action();
    } catch (...) {
      D::Error("ZarnApplication Update" + host::ExceptionText());
    }
  }
  due.clear();
}

}  // namespace VlkGame::Facade
