#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Keeps the objects of the world map in step with the server. Stands in the launch list; does nothing yet.
class MapModMain : public VlkGame::VlkModule {
 public:
  static MapModMain& Inst();
};

}  // namespace SlgGame
