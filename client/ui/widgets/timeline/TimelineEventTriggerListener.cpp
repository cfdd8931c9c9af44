#include "ui/widgets/timeline/TimelineEventTriggerListener.h"

namespace TimelineExt {

REGISTER(TimelineEventTriggerListener);

Action<> EventRegistry::GetEvent(std::string_view key) const {
  auto found = events_.find(key);
  return found == events_.end() ? Action<>() : found->second;
}

bool EventRegistry::RemoveEvent(std::string_view key) {
  auto found = events_.find(key);
  if (found == events_.end()) return false;
  events_.erase(found);
  return true;
}

bool EventRegistry::InovkeEvent(std::string_view key, bool isRemove) {
  auto found = events_.find(key);
  if (found == events_.end()) return false;
  // Taken out first, since the action may wait for the same key again.
  if (isRemove) events_.extract(found).mapped()();
  else found->second();
  return true;
}

}  // namespace TimelineExt
