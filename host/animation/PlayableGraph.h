#pragma once
#include <memory>

#include "host/animation/Playable.h"

namespace host {

// Trees of playables, and outputs that say whom they play on. Made with new, ended with Destroy. While it plays it is
// evaluated each frame between Update and LateUpdate. Hooks may change, stop or destroy it; what they throw is logged.
//
//   auto* graph = new PlayableGraph;
//   auto* mixer = graph->Create<Playable>();
//   mixer->AddInput(graph->Create<AnimationClipPlayable>(walk), 1);
//   graph->AddOutput(mixer, animator);
//   graph->Play();
class PlayableGraph : public Object {
  DESCRIBE(PlayableGraph, Object)

 public:
  enum class TimeMode { GameTime, UnscaledGameTime, Manual };

  Ref<Object> resolver;  // who has built it, for its nodes to ask

  template <class T, class... Args>
  T* Create(Args&&... args) {
    auto node = std::make_unique<T>(std::forward<Args>(args)...);
    T* made = node.get();
    Add(std::move(node));
    return made;
  }
  // Its inputs stay, as roots.
  void DestroyPlayable(Playable* node);
  // Of those that are nobody's input, in the order they were made; none where there are fewer.
  Playable* RootPlayable(int index = 0) const;

  // The nodes from `source` down are processed with the target, and give their pose to it where it is an Animator.
  int AddOutput(Playable* source, Object* target);
  void OutputTarget(int index, Object* target);

  TimeMode UpdateMode() const { return mode_; }
  void UpdateMode(TimeMode mode) { mode_ = mode; }
  bool IsPlaying() const { return playing_; }
  void Play();
  void Stop();
  // Once, now, playing or not; poses are written at once. Inside an evaluation it does nothing.
  void Evaluate(float seconds = 0) { Run(seconds, false); }

  void OnCopied(const Copies& copies) const;  // for who has built it

  // For the frame.
  static void StepAll();

 protected:
  void OnDestroyed() override;

 private:
  friend class Playable;
  struct Output {
    Ref<Playable> source;
    Ref<Object> target;
  };
  void Add(std::unique_ptr<Playable> node);
  void Run(float seconds, bool playback);
  void Prepare(Playable& node, FrameData frame, bool playing);
  void Process(Playable& node, Object* target, Animator* animator, float weight);
  static void Start(Playable& node);
  static void Cease(Playable& node);

  std::vector<std::unique_ptr<Playable>> nodes_;  // the destroyed stay until no hook can be running
  std::vector<Output> outputs_;
  TimeMode mode_ = TimeMode::GameTime;
  bool playing_ = false, listed_ = false, evaluating_ = false, anyDestroyed_ = false;
};

}  // namespace host
