/*
 * Takes time stamps and closes recorded samples with them.
 */
#include "resources/ResourceProfiler.h"

#include "host/base/Clock.h"

namespace Velkin::Resources::Profiler {

ResourceProfiler& ResourceProfiler::Instance() {
  static ResourceProfiler instance;
  return instance;
}

int64_t ResourceProfiler::GetTimeStamp() const { return enabled ? int64_t(host::Clock::RealTimeNow() * 100'000) : 0; }

void EventSampleHandle::End() {
  // An EndTime of 0 means still running; while the profiler is off the stamp is 0 too, so the
  // sample stays open.
  if (reference.IsValid() && reference.Value().EndTime == 0)
    reference.Value().EndTime = ResourceProfiler::Instance().GetTimeStamp();
}

}  // namespace Velkin::Resources::Profiler
