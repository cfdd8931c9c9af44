#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Shows names and bars over the objects of the map. Stands in the launch list; does nothing yet.
class GameSceneUIMod : public VlkGame::VlkModule {
 public:
  static GameSceneUIMod& Inst();
};

}  // namespace SlgGame
