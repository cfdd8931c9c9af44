#pragma once
#include "engine/core/VlkModule.h"

namespace Velkin::BigSceneFx::View {

// Shows the objects of the world map. Stands in the launch list; does nothing yet.
class IGameObjMgr : public VlkGame::VlkModule {
 public:
  static IGameObjMgr& Inst();
};

}  // namespace Velkin::BigSceneFx::View
