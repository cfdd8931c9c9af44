/*
 * Keeps a list of the enabled players and animates each once a frame, after tweens and graphs.
 * Each player knows its index, so disabling only empties its place, even in the middle of the
 * walk. The holes are closed before the next walk, and the indices set anew.
 */
#include "host/animation/PosePlayer.h"

#include <algorithm>

#include "host/animation/PlayableGraph.h"
#include "host/animation/Tween.h"
#include "host/base/Clock.h"
#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"

namespace host {
namespace {

std::vector<PosePlayer*>& players = *new std::vector<PosePlayer*>;  // with holes, closed once a frame
bool holes = false;

}  // namespace

const bool PosePlayer::inFrame_ = (Loop::Animate() += &PosePlayer::AnimateAll, true);

void PosePlayer::AnimateAll() {
  Tween::StepAll(Clock::DeltaTime());
  PlayableGraph::StepAll();
  if (std::exchange(holes, false)) {
    std::erase(players, nullptr);
    for (size_t i = 0; i < players.size(); ++i) players[i]->listed_ = int(i);
  }
  float seconds = Clock::DeltaTime();
  // The count is taken beforehand: players enabled during the walk wait for the next frame.
  for (size_t i = 0, count = players.size(); i < count; ++i)
    if (players[i]) players[i]->Animate(seconds);
}

void PosePlayer::OnEnable() {
  listed_ = int(players.size());
  players.push_back(this);
  fresh_ = true;
}

void PosePlayer::OnDisable() {
  players[size_t(listed_)] = nullptr;
  holes = true;
}

void PosePlayer::Rebind() {
  pose_.Rebind();
  fresh_ = true;
}

bool PosePlayer::IsSeen() {
  // Renderers are looked up only when fresh, so Rebind must follow changes below the object.
  if (std::exchange(fresh_, false)) {
    auto found = gameObject()->GetComponentsInChildren<Renderer>(true);
    renderers_.assign(found.begin(), found.end());
    return true;
  }
  return renderers_.empty() || std::ranges::any_of(renderers_, [](const Ref<Renderer>& one) { return one && one->IsVisible(); });
}

}  // namespace host
