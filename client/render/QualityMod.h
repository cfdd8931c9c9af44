#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Chooses how much the device is asked to draw. Stands in the launch list; does nothing yet.
class QualityMod : public VlkGame::VlkModule {
 public:
  static QualityMod& Inst();
};

}  // namespace SlgGame
