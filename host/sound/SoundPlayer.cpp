/*
 * Starts voices from a player's settings and steers them afterwards. A Playback is only an id,
 * looked up among the voices on each call, so one that has ended is ignored or gets a neutral
 * answer. Start hands bank, cue, chosen wave and settings to a new voice, and Update sends them
 * again. The player remembers its playbacks only for the calls that concern all of them.
 */
#include "host/sound/SoundPlayer.h"

#include <algorithm>

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/sound/Voice.h"

namespace host {

Playback::Status Playback::GetStatus() const {
  Voice* voice = Voice::Find(*this);
  return !voice ? Status::Removed : voice->Started() ? Status::Playing : Status::Prep;
}

void Playback::Stop(bool atOnce) const {
  if (Voice* voice = Voice::Find(*this)) voice->Stop(atOnce);
}

void Playback::Pause(bool pause) const {
  if (Voice* voice = Voice::Find(*this)) voice->Pause(pause);
}

bool Playback::IsPaused() const {
  Voice* voice = Voice::Find(*this);
  return voice && voice->Paused();
}

int64_t Playback::TimeMs() const {
  Voice* voice = Voice::Find(*this);
  return voice ? int64_t(voice->Seconds() * 1000) : -1;
}

void SoundPlayer::SetControl(uint32_t id, float value) {
  // The id is a place in the current project's list, but the value is kept by name, so a project
  // must be registered first.
  auto& known = SoundProject::Current().controls;
  if (id < known.size()) controls[known[id].name] = value;
  else Console::Write(LogType::Error, Format("The sound project has no control {0}", id));
}

// A label that isn't set, or that no wave bears, gives the first wave.
const Wave& SoundPlayer::Choose(const Cue& cue) const {
  if (auto chosen = selectorLabels.find(cue.selector); chosen != selectorLabels.end())
    for (auto& [label, wave] : cue.waves)
      if (label == chosen->second) return *wave;
  return cue.FirstWave();
}

Playback SoundPlayer::Start() {
  const Cue* cue = bank_ ? bank_->Find(cueName_) : nullptr;
  idle_ = cue ? Status::PlayEnd : Status::Error;
  if (!cue) {
    Console::Write(LogType::Error, "There is no cue " + cueName_);
    return Playback{Playback::kInvalid};
  }
  // Without this the list would grow with every start.
  std::erase_if(playbacks_, [](Playback one) { return !Voice::Find(one); });
  return playbacks_.emplace_back(Voice::Start({bank_, cue}, Choose(*cue), *this, double(startTimeMs) / 1000));
}

void SoundPlayer::Update(Playback playback) const {
  if (Voice* voice = Voice::Find(playback)) voice->Change(Choose(voice->GetCue()), *this);
}

void SoundPlayer::UpdateAll() const {
  for (Playback playback : playbacks_) Update(playback);
}

void SoundPlayer::Stop(bool atOnce) {
  for (Playback playback : playbacks_) playback.Stop(atOnce);
  // Voices may still fade: GetStatus says Playing until they are gone, and Stop after that.
  idle_ = Status::Stop;
}

void SoundPlayer::Pause(bool pause) const {
  for (Playback playback : playbacks_) playback.Pause(pause);
}

bool SoundPlayer::IsPaused() const { return std::ranges::any_of(playbacks_, &Playback::IsPaused); }

SoundPlayer::Status SoundPlayer::GetStatus() const {
  // Playing wins over Prep, and Prep over what idle_ says.
  Status status = idle_;
  for (Playback playback : playbacks_) {
    if (playback.GetStatus() == Playback::Status::Playing) return Status::Playing;
    if (playback.GetStatus() == Playback::Status::Prep) status = Status::Prep;
  }
  return status;
}

}  // namespace host
