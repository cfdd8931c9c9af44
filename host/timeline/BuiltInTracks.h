#pragma once
#include "host/animation/AnimationClip.h"
#include "host/timeline/TrackAsset.h"

namespace host {

class AnimationPlayableAsset : public PlayableAsset {
  DESCRIBE(AnimationPlayableAsset, PlayableAsset)

 public:
  Ref<AnimationClip> clip;

  Playable* CreatePlayable(PlayableGraph& graph, PlayableDirector& director) override;
  unsigned Caps() const override { return kAllCaps & ~kLooping; }  // a motion knows by itself whether it loops
  double Duration() const override { return clip ? clip->Length() : 0; }
  bool Stays() const override { return true; }
  void Fields(FieldList& f) override { f("clip", clip); }
};

// Plays motions on an Animator, whose controller gets the weight that they leave.
class AnimatorTrack : public TrackAsset {
  DESCRIBE_AS("AnimationTrack", AnimatorTrack, TrackAsset)

 public:
  const Type* ClipType() const override { return &TypeOf<AnimationPlayableAsset>(); }
  const Type* BindingType() const override;
  Playable* CreateTrackMixer(PlayableGraph& graph, PlayableDirector& director) override;
};

class ActivationPlayableAsset : public PlayableAsset {
  DESCRIBE(ActivationPlayableAsset, PlayableAsset)

 public:
  Playable* CreatePlayable(PlayableGraph& graph, PlayableDirector& director) override;
};

// Its object is active during its clips and at no other time of the timeline. It stays as the end shows it; where the timeline is
// cut short, it is as before.
class ActivationTrack : public TrackAsset {
  DESCRIBE(ActivationTrack, TrackAsset)

 public:
  const Type* ClipType() const override { return &TypeOf<ActivationPlayableAsset>(); }
  const Type* BindingType() const override;
  Playable* CreateTrackMixer(PlayableGraph& graph, PlayableDirector& director) override;
};

}  // namespace host
