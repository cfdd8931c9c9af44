#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Applies what the player and the device allow the game to draw. Stands in the launch list; sets nothing yet.
class GraphicsSettingMod : public VlkGame::VlkModule {
 public:
  static GraphicsSettingMod& Inst();
  void UpdateShadowDistanceNextFrame() {}
};

}  // namespace SlgGame
