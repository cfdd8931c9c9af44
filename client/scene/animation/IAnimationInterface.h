#pragma once
// An entity animates through one back end, and may have one controller that decides what that plays.
#include "scene/entities/IEntity.h"

namespace host {
class GameObject;
}

namespace Velkin::Entities::Animation {

enum class AnimationCullingMode : int32_t { BasedOnRenderer, AlwaysAnimate };

// A back end. Until its entity has loaded, and where the object can't be animated, it does nothing.
class IAnimationInterface : public Scenes::IEntityComponent {
  DESCRIBE(IAnimationInterface, Scenes::IEntityComponent)

 public:
  // These two end the others.
  virtual void CrossFade(const std::string& name, float fadeTime) = 0;
  virtual void PlayAnimation(const std::string& name) = 0;
  virtual void Blend(const std::string& name, float targetWeight, float fadeTime) = 0;
  virtual bool IsPlaying() const = 0;
  virtual bool IsPaused() const = 0;
  virtual bool IsPlayingAnimation(const std::string& name) = 0;
  virtual float GetAnimationNormalizedTime(const std::string& name) = 0;
  virtual float PlaySpeed() const = 0;
  virtual void PlaySpeed(float speed) = 0;
  virtual AnimationCullingMode CullingMode() const = 0;
  virtual void CullingMode(AnimationCullingMode mode) = 0;
  virtual void Stop() = 0;
  virtual void Stop(const std::string& name) = 0;
  virtual void SetFloat(const std::string& name, float value) = 0;

  // For short names. Unless it is set, each load makes it the entity's name without folder and ending.
  const std::string& AnimationPrefix() const { return prefix_; }
  void AnimationPrefix(std::string prefix) {
    prefix_ = std::move(prefix);
    byName_ = prefix_.empty();
    nameMapping.clear();
  }

 protected:
  // For OnLoadRes; none where the load failed.
  host::GameObject* TakeObject();
  // For Start, of those that drive the engine's animator.
  void LimitFrames() const;
  // PREFIX_NAME, put together once.
  const std::string& Prefixed(const std::string& name);

  std::unordered_map<std::string, std::string> nameMapping;

 private:
  std::string prefix_;
  bool byName_ = true;
};

// What the movers tell.
class IAnimationController {
  DESCRIBE(IAnimationController)

 public:
  virtual ~IAnimationController() = default;
  virtual void MoveSpeed(float speed) = 0;  // 0 or less: it stands
};

struct VlkAnimationExtensions {
  static IAnimationController* GetAnimationController(const IEntity* entity) { return ComponentOf<IAnimationController>(entity); }
  static void SetAnimationCullingMode(IEntity* entity, AnimationCullingMode mode);
  static AnimationCullingMode GetAnimationCullingMode(const IEntity* entity);
  static void SetAnimationPrefix(IEntity* entity, const std::string& prefix);

  // These do nothing unless the controller is a SimpleAnimationController.
  static void CrossFade(IEntity* entity, const std::string& name, float fadeTime, bool backToStand);
  static void PlayAnimation(IEntity* entity, const std::string& name);  // and stands again
  static void Blend(IEntity* entity, const std::string& name, float targetWeight, float fadeTime);
  static void Stop(IEntity* entity, const std::string& name);
  static void SetDefaultStandClipName(IEntity* entity, const std::string& name);
  static void SetDefaultRunClipName(IEntity* entity, const std::string& name);
};

}  // namespace Velkin::Entities::Animation
