/*
 * Keeps the chosen quality tier in the preferences and applies it. Start reads it back, Level
 * stores a new one, and both end in ApplyQuality, which refreshes the height fog before it tells
 * the listeners.
 */
#include "render/QualityMod.h"

#include "facade/Quality.h"
#include "host/device/Preferences.h"
#include "worldmap/view/environment/AmbientMgr.h"

namespace SlgGame {

QualityMod& QualityMod::Inst() {
  static auto* inst = new QualityMod;
  return *inst;
}

void QualityMod::Start() {
  auto saved = QualityLevel(host::Preferences::GetInt(QualityLevelPrefsKey));
  // A saved 1 to 4 is kept; 0 (None) or 5 (Num) becomes VeryHigh.
  _level = saved > QualityLevel::None && saved < QualityLevel::Num ? saved : QualityLevel::VeryHigh;
  ApplyQuality();
}

void QualityMod::Level(QualityLevel level) {
  if (level == _level) return;
  _level = level;
  host::Preferences::SetInt(QualityLevelPrefsKey, int32_t(level));
  ApplyQuality();
}

void QualityMod::ApplyQuality() {
  ApplyHeightFog();
  Facade::Quality::OnQualitySettingChanged();
}

void QualityMod::ApplyHeightFog() {
  auto* user = Velkin::BigSceneFx::AmbientMgr::Inst().AmbinetUser();
  if (user && user->ExpHeightFogCtrl) user->ExpHeightFogCtrl->RefreshQualityMode();
}

}  // namespace SlgGame
