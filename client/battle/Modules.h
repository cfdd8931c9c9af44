#pragma once
// Modules of the launch list that do nothing yet. One that gets its work moves to a file of its own.
#include <algorithm>

#include "engine/core/VlkModule.h"

namespace SlgGame {

// Plays the battles of heroes.
class HBattleMod : public VlkGame::VlkModule {
 public:
  // A field is turned by a quarter circle at most.
  static int32_t GetDir(int32_t dir) {
    if (dir < 0 || dir > 315) return 0;
    int32_t folded = dir > 180 ? dir - 180 : dir;
    return folded > 135 ? 0 : std::min(folded, 90);
  }
};

// Plays the skills of heroes in battle.
class HBattleSkillEffect : public VlkGame::VlkModule {};

// Plays stored battles again.
class BattleReplaceAotMod : public VlkGame::VlkModule {};

// Shows battles that only this player sees.
class FakeMapObjMod : public VlkGame::VlkModule {};

}  // namespace SlgGame
