#pragma once
#include "render/quality/QualityMod.h"

namespace SlgGame {

// By the level that is set, or by that which the device was rated at.
inline bool IsLowQuality() {
  QualityMod& quality = QualityMod::Inst();
  return quality.Level() == QualityLevel::Low || (quality.qualityConfig && quality.AutoLevel() == QualityLevel::Low);
}

}  // namespace SlgGame
