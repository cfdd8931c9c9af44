#pragma once
#include "audio/manager/EngineAudioManager.h"

namespace SlgGame::Hotfix {

// Acts and projectiles ask for their sounds by name alone: this plays them as cues of the battle's sheet.
class ArenaSound : public Velkin::EngineModule, public Velkin::Audio::IAudioManager {
  DESCRIBE(ArenaSound, EngineModule, IAudioManager)

 public:
  // Once: the root keeps it.
  static void Add();

  Handle AddAudio(const Velkin::Audio::PlayAudioInfo& info) override;
  void StopAudio(const Handle& handle) override;
  void PreloadAudio(const std::string& name) override;
  const Velkin::Common::Archetype* GetAudioEntityArchetype() override;
  void ReciveLowMemoryWaring() override;

 protected:
  void OnInitialize() override { initialized = true; }
};

}  // namespace SlgGame::Hotfix
