/*
 * Plays the states of an AnimatorController and mixes their clips into a pose. Advance moves the
 * runs on, ends a fade that is over and then looks for a transition; AddTo hands the clips over
 * with their weights. CrossFade and TakeAny both change state through Enter, which puts the new
 * run at the back of the shared list. The parameter values are the machine's own copy, in the
 * controller's order, so conditions and blends reach them by index.
 */
#include "host/animation/StateMachine.h"

#include <algorithm>

#include "host/animation/Pose.h"

namespace host {

void StateMachine::Controller(AnimatorController* controller) {
  controller_ = controller;
  values_.clear();
  runs_.clear();
  cut_ = false;
  if (!controller) return;
  for (const auto& parameter : controller->parameters) values_.push_back(parameter.value);
  if (!controller->states.empty()) Enter(0, 0, 0);
}

float StateMachine::Parameter(std::string_view name) const {
  int index = controller_ ? controller_->FindParameter(name) : -1;
  return index < 0 ? 0 : values_.at(size_t(index));
}

void StateMachine::Parameter(std::string_view name, float value) {
  if (int index = controller_ ? controller_->FindParameter(name) : -1; index >= 0 && std::isfinite(value))
    values_.at(size_t(index)) = value;
}

float StateMachine::Mix::Length() const {
  // A missing or empty clip counts as one second, so Advance doesn't divide by zero. Clips of 1
  // and 2 seconds mixed at 0.25 give 1.25.
  auto length = [](const AnimationClip* clip) { return clip && clip->Length() > 0 ? clip->Length() : 1.0f; };
  return glm::mix(length(first), length(second), part);
}

StateMachine::Mix StateMachine::MixOf(int index) const {
  const AnimatorController::State& state = controller_->states[size_t(index)];
  if (state.blend.empty()) return {state.clip};
  float at = values_.at(size_t(state.blendIndex));
  // Needs the motions in ascending order of `at`. Outside their range one clip plays alone;
  // between motions at 0 and 2, a value of 0.5 gives the second a part of 0.25.
  auto above = std::ranges::upper_bound(state.blend, at, {}, &AnimatorController::Motion::at);
  if (above == state.blend.begin()) return {above->clip};
  if (above == state.blend.end()) return {above[-1].clip};
  return {above[-1].clip, above->clip, (at - above[-1].at) / (above->at - above[-1].at)};
}

AnimatorStateInfo StateMachine::Info(const Run& run) const {
  return {controller_->states[size_t(run.state)].hash, float(run.time), MixOf(run.state).Length()};
}

bool StateMachine::CrossFade(int hash, float fraction, std::optional<float> normalizedTime) {
  int state = controller_ ? controller_->FindState(hash) : -1;
  if (state < 0) return false;
  // The newest run counts as playing even while it fades in. Asked for again without a time, it
  // keeps its fade, unless the fraction is zero: then the older runs go at once.
  if (normalizedTime || runs_.empty() || runs_.back().state != state)
    Enter(state, fraction * MixOf(state).Length(), normalizedTime.value_or(0));
  else if (fraction <= 0) runs_.erase(runs_.begin(), runs_.end() - 1);
  return true;
}

void StateMachine::Enter(int state, float seconds, double time) {
  constexpr size_t kMostRuns = 4;
  // Also catches NaN. More than one run thus means that fade_ is above zero, which the divisions
  // by it rely on.
  if (!(seconds > 0)) runs_.clear();
  // The fade that is under way stands still from here on, and fades out as a whole.
  float part = runs_.size() > 1 ? faded_ / fade_ : 1;
  // Shares of the older runs add up to 1. If B is a quarter faded in over A when C enters, A keeps
  // 0.75 and B gets 0.25.
  for (Run& run : runs_) run.share = &run == &runs_.back() ? part : run.share * (1 - part);
  if (runs_.size() == kMostRuns) {
    // The second oldest run gives its share to the next, so the sum stays 1 and the current state
    // stays in front.
    runs_[2].share += runs_[1].share;
    runs_.erase(runs_.begin() + 1);
  }
  runs_.push_back({state, time, time, 1});
  fade_ = seconds;
  faded_ = 0;
  cut_ = false;
}

// Takes the first way whose conditions and exit time are met, so their order is their priority.
// `but` is a target to pass over: the any-state ways must not restart the state that plays.
bool StateMachine::TakeAny(const std::vector<AnimatorController::Transition>& ways, double before, int but) {
  using Test = AnimatorController::Condition::Test;
  auto holds = [&](const AnimatorController::Condition& condition) {
    float value = values_.at(size_t(condition.index));
    return condition.test == Test::Greater ? value > condition.value
           : condition.test == Test::Less  ? value < condition.value
                                           : (value != 0) == (condition.test == Test::If);
  };
  for (const auto& way : ways) {
    if (way.index == but || !std::ranges::all_of(way.conditions, holds)) continue;
    if (way.exitTime) {
      // A loop is left at that place of any of its rounds.
      const Run& run = runs_.back();
      AnimationClip* clip = MixOf(run.state).first;
      double exit = *way.exitTime;
      // Counts from the time before the step, so that a step across the exit isn't put off by a
      // round. With an exit at 0.75 and a step from 2.5, ceil(1.75) adds 2 and the exit is 2.75.
      if (clip && clip->IsLooping() && before > exit) exit += std::ceil(before - exit);
      if (run.time < exit) continue;
    }
    // Triggers are used up only here, once the way is certain; one that still waits for its exit
    // time leaves them set.
    for (const auto& condition : way.conditions)
      if (controller_->parameters[size_t(condition.index)].kind == AnimatorController::Parameter::Kind::Trigger)
        values_[size_t(condition.index)] = 0;
    Enter(way.index, way.duration, 0);
    // Has to follow Enter, which resets the flag. A single run means that nothing fades.
    cut_ = runs_.size() == 1;
    return true;
  }
  return false;
}

void StateMachine::Advance(float seconds) {
  if (!controller_ || runs_.empty()) return;
  const auto& states = controller_->states;
  double before = runs_.back().time;
  cut_ = false;
  // Time grows for negative speeds too; AddTo mirrors it for them.
  for (Run& run : runs_) run.time += seconds * std::abs(states[size_t(run.state)].speed) / MixOf(run.state).Length();
  if (runs_.size() > 1 && (faded_ += std::abs(seconds)) >= fade_ - 1e-6f) runs_.erase(runs_.begin(), runs_.end() - 1);
  int state = runs_.back().state;
  // Any-state ways may break into a fade, while the state's own ways wait until it is over.
  if (!TakeAny(controller_->anyState, before, state) && runs_.size() == 1) TakeAny(states[size_t(state)].transitions, before, -1);
}

void StateMachine::AddTo(Pose& pose, float weight) {
  if (!controller_) return;
  float part = runs_.size() > 1 ? faded_ / fade_ : 1;
  bool hadMoved = std::exchange(moved_, false);
  for (Run& run : runs_) {
    float own = weight * (&run == &runs_.back() ? part : run.share * (1 - part));
    Mix mix = MixOf(run.state);
    bool backwards = controller_->states[size_t(run.state)].speed < 0;
    // Played backwards, a run that went from 0 to 0.25 covers 1 to 0.75 of the clip.
    double from = backwards ? 1 - run.posed : run.posed, to = backwards ? 1 - run.time : run.time;
    // Of two clips in step only the stronger tells its events.
    auto add = [&](AnimationClip* clip, float share, bool tells) {
      if (!clip) return;
      pose.Add(*clip, (tells ? from : to) * clip->Length(), to * clip->Length(), own * share);
      moved_ |= own > 0;
    };
    add(mix.first, 1 - mix.part, mix.part <= 0.5f);
    add(mix.second, mix.part, mix.part > 0.5f);
    run.posed = run.time;
  }
  // Happens for one pose after the clips stop, since moved_ is false by the next call.
  if (hadMoved && !moved_ && weight > 0) pose.AddRest();
}

}  // namespace host
