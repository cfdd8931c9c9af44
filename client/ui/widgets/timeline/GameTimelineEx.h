/*
 * Passes a control's timeline events straight on to the wrapper it holds in timeline_, which keeps
 * the keys and their actions; the control adds no state.
 */
#pragma once
#include "ui/framework/media/GameTimeline.h"
#include "ui/widgets/timeline/SimpleGameTimelineEx.h"

namespace SlgGame {

class GameTimelineEx : public VlkGame::TimelineControl<SimpleGameTimelineEx> {
 public:
  void AddEvent(std::string_view key, Action<> action) { timeline_.AddEvent(key, std::move(action)); }
  Action<> GetEvent(std::string_view key) const { return timeline_.GetEvent(key); }
  bool RemoveEvent(std::string_view key) { return timeline_.RemoveEvent(key); }
  void Clear() { timeline_.Clear(); }
};

}  // namespace SlgGame
