#pragma once
#include "facade/Audio.h"
#include "host/animation/AnimationClip.h"
#include "host/objects/Component.h"

namespace SlgGame {

// Plays the sounds that the events of its object's animations name. Ids below 1 are passed over. It is silent while its
// screen is closed.
class AnimationAudioPlayer : public host::Component, public host::IAnimationEventReceiver {
  DESCRIBE(AnimationAudioPlayer, host::Component)

 public:
  void Play(int32_t audioId);
  void PlayLoop(int32_t audioId);  // in place of the one before
  void Stop();
  void OnAnimationEvent(const host::AnimationEvent& event) override;

 protected:
  void OnDisable() override { Stop(); }
  void OnScreenShown(bool) override { PlayLoop(loopId_); }
  void OnDestroyed() override;

 private:
  Facade::Audio::Handle Add(int32_t audioId, bool loop) const;

  int32_t loopId_ = 0;  // none: 0
  Facade::Audio::Handle loop_;
};

}  // namespace SlgGame
