#pragma once
#include "host/base/Log.h"

namespace host {

// What the step throws is logged, and takes nothing with it.
template <class Step>
void Guarded(const Step& step) {
  try {
    step();
  } catch (...) {
    Console::WriteException(std::current_exception());
  }
}

}  // namespace host
