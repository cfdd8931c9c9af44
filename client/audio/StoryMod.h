#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Tells the player's story between the fights. Stands in the launch list; does nothing yet.
class StoryMod : public VlkGame::VlkModule {
 public:
  static StoryMod& Inst();
};

}  // namespace SlgGame
