#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Knows the cameras of the game's scenes. Stands in the launch list; does nothing yet.
class CameraMgr : public VlkGame::VlkModule {
 public:
  static CameraMgr& Inst();
};

}  // namespace SlgGame
