/*
 * Answers questions about the whole tree of tracks by walking it from a top group, which isn't
 * visited itself. A parent comes before its children, and siblings keep their order.
 */
#include "host/timeline/TimelineAsset.h"

#include <algorithm>

namespace host {

REGISTER(TimelineAsset);

namespace {

template <class Visit>
void EachBelow(const TrackAsset& parent, const Visit& visit) {
  for (const auto& track : parent.children) {
    visit(*track);
    EachBelow(*track, visit);
  }
}

TrackAsset* FindBelow(const TrackAsset& parent, std::string_view path) {
  for (const auto& track : parent.children) {
    const std::string& name = track->Name();
    // A group can't be the result, but its name may still lead the path.
    if (path == name && !track->IsGroup()) return track.get();
    // The slash is required, so that "Cast" doesn't match "Castle/Hero".
    bool within = path.size() > name.size() && path.starts_with(name) && path[name.size()] == '/';
    // Where the name doesn't lead the path, the whole path goes down, which lets a bare name find
    // a nested track.
    if (TrackAsset* found = FindBelow(*track, within ? path.substr(name.size() + 1) : path)) return found;
  }
  return nullptr;
}

}  // namespace

std::vector<PlayableBinding> TimelineAsset::Outputs() const {
  std::vector<PlayableBinding> outputs;
  EachBelow(top_, [&](TrackAsset& track) { std::ranges::move(track.Outputs(), std::back_inserter(outputs)); });
  return outputs;
}

TrackAsset* TimelineAsset::FindTrack(std::string_view path) const { return FindBelow(top_, path); }

double TimelineAsset::Duration() const {
  // Stays 0 for a timeline without clips and markers.
  double end = 0;
  EachBelow(top_, [&](const TrackAsset& track) {
    for (const TimelineClip& clip : track.clips) end = std::max(end, clip.End());
    for (const Marker& marker : track.markers) end = std::max(end, marker.time);
  });
  return end;
}

}  // namespace host
