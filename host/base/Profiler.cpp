/*
 * Gives each thread its own current profiler, null at first.
 */
#include "host/base/Profiler.h"

namespace host {

constinit thread_local Profiler* Profiler::Current = nullptr;

}  // namespace host
