#pragma once
#include "engine/core/VlkModule.h"

namespace Velkin::BigSceneFx {

// Lets days pass on the world map. Stands in the launch list; does nothing yet.
class TimeOfDayMgr : public VlkGame::VlkModule {
 public:
  static TimeOfDayMgr& Inst();
};

}  // namespace Velkin::BigSceneFx
