/*
 * Mixes the clips of a list of named states into one pose a frame. Play, CrossFade and Blend only
 * set a target weight and a fade speed on the states; Animate then moves weights and times on,
 * adds the playing states to pose_, and writes or discards that pose. A queued clip waits until
 * Animate finds the playing ones near enough to their ends. Stopping resets time and weight but
 * keeps the state and its speed in the list.
 */
#include "host/animation/Animation.h"

#include <algorithm>

#include "host/objects/Transform.h"

namespace host {

REGISTER(Animation);

static bool Ends(const AnimationClip& clip) { return clip.wrap == WrapMode::Default || clip.wrap == WrapMode::Once; }

void Animation::State::Fields(FieldList& f) {
  f("name", name);
  f("clip", clip);
  if (name.empty() && clip) name = clip->Name();
}

void Animation::Fields(FieldList& f) {
  f("clips", states_);
  f("clip", clip_);
  f("playAutomatically", playAutomatically_);
  f("alwaysAnimate", alwaysAnimate_);
}

Animation::State* Animation::FindState(std::string_view name) {
  auto found = std::ranges::find(states_, name, &State::name);
  return found == states_.end() || !found->clip ? nullptr : &*found;
}

AnimationClip* Animation::GetClip(std::string_view name) const {
  auto found = std::ranges::find(states_, name, &State::name);
  return found == states_.end() ? nullptr : found->clip.get();
}

void Animation::AddClip(AnimationClip* clip, std::string_view name) {
  if (!clip || GetClip(name) == clip) return;
  State state;
  state.name = name;
  state.clip = clip;
  // Compared with the copy in state, since the view passed in may point into a name that is erased
  // here.
  std::erase_if(states_, [&](const State& old) { return old.name == state.name; });
  states_.push_back(std::move(state));
}

void Animation::OnEnable() {
  PosePlayer::OnEnable();
  if (playAutomatically_ && !IsPlaying()) Play();
}

void Animation::OnDisable() {
  PosePlayer::OnDisable();
  // What is shown again plays from its start; a player that is only switched off waits.
  if (Enabled()) Stop();
}

bool Animation::Play() {
  if (!clip_) return false;
  auto known = std::ranges::find_if(states_, [&](const State& state) { return state.clip.Same(clip_); });
  if (known != states_.end()) return Play(known->name);
  AddClip(clip_, clip_->Name());
  return Play(clip_->Name());
}

bool Animation::CrossFade(std::string_view name, float seconds) {
  State* state = FindState(name);
  if (!state) return false;
  // Cleared only once the name is found, so a wrong name leaves the playing clips and the queue as
  // they were.
  queue_.clear();
  FadeTo(*state, seconds);
  return true;
}

void Animation::FadeTo(State& state, float seconds) {
  for (State& other : states_) {
    if (&other == &state || !other.enabled) continue;
    Fade(other, 0, seconds);
    // Set after Fade, which clears it. With no seconds the weight is already 0 here, and the state
    // stops before the others are counted below.
    other.stopsAtZero_ = true;
    if (other.weight <= 0) Stop(other);
  }
  // With nothing to fade from it is there at once, also while time stands still.
  const bool alone = std::ranges::none_of(states_, [&](const State& other) { return &other != &state && other.enabled; });
  Fade(state, 1, alone ? 0 : seconds);
}

void Animation::Fade(State& state, float weight, float seconds) {
  if (!state.enabled && state.speed < 0 && state.time == 0) state.time = state.Length();
  // From 0 to 1 in one second is a speed of 1. Asked for again at 0.25 it would drop to 0.75, so
  // the faster one is kept while the target is the same.
  float speed = seconds > 0 ? std::abs(weight - state.weight) / seconds : 0;
  // Asked for again each frame, a fade must still come to its end.
  if (speed > 0 && state.target_ == weight) speed = std::max(speed, state.fadeSpeed_);
  state.enabled = true;
  state.stopsAtZero_ = false;
  state.target_ = weight;
  state.fadeSpeed_ = speed;
  if (speed == 0) state.weight = weight;
}

bool Animation::CrossFadeQueued(std::string_view name, float seconds) {
  if (!GetClip(name)) return false;
  queue_.push_back({std::string(name), seconds});
  return true;
}

bool Animation::Blend(std::string_view name, float weight, float seconds) {
  State* state = FindState(name);
  // Fade clears stopsAtZero_, so a state blended down to 0 keeps playing without weight.
  if (state) Fade(*state, std::max(weight, 0.0f), seconds);
  return state;
}

void Animation::Stop(State& state) {
  state.enabled = false;
  // A fadeSpeed_ left over would hurry the next fade to the same target.
  state.time = state.weight = state.fadeSpeed_ = 0;
}

void Animation::Stop(std::string_view name) {
  if (State* state = FindState(name)) Stop(*state);
}

void Animation::TakeBack(std::string_view name) {
  Stop(name);
  Rest();
  pose_.Apply(*transform(), Pose::Blend::OverRest);
}

void Animation::Stop() {
  for (State& state : states_) Stop(state);
  queue_.clear();
}

bool Animation::IsPlaying() const { return std::ranges::any_of(states_, &State::enabled); }

bool Animation::IsPlaying(std::string_view name) const {
  return std::ranges::any_of(states_, [&](const State& state) { return state.enabled && state.name == name; });
}

void Animation::StartQueued() {
  State* next = FindState(queue_.front().name);
  float fade = queue_.front().fade;
  for (const State& state : states_) {
    if (!state.enabled) continue;
    // A playing clip that is itself next must end first, and one that loops, clamps or stands
    // still holds the queue back.
    if (&state == next || !Ends(*state.clip) || state.speed == 0) return;
    // Seconds left at the state's own speed: at time 0.5 and speed -2, -0.5 / -2 gives 0.25, which
    // lets a fade of 0.3 begin.
    if ((state.speed > 0 ? state.Length() - state.time : -state.time) / state.speed > fade) return;
  }
  queue_.erase(queue_.begin());
  if (next) FadeTo(*next, fade);
}

void Animation::Animate(float seconds) {
  bool any = false;
  for (State& state : states_) {
    if (!state.enabled) continue;
    if (state.fadeSpeed_ > 0) {
      float step = state.fadeSpeed_ * seconds;
      if (std::abs(state.target_ - state.weight) > step + 1e-6f) {
        state.weight += std::copysign(step, state.target_ - state.weight);
      } else {
        state.weight = state.target_;
        state.fadeSpeed_ = 0;
      }
    }
    if (!state.clip || (state.stopsAtZero_ && state.weight <= 0)) {
      Stop(state);
      continue;
    }
    double from = state.time;
    state.time += seconds * state.speed;
    pose_.Add(*state.clip, from, state.time, state.weight);
    any = true;
    // Stopped after it was added, so that its last pose still counts in the mix.
    if (Ends(*state.clip) && (state.speed < 0 ? state.time <= 0 : state.time >= state.Length())) Stop(state);
  }
  if (!queue_.empty()) StartQueued();
  if (!any) return;
  // The last pose is written also unseen: it stays.
  if (alwaysAnimate_ || IsSeen() || !IsPlaying()) pose_.Apply(*transform(), Pose::Blend::Normalised);
  else pose_.Discard();
  // Told last, also for a discarded pose: a receiver that adds clips here can't move states_ under
  // the loop.
  pose_.TellEvents(*this);
}

}  // namespace host
