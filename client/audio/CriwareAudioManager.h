#pragma once
#include "engine/core/EngineModule.h"

// The engine's module for sound. It is ready at once; nothing sounds yet.
class CriwareAudioManager : public Velkin::EngineModule {
  DESCRIBE_AS("CriwareAudioManager", CriwareAudioManager, Velkin::EngineModule)

 protected:
  void OnInitialize() override { initialized = true; }
};
