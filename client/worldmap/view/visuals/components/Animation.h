#pragma once
#include <unordered_map>
#include <vector>

#include "worldmap/view/visuals/IGameObjectComponent.h"

namespace host {
class Animation;
}

namespace Velkin::BigSceneFx::View {

class IAnimation {
 public:
  virtual ~IAnimation() = default;
  virtual void CrossFade(const std::string& name, float fadeTime) = 0;
  virtual void PlayAnimation(const std::string& name) = 0;
  virtual void PlayAnimation(const std::string& name, float& length) = 0;
  virtual bool IsPlaying() const = 0;
  virtual bool IsPlayingAnimation(const std::string& name) = 0;
  virtual float GetAnimationNormalizedTime(const std::string& name) = 0;
  virtual const std::string& AnimationPrefix() const = 0;
  virtual void AnimationPrefix(const std::string& prefix) = 0;
  virtual float PlaySpeed() const = 0;
  virtual void PlaySpeed(float speed) = 0;
  virtual void Stop() = 0;
  virtual void SetFloat(const std::string& name, float value) = 0;
  virtual int GetAllAnimations(std::vector<std::string>& names) const = 0;  // appends, and answers the list's length
};

// Plays the clips of all players in the visual; questions go to the first. "idle" means the clip "Prefix@idle", and the prefix is the
// template's name unless one was set. What was played, and the speed, are taken up at the load.
class Animation : public IGameObjectComponent, public IAnimation {
  DESCRIBE_AS("Velkin.BigSceneFx.View.Animation", Animation, IGameObjectComponent)

 public:
  void CrossFade(const std::string& name, float fadeTime) override;
  void PlayAnimation(const std::string& name) override;
  void PlayAnimation(const std::string& name, float& length) override;
  bool IsPlaying() const override;
  bool IsPlayingAnimation(const std::string& name) override;
  float GetAnimationNormalizedTime(const std::string& name) override;
  const std::string& AnimationPrefix() const override { return _prefix; }
  void AnimationPrefix(const std::string& prefix) override { _prefix = prefix; }
  float PlaySpeed() const override { return _speed; }
  void PlaySpeed(float speed) override;
  void Stop() override;
  void SetFloat(const std::string&, float) override {}  // clips have no parameters
  int GetAllAnimations(std::vector<std::string>& names) const override;

  void OnLoadRes() override;
  void OnDestroy(bool isReload) override;

 private:
  host::Animation* First() const;
  const std::string& ClipName(const std::string& name);
  void ApplySpeed(float speed) const;

  std::vector<Ref<host::Animation>> _animations;
  std::unordered_map<std::string, std::string> _nameMapping;
  std::string _curName, _prefix;
  float _speed = 1;
};

}  // namespace Velkin::BigSceneFx::View
