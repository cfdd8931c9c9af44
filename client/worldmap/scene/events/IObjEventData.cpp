/*
 * Leads an event from a content to the overload that its class overrides, and numbers event
 * classes upward from 1.
 */
#include "worldmap/scene/events/IObjEventData.h"

#include "worldmap/scene/layers/Content.h"

namespace SlgGame {

void IObjEventData::Execute(Velkin::BigSceneFx::Content& content) {
  if (IContentEventInterface* receiver = content.EventInterface()) Execute(*receiver);
}

int32_t IObjEventData::AllocEventId() {
  static int32_t last = 0;
  return ++last;
}

}  // namespace SlgGame
