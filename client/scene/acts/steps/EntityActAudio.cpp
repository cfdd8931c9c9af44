/*
 * Draws one name from a comma-separated list and plays it when the step triggers, then again at
 * intervals if the step repeats. OnTrigger zeroes the clocks of the run's AudioStates and hands
 * over to PlayOnce, which draws, fills in the request and keeps the handle. UpdateAct moves the
 * clocks on and calls PlayOnce for the repeats. DestroyAct, Pause and Resume act through the kept
 * handle alone, so they do not reach the sounds of a repeating step.
 */
#include "scene/acts/steps/EntityActAudio.h"

#include "audio/manager/EngineAudioManager.h"
#include "host/base/Random.h"
#include "host/base/Text.h"
#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"
#include "scene/base/Services.h"
#include "scene/entities/VlkEntityAutoDestroy.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

using host::Random;

namespace Velkin::Entities::Act {

REGISTER(EntityActAudio);

namespace {
Audio::IAudioManager* TheAudio() { return Audio::AudioManagerExtensions::GetAudioManager(Vlk::Root()); }
}  // namespace

const EntityActParameterKey EntityActAudio::AudioVolume{1, EntityActParameterType::Float, TypeOf<EntityActAudio>()};

struct EntityActAudio::AudioStates : ActStepState {
  // Time runs from the trigger and is held against maxTime and dontDestroyTime; CycleTime runs
  // from the last attempt to play.
  float Time = 0, CycleTime = 0;
  Audio::IAudioManager::Handle Handle;  // not of those that repeat
};

void EntityActAudio::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("mSoundName", mSoundName);
  f("mPlayProbability", mPlayProbability);
  f("mVolFix", mVolFix);
  f("mVolRand", mVolRand);
  f("mPitchFix", mPitchFix);
  f("mPitchRand", mPitchRand);
  f("mSpatialBlend", mSpatialBlend);
  f("mLoop", mLoop);
  f("priority", priority);
  f("stopOnDestroy", stopOnDestroy);
  f("maxTime", maxTime);
  f("dontDestroyTime", dontDestroyTime);
  f("isRepeat", isRepeat);
  f("repeatInterval", repeatInterval);
  f("isSceneAudio", isSceneAudio);
  f("needTimeScale", needTimeScale);
}

void EntityActAudio::CheckSoundList() {
  // Splits again only when mSoundName differs from the text last split, so callers can call this
  // before each use of the list.
  if (mSoundName == cachedSoundName) return;
  cachedSoundName = mSoundName;
  mSoundNameList.clear();
  for (std::string_view name : host::Split(mSoundName, ",")) mSoundNameList.emplace_back(name);
}

std::string EntityActAudio::GetAudioName(const Run*) {
  if (mSoundName.empty()) return {};
  CheckSoundList();
  // Relies on the integer Range leaving out its upper bound: three names need an index of 0, 1 or
  // 2.
  return mSoundNameList[size_t(Random::Range(0, int(mSoundNameList.size())))];
}

void EntityActAudio::Preload(Run&) {
  CheckSoundList();
  if (auto* audio = TheAudio())
    for (const std::string& name : mSoundNameList) audio->PreloadAudio(name);
}

void EntityActAudio::GatherAssetName(std::set<std::string>& assets) {
  CheckSoundList();
  assets.insert(mSoundNameList.begin(), mSoundNameList.end());
}

void EntityActAudio::OnTrigger(Run& run) {
  auto& state = TakeState<AudioStates>(run);
  state.Time = state.CycleTime = 0;
  PlayOnce(run, state);
}

void EntityActAudio::PlayOnce(Run& run, AudioStates& state) {
  auto* audio = TheAudio();
  if (!audio) return End(run);
  // A draw of 0 is refused, so a probability of 0 never plays. With 0.3, a draw of 0.25 plays and
  // 0.31 does not. A lost draw does not call End, so a repeating step tries again after the next
  // interval, and a sound already playing is left alone.
  if (float draw = Random::Value(); draw <= 0 || draw > mPlayProbability) return;
  if (state.Handle) audio->StopAudio(state.Handle);
  Audio::PlayAudioInfo info{.Name = GetAudioName(&run), .Loop = mLoop, .RemoveAtEnd = true, .NotFade = true};
  if (info.Name.empty()) return End(run);
  if (mSpatialBlend > 0) info.Entity = isSceneAudio ? Carrier(run, audio->GetAudioEntityArchetype()) : run.Entity();
  info.SpatialBlend = mSpatialBlend >= 0 ? mSpatialBlend : -1;
  info.Priority = priority;
  info.NeedTimeScale = needTimeScale;
  // A parameter of 0 counts as a factor of 1. With mVolFix 0.8, a random part of 0.1 and a factor
  // of 0.5 the volume is 0.45.
  float factor = run.GetParameterFloat(AudioVolume);
  info.Volume = (mVolFix + Random::Range(0.0f, mVolRand)) * (factor == 0 ? 1 : factor);
  info.Pitch = mPitchFix + Random::Range(0.0f, mPitchRand);
  auto handle = audio->AddAudio(info);
  if (!handle) End(run);
  else if (!isRepeat) state.Handle = std::move(handle);
}

// It stays where the actor is now.
IEntity* EntityActAudio::Carrier(Run& run, const Archetype* archetype) const {
  // Position and rotation are copied once, so the sound does not move with the actor. The carrier
  // removes itself after maxTime, or after 5 where that is not set.
  EntityPtr dummy = Scenes::VlkSceneEntityExtensions::AddEntity(Scenes::Base::TheScenes(), "Dummy", archetype);
  dummy->Position(run.Entity()->Position());
  dummy->Rotation(run.Entity()->Rotation());
  dummy->Load(false);
  VlkEntityAutoDestroyExtensions::SetAutoDestroy(dummy.get(), maxTime > 0 ? maxTime : 5);
  return dummy.get();
}

void EntityActAudio::UpdateAct(Run& run) {
  auto* state = FindState<AudioStates>(run);
  if (!state) return;
  state->CycleTime += run.DeltaTime();
  // Age stands first so that it runs on each update, also for steps that do not repeat. At an
  // interval of 0.1 and frames of 0.04 the next play comes at 0.12, and the extra 0.02 is dropped.
  if (Age(run, state->Time, maxTime) || !isRepeat || repeatInterval <= 0 || state->CycleTime <= repeatInterval) return;
  state->CycleTime = 0;
  PlayOnce(run, *state);
}

void EntityActAudio::DestroyAct(Run& run) {
  auto* state = FindState<AudioStates>(run);
  auto handle = state ? std::exchange(state->Handle, nullptr) : nullptr;
  // A loop is stopped in any case, a single sound only from dontDestroyTime on: with 2 there, an
  // act destroyed at 1.5 lets it play out.
  if (handle && (mLoop || (stopOnDestroy && state->Time >= dontDestroyTime))) TheAudio()->StopAudio(handle);
}

void EntityActAudio::Pause(Run& run) {
  if (auto* state = FindState<AudioStates>(run); state && state->Handle) state->Handle->Pause(true);
}

void EntityActAudio::Resume(Run& run) {
  if (auto* state = FindState<AudioStates>(run); state && state->Handle) state->Handle->Pause(false);
}

}  // namespace Velkin::Entities::Act
