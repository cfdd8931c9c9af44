#pragma once
// The hot-update half's share in quality and frame rate, and how screens lie: over the dark, and clear of a notch.
#include "engine/core/VlkModule.h"

namespace host {
class Transform;
}

namespace SlgGame::Hotfix {

class LooksMod : public VlkGame::VlkModule {
 public:
  static LooksMod& Inst();
  static void KeepClearOfNotch(const host::Transform& screen);

  void Start() override;
  void Dispose() override;
};

}  // namespace SlgGame::Hotfix
