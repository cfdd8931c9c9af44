/*
 * Switches the depth of field of a volume and starts sounds through hooks that others set. Each
 * started sound leaves its handle in a member. Hiding the screen or destroying the component stops
 * whatever those handles still hold.
 */
#include "render/effects/LoginEffect.h"

#include "engine/core/D.h"
#include "host/draw/post/PostEffects.h"
#include "host/objects/GameObject.h"

using SlgGame::Facade::Audio;

REGISTER(LoginEffect);

// No sound is a null handle: for the id -1, or while AddSound is not set. Stop passes over it.
static Audio::Handle Play(int id, bool loop) { return id != -1 && Audio::AddSound ? Audio::AddSound(id, loop) : nullptr; }

static void Stop(Audio::Handle& handle) {
  // Emptied before the call, so a second Stop on the same handle does nothing.
  if (handle) Audio::StopSound(std::exchange(handle, nullptr));
}

host::Volume* LoginEffect::PostProcessing() {
  if (!_ppv) _ppv = GetComponent<host::Volume>();
  return _ppv;
}

void LoginEffect::Start() {
  if (!PostProcessing()) VlkGame::D::Error("[LoginEffect.CloseDOF] not found Volume");
}

void LoginEffect::SwitchDOF(bool on) {
  if (auto* blur = PostProcessing() ? _ppv->Profile().Get<host::DepthOfField>() : nullptr) blur->active = on;
}

void LoginEffect::PlayShowSound() {
  Stop(idle_);
  voice_ = Play(ShowActionVoiceId, false);
  sound_ = Play(ShowActionSoundId, false);
}

void LoginEffect::PlayIdleSound() {
  Stop(idle_);  // or nobody could ever stop it
  idle_ = Play(IdleSoundId, true);
}

void LoginEffect::StopSounds() {
  for (Audio::Handle* playing : {&voice_, &sound_, &idle_}) Stop(*playing);
}

void LoginEffect::OnDestroyed() {
  Component::OnDestroyed();
  StopSounds();
}

void LoginEffect::Fields(host::FieldList& f) {
  f("_ppv", _ppv);
  f("ShowActionVoiceId", ShowActionVoiceId);
  f("ShowActionSoundId", ShowActionSoundId);
  f("IdleSoundId", IdleSoundId);
}
