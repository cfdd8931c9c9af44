/*
 * Finds a playable director on an object or below it, and gives the director's own object the
 * component that holds the event actions. Until Init has succeeded once there is no listener_, and
 * AddEvent and Clear do nothing.
 */
#include "ui/widgets/timeline/SimpleGameTimelineEx.h"

#include "engine/core/D.h"
#include "host/objects/GameObject.h"

using VlkGame::D;

namespace SlgGame {

bool SimpleGameTimelineEx::Init(host::GameObject* go) {
  if (!go) return D::Error("[SimpleGameTimelineEx.Init] go is null"), false;
  director_ = go->GetComponentInChildren<host::PlayableDirector>(true);
  if (!director_) return D::Error("[SimpleGameTimelineEx.Init] director is null, go is {0}", go->Name()), false;
  listener_ = director_->gameObject()->GetOrAddComponent<TimelineExt::TimelineEventTriggerListener>();
  CollectTracks();
  return true;
}

void SimpleGameTimelineEx::Dispose() {
  director_ = nullptr;
  bindings_.clear();
  _dicTracks.clear();
}

host::GameObject* SimpleGameTimelineEx::GetTrackBinding(std::string_view trackName) const {
  host::Object* source = SourceOf(trackName);
  // Gives null as well where the track is bound to something other than a GameObject, such as a
  // component.
  return dynamic_cast<host::GameObject*>(source);
}

void SimpleGameTimelineEx::AddEvent(std::string_view key, Action<> action) {
  if (listener_) listener_->AddEvent(key, std::move(action));
}

void SimpleGameTimelineEx::Clear() {
  if (listener_) listener_->Clear();
}

}  // namespace SlgGame
