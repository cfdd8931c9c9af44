/*
 * Links playables into trees and passes the poses of clips and controllers to an animator, adding
 * up the weight they take of it.
 */
#include "host/animation/Playable.h"

#include <stdexcept>

#include "host/animation/Animator.h"
#include "host/animation/PlayableGraph.h"

namespace host {

void Playable::Time(double seconds) {
  time_ = seconds;
  held_ = graph_ && graph_->evaluating_;
}

void Playable::InputCount(int count) {
  // Dropped inputs are disconnected first, or they would still count as taken and couldn't be
  // connected elsewhere.
  for (int i = count; i < InputCount(); ++i) Connect(i, nullptr);
  inputs_.resize(size_t(count));
}

void Playable::Connect(int index, Playable* input) {
  Port& port = inputs_.at(size_t(index));
  if (input == port.node.get()) return;
  if (input) {
    if (input->above_ || input->graph_ != graph_) throw std::logic_error("A playable is the input of one node, in its own graph");
    // The input has no node above it, so a circle can only arise if it is this node or the root
    // above it.
    for (Playable* at = this; at; at = at->above_)
      if (at == input) throw std::logic_error("Playables can't run in a circle");
    input->above_ = this;
  }
  if (port.node) port.node->above_ = nullptr;
  port.node = input;
}

int Playable::AddInput(Playable* input, float weight) {
  inputs_.push_back({nullptr, weight});
  Connect(InputCount() - 1, input);
  return InputCount() - 1;
}

void AnimationClipPlayable::AddPose(Animator& animator, float weight) {
  if (!clip_) return;
  animator.pose_.Add(*clip_, TimeBefore(), Time(), weight);
  animator.taken_ += weight;
}

void AnimatorControllerPlayable::AddPose(Animator& animator, float weight) {
  auto seconds = float(Time() - TimeBefore());
  if (machine_.Controller() == animator.Controller()) {
    // Several nodes may run the animator's own controller, but only the first advances it. No
    // weight is taken for it here.
    if (!std::exchange(animator.advanced_, true)) animator.machine_.Advance(seconds);
    return;
  }
  machine_.Advance(seconds);
  machine_.AddTo(animator.pose_, weight);
  animator.taken_ += weight;
}

}  // namespace host
