#pragma once
#include "host/base/Action.h"
#include "host/base/Log.h"

namespace host {

// Calls every handler: one that throws is logged and takes nothing from the others.
template <class... Params, class... Args>
void InvokeEach(const Action<Params...>& action, Args&&... args) {
  for (const auto& handler : action.Handlers()) {
    try {
      if (handler) handler(args...);
    } catch (...) {
      Console::WriteException(std::current_exception());
    }
  }
}

}  // namespace host
