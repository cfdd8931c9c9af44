#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame::Collapsiable {

// Animates the castle while it unfolds. Stands in the launch list; does nothing yet.
class CollapsibleAnimationMod : public VlkGame::VlkModule {
 public:
  static CollapsibleAnimationMod& Inst();
};

}  // namespace SlgGame::Collapsiable
