#pragma once
// The player's settings, and the back key: that closes what lies on top, and on the bare map opens the settings.
#include "engine/core/VlkModule.h"

namespace SlgGame::Hotfix {

class SettingsMod : public VlkGame::VlkModule {
 public:
  static constexpr const char* ScreenName = "UI-Settings.prefab";
  static SettingsMod& Inst();
  static void Open();

  void Start() override;
  void Dispose() override;
};

}  // namespace SlgGame::Hotfix
