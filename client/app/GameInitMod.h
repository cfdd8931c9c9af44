#pragma once
#include "engine/core/VlkModule.h"
#include "host/base/Ref.h"

namespace SlgGame {

// The last step of the start-up: opens the game's assets to the facade, loads and enters the hot-update half, loads the
// profiles, and lets the game begin to load.
class GameInitMod : public VlkGame::VlkModule, public host::Tracked {
 public:
  static constexpr const char* PrefsKey = "Zarn.EnableShaderWarmUp";
  static bool EnableShaderWarmUp();
  static void EnableShaderWarmUp(bool enable);

  void Start() override;
  void Dispose() override;

  void GameStartup();
};

}  // namespace SlgGame
