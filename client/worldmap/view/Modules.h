#pragma once
// Modules of the launch list that do nothing yet. One that gets its work moves to a file of its own.
#include "engine/core/VlkModule.h"

namespace Velkin::BigSceneFx::View {

// Shows the objects of the world map.
class IGameObjMgr : public VlkGame::VlkModule {};

}  // namespace Velkin::BigSceneFx::View

namespace Velkin::BigSceneFx {

// Lights the world map.
class AmbientMgr : public VlkGame::VlkModule {};

// Blends one light of the world map into the next.
class AmbientTransition : public VlkGame::VlkModule {};

// Lets days pass on the world map.
class TimeOfDayMgr : public VlkGame::VlkModule {};

}  // namespace Velkin::BigSceneFx
