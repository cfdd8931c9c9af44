#pragma once
#include "host/base/Action.h"

namespace Velkin::Criware {
struct PlayAudioRequest;
}

namespace VlkGame::Facade {

struct Audio {
  struct Externals {
    // What to play for a sound's id. Filled by the audio module.
    static Func<Velkin::Criware::PlayAudioRequest, int> FunGetAudioConfig;
  };
};

}  // namespace VlkGame::Facade
