#pragma once
#include <map>
#include <string>

#include "host/base/Action.h"
#include "host/objects/Component.h"

namespace TimelineExt {

// What is done when a timeline names a key: one action for each.
class EventRegistry {
 public:
  void AddEvent(std::string_view key, Action<> action) { events_[std::string(key)] = std::move(action); }
  Action<> GetEvent(std::string_view key) const;
  bool RemoveEvent(std::string_view key);
  // False where the key is unknown. The action may change the registry.
  bool InovkeEvent(std::string_view key, bool isRemove);
  void Clear() { events_.clear(); }

 private:
  std::map<std::string, Action<>, std::less<>> events_;
};

// The events of the one director beside it.
class TimelineEventTriggerListener : public host::Component, public EventRegistry {
  DESCRIBE(TimelineEventTriggerListener, host::Component)
};

}  // namespace TimelineExt
