#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

enum class QualityLevel : int32_t { None, Low, Medium, High, VeryHigh };

// Chooses how much the device is asked to draw.
class QualityMod : public VlkGame::VlkModule {
 public:
  static QualityMod& Inst();

  QualityLevel Level() const { return _level; }
  void Level(QualityLevel level) { _level = level; }
  // What the device was rated at; None where it wasn't rated.
  QualityLevel AutoLevel() const { return _autoLevel; }

 private:
  QualityLevel _autoLevel = QualityLevel::None, _level = QualityLevel::None;
};

}  // namespace SlgGame
