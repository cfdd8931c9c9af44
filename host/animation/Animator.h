#pragma once
#include "host/animation/PosePlayer.h"
#include "host/animation/StateMachine.h"

namespace host {

// What an animator leaves undone while nothing of it is seen.
enum class AnimatorCullingMode { AlwaysAnimate, CullUpdateTransforms, CullCompletely };

// Plays the states of a controller (there is one layer) on its object and those below it. A playable graph may play on it
// too: the controller then gets the weight that the graph's clips leave. It starts anew when its object is shown again.
class Animator : public PosePlayer {
  DESCRIBE(Animator, PosePlayer)

 public:
  static int StringToHash(std::string_view name) { return AnimatorController::StringToHash(name); }

  AnimatorController* Controller() const { return machine_.Controller(); }
  void Controller(AnimatorController* controller) { machine_.Controller(controller); }
  // Once it has been switched on in a scene.
  bool IsInitialized() const { return initialized_; }
  float Speed() const { return speed_; }  // may be negative
  void Speed(float speed) { speed_ = speed; }
  AnimatorCullingMode CullingMode() const { return culling_; }
  void CullingMode(AnimatorCullingMode mode) { culling_ = mode; }
  // Moves in whole fixed steps only.
  bool AnimatePhysics() const { return animatePhysics_; }
  void AnimatePhysics(bool fixed) { animatePhysics_ = fixed; }

  // Names that the controller lacks do nothing.
  std::span<const AnimatorController::Parameter> Parameters() const;
  float GetFloat(std::string_view name) const { return machine_.Parameter(name); }
  void SetFloat(std::string_view name, float value) { machine_.Parameter(name, value); }
  void SetBool(std::string_view name, bool value) { machine_.Parameter(name, value); }
  void SetTrigger(std::string_view name) { machine_.Parameter(name, 1); }

  // The state changes at once, the pose with the next step. Without a time, a state that plays already goes on. False
  // where there is no such state.
  bool HasState(int hash) const { return Controller() && Controller()->FindState(hash) >= 0; }
  bool Play(int hash, std::optional<float> normalizedTime = {}) { return CrossFade(hash, 0, normalizedTime); }
  bool Play(std::string_view name, std::optional<float> normalizedTime = {}) { return Play(StringToHash(name), normalizedTime); }
  // Over a fraction of that state's length.
  bool CrossFade(int hash, float fraction, std::optional<float> normalizedTime = {}) {
    return machine_.CrossFade(hash, fraction, normalizedTime);
  }
  bool CrossFade(std::string_view name, float fraction, std::optional<float> normalizedTime = {}) {
    return CrossFade(StringToHash(name), fraction, normalizedTime);
  }
  AnimatorStateInfo CurrentState() const { return machine_.Current(); }
  AnimatorStateInfo NextState() const { return machine_.Next(); }  // while one fades in

  // Moves on by so much and writes the pose, now and seen or not.
  void Step(float seconds);

  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnCopied(const Copies& copies) override {
    if (Enabled()) pose_.PutToRest(copies);  // the copy's starts anew
  }
  void Animate(float seconds) override;

 private:
  friend class AnimationClipPlayable;
  friend class AnimatorControllerPlayable;
  friend class AnimatorTrackMixer;
  friend class PlayableGraph;
  void Finish(float seconds, bool write);

  StateMachine machine_;
  float speed_ = 1, unspent_ = 0;
  AnimatorCullingMode culling_ = AnimatorCullingMode::AlwaysAnimate;
  bool initialized_ = false, animatePhysics_ = false;
  // What graphs have done for this pose: the weight that they took, and whether one moved the controller on.
  float taken_ = 0;
  bool advanced_ = false;
};

}  // namespace host
