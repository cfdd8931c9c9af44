#pragma once
// Modules of the launch list that do nothing yet. One that gets its work moves to a file of its own.
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Tells the player's story between the fights.
class StoryMod : public VlkGame::VlkModule {};

// Plays cut scenes.
class TimelineAnimationMod : public VlkGame::VlkModule {};

}  // namespace SlgGame
