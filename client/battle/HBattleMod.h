#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Plays the battles of heroes. Stands in the launch list; does nothing yet.
class HBattleMod : public VlkGame::VlkModule {};

}  // namespace SlgGame
