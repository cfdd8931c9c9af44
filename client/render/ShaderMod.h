#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Prepares shaders before they are needed. Stands in the launch list; does nothing yet.
class ShaderMod : public VlkGame::VlkModule {
 public:
  static ShaderMod& Inst();
};

}  // namespace SlgGame
