#pragma once
// The hot-update half's share in quality and frame rate, and how screens lie: over the dark, and clear of a notch.
#include "engine/core/VlkModule.h"

namespace SlgGame::Hotfix {

class LooksMod : public VlkGame::VlkModule {
 public:
  static LooksMod& Inst();

  void Start() override;
  void Dispose() override;
};

}  // namespace SlgGame::Hotfix
