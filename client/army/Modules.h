#pragma once
// Modules of the launch list that do nothing yet. One that gets its work moves to a file of its own.
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Lets people walk through the home base.
class HomeAIMod : public VlkGame::VlkModule {};

}  // namespace SlgGame
