#pragma once
// Modules of the launch list that do nothing yet. One that gets its work moves to a file of its own.
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Keeps the messages of a session for testers.
class MsgLogMod : public VlkGame::VlkModule {};

}  // namespace SlgGame
