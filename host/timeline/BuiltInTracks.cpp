#include "host/timeline/BuiltInTracks.h"

#include "host/animation/Animator.h"
#include "host/animation/PlayableGraph.h"
#include "host/objects/GameObject.h"
#include "host/timeline/PlayableDirector.h"

namespace host {

REGISTER(AnimationPlayableAsset);
REGISTER(AnimatorTrack);
REGISTER(ActivationPlayableAsset);
REGISTER(ActivationTrack);

namespace {

class ActivationMixer : public Playable {
  void ProcessFrame(const FrameData&, Object* target) override {
    bool active = false;
    for (int i = 0; i < InputCount(); ++i) active = active || InputWeight(i) > 0;
    if (auto* object = dynamic_cast<GameObject*>(target)) object->SetActive(active);
  }
};

}  // namespace

// Before its first clip a figure is as it was authored, whatever an earlier play has left.
class AnimatorTrackMixer : public Playable {
 public:
  AnimatorTrackMixer(const TrackAsset& track, const PlayableDirector& director) : director_(director) {
    for (const TimelineClip& clip : track.clips) first_ = std::min(first_, clip.start);
  }

 private:
  void AddPose(Animator& animator, float) override {
    const bool waits = director_.EvaluatedTime() < first_;
    if (waits && !waits_) animator.pose_.AddRest();
    waits_ = waits;
  }

  const PlayableDirector& director_;
  double first_ = std::numeric_limits<double>::infinity();
  bool waits_ = false;
};

Playable* AnimationPlayableAsset::CreatePlayable(PlayableGraph& graph, PlayableDirector&) {
  return graph.Create<AnimationClipPlayable>(clip);
}
const Type* AnimatorTrack::BindingType() const { return &TypeOf<Animator>(); }
Playable* AnimatorTrack::CreateTrackMixer(PlayableGraph& graph, PlayableDirector& director) {
  return graph.Create<AnimatorTrackMixer>(*this, director);
}

Playable* ActivationPlayableAsset::CreatePlayable(PlayableGraph& graph, PlayableDirector&) { return graph.Create<Playable>(); }
const Type* ActivationTrack::BindingType() const { return &TypeOf<GameObject>(); }
Playable* ActivationTrack::CreateTrackMixer(PlayableGraph& graph, PlayableDirector&) { return graph.Create<ActivationMixer>(); }

}  // namespace host
