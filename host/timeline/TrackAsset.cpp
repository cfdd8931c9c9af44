/*
 * Gives tracks their default mixer and bindings, and reads and checks their content. Loaded has to
 * follow Fields, since it fills in durations that were left out.
 */
#include "host/timeline/TrackAsset.h"

#include <cmath>

#include "host/animation/PlayableGraph.h"

namespace host {

REGISTER(GroupTrack);

void TimelineClip::Fields(FieldList& f) {
  f("name", displayName);
  f("start", start);
  f("duration", duration);
  f("clipIn", clipIn);
  f("timeScale", timeScale);
  f("easeIn", easeIn);
  f("easeOut", easeOut);
  f("pre", pre);
  f("post", post);
  f("asset", asset);
}

Playable* TrackAsset::CreateTrackMixer(PlayableGraph& graph, PlayableDirector&) { return graph.Create<Playable>(); }

bool TrackAsset::IsGroup() const { return GetType().Is(TypeOf<GroupTrack>()); }

std::vector<PlayableBinding> TrackAsset::Outputs() {
  if (IsGroup()) return {};
  // The binding refers back to this track, by which a target can be assigned to it.
  return {{Name(), this, BindingType()}};
}

void TrackAsset::Fields(FieldList& f) {
  std::string name = Name();
  f("name", name);
  f("clips", clips);
  f("markers", markers);
  f("tracks", children);
  // Name is reached through calls, so a copy passes through the list and is put back here.
  Name(name);
}

std::string TrackAsset::Loaded() {
  auto fault = [&](const char* problem) { return "the track \"" + Name() + "\" " + problem; };
  for (TimelineClip& clip : clips) {
    // The tests for null come first; a track without a clip type accepts no clip.
    if (!clip.asset || !ClipType() || !clip.asset->GetType().Is(*ClipType())) return fault("holds a clip that isn't of its kind");
    // A duration of 0 stands for the length of the content; endless content leaves it at 0.
    if (clip.duration == 0 && std::isfinite(clip.asset->Duration())) clip.duration = clip.asset->Duration();
    if (std::min({clip.start, clip.duration, clip.clipIn, clip.easeIn, clip.easeOut}) < 0 || clip.timeScale <= 0 ||
        !std::isfinite(clip.End()))
      return fault("holds a clip with times that can't be");
  }
  for (auto& child : children) {
    if (!child) return fault("holds something that is no track");
    // The first problem ends the search, and its text names the track that has it.
    if (std::string problem = child->Loaded(); !problem.empty()) return problem;
  }
  return {};
}

}  // namespace host
