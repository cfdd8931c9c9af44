#pragma once
#include <map>

#include "ui/framework/media/TimelineWrapper.h"

namespace VlkGame {

// A director whose tracks are known by name. Of two with one name, the later counts. Markers and clips are counted from 1,
// in the order of time; the time of one that isn't there is 0.
class NamedTracksTimeline : public TimelineWrapper {
 public:
  void Play() { PlayFromStart(); }

  host::TrackAsset* GetTrack(std::string_view trackName) const;
  host::Marker* GetMarker(std::string_view trackName, int index) const;
  host::TimelineClip* GetClip(std::string_view trackName, int index) const;
  double GetTimeByMarker(std::string_view trackName, int index) const { return TimeOf(GetMarker(trackName, index)); }
  double GetTimeByClip(std::string_view trackName, int index) const { return TimeOf(GetClip(trackName, index)); }
  void SetTimeToMarker(std::string_view trackName, int index) { SetTime(GetTimeByMarker(trackName, index)); }
  void SetTimeToClip(std::string_view trackName, int index) { SetTime(GetTimeByClip(trackName, index)); }
  void SetTrackBinding(std::string_view trackName, host::Object* object);

 protected:
  void CollectTracks();
  host::TrackAsset* SourceOf(std::string_view trackName) const;

  std::map<std::string, host::PlayableBinding, std::less<>> bindings_;
  std::map<std::string, Ref<host::TrackAsset>, std::less<>> _dicTracks;
};

// For the director on a node.
class SimpleGameTimeline : public NamedTracksTimeline {
 public:
  using NamedTracksTimeline::_dicTracks;

  bool Init(host::GameObject* node);
  void Dispose();
  host::GameObject* GetTrackBinding(std::string_view trackName) const;  // none where a component is bound
};

}  // namespace VlkGame
