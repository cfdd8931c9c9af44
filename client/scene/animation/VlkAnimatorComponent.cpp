/*
 * Forwards play calls and questions to the VlkAnimator or the Animator found on the loaded object.
 * OnLoadRes looks it up and sets the speed to 1; OnDestroy undoes pause and speed before dropping
 * the pointers, because the object is used again. Even in between a pointer may be null, when the
 * object is missing or lacks the component; then calls do nothing and questions get a default.
 * CrossFade and PlayAnimation are also ignored while the component is disabled.
 */
#include "scene/animation/VlkAnimatorComponent.h"

#include "host/objects/GameObject.h"
#include "scene/animation/VlkAnimator.h"

using host::AnimatorCullingMode;

namespace Velkin::Entities::Animation::Mechanim {

AnimationCullingMode AnimatorBackEnd::CullingMode() const {
  // Without an Animator, and for every host mode but AlwaysAnimate, the answer is BasedOnRenderer.
  bool always = animator && animator->CullingMode() == AnimatorCullingMode::AlwaysAnimate;
  return always ? AnimationCullingMode::AlwaysAnimate : AnimationCullingMode::BasedOnRenderer;
}

void AnimatorBackEnd::CullingMode(AnimationCullingMode mode) {
  if (!animator) return;
  // Modes other than these two leave the Animator as it is.
  if (mode == AnimationCullingMode::AlwaysAnimate) animator->CullingMode(AnimatorCullingMode::AlwaysAnimate);
  if (mode == AnimationCullingMode::BasedOnRenderer) animator->CullingMode(AnimatorCullingMode::CullCompletely);
}

void AnimatorBackEnd::SetFloat(const std::string& name, float value) {
  if (animator) animator->SetFloat(name, value);
}

bool VlkAnimatorComponent::UseAniName = true;

void VlkAnimatorComponent::OnLoadRes() {
  host::GameObject* object = TakeObject();
  vlkAnimator = object ? object->GetComponent<VlkAnimator>() : nullptr;
  animator = vlkAnimator ? vlkAnimator->animator() : nullptr;
  // A speed set before loading had no VlkAnimator to go to, so playing starts at 1.
  PlaySpeed(1);
}

// The object goes on to its next user.
void VlkAnimatorComponent::OnDestroy() {
  // The paused flag lives on in the VlkAnimator, so it has to be lifted while the pointer is still
  // there.
  if (isPause) Resume();
  PlaySpeed(1);
  // Otherwise the Play() in VlkAnimator's OnEnable would take up this user's last state for the
  // next one.
  if (vlkAnimator) vlkAnimator->CurStateName.clear();
  vlkAnimator = nullptr;
  animator = nullptr;
  nameMapping.clear();
}

// Asking has an effect, the switching on, so questions such as IsPlaying check the pointer
// themselves instead.
bool VlkAnimatorComponent::Ready() const {
  if (!Enable() || !vlkAnimator) return false;
  vlkAnimator->Enabled(true);
  return true;
}

void VlkAnimatorComponent::CrossFade(const std::string& name, float fadeTime) {
  if (Ready()) vlkAnimator->CrossFade(Mapped(name), fadeTime);
}

void VlkAnimatorComponent::PlayAnimation(const std::string& name) {
  if (Ready()) vlkAnimator->Play(Mapped(name));
}

void VlkAnimatorComponent::Blend(const std::string& name, float targetWeight, float fadeTime) {
  if (Ready()) vlkAnimator->Blend(Mapped(name), targetWeight, fadeTime);
}

void VlkAnimatorComponent::Stop(const std::string& name) {
  if (Ready()) vlkAnimator->Stop(Mapped(name));
}

bool VlkAnimatorComponent::IsPlaying() const { return vlkAnimator && vlkAnimator->isPlaying(); }

bool VlkAnimatorComponent::IsPlayingAnimation(const std::string& name) {
  return vlkAnimator && vlkAnimator->IsPlaying(Mapped(name));
}

float VlkAnimatorComponent::GetAnimationNormalizedTime(const std::string& name) {
  // An unknown name gives 0, the same as a state at its start.
  auto state = vlkAnimator ? vlkAnimator->GetState(Mapped(name)) : std::nullopt;
  return state ? state->normalizedTime() : 0;
}

float VlkAnimatorComponent::GetAnimationLength(const std::string& name) {
  auto state = vlkAnimator ? vlkAnimator->GetState(Mapped(name)) : std::nullopt;
  return state ? state->length() : 0;
}

void VlkAnimatorComponent::SetAnimationStateTime(const std::string& name, float time) {
  // Setting the time through State also wakes the graph, which may have stopped when its
  // animations were done.
  if (auto state = vlkAnimator ? vlkAnimator->GetState(Mapped(name)) : std::nullopt) state->time(time);
}

float VlkAnimatorComponent::PlaySpeed() const { return vlkAnimator ? vlkAnimator->Speed() : 1; }

void VlkAnimatorComponent::PlaySpeed(float speed) {
  if (vlkAnimator) vlkAnimator->Speed(speed);
}

void VlkAnimatorComponent::Pause() {
  isPause = true;
  if (vlkAnimator) vlkAnimator->Pause();
}

void VlkAnimatorComponent::Resume() {
  isPause = false;
  if (vlkAnimator) vlkAnimator->Resume();
}

void VlkAnimatorComponent::Sample() {
  if (Enable() && vlkAnimator) vlkAnimator->Sample();
}

void VlkAnimatorComponent::Rewind(const std::string& name) {
  if (vlkAnimator) vlkAnimator->Rewind(Mapped(name));
}

void VlkAnimatorComponent::Rewind() {
  if (vlkAnimator) vlkAnimator->Rewind();
}

void VlkAnimatorComponent::Rebind() {
  if (vlkAnimator) vlkAnimator->Rebind();
}

void VlkEngineAnimatorComponent::OnLoadRes() {
  host::GameObject* object = TakeObject();
  animator = object ? object->GetComponent<host::Animator>() : nullptr;
  PlaySpeed(1);
}

void VlkEngineAnimatorComponent::OnDestroy() {
  // Runs even without a pause, because Stop leaves the Animator off too and the next user needs it
  // on.
  Resume();
  PlaySpeed(1);
  animator = nullptr;
}

void VlkEngineAnimatorComponent::Run(bool run) const {
  if (!animator) return;
  // Only an Animator that is on gets the step, and it must come before the switching off.
  if (!run && animator->Enabled()) animator->Step(0);  // who has just come would stand as he was modelled
  animator->Enabled(run);
}

void VlkEngineAnimatorComponent::CrossFade(const std::string& name, float fadeTime) {
  if (!Enable() || !animator) return;
  // Stop or Pause may have switched the Animator off, so it goes on before the fade is asked for.
  Run(true);
  animator->CrossFade(name, fadeTime, 0);
}

void VlkEngineAnimatorComponent::Stop() {
  if (Enable()) Run(false);
}

bool VlkEngineAnimatorComponent::IsPlaying() const {
  auto state = animator ? animator->CurrentState() : host::AnimatorStateInfo();
  return state.normalizedTime > 0 && state.normalizedTime < state.length;
}

bool VlkEngineAnimatorComponent::IsPlayingAnimation(const std::string&) {
  auto state = animator ? animator->CurrentState() : host::AnimatorStateInfo();
  return state.normalizedTime >= 0 && state.normalizedTime < state.length;
}

float VlkEngineAnimatorComponent::GetAnimationNormalizedTime(const std::string&) {
  return animator ? animator->CurrentState().normalizedTime : 0;
}

// The Animator itself holds the speed, so without one the answer is 1, whatever was set before.
float VlkEngineAnimatorComponent::PlaySpeed() const { return animator ? animator->Speed() : 1; }

void VlkEngineAnimatorComponent::PlaySpeed(float speed) {
  if (animator) animator->Speed(speed);
}

}  // namespace Velkin::Entities::Animation::Mechanim
