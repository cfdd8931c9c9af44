#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Adapts frame rate and picture size to what the device can take. Stands in the launch list; does nothing yet.
class APMod : public VlkGame::VlkModule {};

}  // namespace SlgGame
