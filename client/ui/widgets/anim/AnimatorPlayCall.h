#pragma once
#include "host/animation/Animator.h"
#include "host/base/Action.h"

namespace VkGUI {

// Calls back when an animator has played a state to its end, or has left it. An animator has one watch at most: a new one
// replaces the old, which is never called.
class AnimatorPlayCall : public host::Component {
  DESCRIBE(AnimatorPlayCall, host::Component)

 public:
  struct AnimatorPlayCallParam {
    int Layer = 0;  // animators have no other
    Func<void> Action;
    Ref<host::Animator> Animator;
    bool IsCurrent = false;  // otherwise it waits for a state to fade in
    int shortNameHash = 0;   // of the watched state, once that is known

    host::AnimatorStateInfo CurInfo() const { return Animator->CurrentState(); }
    host::AnimatorStateInfo NextInfo() const { return Animator->NextState(); }
    bool IsOver();
  };

  static AnimatorPlayCall* I();  // outlives scenes
  void OnIsPlayOver(host::Animator* animator, bool isCurrent, Func<void> action);
  void RemovePlayCallBack(const host::Animator* animator);
  void Clear() { Pools.clear(); }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;

 private:
  std::vector<AnimatorPlayCallParam> Pools;
};

struct AnimatorExtension {
  using Animator = host::Animator;

  // These two watch the state that it leads to.
  static void SetTrigger(Animator* animator, std::string_view name, Func<void> action);
  static void SetBool(Animator* animator, std::string_view name, bool value, Func<void> action);
  static void PlayCallBack(Animator* animator, std::string_view name, Func<void> action);
  static void PlayCallBack(Animator* animator, Func<void> action);  // its state, from the start
  static void ResetAndPlayForward(Animator* animator) { animator->Play(animator->CurrentState().shortNameHash, 0.0f); }
  static void PlayForward(Animator* animator);  // its state, from where that is
  static void ResetToBeginning(Animator* animator) {
    ResetAndPlayForward(animator);
    animator->Step(0);  // shows at once
  }
  static void OnOver(Animator* animator, bool isCurrent, Func<void> action) {
    AnimatorPlayCall::I()->OnIsPlayOver(animator, isCurrent, std::move(action));
  }
  static void RemovePlayCallBack(const Animator* animator) { AnimatorPlayCall::I()->RemovePlayCallBack(animator); }
};

}  // namespace VkGUI
