/*
 * Saves first, because the steps after it begin to end the program.
 */
#include "game/GameQuit.h"

#include "data/LocalStorageMod.h"
#include "host/device/Device.h"
#include "host/objects/Loop.h"
#include "platform/SDKUtils.h"

namespace SlgGame {

void GameQuit() {
  LocalStorageMod::Inst().Save();
  ZarnThird::SDKUtils::Inst().ExitGame(false);
  host::Application::Quit();
}

}  // namespace SlgGame
