#pragma once
// Modules of the launch list that do nothing yet. One that gets its work moves to a file of its own.
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Plays the battles of heroes.
class HBattleMod : public VlkGame::VlkModule {};

// Plays the skills of heroes in battle.
class HBattleSkillEffect : public VlkGame::VlkModule {};

// Plays stored battles again.
class BattleReplaceAotMod : public VlkGame::VlkModule {};

// Shows battles that only this player sees.
class FakeMapObjMod : public VlkGame::VlkModule {};

}  // namespace SlgGame
