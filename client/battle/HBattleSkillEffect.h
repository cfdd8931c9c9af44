#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Plays the skills of heroes in battle. Stands in the launch list; does nothing yet.
class HBattleSkillEffect : public VlkGame::VlkModule {};

}  // namespace SlgGame
