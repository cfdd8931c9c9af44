/*
 * Keeps a list of watches on animators and looks through it on each update; a finished watch is
 * removed and its action called. The helpers in AnimatorExtension first change the animator and
 * then set a watch, either on the current state or on the one about to fade in. All share a single
 * component, made on first use.
 */
#include "ui/widgets/anim/AnimatorPlayCall.h"

#include "engine/core/D.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

namespace VkGUI {

REGISTER(AnimatorPlayCall);

AnimatorPlayCall* AnimatorPlayCall::I() {
  static Ref<AnimatorPlayCall> instance;
  // Also true when the object has been destroyed, in which case a new one is made.
  if (!instance) {
    instance = host::GameObject::Create("AnimatorPlayCall")->AddComponent<AnimatorPlayCall>();
    host::Scene::DontDestroyOnLoad(instance->gameObject());
  }
  return instance;
}

void AnimatorPlayCall::OnIsPlayOver(host::Animator* animator, bool isCurrent, Func<void> action) {
  RemovePlayCallBack(animator);
  Pools.push_back({.Action = std::move(action), .Animator = animator, .IsCurrent = isCurrent});
}
void AnimatorPlayCall::RemovePlayCallBack(const host::Animator* animator) {
  std::erase_if(Pools, [&](const AnimatorPlayCallParam& watch) { return watch.Animator == animator; });
}

bool AnimatorPlayCall::AnimatorPlayCallParam::IsOver() {
  // 0 means not known yet. A watch on the next state keeps 0 until a fade begins; the comparison
  // below then finds 0 on both sides and goes on waiting.
  if (!shortNameHash) shortNameHash = (IsCurrent ? CurInfo() : NextInfo()).shortNameHash;
  // A state still fading in isn't over, even though it isn't the current one yet.
  if (shortNameHash == NextInfo().shortNameHash) return false;
  // Over once another state is current, or once this one has played through, at a normalized time
  // of 1.
  return shortNameHash != CurInfo().shortNameHash || CurInfo().normalizedTime >= 1;
}

void AnimatorPlayCall::Update() {
  for (size_t i = 0; i < Pools.size(); ++i) {
    AnimatorPlayCallParam& watch = Pools[i];
    if (watch.Action && watch.Animator && !watch.IsOver()) continue;
    // It leaves first: its action may set the next one.
    Func<void> action = watch.Animator ? watch.Action : nullptr;
    Pools.erase(Pools.begin() + std::ptrdiff_t(i));
    try {
      if (action) action();
    } catch (...) {
      VlkGame::D::Error(host::ExceptionText());
    }
  }
}

void AnimatorExtension::SetTrigger(Animator* animator, std::string_view name, Func<void> action) {
  animator->SetTrigger(name);
  // The trigger leads to a fade, so the watch waits for the next state, not the one still playing.
  OnOver(animator, false, std::move(action));
}
void AnimatorExtension::SetBool(Animator* animator, std::string_view name, bool value, Func<void> action) {
  animator->SetBool(name, value);
  OnOver(animator, false, std::move(action));
}
void AnimatorExtension::PlayForward(Animator* animator) {
  // With its time, or a state that is fading out would start anew.
  host::AnimatorStateInfo state = animator->CurrentState();
  animator->Play(state.shortNameHash, state.normalizedTime);
}
void AnimatorExtension::PlayCallBack(Animator* animator, std::string_view name, Func<void> action) {
  animator->Play(name);
  // Play switches without a fade, so the state to watch is the current one.
  OnOver(animator, true, std::move(action));
}
void AnimatorExtension::PlayCallBack(Animator* animator, Func<void> action) {
  ResetAndPlayForward(animator);
  OnOver(animator, true, std::move(action));
}

}  // namespace VkGUI
