/*
 * Plays named clips on the object's Animation and gives its states one common speed. That speed
 * belongs to the component and outlasts the object: OnLoadRes applies it to the states found, and
 * OnDestroy puts them back to 1. Played also changes the Animation's default clip, so the original
 * is kept on loading and given back at the end. Without an Animation, calls play nothing and
 * questions get a default.
 */
#include "scene/animation/VlkLegacyAnimationComponent.h"

#include "host/animation/Animation.h"
#include "host/objects/GameObject.h"
#include "scene/base/Services.h"

namespace Velkin::Entities::Animation::Legacy {

void VlkLegacyAnimationComponent::OnLoadRes() {
  host::GameObject* object = TakeObject();
  animation = object ? object->GetComponent<host::Animation>() : nullptr;
  // Tells an object without an Animation from one that is not loaded; only the first is reported
  // as an error by CrossFade.
  missing_ = object && !animation;
  ownClip_ = animation ? animation->Clip() : nullptr;
  // With a speed of 2 set before loading, SetSpeeds had no states to write to; they get it here.
  if (speed != 1) SetSpeeds(speed, false);
}

// The object goes on to its next user.
void VlkLegacyAnimationComponent::OnDestroy() {
  if (speed != 1 || isPaused) SetSpeeds(1, false);
  if (animation) animation->Clip(ownClip_);
  animation = nullptr;
  isPaused = missing_ = false;
}

void VlkLegacyAnimationComponent::SetSpeeds(float value, bool onlyEnabled) const {
  if (!animation) return;
  for (auto& state : animation->States())
    if (state.enabled || !onlyEnabled) state.speed = value;
}

// A figure that is hidden stops. Shown again it goes on with its default clip: so that is the loop that it plays, and none
// where it plays something that ends.
const std::string& VlkLegacyAnimationComponent::Played(const std::string& name) {
  const std::string& mapped = Mapped(name);
  // Callers have checked animation. An unknown name leaves the default clip alone, and the name is
  // still passed on.
  host::AnimationClip* clip = animation->GetClip(mapped);
  if (clip) animation->Clip(clip->IsLooping() ? clip : nullptr);
  return mapped;
}

void VlkLegacyAnimationComponent::CrossFade(const std::string& name, float fadeTime) {
  if (animation) animation->CrossFade(Played(name), fadeTime);
  else if (missing_) Scenes::Base::LogError(Entity()->Name() + " doesn't have the engine's Animation component");
}

void VlkLegacyAnimationComponent::PlayAnimation(const std::string& name) {
  if (animation) animation->Play(Played(name));
}

void VlkLegacyAnimationComponent::Blend(const std::string& name, float targetWeight, float fadeTime) {
  if (animation) animation->Blend(Mapped(name), targetWeight, fadeTime);
}

bool VlkLegacyAnimationComponent::IsPlaying() const { return animation && animation->IsPlaying(); }

bool VlkLegacyAnimationComponent::IsPlayingAnimation(const std::string& name) {
  return animation && animation->IsPlaying(Mapped(name));
}

float VlkLegacyAnimationComponent::GetAnimationNormalizedTime(const std::string& name) {
  auto* state = animation ? animation->FindState(Mapped(name)) : nullptr;
  return state ? state->NormalizedTime() : 0;
}

void VlkLegacyAnimationComponent::PlaySpeed(float value) {
  // From 1, a change to 1.0005 is too small a step and is dropped.
  if (std::fabs(value - speed) > 0.001f) {
    speed = value;
    SetSpeeds(value, false);
  }
}

AnimationCullingMode VlkLegacyAnimationComponent::CullingMode() const {
  return animation && animation->AlwaysAnimate() ? AnimationCullingMode::AlwaysAnimate : AnimationCullingMode::BasedOnRenderer;
}

void VlkLegacyAnimationComponent::CullingMode(AnimationCullingMode mode) {
  // Other modes are dropped here, so they do not count as BasedOnRenderer.
  if (animation && (mode == AnimationCullingMode::AlwaysAnimate || mode == AnimationCullingMode::BasedOnRenderer))
    animation->AlwaysAnimate(mode == AnimationCullingMode::AlwaysAnimate);
}

void VlkLegacyAnimationComponent::Stop() {
  if (animation) animation->Stop();
}

void VlkLegacyAnimationComponent::Stop(const std::string& name) {
  if (animation) animation->Stop(Mapped(name));
}

}  // namespace Velkin::Entities::Animation::Legacy
