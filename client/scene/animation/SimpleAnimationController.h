#pragma once
#include <map>

#include "scene/animation/IAnimationInterface.h"

namespace Velkin::Entities::Animation {

// A controller works from the load on, if its entity has a back end.
class AnimationController : public VlkEntityComponent, public IAnimationController {
  DESCRIBE(AnimationController, VlkEntityComponent, IAnimationController)

 public:
  static constexpr float kFadeTime = 0.3f;

  void Start() override { anim = Entity()->GetComponent<IAnimationInterface>(); }
  void OnLoadRes() override { Enable(anim != nullptr); }
  void OnDestroy() override { Enable(false); }

 protected:
  IAnimationInterface* anim = nullptr;
};

// Stands, runs while it is moved, and plays what it is asked to, one after the other. What is asked before the load starts then.
class QueueAnimationController : public AnimationController {
  DESCRIBE(QueueAnimationController, AnimationController)

 public:
  struct QueuedAnimInfo {
    std::string Name;
    float FadeTime = 0;
  };

  std::string RunAnimation = "Run", StandAnimation = "Stand";  // or none

  float MoveSpeed() const { return animMoveSpeed; }
  void MoveSpeed(float speed) override;
  // These two empty the queue. Who is back to "stand" while he is moved runs on.
  void CrossFade(const std::string& name, float fadeTime, bool backToStand);
  void PlayAnimation(const std::string& name, bool backToStand);
  void CrossFadeQueued(const std::string& name, float fadeTime, bool backToStand);
  void Blend(const std::string& name, float targetWeight, float fadeTime);
  void Stop(const std::string& name);
  [[noreturn]] void Stop() { throw std::logic_error("Not implemented: say which animation is to stop"); }

  void OnLoadRes() override;
  void Update() override;

 private:
  const std::string& Idle() const { return wasMoving ? RunAnimation : StandAnimation; }
  void FadeTo(const std::string& name, float fadeTime);
  void ThenStand(bool wanted);

  float animMoveSpeed = 0;
  bool wasMoving = false;
  std::vector<QueuedAnimInfo> queuedAnim;
  std::string curAnim;
};

// The one that acts and VlkAnimationExtensions reach.
class SimpleAnimationController : public QueueAnimationController {
  DESCRIBE(SimpleAnimationController, QueueAnimationController)
};

// The same, out of their reach.
class GameAnimatorController : public QueueAnimationController {
  DESCRIBE(GameAnimatorController, QueueAnimationController)
};

enum class AnimState : int32_t { Death, Attack, Hit, Stunned, MAX };

// Leaves the choice to the state machine of the object's animator, unless a subclass raises a state.
class VlkAnimatorController : public AnimationController {
  DESCRIBE(VlkAnimatorController, AnimationController)

 public:
  float MoveSpeed() const { return moveSpeed; }
  void MoveSpeed(float speed) override { moveSpeed = speed; }
  float Flying() const { return flying; }

  void Update() override;

 protected:
  std::map<AnimState, bool> states{
      {AnimState::Death, false}, {AnimState::Attack, false}, {AnimState::Hit, false}, {AnimState::Stunned, false}};
  std::map<AnimState, std::string> nameMaping;
  float moveSpeed = 0, flying = 0;
};

}  // namespace Velkin::Entities::Animation
