#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Plays sounds by their id. Stands in the launch list; does nothing yet.
class GameAudioMod : public VlkGame::VlkModule {
 public:
  static GameAudioMod& Inst();
};

}  // namespace SlgGame
