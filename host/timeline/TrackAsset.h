#pragma once
// A track of a timeline and its clips. A kind of track derives from TrackAsset, its clips' content from PlayableAsset.
#include <limits>
#include <memory>
#include <span>
#include <vector>

#include "host/objects/Fields.h"

namespace host {

class Playable;
class PlayableDirector;
class PlayableGraph;
class TrackAsset;

// Which of a clip's settings count for its kind.
enum ClipCaps : unsigned {
  kNoCaps = 0,
  kLooping = 1,
  kExtrapolation = 2,
  kClipIn = 4,
  kSpeedMultiplier = 8,
  kBlending = 16,
  kAllCaps = ~0u
};

class PlayableAsset : public Object {
  DESCRIBE(PlayableAsset, Object)

 public:
  virtual Playable* CreatePlayable(PlayableGraph& graph, PlayableDirector& director) = 0;
  virtual unsigned Caps() const { return kNoCaps; }
  virtual double Duration() const { return std::numeric_limits<double>::infinity(); }
  virtual bool Acts() const { return false; }   // no slow frame may pass over it
  virtual bool Stays() const { return false; }  // what it shows at its end is seen on, so that it must get there
  virtual void Fields(FieldList&) {}
};

// Times are seconds.
struct TimelineClip {
  // What it does in the gap before or behind it.
  enum class Extrapolation { None, Hold, Loop, PingPong, Continue };

  std::string displayName;
  double start = 0, duration = 0, clipIn = 0, timeScale = 1, easeIn = 0, easeOut = 0;
  Extrapolation pre = Extrapolation::None, post = Extrapolation::None;
  std::unique_ptr<PlayableAsset> asset;

  double End() const { return start + duration; }
  void Fields(FieldList& f);
};

struct Marker {
  std::string name;
  double time = 0;
  void Fields(FieldList& f) {
    f("name", name);
    f("time", time);
  }
};

// What a track plays on.
struct PlayableBinding {
  std::string streamName;
  Ref<TrackAsset> sourceObject;
  const Type* outputTargetType = nullptr;  // GameObject or a component; none where it needs nothing
};

class TrackAsset : public Object {
  DESCRIBE(TrackAsset, Object)

 public:
  // None of them may change in number while a director plays the timeline.
  std::vector<TimelineClip> clips;
  std::vector<Marker> markers;
  std::vector<std::unique_ptr<TrackAsset>> children;

  virtual const Type* ClipType() const { return nullptr; }  // none: it holds no clips
  virtual const Type* BindingType() const { return nullptr; }
  // Before the clips make their playables, which become its inputs.
  virtual Playable* CreateTrackMixer(PlayableGraph& graph, PlayableDirector& director);

  bool IsGroup() const;
  std::vector<PlayableBinding> Outputs();  // its own; a group has none

  template <class T>
  T& AddClip(double start, double duration) {
    clips.push_back({.start = start, .duration = duration, .asset = std::make_unique<T>()});
    return static_cast<T&>(*clips.back().asset);
  }
  template <class T>
  T& AddTrack(std::string_view name) {
    children.push_back(std::make_unique<T>());
    children.back()->Name(name);
    return static_cast<T&>(*children.back());
  }

  virtual void Fields(FieldList& f);
  // Completes what was read; says what is wrong with it or with a track below it.
  std::string Loaded();
};

class GroupTrack : public TrackAsset {
  DESCRIBE(GroupTrack, TrackAsset)
};

}  // namespace host
