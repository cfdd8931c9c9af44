#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Plays cut scenes. Stands in the launch list; does nothing yet.
class TimelineAnimationMod : public VlkGame::VlkModule {
 public:
  static TimelineAnimationMod& Inst();
};

}  // namespace SlgGame
