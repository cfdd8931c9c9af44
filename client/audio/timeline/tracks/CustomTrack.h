#pragma once
// What the game's own kinds of tracks share. A kind is:
//
//   a behaviour   one clip's settings and state: a host::Playable with Fields
//   a clip        CustomClip<behaviour, caps>: holds the template that each graph copies
//   a mixer       TrackMixer<behaviour>: acts in each frame, on the behaviours and their weights
//   a track       CustomTrack<clip, mixer>: names its clips, and tells them and the mixer what they must know
#include <optional>

#include "host/timeline/PlayableDirector.h"

namespace TimelineExt {

using host::FieldList;
using host::FrameData;
using host::PlayableDirector;
using host::TimelineClip;

// For kinds whose clips are moments: new ones get a usual duration.
class FirstSightBehaviour : public host::Playable {
 public:
  bool isInit = false;  // it has had that, and keeps its own
};

template <class Behaviour, unsigned kCaps>
class CustomClip : public host::PlayableAsset {
 public:
  Behaviour Template;

  host::Playable* CreatePlayable(host::PlayableGraph& graph, PlayableDirector&) override {
    return graph.Create<Behaviour>(Template);
  }
  unsigned Caps() const override { return kCaps; }
  bool Acts() const override { return std::derived_from<Behaviour, FirstSightBehaviour>; }
  void Fields(FieldList& f) override { f("template", Template); }
};

template <class Behaviour>
class TrackMixer : public host::Playable {
 public:
  // Both are there whenever a frame is processed.
  Ref<PlayableDirector> m_Director;
  std::span<TimelineClip> m_Clips;

 protected:
  Behaviour& BehaviourOf(int clip) const { return static_cast<Behaviour&>(*Input(clip)); }
  bool IsActive(int clip) const { return InputWeight(clip) > 0; }
  double Now() const { return m_Director->EvaluatedTime(); }
  bool IsInside(int clip) const { return Now() > m_Clips[size_t(clip)].start && Now() < m_Clips[size_t(clip)].End(); }

  // What is done for one clip may stop the timeline: then no other follows.
  template <class Each>
  void ForClips(Each each) {
    for (int i = 0; Alive() && i < InputCount(); ++i) each(i, BehaviourOf(i));
  }
};

template <class Clip, class Mixer>
class CustomTrack : public host::TrackAsset {
 public:
  const Type* ClipType() const override { return &TypeOf<Clip>(); }

  host::Playable* CreateTrackMixer(host::PlayableGraph& graph, PlayableDirector& director) override {
    auto* mixer = graph.Create<Mixer>();
    mixer->m_Director = &director;
    mixer->m_Clips = clips;
    Begin(*mixer);
    for (TimelineClip& clip : clips) {
      auto& asset = static_cast<Clip&>(*clip.asset);
      if constexpr (requires { asset.Template.isInit; }) {
        if (auto usual = asset.Template.isInit ? std::nullopt : FirstSightDuration(director)) {
          clip.duration = *usual;
          asset.Template.isInit = true;
        }
      }
      Prepare(clip, asset, *mixer);
    }
    return mixer;
  }

 protected:
  virtual void Begin(Mixer&) {}
  virtual std::optional<double> FirstSightDuration(PlayableDirector&) { return 0.5; }  // none: not this time
  virtual void Prepare(TimelineClip&, Clip&, Mixer&) {}
};

// For kinds whose clips act once, when the playhead enters them.
class EdgeBehaviour : public FirstSightBehaviour {
 public:
  bool isExecuted = false;

  bool Enters(bool active) { return active && !std::exchange(isExecuted, true); }
  // It can then act again.
  bool Leaves(bool active) { return !active && std::exchange(isExecuted, false); }
  void Fields(FieldList& f) {
    f("isExecuted", isExecuted);
    f("isInit", isInit);
  }
};

}  // namespace TimelineExt
