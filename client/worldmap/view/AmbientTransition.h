#pragma once
#include "engine/core/VlkModule.h"

namespace Velkin::BigSceneFx {

// Blends one light of the world map into the next. Stands in the launch list; does nothing yet.
class AmbientTransition : public VlkGame::VlkModule {
 public:
  static AmbientTransition& Inst();
};

}  // namespace Velkin::BigSceneFx
