#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Shows battles that only this player sees. Stands in the launch list; does nothing yet.
class FakeMapObjMod : public VlkGame::VlkModule {};

}  // namespace SlgGame
