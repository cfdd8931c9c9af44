#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Plays stored battles again. Stands in the launch list; does nothing yet.
class BattleReplaceAotMod : public VlkGame::VlkModule {};

}  // namespace SlgGame
