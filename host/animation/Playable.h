#pragma once
// The nodes of a PlayableGraph. A plain Playable is a mixer: its inputs count with their weights, which it doesn't
// normalise. A script node derives from it and overrides the hooks.
#include <limits>
#include <vector>

#include "host/animation/StateMachine.h"

namespace host {

class Animator;
class Copies;
class PlayableGraph;

struct FrameData {
  float deltaTime = 0;                            // of the graph
  float weight = 1;                               // as an input of the node above
  float effectiveWeight = 1, effectiveSpeed = 1;  // the products from the root down
  bool playback = true;                           // false in PlayableGraph::Evaluate
};

// Made and owned by its graph. Hold it as a Ref, which reads as empty once the node or the graph is destroyed.
class Playable : public Tracked {
 public:
  virtual ~Playable() = default;

  PlayableGraph* Graph() const { return graph_; }

  // A time that is set while the graph is evaluated is not moved on at the node's next turn.
  double Time() const { return time_; }
  void Time(double seconds);
  // For a node above it that keeps its time: in this evaluation it goes from the one to the other.
  void Drive(double from, double to) {
    before_ = from;
    time_ = to;
    held_ = driven_ = true;
  }
  double Speed() const { return speed_; }  // for it and all below; may be 0 or negative
  void Speed(double speed) { speed_ = speed; }
  double Duration() const { return duration_; }
  void Duration(double seconds) { duration_ = seconds; }
  // Set when its time reaches its duration, and only taken back by hand. It plays on all the same.
  bool IsDone() const { return done_; }
  void Done(bool done) { done_ = done; }
  // Paused, it and all below keep their times and are neither prepared nor processed; clips still give their pose.
  bool IsPlaying() const { return playing_; }
  void Play() { playing_ = true; }
  void Pause() { playing_ = false; }

  // Indices that aren't there throw, and so does a node that is an input already or lies above this one.
  int InputCount() const { return int(inputs_.size()); }
  void InputCount(int count);
  Playable* Input(int index) const { return inputs_.at(size_t(index)).node; }
  void Connect(int index, Playable* input);  // none disconnects; the weight stays
  int AddInput(Playable* input, float weight = 0);
  float InputWeight(int index) const { return inputs_.at(size_t(index)).weight; }
  void InputWeight(int index, float weight) { inputs_.at(size_t(index)).weight = weight; }

 protected:
  virtual void OnPlayableCreate() {}
  virtual void OnGraphStart() {}
  // It begins or ceases to play, by itself, by a node above it or with its graph. Only what began ceases.
  virtual void OnBehaviourPlay(const FrameData& frame) {}
  virtual void OnBehaviourPause(const FrameData& frame) {}
  // From the roots down, each after its own time has moved and before that of its inputs does.
  virtual void PrepareFrame(const FrameData& frame) {}
  // Then for each output, inputs before their node, with the output's target.
  virtual void ProcessFrame(const FrameData& frame, Object* target) {}
  virtual void OnTargetLost(Object& target) {}  // the output has another one from now on
  virtual void OnGraphStop() {}
  virtual void OnPlayableDestroy() {}
  // As Component::OnCopied: what it has changed goes back in the copy.
  virtual void OnCopied(const Copies&) {}

  // For an output whose target is an animator.
  virtual void AddPose(Animator& animator, float weight) {}
  // Its time at the start of this evaluation.
  double TimeBefore() const { return before_; }
  // In PrepareFrame: where it has really got to. It moves on from there.
  void CorrectTime(double seconds) { time_ = seconds; }

 private:
  friend class PlayableGraph;
  struct Port {
    Ref<Playable> node;
    float weight = 0;
  };
  using Tracked::Expire;

  PlayableGraph* graph_ = nullptr;
  Ref<Playable> above_;
  std::vector<Port> inputs_;
  double time_ = 0, before_ = 0, speed_ = 1, duration_ = std::numeric_limits<double>::infinity();
  FrameData frame_;
  bool playing_ = true, done_ = false;
  bool held_ = false, driven_ = false;    // in this evaluation: its time was set, and its time before that, too
  bool started_ = false, began_ = false;  // which hooks it has heard: OnGraphStart, OnBehaviourPlay
  bool going_ = false;                    // it is being destroyed
};

class AnimationClipPlayable : public Playable {
 public:
  explicit AnimationClipPlayable(AnimationClip* clip) : clip_(clip) {}
  AnimationClip* Clip() const { return clip_; }

 private:
  void AddPose(Animator& animator, float weight) override;
  Ref<AnimationClip> clip_;
};

// Runs a controller. Where that is the animator's own, it runs the animator's: with its parameters and its state.
class AnimatorControllerPlayable : public Playable {
 public:
  explicit AnimatorControllerPlayable(AnimatorController* controller) { machine_.Controller(controller); }

 private:
  void AddPose(Animator& animator, float weight) override;
  StateMachine machine_;
};

}  // namespace host
