#pragma once
// Modules of the launch list that do nothing yet. One that gets its work moves to a file of its own.
#include "engine/core/VlkModule.h"

namespace SlgGame {

// Adapts frame rate and picture size to what the device can take.
class APMod : public VlkGame::VlkModule {};

// Prepares shaders before they are needed.
class ShaderMod : public VlkGame::VlkModule {};

}  // namespace SlgGame

namespace Zarn::Effect {

// Plays particle effects by name.
class EffectMgr : public VlkGame::VlkModule {};

}  // namespace Zarn::Effect
