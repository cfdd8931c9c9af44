#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "worldmap/scene/data/Profiles.h"

namespace VlkGame {
class GameUIComponent;
}

namespace SlgGame {

// The styles of the tweens in a template.
struct UIResInfo {
  bool HasTween_OnShow = false, HasTween_OnHide = false, HasTween_ControlShow = false, HasTween_ControlHide = false,
       HasTween_Once = false;
};

// What all head widgets of one template share.
struct GameSceneUIUtils {
  using UIHeadSetting = Velkin::BigSceneFx::UIHeadLodProfiles::UIHeadSetting;

  static std::unordered_map<std::string, const UIHeadSetting*> UIHeadSettingDic;  // into the profile
  static std::unordered_map<int, std::vector<host::Vec2>> NPCNameHeightOffsets;
  static std::unordered_map<std::string, UIResInfo> UIInfoCache;
  static float UI3DMinScale, UI3DMaxScale, UI3DInitDistance;

  static void Init() { InitUIHeadSettings(); }
  static void InitUIHeadSettings();
  static void Dispose();
  static const UIHeadSetting* GetUIHeadSetting(const std::string& name);  // none where the profile has none

  static const UIResInfo& InitUIResInfo(const std::string& name, const VlkGame::GameUIComponent& control);
  static void PlayTween_OnShow(const std::string& name, VlkGame::GameUIComponent& control);
};

}  // namespace SlgGame
