#pragma once
#include "host/base/Action.h"
#include "host/base/Guarded.h"

namespace host {

// Calls every handler: one that throws is logged and takes nothing from the others.
template <class... Params, class... Args>
void InvokeEach(const Action<Params...>& action, Args&&... args) {
  action.ForEach([&](const auto& handler) { Guarded([&] { handler(args...); }); });
}

}  // namespace host
