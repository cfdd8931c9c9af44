#pragma once
#include "host/animation/PosePlayer.h"

namespace host {

// Plays clips by their names on its object and those below it, mixed by their weights. A clip that plays already goes on
// from where it is; one that has stopped is back at its start.
class Animation : public PosePlayer {
  DESCRIBE(Animation, PosePlayer)

 public:
  struct State {
    std::string name;
    Ref<AnimationClip> clip;
    bool enabled = false;
    float speed = 1, weight = 0;
    double time = 0;  // goes on counting through loops

    float Length() const { return clip ? clip->Length() : 0; }
    float NormalizedTime() const { return Length() > 0 ? float(time / Length()) : 0; }
    void NormalizedTime(float lengths) { time = lengths * Length(); }
    void Fields(FieldList& f);

   private:
    friend class Animation;
    float target_ = 0, fadeSpeed_ = 0;  // weight a second
    bool stopsAtZero_ = false;
  };
  // States stay in place until a clip is added.
  std::span<State> States() { return states_; }
  std::span<const State> States() const { return states_; }
  State* FindState(std::string_view name);              // none where there is none
  AnimationClip* GetClip(std::string_view name) const;  // the same
  void AddClip(AnimationClip* clip, std::string_view name);

  // The default clip, and whether it is played from the start.
  AnimationClip* Clip() const { return clip_; }
  void Clip(AnimationClip* clip) { clip_ = clip; }
  bool PlayAutomatically() const { return playAutomatically_; }
  void PlayAutomatically(bool play) { playAutomatically_ = play; }
  // Otherwise only time passes while nothing of it is seen.
  bool AlwaysAnimate() const { return alwaysAnimate_; }
  void AlwaysAnimate(bool always) { alwaysAnimate_ = always; }

  // These end the other clips and the queue. False where there is no such clip.
  bool Play();
  bool Play(std::string_view name) { return CrossFade(name, 0); }
  bool CrossFade(std::string_view name, float seconds = 0.3f);
  // Fades in as the others come to their ends.
  bool CrossFadeQueued(std::string_view name, float seconds = 0.3f);
  // Leaves the others as they are.
  bool Blend(std::string_view name, float weight, float seconds = 0.3f);
  void Stop();
  void Stop(std::string_view name);
  // Stops it, and what was moved last goes back at once to where it was before any clip.
  void TakeBack(std::string_view name);
  bool IsPlaying() const;
  bool IsPlaying(std::string_view name) const;

  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void Animate(float seconds) override;

 private:
  struct Queued {
    std::string name;
    float fade;
  };
  static void Fade(State& state, float weight, float seconds);
  static void Stop(State& state);
  void FadeTo(State& state, float seconds);
  void StartQueued();

  std::vector<State> states_;
  Ref<AnimationClip> clip_;
  bool playAutomatically_ = true, alwaysAnimate_ = true;
  std::vector<Queued> queue_;
};

}  // namespace host
