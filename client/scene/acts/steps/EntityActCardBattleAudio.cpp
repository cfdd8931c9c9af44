/*
 * Plays one cue and ties its pace to the run's play speed times the game's time scale. OnTrigger
 * resets the AudioStates and PlayOnce stores the handle. UpdateAct watches for the player to
 * start, or for the game to move again, and then calls ChangePlaySpeed, which stretches the cue,
 * pauses it or sets a time for the pause. LateUpdateAct carries out that delayed pause. Without a
 * handle, Playing returns null and these steps do nothing.
 */
#include "scene/acts/steps/EntityActCardBattleAudio.h"

#include "audio/manager/CriwareAudioManager.h"
#include "audio/manager/VlkCriWarePlaybackHandle.h"
#include "engine/core/VlkRoot.h"
#include "host/base/Clock.h"
#include "host/objects/Fields.h"
#include "scene/entities/VlkEntityGameObject.h"

using host::Clock;
using Velkin::Criware::CriwareAudioManagerExtensions;

namespace Velkin::Entities::Act {

REGISTER(EntityActCardBattleAudio);

namespace {

Criware::IAudioManager* BattleAudio() { return Criware::AudioManagerExtensions::GetAudioManager(Vlk::Root()); }

bool HasStarted(const Criware::AudioHandle& handle) {
  auto* own = dynamic_cast<Criware::VlkCriWarePlaybackHandle*>(handle.get());
  return own && own->IsAtomPlayerValid();
}

}  // namespace

// Shared by all steps of this type. At 0 a slow act pauses its cue at once.
float EntityActCardBattleAudio::SoundInterpolationExpectedTime = 0;

void EntityActCardBattleAudio::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("groupName", groupName);
  f("cueName", cueName);
  f("mLoop", mLoop);
  f("maxTime", maxTime);
  f("use3DSound", use3DSound);
  f("needTimeScale", needTimeScale);
}

EntityActCardBattleAudio::AudioStates* EntityActCardBattleAudio::Playing(Run& run) const {
  auto* state = FindState<AudioStates>(run);
  return state && state->Handle ? state : nullptr;
}

void EntityActCardBattleAudio::OnTrigger(Run& run) {
  auto& state = TakeState<AudioStates>(run);
  state.Time = 0;
  state.SoundInterpolationPauseTime = 0;
  state.IsInit = state.IsPause = state.IsKill = false;
  PlayOnce(run, state);
}

void EntityActCardBattleAudio::PlayOnce(Run& instance, AudioStates& state) {
  auto* audio = BattleAudio();
  // The old handle leaves the state before anything new is tried, so with an empty cue name the
  // state holds none and the run goes to End.
  if (auto before = std::exchange(state.Handle, nullptr)) audio->StopAudio(before);
  if (audio && !cueName.empty()) {
    host::GameObject* place = use3DSound ? VlkEntityGameObject::Of(instance.Entity()) : nullptr;
    state.Handle =
        audio->AddAudio({.GroupName = groupName, .Name = cueName, .target = place, .Loop = mLoop, .use3dPositioning = use3DSound});
  }
  if (!state.Handle) End(instance);
}

void EntityActCardBattleAudio::UpdateAct(Run& run) {
  auto* state = Playing(run);
  if (!state) return;
  // IsInit is first set here, and ChangePlaySpeed does nothing without it. With needTimeScale off
  // the cue is therefore never stretched or paused for speed.
  bool starts = needTimeScale && !state->IsInit && HasStarted(state->Handle);
  // The act's speed stays the same when the game moves on.
  bool wakes = state->IsPause && Clock::TimeScale() > 0;
  if (starts || wakes) {
    state->IsInit = true;
    ChangePlaySpeed(run);
  }
  Age(run, state->Time, maxTime);
}

void EntityActCardBattleAudio::ChangePlaySpeed(Run& run) {
  auto* state = Playing(run);
  if (!state || run.LifeOver || !state->Handle->IsValid() || !state->IsInit) return;
  float speed = run.PlaySpeed(), pace = speed * Clock::TimeScale();
  // Tests the play speed alone, before the time scale counts. With an expected time of 0.4 and a
  // speed of 0.5 the cue plays on for 0.2 real seconds.
  if (speed <= 0.5f) {
    state->IsKill = true;
    if (SoundInterpolationExpectedTime <= 0) state->Handle->Pause(true);
    else state->SoundInterpolationPauseTime = Clock::RealTime() + SoundInterpolationExpectedTime * speed;
  } else if (pace <= 0) {
    state->IsPause = true;
    state->Handle->Pause(true);
  } else if (std::exchange(state->IsKill, false)) {
    state->SoundInterpolationPauseTime = 0;
    state->Handle->Pause(run.IsPause);
  } else {
    // Passing run.IsPause keeps the cue silent if the run itself is paused when the game moves on.
    if (std::exchange(state->IsPause, false)) state->Handle->Pause(run.IsPause);
    // The ratio is the inverse of the pace: speed 2 at time scale 1 gives 0.5. A pace of 0 has
    // been dealt with above, so this does not divide by it.
    CriwareAudioManagerExtensions::SetDspTimeStretchRatio(BattleAudio(), state->Handle, 1 / pace);
  }
}

void EntityActCardBattleAudio::LateUpdateAct(Run& run) {
  auto* state = Playing(run);
  if (!state || !state->IsKill || state->SoundInterpolationPauseTime <= 0) return;
  if (Clock::RealTime() < state->SoundInterpolationPauseTime) return;
  // Zero means that no pause is pending. Clearing it sends the pause once, and tells Resume that a
  // slow cue has already been stopped.
  state->SoundInterpolationPauseTime = 0;
  state->Handle->Pause(true);
}

void EntityActCardBattleAudio::Pause(Run& run) {
  if (auto* state = Playing(run)) state->Handle->Pause(true);
}

void EntityActCardBattleAudio::Resume(Run& run) {
  auto* state = Playing(run);
  if (!state) return;
  // A cue held for the game's standstill or for a slow act stays paused when the run resumes; one
  // still in its play-on time continues.
  bool tooSlow = state->IsPause || (state->IsKill && state->SoundInterpolationPauseTime <= 0);
  if (!tooSlow) state->Handle->Pause(false);
}

void EntityActCardBattleAudio::DestroyAct(Run& run) {
  auto* state = Playing(run);
  if (!state) return;
  // The ratio goes back to 1 while the player is still valid, before the handle is given up.
  if (HasStarted(state->Handle)) CriwareAudioManagerExtensions::SetDspTimeStretchRatio(BattleAudio(), state->Handle, 1);
  BattleAudio()->StopAudio(std::exchange(state->Handle, nullptr));
}

}  // namespace Velkin::Entities::Act
