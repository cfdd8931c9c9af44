#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Keeps the messages of a session for testers. Stands in the launch list; does nothing yet.
class MsgLogMod : public VlkGame::VlkModule {
 public:
  static MsgLogMod& Inst();
};

}  // namespace SlgGame
