/*
 * Keeps what head widgets of one template have in common in static tables. InitUIHeadSettings
 * fills the level settings from the profile, and GetUIHeadSetting looks them up by the template's
 * name. The tween styles of a template are gathered at its first show and reused by
 * PlayTween_OnShow until Dispose empties the tables.
 */
#include "worldmap/objects/heads/GameSceneUIUtils.h"

#include "engine/core/D.h"
#include "ui/framework/GameUIComponent.h"

using Style = VkGUI::UITweener::Style;
using Velkin::BigSceneFx::UIHeadLodProfiles;

namespace SlgGame {

std::unordered_map<std::string, const GameSceneUIUtils::UIHeadSetting*> GameSceneUIUtils::UIHeadSettingDic;
std::unordered_map<int, std::vector<host::Vec2>> GameSceneUIUtils::NPCNameHeightOffsets;
std::unordered_map<std::string, UIResInfo> GameSceneUIUtils::UIInfoCache;
float GameSceneUIUtils::UI3DMinScale = 0.5f, GameSceneUIUtils::UI3DMaxScale = 2, GameSceneUIUtils::UI3DInitDistance = 0.3f;

void GameSceneUIUtils::InitUIHeadSettings() {
  // The table points into the profile's list, so it has to be filled anew when that list changes.
  // Of two settings with one name the later wins.
  UIHeadSettingDic.clear();
  if (!UIHeadLodProfiles::Default) return;
  const auto& settings = UIHeadLodProfiles::Default->UIHeadSettings;
  for (size_t i = 0; i < settings.size(); ++i) {
    if (settings[i].name.ends_with(".prefab")) UIHeadSettingDic[settings[i].name] = &settings[i];
    else VlkGame::D::Error("UIHeadLodProfiles::UIHeadSettings index:{0} name 格式不合法请检查！", i);
  }
}

void GameSceneUIUtils::Dispose() {
  UIHeadSettingDic.clear();
  UIInfoCache.clear();
  NPCNameHeightOffsets.clear();
}

const GameSceneUIUtils::UIHeadSetting* GameSceneUIUtils::GetUIHeadSetting(const std::string& name) {
  auto found = UIHeadSettingDic.find(name);
  return found == UIHeadSettingDic.end() ? nullptr : found->second;
}

const UIResInfo& GameSceneUIUtils::InitUIResInfo(const std::string& name, const VlkGame::GameUIComponent& control) {
  // Starts from a blank entry, since the flags below are only added to. Later inserts into an
  // unordered_map leave the returned reference valid.
  UIResInfo& info = UIInfoCache[name] = {};
  for (const auto* tween : control.GetComponents<VkGUI::UITweener>()) {
    info.HasTween_Once |= tween->style == Style::Once;
    info.HasTween_OnShow |= tween->style == Style::OnShow;
    info.HasTween_OnHide |= tween->style == Style::OnHide;
    info.HasTween_ControlShow |= tween->style == Style::ControlShow;
    info.HasTween_ControlHide |= tween->style == Style::ControlHide;
  }
  return info;
}

void GameSceneUIUtils::PlayTween_OnShow(const std::string& name, VlkGame::GameUIComponent& control) {
  auto found = UIInfoCache.find(name);
  // The first widget of a template decides for those that follow.
  const UIResInfo& info = found == UIInfoCache.end() ? InitUIResInfo(name, control) : found->second;
  if (info.HasTween_OnShow) control.PlayTweenDirect(Style::OnShow);
}

}  // namespace SlgGame
