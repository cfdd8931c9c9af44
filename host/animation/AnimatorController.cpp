/*
 * Lists a controller's data for loading, and links it so that it can run by numbers instead of
 * names. Loaded hashes the state names first, then checks each state and resolves the names in
 * transitions, conditions and blends to indices through the Find methods. The first problem found
 * is returned as text; an empty string means that all is linked.
 */
#include "host/animation/AnimatorController.h"

#include <algorithm>

namespace host {

REGISTER(AnimatorController);

void AnimatorController::Parameter::Fields(FieldList& f) {
  f("name", name);
  f("kind", kind);
  f("value", value);
}
void AnimatorController::Condition::Fields(FieldList& f) {
  f("parameter", parameter);
  f("test", test);
  f("value", value);
}
// The index isn't listed, since Link works it out from the name.
void AnimatorController::Transition::Fields(FieldList& f) {
  f("to", to);
  f("exitTime", exitTime);
  f("duration", duration);
  f("conditions", conditions);
}
void AnimatorController::Motion::Fields(FieldList& f) {
  f("at", at);
  f("clip", clip);
}
void AnimatorController::State::Fields(FieldList& f) {
  f("name", name);
  f("clip", clip);
  f("speed", speed);
  f("blendBy", blendBy);
  f("blend", blend);
  f("transitions", transitions);
}
void AnimatorController::Fields(FieldList& f) {
  f("parameters", parameters);
  f("states", states);
  f("anyState", anyState);
}

// FNV-1a over the bytes. The cast keeps a negative char from being sign-extended into the upper
// bits, and a hash of 0 becomes 1 because 0 means no state.
int AnimatorController::StringToHash(std::string_view name) {
  uint32_t hash = 2166136261u;
  for (char letter : name) hash = (hash ^ uint8_t(letter)) * 16777619u;
  return hash ? int(hash) : 1;
}

// Works only once Loaded has set the hashes.
int AnimatorController::FindState(int hash) const {
  auto found = std::ranges::find(states, hash, &State::hash);
  return found == states.end() ? -1 : int(found - states.begin());
}

int AnimatorController::FindParameter(std::string_view name) const {
  auto found = std::ranges::find(parameters, name, &Parameter::name);
  return found == parameters.end() ? -1 : int(found - parameters.begin());
}

// Each clip comes once, in the order of its first use, and empty references are left out.
std::vector<AnimationClip*> AnimatorController::Clips() const {
  std::vector<AnimationClip*> clips;
  auto add = [&](AnimationClip* clip) {
    if (clip && std::ranges::find(clips, clip) == clips.end()) clips.push_back(clip);
  };
  for (const State& state : states) {
    add(state.clip);
    for (const Motion& motion : state.blend) add(motion.clip);
  }
  return clips;
}

std::string AnimatorController::Link(std::vector<Transition>& transitions) const {
  for (Transition& way : transitions) {
    if ((way.index = FindState(StringToHash(way.to))) < 0) return "there is no state \"" + way.to + "\"";
    // This asks whether there is an exit time at all, so one of 0 counts.
    if (!way.exitTime && way.conditions.empty()) return "a transition to \"" + way.to + "\" has neither exit time nor condition";
    for (Condition& condition : way.conditions)
      if ((condition.index = FindParameter(condition.parameter)) < 0)
        return "there is no parameter \"" + condition.parameter + "\"";
  }
  return {};
}

std::string AnimatorController::Loaded() {
  if (states.empty()) return "it has no state";
  // All hashes must be there before the next loop, as a transition may lead to a later state.
  for (State& state : states) state.hash = StringToHash(state.name);
  for (State& state : states) {
    // The search returns the first match, so the second of two equal names finds another state
    // than itself.
    if (&states[size_t(FindState(state.hash))] != &state) return "two states are called \"" + state.name + "\"";
    if (!state.blend.empty() && (state.blendIndex = FindParameter(state.blendBy)) < 0)
      return "there is no parameter \"" + state.blendBy + "\"";
    // Equal places are allowed.
    if (!std::ranges::is_sorted(state.blend, {}, &Motion::at)) return "the blend of \"" + state.name + "\" is out of order";
    if (std::string problem = Link(state.transitions); !problem.empty()) return problem;
  }
  return Link(anyState);
}

}  // namespace host
