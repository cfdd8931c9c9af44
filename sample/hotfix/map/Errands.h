#pragma once

namespace SlgGame::Hotfix {

// What the player's castle sends out that the server knows nothing of: an army, a convoy and a rescue. Each goes a short way and
// is gone.
void SendErrands();

}  // namespace SlgGame::Hotfix
