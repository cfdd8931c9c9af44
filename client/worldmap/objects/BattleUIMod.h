#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Shows the numbers of a battle over the armies. Stands in the launch list; does nothing yet.
class BattleUIMod : public VlkGame::VlkModule {
 public:
  static BattleUIMod& Inst();
};

}  // namespace SlgGame
