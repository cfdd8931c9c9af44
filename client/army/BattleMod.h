#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Shows the armies of the world map. Stands in the launch list; does nothing yet.
class BattleMod : public VlkGame::VlkModule {
 public:
  static BattleMod& Inst();
};

}  // namespace SlgGame
