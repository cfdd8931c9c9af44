/*
 * Maps short names to an object's clip names and keeps the speed apart from the states, so that
 * neither a pause nor a change of object loses it. CrossFade and PlayAnimation go through Played,
 * which also sets the default clip; Blend, Stop and the questions use Mapped alone.
 */
#pragma once
#include "scene/animation/IAnimationInterface.h"

namespace host {
class Animation;
class AnimationClip;
}  // namespace host

namespace Velkin::Entities::Animation::Legacy {

// The back end for objects with a list of clips. "attack" on Hero.prefab plays "Hero_attack"; names with a "_" are taken as they
// are.
class VlkLegacyAnimationComponent : public IAnimationInterface {
  DESCRIBE(VlkLegacyAnimationComponent, IAnimationInterface)

 public:
  void CrossFade(const std::string& name, float fadeTime) override;
  void PlayAnimation(const std::string& name) override;
  void Blend(const std::string& name, float targetWeight, float fadeTime) override;
  bool IsPlaying() const override;
  bool IsPaused() const override { return isPaused; }
  bool IsPlayingAnimation(const std::string& name) override;
  float GetAnimationNormalizedTime(const std::string& name) override;
  float PlaySpeed() const override { return speed; }
  void PlaySpeed(float value) override;  // also ends a pause's standstill
  AnimationCullingMode CullingMode() const override;
  void CullingMode(AnimationCullingMode mode) override;
  void Stop() override;
  void Stop(const std::string& name) override;
  void SetFloat(const std::string&, float) override {}

  void OnLoadRes() override;
  void OnDestroy() override;
  void Pause() override {
    isPaused = true;
    // Only the enabled states are halted and the others keep their speed; Resume then sets all of
    // them.
    SetSpeeds(0, true);
  }
  void Resume() override {
    isPaused = false;
    SetSpeeds(speed, false);
  }

 private:
  const std::string& Mapped(const std::string& name) { return name.find('_') != name.npos ? name : Prefixed(name); }
  const std::string& Played(const std::string& name);
  void SetSpeeds(float value, bool onlyEnabled) const;

  Ref<host::Animation> animation;
  // The default clip as it was on loading, given back in OnDestroy.
  Ref<host::AnimationClip> ownClip_;
  // Stays at, say, 1.5 while Pause writes 0 to the states, so Resume knows what to restore.
  float speed = 1;
  bool isPaused = false, missing_ = false;
};

}  // namespace Velkin::Entities::Animation::Legacy
