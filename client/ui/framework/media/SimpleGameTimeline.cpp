/*
 * Finds a timeline's tracks, markers and clips by name and binds objects to its tracks. Init takes
 * the node's director and has CollectTracks read the outputs of its asset into two maps:
 * _dicTracks serves the lookups, bindings_ the track bindings. Both are a snapshot, so a director
 * that gets another asset needs CollectTracks again.
 */
#include "ui/framework/media/SimpleGameTimeline.h"

#include "engine/core/D.h"
#include "host/objects/GameObject.h"

namespace VlkGame {

void NamedTracksTimeline::CollectTracks() {
  // Cleared before the asset is checked, so a director without one leaves no tracks of a former
  // asset behind.
  bindings_.clear();
  _dicTracks.clear();
  if (!director_->Asset()) return D::Error("[TimelineMgr] PlayDirector {0} has none playableAsset", director_->Name());
  for (const host::PlayableBinding& output : director_->Asset()->Outputs()) {
    _dicTracks[output.streamName] = output.sourceObject;
    bindings_[output.streamName] = output;
  }
}

host::TrackAsset* NamedTracksTimeline::GetTrack(std::string_view trackName) const {
  auto found = _dicTracks.find(trackName);
  return found == _dicTracks.end() ? nullptr : found->second.get();
}

host::TrackAsset* NamedTracksTimeline::SourceOf(std::string_view trackName) const {
  auto found = bindings_.find(trackName);
  return found == bindings_.end() ? nullptr : found->second.sourceObject.get();
}

host::Marker* NamedTracksTimeline::GetMarker(std::string_view trackName, int index) const {
  const Ref<host::TrackAsset> tracks[] = {GetTrack(trackName)};
  return NthMarker(tracks, index);
}

host::TimelineClip* NamedTracksTimeline::GetClip(std::string_view trackName, int index) const {
  host::TrackAsset* track = GetTrack(trackName);
  // An unknown track gives null, while one without clips is reported and still goes on to NthClip.
  if (!track) D::Error("[TimelineMgr] Get Track return null! {0}", trackName);
  else if (track->clips.empty()) D::Error("[TimelineMgr] Track {0} has none clips", trackName);
  return track ? NthClip(*track, index) : nullptr;
}

void NamedTracksTimeline::SetTrackBinding(std::string_view trackName, host::Object* object) {
  if (director_) director_->SetGenericBinding(SourceOf(trackName), object);
}

bool SimpleGameTimeline::Init(host::GameObject* node) {
  if (!TakeDirectorOf(node)) return false;
  CollectTracks();
  return true;
}

void SimpleGameTimeline::Dispose() {
  // Without a director, setting a binding does nothing and asking for one gives null.
  director_ = nullptr;
  bindings_.clear();
}

host::GameObject* SimpleGameTimeline::GetTrackBinding(std::string_view trackName) const {
  return director_ ? dynamic_cast<host::GameObject*>(director_->GetGenericBinding(SourceOf(trackName))) : nullptr;
}

}  // namespace VlkGame
