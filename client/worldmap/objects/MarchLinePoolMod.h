#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Draws the lines along which armies march. Stands in the launch list; does nothing yet.
class MarchLinePoolMod : public VlkGame::VlkModule {
 public:
  static MarchLinePoolMod& Inst();
};

}  // namespace SlgGame
