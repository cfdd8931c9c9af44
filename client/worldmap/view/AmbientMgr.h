#pragma once
#include "engine/core/VlkModule.h"

namespace Velkin::BigSceneFx {

// Lights the world map. Stands in the launch list; does nothing yet.
class AmbientMgr : public VlkGame::VlkModule {
 public:
  static AmbientMgr& Inst();
};

}  // namespace Velkin::BigSceneFx
