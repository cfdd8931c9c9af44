/*
 * Supplies the playables for animation and activation tracks: an asset makes one for each clip,
 * and the track makes the mixer that applies them to its target. The activation mixer switches an
 * object by the weights of its clips and keeps the object's earlier state in a Loan, to give back
 * at the stop. The animator mixer tells the pose when the time lies before the first clip, and
 * resets the figure when it loses its target.
 */
#include "host/timeline/BuiltInTracks.h"

#include "host/animation/Animator.h"
#include "host/animation/PlayableGraph.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"
#include "host/timeline/Loan.h"
#include "host/timeline/PlayableDirector.h"

namespace host {

REGISTER(AnimationPlayableAsset);
REGISTER(AnimatorTrack);
REGISTER(ActivationPlayableAsset);
REGISTER(ActivationTrack);

namespace {

// Track and director are held by reference, so both have to outlive the graph that owns this
// mixer.
class ActivationMixer : public Playable {
 public:
  ActivationMixer(const TrackAsset& track, const PlayableDirector& director) : track_(track), director_(director) {}

 private:
  bool AtEnd() const { return director_.Time() >= director_.Duration(); }
  void ProcessFrame(const FrameData&, Object* target) override {
    auto* object = dynamic_cast<GameObject*>(target);
    if (!object || InputCount() == 0) return;
    // Has to come before SetActive, while the object still shows its own state. If another
    // timeline already has the object, its loan is shared and the state passed here is ignored.
    if (!loan_ || loan_->thing.get() != object) loan_ = Seen::Of(*object, object->ActiveSelf());
    // The end itself lies in no clip, but what is shown up to there stays.
    bool active = AtEnd() && std::ranges::any_of(track_.clips, [&](auto& clip) { return clip.End() >= director_.Duration(); });
    // With a duration of 10, a clip from 8 to 10 has already set this at time 10, and one from 3
    // to 5 has not. Otherwise a clip with weight decides.
    for (int i = 0; i < InputCount(); ++i) active = active || InputWeight(i) > 0;
    object->SetActive(active);
  }
  void OnTargetLost(Object&) override { GiveBack(); }
  void OnGraphStop() override {
    // At the end the shown state becomes the object's own, so GiveBack leaves it. A stop before
    // that restores the earlier one.
    if (AtEnd() && loan_ && loan_->thing) loan_->own = loan_->thing->ActiveSelf();
    GiveBack();
  }
  void OnCopied(const Copies& copies) override {
    // A copy made during play gets the state from before the loan, not the one that the timeline
    // shows.
    if (GameObject* copy = loan_ ? copies.Of(loan_->thing.get()) : nullptr) copy->SetActive(loan_->own);
  }
  void GiveBack() {
    // Only the last holder of a shared loan changes the object; the others just let go.
    Seen::End(loan_, [](GameObject& object, bool active) { object.SetActive(active); });
  }

  const TrackAsset& track_;
  const PlayableDirector& director_;
  using Seen = Loan<GameObject, bool>;
  std::shared_ptr<Seen> loan_;
};

}  // namespace

// Before its first clip a figure is as it was authored, whatever an earlier play has left.
class AnimatorTrackMixer : public Playable {
 public:
  AnimatorTrackMixer(const TrackAsset& track, const PlayableDirector& director) : director_(director) {
    // Without clips this stays infinite, so the track waits for its whole length.
    for (const TimelineClip& clip : track.clips) first_ = std::min(first_, clip.start);
  }

 private:
  void AddPose(Animator& animator, float) override {
    const bool waits = director_.EvaluatedTime() < first_;
    // The pose hears only of changes. If the first clip has been reached by the first frame, there
    // is no call until the time goes back before it.
    if (waits != waits_) animator.pose_.AddRest(waits);
    waits_ = waits;
  }
  void OnTargetLost(Object& target) override {
    auto* animator = dynamic_cast<Animator*>(&target);
    if (!animator) return;
    // What the track has added is dropped first; then the figure goes to rest and takes a step of
    // no time, so that it does not keep the old pose.
    animator->pose_.Discard();
    animator->taken_ = 0;  // what it has got in this very frame
    animator->Rest();
    animator->Step(0);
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

// An activation clip has nothing to play: its playable only carries the weight that the mixer
// reads.
Playable* ActivationPlayableAsset::CreatePlayable(PlayableGraph& graph, PlayableDirector&) { return graph.Create<Playable>(); }
const Type* ActivationTrack::BindingType() const { return &TypeOf<GameObject>(); }
Playable* ActivationTrack::CreateTrackMixer(PlayableGraph& graph, PlayableDirector& director) {
  return graph.Create<ActivationMixer>(*this, director);
}

}  // namespace host
