/*
 * Lets scene objects make sound and tells the mixer where it is heard from. A source owns one
 * player and one shared place; LateUpdate moves the place to the object's position, and the player
 * points at it while 3D positioning is on. CueSource takes its sound from a loaded cue sheet and
 * AudioSource from its clip's bank of a single cue; both set the cue on the player and then start
 * it.
 */
#include "host/sound/SoundSource.h"

#include "host/base/Log.h"
#include "host/base/Numbers.h"
#include "host/objects/GameObject.h"
#include "host/sound/Mixer.h"

namespace host {
namespace {

Ref<SoundListener> active;

}  // namespace

REGISTER(SoundListener);
REGISTER(CueSource);
REGISTER(AudioSource);

void SoundListener::Activate() {
  active = this;
  LateUpdate();
}

void SoundListener::OnEnable() {
  if (activateOnEnable) Activate();
}

void SoundListener::LateUpdate() {
  if (active == this) Mixer::Listener(transform()->Position(), transform()->Rotation());
}

void SoundSource::Use3dPositioning(bool use) {
  // The place outlives the switch and LateUpdate goes on moving it, so turning positioning on
  // again needs no new one.
  player_.place = use ? place_ : nullptr;
  player_.UpdateAll();
}

bool SoundSource::IsPlaying() const {
  SoundPlayer::Status status = player_.GetStatus();
  return (status == SoundPlayer::Status::Prep || status == SoundPlayer::Status::Playing) && !IsPaused();
}

void SoundSource::LateUpdate() {
  place_->position = transform()->Position();
  place_->Update();
}

void SoundSource::OnDestroyed() {
  Component::OnDestroyed();
  Stop();
}

void SoundSource::Fields(FieldList& f) {
  // The player holds a pointer where the field is a bool, so the bool is read first and turned
  // back into the pointer afterwards.
  bool placed = Use3dPositioning();
  f("volume", player_.volume);
  f("pitch", player_.pitch);
  f("loop", player_.loop);
  f("use3dPositioning", placed);
  player_.place = placed ? place_ : nullptr;
}

Playback CueSource::Play(std::string_view cue) {
  if (!gameObject()->IsOnShow()) return {Playback::kInvalid};
  auto bank = CueSheet::FindBank(cueSheet);
  if (!bank) {
    Console::Write(LogType::Error, "The cue sheet " + cueSheet + " isn't loaded");
    return Playback{Playback::kInvalid};
  }
  player_.SetCue(std::move(bank), cue);
  return player_.Start();
}

void CueSource::Fields(FieldList& f) {
  SoundSource::Fields(f);
  f("cueSheet", cueSheet);
  f("cueName", cueName);
}

AudioClip::AudioClip(std::shared_ptr<const Wave> wave) : bank_(std::make_shared<SoundBank>()) {
  bank_->cues.emplace_back().waves.emplace_back("", std::move(wave));
}

AudioClip::AudioClip(std::vector<float> samples, int channels, int frequency)
    : AudioClip(std::make_shared<Wave>(std::move(samples), channels, frequency)) {}

Playback AudioSource::Play(double fromSeconds) {
  // Before the check, so that a call without a clip still ends what was playing.
  player_.Stop(true);
  if (!clip || !ActiveAndEnabled()) return {Playback::kInvalid};
  player_.SetCue(clip->bank_, "");
  player_.startTimeMs = Truncate<int64_t>(fromSeconds * 1000);
  return player_.Start();
}

}  // namespace host
