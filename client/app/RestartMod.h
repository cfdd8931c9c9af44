#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Starts the game anew when it enters the state RESTART: within the process where the configuration says so, otherwise
// through the publisher's SDK. What was set up before the application object stays.
class RestartMod : public VlkGame::VlkModule {
 public:
  static RestartMod& Inst();
  static void RestartGame();  // in one of these two ways
  static void TryNativeRestart();
  // Takes the modules down with all that is loaded, and begins with the update of the content. Not from within a module.
  static void TryInGameRestart();
  static void ShowLaunchScreen();  // while the game goes down

  void OnStateChange() override;

 private:
  static void WaitFrame();
  static void Finish();
};

}  // namespace SlgGame
