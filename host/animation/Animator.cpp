/*
 * Moves a state machine on by the frame's time and writes its pose with the weight that graphs
 * left over. Animate settles how much time counts and whether to write; Finish carries that out
 * and clears taken_ and advanced_, which hold for one pose.
 */
#include "host/animation/Animator.h"

#include "host/base/Clock.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(Animator);

std::span<const AnimatorController::Parameter> Animator::Parameters() const {
  if (!Controller()) return {};
  return Controller()->parameters;
}

void Animator::OnEnable() {
  PosePlayer::OnEnable();
  initialized_ = true;
}

void Animator::OnDisable() {
  PosePlayer::OnDisable();
  pose_.Discard();
  taken_ = 0;  // hidden in mid-frame, it never writes what it was given
  if (Enabled()) machine_.Controller(Controller());
}

void Animator::Step(float seconds) { Finish(seconds, true); }

void Animator::Animate(float seconds) {
  bool write = culling_ == AnimatorCullingMode::AlwaysAnimate || IsSeen();
  if (animatePhysics_) {
    unspent_ += seconds;
    // With fixed steps of 0.02, a frame of 0.05 moves by 0.04 and keeps 0.01 for the next.
    seconds = std::floor(unspent_ / Clock::FixedDeltaTime()) * Clock::FixedDeltaTime();
    unspent_ -= seconds;
    if (seconds == 0) write = false;
  }
  if (!write && culling_ == AnimatorCullingMode::CullCompletely) {
    // As if a graph had done it all: Finish then neither advances the machine nor gives it weight.
    taken_ = 1;
    advanced_ = true;
  }
  Finish(seconds, write);
}

void Animator::Finish(float seconds, bool write) {
  if (!std::exchange(advanced_, false)) machine_.Advance(seconds * speed_);
  float left = 1 - std::exchange(taken_, 0);
  machine_.AddTo(pose_, left > 1e-4f ? left : 0);
  if (write) pose_.Apply(*transform(), Pose::Blend::OverRest);
  else pose_.Discard();
  pose_.TellEvents(*this);
}

void Animator::Fields(FieldList& f) {
  Ref<AnimatorController> controller = Controller();
  f("controller", controller);
  // Set only when it differs, since setting it starts the machine over.
  if (controller != Controller()) Controller(controller);
  f("speed", speed_);
  f("culling", culling_);
  f("animatePhysics", animatePhysics_);
}

}  // namespace host
