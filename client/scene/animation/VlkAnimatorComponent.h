/*
 * Puts two ways of playing behind one interface. AnimatorBackEnd keeps the Animator and the pause
 * flag and handles culling and controller parameters; each derived class fills the pointer in
 * OnLoadRes and empties it in OnDestroy. VlkAnimatorComponent pauses by having its VlkAnimator set
 * the speeds to 0, while VlkEngineAnimatorComponent switches the Animator itself off.
 */
#pragma once
// The two back ends for objects with an Animator.
#include "scene/animation/IAnimationInterface.h"

namespace host {
class Animator;
}

namespace Velkin::Entities::Animation::Mechanim {

class VlkAnimator;

class AnimatorBackEnd : public IAnimationInterface {
  DESCRIBE(AnimatorBackEnd, IAnimationInterface)

 public:
  bool IsPaused() const override { return isPause; }
  AnimationCullingMode CullingMode() const override;
  void CullingMode(AnimationCullingMode mode) override;
  void SetFloat(const std::string& name, float value) override;
  void Start() override {
    LimitFrames();
    Enable(true);
  }

 protected:
  // Null before OnLoadRes, after OnDestroy, and where the object lacks the component that was
  // looked for; each use checks it.
  Ref<host::Animator> animator;
  bool isPause = false;
};

// Plays through the object's VlkAnimator.
class VlkAnimatorComponent : public AnimatorBackEnd {
  DESCRIBE(VlkAnimatorComponent, AnimatorBackEnd)

 public:
  static constexpr const char* BASE_STATE = "BaseState";
  static bool UseAniName;  // otherwise names get the prefix

  void CrossFade(const std::string& name, float fadeTime) override;
  void PlayAnimation(const std::string& name) override;
  void Blend(const std::string& name, float targetWeight, float fadeTime) override;
  bool IsPlaying() const override;
  bool IsPlayingAnimation(const std::string& name) override;
  float GetAnimationNormalizedTime(const std::string& name) override;
  float PlaySpeed() const override;
  void PlaySpeed(float speed) override;
  // Changes to another animation instead of halting: Stand goes the way of any other name, so it
  // may get the prefix, and it is ignored while disabled.
  void Stop() override { PlayAnimation("Stand"); }
  void Stop(const std::string& name) override;

  void Sample();
  void Rewind(const std::string& name);
  void Rewind();
  void SetAnimationStateTime(const std::string& name, float time);
  float GetAnimationLength(const std::string& name);
  void Rebind();

  void OnLoadRes() override;
  void OnDestroy() override;
  void Pause() override;
  void Resume() override;

 private:
  // BASE_STATE is exempt because VlkAnimator adds the controller under exactly that name. The
  // result may be the argument itself, so it must not be kept longer than that.
  const std::string& Mapped(const std::string& name) { return UseAniName || name == BASE_STATE ? name : Prefixed(name); }
  // Switches it on.
  bool Ready() const;

  Ref<VlkAnimator> vlkAnimator;
};

// Plays the states of the Animator's controller. Fade times are fractions of a state's length, and what it tells is of the
// current state, whichever name is asked for.
class VlkEngineAnimatorComponent : public AnimatorBackEnd {
  DESCRIBE(VlkEngineAnimatorComponent, AnimatorBackEnd)

 public:
  void CrossFade(const std::string& name, float fadeTime) override;
  void PlayAnimation(const std::string& name) override { CrossFade(name, 0); }
  void Blend(const std::string&, float, float) override {
    throw std::logic_error("Not implemented: a controller blends by itself");
  }
  bool IsPlaying() const override;
  bool IsPlayingAnimation(const std::string& name) override;
  float GetAnimationNormalizedTime(const std::string& name) override;
  float PlaySpeed() const override;
  void PlaySpeed(float speed) override;  // below 0: backwards
  void Stop() override;
  void Stop(const std::string&) override { Stop(); }

  void OnLoadRes() override;
  void OnDestroy() override;
  // The Animator's speed is left alone, so PlaySpeed tells the same during a pause as before it.
  void Pause() override {
    isPause = true;
    Run(false);
  }
  void Resume() override {
    isPause = false;
    Run(true);
  }

 private:
  // Can be const because it changes the Animator and no field of this class.
  void Run(bool run) const;
};

}  // namespace Velkin::Entities::Animation::Mechanim
