#pragma once
#include "engine/core/D.h"
#include "host/base/Action.h"

namespace Utils {

// Calls every handler: one that throws is logged and takes nothing from the others.
template <class... Params, class... Args>
void InvokeEach(const Action<Params...>& action, const Args&... args) {
  for (const auto& handler : action.Handlers()) {
    try {
      handler(args...);
    } catch (...) {
      VlkGame::D::Error(host::ExceptionText());
    }
  }
}

}  // namespace Utils
