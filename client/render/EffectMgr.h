#pragma once
#include "engine/core/VlkModule.h"

namespace Zarn::Effect {

// Plays particle effects by name. Stands in the launch list; does nothing yet.
class EffectMgr : public VlkGame::VlkModule {
 public:
  static EffectMgr& Inst();
};

}  // namespace Zarn::Effect
