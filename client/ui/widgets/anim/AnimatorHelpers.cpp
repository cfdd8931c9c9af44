/*
 * Two small components for animators. The first runs a routine while enabled: it waits a random
 * time, plays a state, waits for the length of its clip, and goes back to the default state. The
 * second turns animation events into sounds.
 */
#include "ui/widgets/anim/AnimatorHelpers.h"

#include "engine/core/D.h"
#include "engine/core/VlkRoot.h"
#include "engine/core/facade/IAudioManager.h"
#include "host/base/Random.h"
#include "host/objects/GameObject.h"

namespace VlkGame {

REGISTER(RandomAnimationTrigger);

void RandomAnimationTrigger::OnEnable() {
  if (!animator) animator = GetComponent<host::Animator>();
  if (!animator) return;
  // The length comes from the clip named like the state; without a match the earlier value stays,
  // 0 by default.
  if (animator->Controller())
    for (host::AnimationClip* clip : animator->Controller()->Clips())
      if (clip->Name() == animationStateName) animationStateDuration = clip->Length();
  StartRoutine(Loop());
}

host::Routine RandomAnimationTrigger::Loop() {
  while (animator) {
    co_await host::Seconds(host::Random::Range(minTime, maxTime));
    // The animator may have been destroyed during the wait, so it is tested again after each one.
    if (animator) animator->Play(animationStateName, 0.0f);
    co_await host::Seconds(animationStateDuration);
    if (animator && !defaultState.empty()) animator->Play(defaultState);
  }
}

void RandomAnimationTrigger::Fields(host::FieldList& f) {
  f("defaultState", defaultState);
  f("animationStateName", animationStateName);
  f("minTime", minTime);
  f("maxTime", maxTime);
  f("animator", animator);
}

}  // namespace VlkGame

namespace VkGUI {

REGISTER(AnimatorEvents);

void AnimatorEvents::PlayAudio(const std::string& audioName) {
  using Sounds = Velkin::Criware::AudioManagerExtensions;
  // A failing sound is logged here and doesn't disturb the animation that asked for it.
  try {
    if (auto* manager = Sounds::GetAudioManager(Velkin::Vlk::Root())) Sounds::AddAudio(manager, audioName);
  } catch (...) {
    VlkGame::D::Error("[AnimatorEvents.PlayAudio] {0}: {1}", audioName, host::ExceptionText());
  }
}
void AnimatorEvents::OnAnimationEvent(const host::AnimationEvent& event) {
  // Events with other names are ignored, as are those of an object that isn't showing.
  if (event.function == "PlayAudio" && gameObject()->IsOnShow()) PlayAudio(event.stringParameter);
}

}  // namespace VkGUI
