/*
 * Turns animation events into calls of the Facade::Audio slots. The handle of a one-shot sound is
 * dropped at once, while that of a loop is kept so that Stop can end it.
 */
#include "audio/game/AnimationAudioPlayer.h"

#include "engine/core/facade/IAudioManager.h"
#include "host/objects/GameObject.h"

namespace SlgGame {

REGISTER(AnimationAudioPlayer);

Facade::Audio::Handle AnimationAudioPlayer::Add(int32_t audioId, bool loop) const {
  const bool isHeard = audioId > 0 && Facade::Audio::AddSound && gameObject()->IsOnShow();
  return isHeard ? Facade::Audio::AddSound(audioId, loop) : nullptr;
}

void AnimationAudioPlayer::Play(int32_t audioId) { Add(audioId, false); }

void AnimationAudioPlayer::PlayLoop(int32_t audioId) {
  if (audioId < 1) return;
  Stop();
  // Kept even if Add gives nothing, so that OnScreenShown can start the loop later.
  loopId_ = audioId;
  loop_ = Add(audioId, true);
}

void AnimationAudioPlayer::OnDestroyed() {
  Component::OnDestroyed();
  Stop();
}

void AnimationAudioPlayer::OnAnimationEvent(const host::AnimationEvent& event) {
  if (event.function == "Play") Play(event.intParameter);
  else if (event.function == "PlayLoop") PlayLoop(event.intParameter);
  else if (event.function == "Stop") Stop();
}

void AnimationAudioPlayer::Stop() {
  loopId_ = 0;
  if (auto held = std::move(loop_)) held->Stop();
}

}  // namespace SlgGame
