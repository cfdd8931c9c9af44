#pragma once
#include "host/animation/AnimatorController.h"

namespace host {

class Pose;

struct AnimatorStateInfo {
  int shortNameHash = 0;     // 0: no state
  float normalizedTime = 0;  // lengths played, counting on through loops and behind the end
  float length = 0;          // seconds
  bool IsName(std::string_view name) const { return shortNameHash == AnimatorController::StringToHash(name); }
};

// One run through a controller: for an Animator, or a controller's node in a playable graph.
class StateMachine {
 public:
  AnimatorController* Controller() const { return controller_; }
  // Starts anew, with the parameters that the controller has.
  void Controller(AnimatorController* controller);

  // Bools and triggers are 0 or 1. Names that the controller lacks read as 0 and are not set.
  float Parameter(std::string_view name) const;
  void Parameter(std::string_view name, float value);

  // Over a fraction of that state's length. Without a time to start at, a state that plays already goes on.
  bool CrossFade(int hash, float fraction, std::optional<float> normalizedTime);
  AnimatorStateInfo Current() const { return controller_ && !runs_.empty() ? Info(runs_.front()) : AnimatorStateInfo{}; }
  // A transition that takes no time counts until the next step, so that whoever waits for one sees it.
  AnimatorStateInfo Next() const { return controller_ && (runs_.size() > 1 || cut_) ? Info(runs_.back()) : AnimatorStateInfo{}; }

  void Advance(float seconds);
  void AddTo(Pose& pose, float weight);

 private:
  struct Run {
    int state;
    double time, posed;  // in lengths: now, and when it was last added to a pose
    float share;         // of what the last one leaves
  };
  struct Mix {
    AnimationClip *first = nullptr, *second = nullptr;
    float part = 0;  // of the second
    float Length() const;
  };
  Mix MixOf(int state) const;
  AnimatorStateInfo Info(const Run& run) const;
  void Enter(int state, float seconds, double time);
  bool TakeAny(const std::vector<AnimatorController::Transition>& ways, double before, int but);

  Ref<AnimatorController> controller_;
  std::vector<float> values_;
  // The current state first, the one that fades in last; between them those whose fade was cut short.
  std::vector<Run> runs_;
  float fade_ = 0, faded_ = 0;  // seconds
  bool cut_ = false;            // the last step took a transition without a fade
  bool moved_ = false;          // it gave a clip to the last pose
};

}  // namespace host
