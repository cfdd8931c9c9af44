#pragma once

namespace SlgGame {

// Saves what the player keeps on the device, tells the publisher's SDK, and asks the program to end.
void GameQuit();

}  // namespace SlgGame
