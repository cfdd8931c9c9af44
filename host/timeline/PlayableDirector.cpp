/*
 * Plays a timeline asset through a graph that is built when first needed. Its root settles the
 * time of each frame and tells the clips, a mixer for each track drives the bound target, and a
 * last playable stops the director once the end has been shown. Stop destroys the graph and keeps
 * the time in time_, from which the next build goes on. Bindings made by hand go before the
 * authored ones, and directors that have them are listed, so that an object can be taken out of
 * all of them.
 */
#include "host/timeline/PlayableDirector.h"

#include <algorithm>
#include <cmath>

#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"
#include "host/timeline/PlayingClip.h"

namespace host {

REGISTER(PlayableDirector);

namespace {

// A whole object may be bound to a track that drives one of its components.
Object* Driven(const TrackAsset& track, Object* bound) {
  // What is not a GameObject passes through unchanged; a GameObject without a fitting component
  // gives null.
  auto* object = dynamic_cast<GameObject*>(bound);
  return object ? PlayableDirector::TargetIn(object, track.BindingType()) : bound;
}

// Takes a component or an object. Null, or something of another kind, is part of nothing.
bool IsPartOf(Object* target, const GameObject& whole) {
  auto* component = dynamic_cast<Component*>(target);
  auto* object = component ? component->gameObject() : dynamic_cast<GameObject*>(target);
  return object && object->transform()->IsChildOf(whole.transform());
}

// Never freed, so it can still be used while other statics are being destroyed at exit.
std::vector<Ref<PlayableDirector>>& borrowers = *new std::vector<Ref<PlayableDirector>>;  // things were bound to them by hand

}  // namespace

// The root: keeps the time within the timeline, and tells the clips.
class PlayableDirector::TimelinePlayable : public Playable {
 public:
  explicit TimelinePlayable(PlayableDirector& director) : director_(director) {}
  std::vector<PlayingClip> clips;
  std::vector<std::pair<double, double>> moments;  // from and until when clips act

 private:
  void PrepareFrame(const FrameData&) override {
    if (!director_.asset_) return director_.Stop();  // the mixers' clips are gone
    // The graph goes on in a pause; taking the time of the frame before is what holds the timeline
    // still.
    double time = director_.state_ == State::Paused ? TimeBefore() : Time(), end = director_.duration_;
    // At the start this is -1 and not 0, so that a clip starting at 0 counts as not yet shown.
    const double shown = TimeBefore() > 0 ? TimeBefore() : -1;
    // A long frame must not leap over a clip that acts. With a clip from 1.0 to 1.1 and a frame
    // from 0.9 to 1.2, the time is held just below 1.1, inside the clip.
    for (auto [from, until] : moments)
      if (from > shown && until <= time) time = std::nextafter(until, from);
    // With an end of 4, a time of 9.5 becomes 1.5.
    if (director_.wrap == DirectorWrapMode::Loop && end > 0) time -= std::floor(time / end) * end;
    time = time > 0 ? std::min(time, end) : 0;
    // Comes before the step back for Hold, which therefore reaches only evaluated_ and the clips.
    CorrectTime(time);
    // Held, it shows the last moment of its clips and not what comes after them.
    if (director_.wrap == DirectorWrapMode::Hold && time == end) time = std::nextafter(end, 0.0);
    director_.evaluated_ = time;
    for (PlayingClip& clip : clips) clip.Show(TimeBefore(), time);
  }

  PlayableDirector& director_;
};

// Comes after all mixers, which may have moved the time or the speed.
class PlayableDirector::Ending : public Playable {
 public:
  explicit Ending(PlayableDirector& director) : director_(director) {}

 private:
  void ProcessFrame(const FrameData& frame, Object*) override {
    // Frames without playback leave the director as it is, and so do the wrap modes Hold and Loop.
    if (!frame.playback || director_.state_ != State::Playing || director_.wrap != DirectorWrapMode::None) return;
    double end = director_.duration_;
    // evaluated_ says that the end has been shown, Time that no mixer has moved away from it
    // since. A speed of zero or less does not end the play.
    if (director_.evaluated_ >= end && director_.Time() >= end && director_.Root()->Speed() > 0) director_.Stop();
  }

  PlayableDirector& director_;
};

void PlayableDirector::Build() {
  // Emptied before it is called, so it runs for this build alone.
  std::exchange(beforeNextRun, nullptr)();
  graph_ = new PlayableGraph;
  graph_->resolver = this;
  auto* root = graph_->Create<TimelinePlayable>(*this);
  std::vector<std::pair<TrackAsset*, Playable*>> mixers;
  for (const PlayableBinding& output : asset_->Outputs()) {
    TrackAsset& track = *output.sourceObject;
    Playable* mixer = track.CreateTrackMixer(*graph_, *this);
    root->AddInput(mixer, 1);
    for (TimelineClip& clip : track.clips) {
      // The clip keeps the number of its input, which ties it to its place in the mixer.
      int index = mixer->AddInput(clip.asset->CreatePlayable(*graph_, *this));
      root->clips.emplace_back(track, index, *mixer);
      // Clips of a microsecond or less are left out: there would be next to no time inside them to
      // hold at.
      if (clip.asset->Acts() && clip.duration > 1e-6) root->moments.emplace_back(clip.start, clip.End());
    }
    mixers.emplace_back(&track, mixer);
  }
  // What comes into view has its pose in the same frame.
  std::ranges::stable_partition(mixers, [](auto& one) { return one.first->BindingType() == &TypeOf<GameObject>(); });
  // The position in outputs_ has to equal the number of the graph's output, since UpdateOutput
  // uses it as such. That is why the ending is added after the tracks and is not entered here.
  outputs_.clear();
  for (auto [track, mixer] : mixers) {
    graph_->AddOutput(mixer, Driven(*track, GetGenericBinding(track)));
    outputs_.emplace_back(track);
  }
  auto* ending = graph_->Create<Ending>(*this);
  root->AddInput(ending, 1);
  graph_->AddOutput(ending, nullptr);
  duration_ = asset_->Duration();  // only now: tracks may have changed their clips
  // Goes on from the time that was set before the build or kept by the last Stop.
  root->Time(time_);
}

// Stops first, because the graph refers to the tracks and clips of the old asset.
void PlayableDirector::Asset(TimelineAsset* asset) {
  Stop();
  asset_ = asset;
  time_ = 0;
}

double PlayableDirector::Time() const { return Root() ? Root()->Time() : time_; }

// Sets both, so the time also holds when there is no graph yet and Build takes it over.
void PlayableDirector::Time(double seconds) {
  time_ = seconds;
  if (Root()) Root()->Time(seconds);
}

void PlayableDirector::Play() {
  // A call from within Stop is remembered, and Stop carries it out when it has finished.
  if (stopping_) playAgain_ = true;
  if (stopping_ || !asset_ || !ActiveAndEnabled() || state_ == State::Playing) return;
  // Stopped at 10 of 10, it starts over from 0. From a pause it keeps its time, even at the end.
  if (state_ == State::Stopped && Time() >= Duration()) Time(0);
  if (!graph_) Build();
  // Set before the event, so a listener that calls Play again returns at once.
  state_ = State::Playing;
  graph_->Play();
  played(this);
}

void PlayableDirector::Stop() {
  // Stopping the graph can switch objects and so lead back here; the flag keeps that from running
  // twice.
  if (!graph_ || stopping_) return;
  stopping_ = true;
  graph_->Stop();
  // What a screen shows when it opens begins anew when that opens again.
  time_ = state_ != State::Stopped && !ActiveAndEnabled() ? 0 : Time();
  // The time has been read by now, since the root goes with the graph. graph_ is emptied first, so
  // nothing called during the destruction finds it.
  DestroyNow(std::exchange(graph_, nullptr));
  stopping_ = false;
  bool again = std::exchange(playAgain_, false);
  // A graph that was only evaluated ends without the event, as its state was Stopped all along.
  if (std::exchange(state_, State::Stopped) != State::Stopped) stopped(this);
  // A listener may have destroyed the director in the meantime.
  if (again && Alive()) Play();
}

void PlayableDirector::Pause() {
  // The graph is not told; the root holds the time while this state lasts.
  if (state_ == State::Playing) state_ = State::Paused;
}

void PlayableDirector::Resume() {
  // Goes through Play, so the played event is raised again.
  if (state_ == State::Paused) Play();
}

// Shows the current time without changing the state. A graph built here stays until Stop.
void PlayableDirector::Evaluate() {
  if (!asset_ || stopping_) return;
  if (!graph_) Build();
  graph_->Evaluate();
}

Object* PlayableDirector::TargetIn(GameObject* object, const Type* bindingType) {
  if (!object || !bindingType) return nullptr;
  if (bindingType == &TypeOf<GameObject>()) return object;
  // If several components fit, the first one is taken.
  for (Component* component : object->Components())
    if (component->GetType().Is(*bindingType)) return component;
  return nullptr;
}

Object* PlayableDirector::GetGenericBinding(const TrackAsset* track) const {
  if (!track) return nullptr;
  // An entry with a null target counts too: it hides the authored binding.
  for (const Bound& bound : rebound_)
    if (bound.track.get() == track) return bound.target;
  // Authored bindings go by name. The name has to lead to this very track, so of two tracks with
  // one name only the one that FindTrack gives is bound.
  for (const Named& binding : bindings_)
    if (asset_ && asset_->FindTrack(binding.name) == track) return TargetIn(binding.object, track->BindingType());
  return nullptr;
}

// The old entry goes first, so a track has one at most; a running graph gets the new target at
// once.
void PlayableDirector::SetGenericBinding(TrackAsset* track, Object* target) {
  if (!track) return;
  Unbind(track);
  if (std::ranges::find(borrowers, this, &Ref<PlayableDirector>::get) == borrowers.end()) borrowers.emplace_back(this);
  rebound_.push_back({track, target});
  UpdateOutput(*track);
}

void PlayableDirector::ClearGenericBinding(TrackAsset* track) {
  Unbind(track);
  // With the entry gone, the authored binding applies again, if there is one.
  if (track) UpdateOutput(*track);
}

void PlayableDirector::Unbind(const TrackAsset* track) {
  // Entries whose track no longer exists are cleared out along the way.
  std::erase_if(rebound_, [&](const Bound& bound) { return !bound.track || bound.track.get() == track; });
}

void PlayableDirector::UpdateOutput(const TrackAsset& track) {
  // Without a graph there is nothing to do: Build looks the bindings up itself.
  for (size_t i = 0; graph_ && i < outputs_.size(); ++i)
    if (outputs_[i].get() == &track) graph_->OutputTarget(int(i), Driven(track, GetGenericBinding(&track)));
}

void PlayableDirector::LetGoOf(const GameObject& object) {
  std::erase_if(borrowers, [](const Ref<PlayableDirector>& one) { return !one; });
  // What is shown again may bind things at once.
  for (size_t i = 0; i < borrowers.size(); ++i) {
    // Held by value, because the list may grow and move its elements while outputs change below.
    const Ref<PlayableDirector> director = borrowers[i];
    if (IsPartOf(director, object)) continue;  // it goes with it
    for (size_t one = 0; director && one < director->rebound_.size(); ++one) {
      Bound& bound = director->rebound_[one];
      if (!IsPartOf(bound.target, object)) continue;
      if (auto* renderer = dynamic_cast<Renderer*>(bound.target.get())) renderer->SetPropertyBlock(nullptr);
      // The entry stays with a null target. Removing it would bring the authored binding back.
      bound.target = nullptr;
      if (TrackAsset* track = bound.track) director->UpdateOutput(*track);
    }
  }
}

GameObject* PlayableDirector::GetReferenceValue(std::string_view name) const {
  auto found = std::ranges::find(references_, name, &Named::name);
  return found == references_.end() ? nullptr : found->object.get();
}

void PlayableDirector::SetReferenceValue(std::string_view name, GameObject* object) {
  // Replaces an earlier entry of that name, so a name occurs once. A null object is stored, and
  // reads the same as a missing name.
  std::erase_if(references_, [&](const Named& reference) { return reference.name == name; });
  references_.push_back({std::string(name), object});
}

void PlayableDirector::OnEnable() {
  // Applies at each enabling, not just the first; after a disabled stop, Stop has set the time to
  // 0.
  if (playOnAwake) Play();
}

void PlayableDirector::OnCopied(const Copies& copies) {
  if (graph_) graph_->OnCopied(copies);
}

void PlayableDirector::OnDestroyed() {
  Component::OnDestroyed();
  Stop();  // a graph that was only evaluated
}

void PlayableDirector::Named::Fields(FieldList& f) {
  f("name", name);
  f("object", object);
}

// Bindings made by hand and the current time are not among the fields.
void PlayableDirector::Fields(FieldList& f) {
  f("asset", asset_);
  f("playOnAwake", playOnAwake);
  f("preview", preview);
  f("wrap", wrap);
  f("bindings", bindings_);
  f("references", references_);
}

}  // namespace host
