/*
 * Plays the sounds of acts and projectiles through the Criware manager. Add installs the component
 * on the root if no audio manager is there yet and loads the sheet. After that each request by
 * name is turned into a cue of that sheet, and the caller gets a handle with which to pause or
 * stop it.
 */
#include "sample/hotfix/arena/ArenaSound.h"

#include "audio/manager/CriwareAudioManager.h"
#include "engine/core/VlkRoot.h"
#include "scene/entities/DefaultEntityArchetypes.h"
#include "scene/entities/VlkEntityGameObject.h"

using namespace Velkin;

namespace SlgGame::Hotfix {

namespace {

constexpr char kSheet[] = "Battle_KP";

// Holds on to the playing sound, so that the engine's handle can reach it later.
struct Cue : Velkin::Audio::IAudioPlaybackHandle {
  explicit Cue(Criware::AudioHandle playing) : playing(std::move(playing)) {}
  void Pause(bool pause) override { playing->Pause(pause); }
  Criware::AudioHandle playing;
};

Criware::IAudioManager* Real() { return Criware::AudioManagerExtensions::GetAudioManager(Vlk::Root()); }

}  // namespace

void ArenaSound::Add() {
  if (!Velkin::Audio::AudioManagerExtensions::GetAudioManager(Vlk::Root())) Vlk::Root()->AddComponent<ArenaSound>()->OnInitialize();
  Criware::AudioManagerExtensions::PreLoadAcbAwbAudioFile(Real(), kSheet);
}

// Projectiles leave volume and pitch at 0.
ArenaSound::Handle ArenaSound::AddAudio(const Velkin::Audio::PlayAudioInfo& info) {
  // A given target goes before the entity's own object. With neither, the sound is played without
  // a position.
  host::GameObject* place = info.target ? info.target.get() : Velkin::Entities::VlkEntityGameObject::Of(info.Entity);
  // Pitch comes as a factor and leaves in cents: 2 becomes 1200, 0.5 becomes -1200. The logarithm
  // of 0 is minus infinity, hence the check.
  auto playing = Real()->AddAudio({.GroupName = kSheet,
                                   .Name = info.Name,
                                   .target = place,
                                   .Loop = info.Loop,
                                   .use3dPositioning = place && info.SpatialBlend > 0,
                                   .Pitch = info.Pitch > 0 ? 1200 * std::log2(info.Pitch) : 0,
                                   .Volume = info.Volume > 0 ? info.Volume : 1});
  return playing ? std::make_shared<Cue>(playing) : nullptr;
}

// The cast relies on a handle that AddAudio made, and not on the null it returns when nothing
// plays.
void ArenaSound::StopAudio(const Handle& handle) { static_cast<Cue&>(*handle).playing->Stop(); }

void ArenaSound::PreloadAudio(const std::string&) { Criware::AudioManagerExtensions::PreLoadAcbAwbAudioFile(Real(), kSheet); }

const Common::Archetype* ArenaSound::GetAudioEntityArchetype() {
  return Velkin::Entities::DefaultEntityArchetypes::DummyActorEntityAutoDestroy();
}

void ArenaSound::ReciveLowMemoryWaring() { Criware::CriwareAudioManagerExtensions::ReciveLowMemoryWaring(Real()); }

}  // namespace SlgGame::Hotfix
