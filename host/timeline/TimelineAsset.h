#pragma once
#include "host/objects/DataAsset.h"
#include "host/timeline/TrackAsset.h"

namespace host {

// Tracks that play side by side. README.md shows its file.
class TimelineAsset : public DataAsset {
  DESCRIBE(TimelineAsset, DataAsset)

 public:
  std::span<const std::unique_ptr<TrackAsset>> RootTracks() const { return top_.children; }
  // Of all tracks, in the order in which they play: each before those below it.
  std::vector<PlayableBinding> Outputs() const;
  // "Group/Track", or a name alone for the first track that bears it.
  TrackAsset* FindTrack(std::string_view path) const;
  double Duration() const;  // up to the end of the last clip, or the last marker

  template <class T>
  T& AddTrack(std::string_view name) {
    return top_.AddTrack<T>(name);
  }

  void Fields(FieldList& f) override { f("tracks", top_.children); }
  std::string Loaded() override { return top_.Loaded(); }
  bool Strict() const override { return true; }

 private:
  GroupTrack top_;
};

}  // namespace host
