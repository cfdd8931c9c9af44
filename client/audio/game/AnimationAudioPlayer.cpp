#include "audio/game/AnimationAudioPlayer.h"

#include "engine/core/facade/IAudioManager.h"

namespace SlgGame {

REGISTER(AnimationAudioPlayer);

void AnimationAudioPlayer::Play(int32_t audioId) {
  if (audioId > 0 && Facade::Audio::AddSound) Facade::Audio::AddSound(audioId, false);
}

void AnimationAudioPlayer::PlayLoop(int32_t audioId) {
  if (audioId < 1) return;
  Stop();
  if (Facade::Audio::AddSound) loop_ = Facade::Audio::AddSound(audioId, true);
}

void AnimationAudioPlayer::OnAnimationEvent(const host::AnimationEvent& event) {
  if (event.function == "Play") Play(event.intParameter);
  else if (event.function == "PlayLoop") PlayLoop(event.intParameter);
  else if (event.function == "Stop") Stop();
}

void AnimationAudioPlayer::Stop() {
  if (auto held = std::move(loop_)) held->Stop();
}

}  // namespace SlgGame
