#include "host/animation/Animation.h"

#include <algorithm>

#include "host/base/Clock.h"
#include "host/objects/Transform.h"

namespace host {

REGISTER(Animation);

void Animation::State::Fields(FieldList& f) {
  f("name", name);
  f("clip", clip);
}

void Animation::Fields(FieldList& f) {
  f("clips", states_);
  f("clip", clip_);
  f("playAutomatically", playAutomatically_);
}

AnimationClip* Animation::GetClip(std::string_view name) const {
  auto found = std::ranges::find(states_, name, &State::name);
  return found == states_.end() ? nullptr : found->clip.get();
}

void Animation::AddClip(AnimationClip* clip, std::string_view name) {
  std::erase_if(states_, [&](State& state) { return state.name == name; });
  states_.push_back({std::string(name), clip});
}

void Animation::OnEnable() {
  if (playAutomatically_ && !IsPlaying()) Play();
}

bool Animation::Play() {
  auto known = std::ranges::find_if(states_, [&](State& state) { return state.clip.Same(clip_); });
  return Begin(known == states_.end() ? "" : known->name, clip_, 0);
}
bool Animation::CrossFade(std::string_view name, float seconds) { return Begin(name, GetClip(name), seconds); }

bool Animation::CrossFadeQueued(std::string_view name, float seconds) {
  if (!GetClip(name)) return false;
  queue_.push_back({std::string(name), seconds});
  return true;
}

void Animation::Stop() {
  playing_.clear();
  queue_.clear();
}

bool Animation::IsPlaying(std::string_view name) const {
  return std::ranges::find(playing_, name, &Playing::name) != playing_.end();
}

bool Animation::Begin(std::string_view name, AnimationClip* clip, float fade) {
  if (!clip) return false;
  if (fade <= 0) playing_.clear();
  else std::erase_if(playing_, [&](Playing& one) { return one.name == name; });
  Playing& play = playing_.emplace_back(Playing{std::string(name), clip, {}, 0, playing_.empty() ? 0 : fade});
  for (auto& track : clip->tracks) play.targets.emplace_back(transform()->Find(track.path));
  return true;
}

void Animation::Update() {
  for (size_t i = 0; i < playing_.size(); ++i) {
    Playing& play = playing_[i];
    if (!play.clip) continue;
    play.time += Clock::DeltaTime();
    float length = play.clip->Length(), weight = play.time < play.fade ? play.time / play.fade : 1;
    float time = play.clip->loop && length > 0 ? std::fmod(play.time, length) : std::min(play.time, length);
    for (size_t track = 0; track < play.targets.size(); ++track)
      if (Transform* target = play.targets[track]) play.clip->tracks[track].Apply(*target, time, weight);
    if (weight < 1 || i == 0) continue;
    playing_.erase(playing_.begin(), playing_.begin() + ptrdiff_t(i));
    i = 0;
  }
  std::erase_if(playing_, [](Playing& play) { return !play.clip || (!play.clip->loop && play.time >= play.clip->Length()); });
  if (!playing_.empty() || queue_.empty()) return;
  Queued next = std::move(queue_.front());
  queue_.erase(queue_.begin());
  CrossFade(next.name, next.fade);
}

}  // namespace host
