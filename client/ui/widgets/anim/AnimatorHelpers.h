#pragma once
#include "host/animation/Animator.h"

namespace VlkGame {

// Plays a state now and then, and goes back to another one after it.
class RandomAnimationTrigger : public host::Component {
  DESCRIBE(RandomAnimationTrigger, host::Component)

 public:
  std::string defaultState = "New State";
  std::string animationStateName = "YourAnimationStateName";  // its clip has the same name
  float minTime = 1, maxTime = 5;                             // seconds between two plays
  Ref<host::Animator> animator;                               // or that of its object
  float animationStateDuration = 0;

  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override { StopAllRoutines(); }

 private:
  host::Routine Loop();
};

}  // namespace VlkGame

namespace VkGUI {

// Plays the sounds that the "PlayAudio" events of its object's clips name.
class AnimatorEvents : public host::Component, public host::IAnimationEventReceiver {
  DESCRIBE(AnimatorEvents, host::Component)

 public:
  void PlayAudio(const std::string& audioName);
  void OnAnimationEvent(const host::AnimationEvent& event) override;
};

}  // namespace VkGUI
