#pragma once
#include "host/animation/AnimationClip.h"
#include "host/objects/Component.h"

namespace host {

// Plays clips by their names on its object and those below it. A clip that fades in covers the others more and more, and
// ends them when it has.
class Animation : public Component {
  DESCRIBE(Animation, Component)

 public:
  struct State {
    std::string name;
    Ref<AnimationClip> clip;
    void Fields(FieldList& f);
  };
  const std::vector<State>& States() const { return states_; }
  AnimationClip* GetClip(std::string_view name) const;  // none where there is none
  void AddClip(AnimationClip* clip, std::string_view name);

  // The default clip, and whether it is played from the start.
  AnimationClip* Clip() const { return clip_; }
  void Clip(AnimationClip* clip) { clip_ = clip; }
  bool PlayAutomatically() const { return playAutomatically_; }
  void PlayAutomatically(bool play) { playAutomatically_ = play; }

  // False where there is no such clip.
  bool Play();
  bool Play(std::string_view name) { return CrossFade(name, 0); }
  bool CrossFade(std::string_view name, float seconds = 0.3f);
  bool CrossFadeQueued(std::string_view name, float seconds = 0.3f);  // when all others have ended
  void Stop();
  bool IsPlaying() const { return !playing_.empty(); }
  bool IsPlaying(std::string_view name) const;

  void Fields(FieldList& f) override;

 protected:
  unsigned Passes() const override { return kUpdate; }
  void OnEnable() override;
  void Update() override;

 private:
  struct Playing {
    std::string name;
    Ref<AnimationClip> clip;
    std::vector<Ref<Transform>> targets;  // one a track
    float time = 0, fade = 0;
  };
  struct Queued {
    std::string name;
    float fade;
  };
  bool Begin(std::string_view name, AnimationClip* clip, float fade);

  std::vector<State> states_;
  Ref<AnimationClip> clip_;
  bool playAutomatically_ = true;
  std::vector<Playing> playing_;  // the latest last
  std::vector<Queued> queue_;
};

}  // namespace host
