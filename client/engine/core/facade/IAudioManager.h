#pragma once
#include <string>

#include "host/base/Type.h"

namespace Velkin::Criware {

// A sound to play: a cue of a cue sheet.
struct PlayAudioRequest {
  std::string GroupName, Name;
};

// Plays the game's sounds. The engine's root has it as a component.
class IAudioManager {
  DESCRIBE_AS("Velkin.Criware.IAudioManager", IAudioManager)

 public:
  virtual ~IAudioManager() = default;
  virtual void AddAudio(const PlayAudioRequest& request) = 0;
};

}  // namespace Velkin::Criware
