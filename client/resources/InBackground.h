#pragma once
#include <functional>

#include "engine/core/STTask.h"

namespace Velkin::Resources {

// Long work on files: done on a worker thread while the game goes on. What it throws comes out of the task. It must not
// touch anything of the main thread, nor hold on to what may go.
STTask<> InBackground(std::function<void()> work, int priority = 0);  // among assets that load
// The same for what other players or servers send: it waits only for its like.
STTask<> InBackgroundForeign(std::function<void()> work);

}  // namespace Velkin::Resources
