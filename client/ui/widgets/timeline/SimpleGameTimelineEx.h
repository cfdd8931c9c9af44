#pragma once
#include "ui/framework/media/SimpleGameTimeline.h"
#include "ui/widgets/timeline/TimelineEventTriggerListener.h"

namespace SlgGame {

// For the first director on an object or below it, with the events that its timeline names.
class SimpleGameTimelineEx : public VlkGame::NamedTracksTimeline {
 public:
  bool Init(host::GameObject* go);
  void Dispose();
  // The source of the track's output where that is a scene object, which a track never is. Director() knows what is bound.
  host::GameObject* GetTrackBinding(std::string_view trackName) const;

  void AddEvent(std::string_view key, Action<> action);
  Action<> GetEvent(std::string_view key) const { return listener_ ? listener_->GetEvent(key) : Action<>(); }
  bool RemoveEvent(std::string_view key) { return listener_ && listener_->RemoveEvent(key); }
  void Clear();

 private:
  Ref<TimelineExt::TimelineEventTriggerListener> listener_;
};

}  // namespace SlgGame
