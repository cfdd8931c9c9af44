/*
 * Runs trees of playables frame by frame. Play lists a graph, and StepAll runs the listed ones:
 * Prepare goes from the roots down to move times and call hooks, then Process goes from the inputs
 * up for each output to gather poses. Since hooks may add nodes, stop the graph or destroy it,
 * loops go by index, flags change before their hook is called, and destroyed nodes are kept for a
 * while.
 */
#include "host/animation/PlayableGraph.h"

#include "host/animation/Animator.h"
#include "host/base/Clock.h"
#include "host/base/Guarded.h"

namespace host {
namespace {

// Never destroyed, so it is still there while other statics are torn down at exit.
std::vector<Ref<PlayableGraph>>& graphs = *new std::vector<Ref<PlayableGraph>>;

template <class Call>
void Hook(const Playable& node, Call call) {
  Guarded([&] {
    if (node.Alive()) call();
  });
}

}  // namespace

void PlayableGraph::Add(std::unique_ptr<Playable> made) {
  Playable& node = *nodes_.emplace_back(std::move(made));
  // Set before the hook, which may ask for its graph.
  node.graph_ = this;
  node.OnPlayableCreate();
}

// A second call, even from the node's own hooks, returns at once. Refs read as empty from Expire
// on, but the memory stays until StepAll clears it.
void PlayableGraph::DestroyPlayable(Playable* node) {
  if (!node || std::exchange(node->going_, true)) return;
  Cease(*node);
  Hook(*node, [&] { node->OnPlayableDestroy(); });
  node->Expire();
  anyDestroyed_ = true;
}

void PlayableGraph::OnDestroyed() {
  // Stopping first lets every node hear its pause and stop before one of them hears of its end.
  Stop();
  for (size_t i = 0; i < nodes_.size(); ++i) DestroyPlayable(nodes_[i].get());
}

Playable* PlayableGraph::RootPlayable(int index) const {
  // The index counts down at roots only; a negative one never reaches 0 and finds nothing.
  for (const auto& node : nodes_)
    if (node->Alive() && !node->above_ && index-- == 0) return node.get();
  return nullptr;
}

int PlayableGraph::AddOutput(Playable* source, Object* target) {
  outputs_.push_back({source, target});
  return int(outputs_.size()) - 1;
}

void PlayableGraph::OutputTarget(int index, Object* target) {
  Output& output = outputs_.at(size_t(index));
  Object* before = output.target;
  output.target = target;
  if (before && before != target && output.source && output.source->started_)
    Hook(*output.source, [&] { output.source->OnTargetLost(*before); });
}

void PlayableGraph::Start(Playable& node) {
  // Nodes made after Play are started here too, at their first Prepare; the flag keeps it to one
  // call until Stop.
  if (!std::exchange(node.started_, true)) Hook(node, [&] { node.OnGraphStart(); });
}

void PlayableGraph::Cease(Playable& node) {
  if (std::exchange(node.began_, false)) Hook(node, [&] { node.OnBehaviourPause(node.frame_); });
}

void PlayableGraph::Play() {
  if (std::exchange(playing_, true)) return;
  // A graph stopped and played again before StepAll has tidied up is still listed, and must not
  // run twice a frame.
  if (!std::exchange(listed_, true)) graphs.emplace_back(this);
  for (size_t i = 0; i < nodes_.size() && playing_; ++i) Start(*nodes_[i]);
}

// Goes through the nodes even when the graph isn't playing, as Evaluate may have started some.
void PlayableGraph::Stop() {
  playing_ = false;
  for (size_t i = 0; i < nodes_.size() && !playing_; ++i) {
    Playable& node = *nodes_[i];
    Cease(node);
    if (std::exchange(node.started_, false)) Hook(node, [&] { node.OnGraphStop(); });
  }
}

void PlayableGraph::OnCopied(const Copies& copies) const {
  for (const auto& node : nodes_) Hook(*node, [&] { node->OnCopied(copies); });
}

void PlayableGraph::StepAll() {
  // Timelines come last: a figure's own animations lie below them.
  const size_t count = graphs.size();
  for (bool directed : {false, true}) {
    // The count was taken beforehand, so a graph that a hook starts now waits for the next frame.
    for (size_t i = 0; i < count; ++i) {
      PlayableGraph* graph = graphs[i];
      if (!graph || !graph->playing_ || graph->mode_ == TimeMode::Manual || bool(graph->resolver) != directed) continue;
      if (std::exchange(graph->anyDestroyed_, false)) std::erase_if(graph->nodes_, [](const auto& node) { return !node->Alive(); });
      graph->Run(graph->mode_ == TimeMode::GameTime ? Clock::DeltaTime() : Clock::RealDeltaTime(), true);
    }
  }
  // Also clears the mark of a stopped graph, so that Play can list it again.
  std::erase_if(graphs, [](const Ref<PlayableGraph>& graph) { return !graph || !(graph->listed_ = graph->playing_); });
}

void PlayableGraph::Run(float seconds, bool playback) {
  if (std::exchange(evaluating_, true)) return;
  for (size_t i = 0; i < nodes_.size(); ++i)
    if (!nodes_[i]->above_) Prepare(*nodes_[i], {.deltaTime = seconds, .playback = playback}, true);
  for (size_t i = 0; i < outputs_.size(); ++i) {
    // A copy, because a hook that adds an output may move the vector.
    Output output = outputs_[i];
    auto* animator = dynamic_cast<Animator*>(output.target.get());
    // One that is off would never write what it is given.
    if (animator && playback && !animator->ActiveAndEnabled()) animator = nullptr;
    if (animator) animator->pose_.AddOver(this);
    // The source may hang below other nodes, whose weights then count as well.
    if (output.source) Process(*output.source, output.target, animator, output.source->frame_.effectiveWeight);
  }
  evaluating_ = false;
  if (playback) return;
  for (size_t i = 0; i < outputs_.size(); ++i) {
    auto* animator = dynamic_cast<Animator*>(outputs_[i].target.get());
    auto same = [&](const Output& other) { return other.target.get() == animator; };
    // An animator with several outputs is stepped once, at its first.
    if (animator && std::none_of(outputs_.begin(), outputs_.begin() + ptrdiff_t(i), same)) animator->Step(0);
  }
}

void PlayableGraph::Prepare(Playable& node, FrameData frame, bool playing) {
  // A hook may have stopped the graph halfway; Evaluate goes on regardless.
  if (!node.Alive() || (frame.playback && !playing_)) return;
  Start(node);
  playing = playing && node.playing_;
  frame.effectiveSpeed *= float(node.speed_);
  node.frame_ = frame;
  // Drive has already set the time before, which must not be overwritten.
  if (!std::exchange(node.driven_, false)) node.before_ = node.time_;
  // Cleared even when paused, so a time that was set is held for one turn only.
  bool held = std::exchange(node.held_, false);
  if (playing) {
    // At speed 2 under a node of speed 0.5, a frame of 0.25 seconds adds 0.25.
    if (!held) node.time_ += double(frame.deltaTime) * frame.effectiveSpeed;
    if (node.time_ >= node.duration_) node.done_ = true;
    if (!std::exchange(node.began_, true)) Hook(node, [&] { node.OnBehaviourPlay(frame); });
    Hook(node, [&] { node.PrepareFrame(frame); });
  } else {
    Cease(node);
  }
  for (size_t i = 0; i < node.inputs_.size(); ++i) {
    Playable* input = node.inputs_[i].node;
    float weight = node.inputs_[i].weight;
    if (!input) continue;
    // Most clips of a timeline rest, and have heard all there is to hear.
    if (weight == 0 && input->frame_.weight == 0 && !input->playing_ && !input->began_ && !input->held_ && input->started_ &&
        input->inputs_.empty())
      continue;
    FrameData below = frame;
    below.weight = weight;
    below.effectiveWeight *= weight;
    Prepare(*input, below, playing);
  }
}

void PlayableGraph::Process(Playable& node, Object* target, Animator* animator, float weight) {
  for (size_t i = 0; i < node.inputs_.size(); ++i) {
    Playable* input = node.inputs_[i].node;
    float share = node.inputs_[i].weight;
    // An input of weight 0 is still visited if it plays or has inputs, for the sake of the script
    // hooks; its pose is kept out below.
    if (input && (share != 0 || input->began_ || !input->inputs_.empty())) Process(*input, target, animator, weight * share);
  }
  if (node.began_) Hook(node, [&] { node.ProcessFrame(node.frame_, target && target->Alive() ? target : nullptr); });
  if (animator && animator->Alive() && weight > 0) node.AddPose(*animator, weight);
  // If another output reaches this node in the same evaluation, no time has passed for it, so a
  // controller isn't advanced twice.
  node.before_ = node.time_;
}

}  // namespace host
