#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame::Collapsiable {

// Unfolds the player's castle into the home base. Stands in the launch list; does nothing yet.
class CollapsibleMod : public VlkGame::VlkModule {
 public:
  static CollapsibleMod& Inst();
};

}  // namespace SlgGame::Collapsiable
