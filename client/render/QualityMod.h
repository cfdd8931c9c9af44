#pragma once
#include <cstdint>

#include "engine/core/VlkModule.h"

namespace SlgGame {

enum class QualityLevel : int32_t { None, Low, Medium, High, VeryHigh, Num };

// What one tier asks of the device.
struct QualityInfo {
  int32_t bigSceneDecorationLod = 0;  // the map makes only those blocks whose view mask has all of these bits
};

// Chooses how much the device is asked to draw. Facade::Quality::OnQualitySettingChanged tells of each tier that is applied.
class QualityMod : public VlkGame::VlkModule {
 public:
  static constexpr const char* QualityLevelPrefsKey = "CurrentGameQualityLevel";
  static QualityMod& Inst();

  QualityLevel Level() const { return _level; }
  void Level(QualityLevel level);                        // the player's choice, which is kept
  QualityLevel AutoLevel() const { return _autoLevel; }  // what the device was rated at; None where it wasn't rated
  QualityInfo CurrentQuality;

  void ApplyQuality();
  void ApplyHeightFog();
  void Start() override;

 private:
  QualityLevel _autoLevel = QualityLevel::None, _level = QualityLevel::None;
};

}  // namespace SlgGame
