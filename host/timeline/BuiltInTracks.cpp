#include "host/timeline/BuiltInTracks.h"

#include "host/animation/Animator.h"
#include "host/animation/PlayableGraph.h"
#include "host/objects/GameObject.h"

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

Playable* AnimationPlayableAsset::CreatePlayable(PlayableGraph& graph, PlayableDirector&) {
  return graph.Create<AnimationClipPlayable>(clip);
}
const Type* AnimatorTrack::BindingType() const { return &TypeOf<Animator>(); }

Playable* ActivationPlayableAsset::CreatePlayable(PlayableGraph& graph, PlayableDirector&) { return graph.Create<Playable>(); }
const Type* ActivationTrack::BindingType() const { return &TypeOf<GameObject>(); }
Playable* ActivationTrack::CreateTrackMixer(PlayableGraph& graph, PlayableDirector&) { return graph.Create<ActivationMixer>(); }

}  // namespace host
