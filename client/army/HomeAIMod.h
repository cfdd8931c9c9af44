#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Lets people walk through the home base. Stands in the launch list; does nothing yet.
class HomeAIMod : public VlkGame::VlkModule {
 public:
  static HomeAIMod& Inst();
};

}  // namespace SlgGame
