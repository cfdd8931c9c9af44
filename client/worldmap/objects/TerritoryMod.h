#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Shows which alliance holds which land. Stands in the launch list; does nothing yet.
class TerritoryMod : public VlkGame::VlkModule {
 public:
  static TerritoryMod& Inst();
};

}  // namespace SlgGame
