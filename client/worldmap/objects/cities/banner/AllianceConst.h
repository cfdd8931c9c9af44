#pragma once
#include <cstdint>

#include "host/base/Numbers.h"

namespace SlgGame {

struct AllianceConst {
  enum class EBannerLayer : int32_t { Layer_Min, Layer1_ShapeFrame, Layer2_IconImg, Layer3_Color, Layer_Max };

  // The ends of each channel on the ramp of colours.
  static constexpr float FlagBgColorMin = 75 / 255.0f, FlagBgColorMax = 1;
  static constexpr float AllianceAreaColorMin = 75 / 255.0f, AllianceAreaColorMax = 1;

  // A technology has one row for each of its levels.
  static constexpr int32_t GetTecType(int32_t tecId) { return tecId / 1000; }
  static constexpr int32_t GetTecTab(int32_t tecId, int32_t level) { return host::WrapAdd(host::WrapMul(tecId, 100), level); }
  static constexpr int32_t GetTecId(int32_t tabId) { return tabId / 100; }
  static constexpr int32_t GetTecLevel(int32_t tecTableId) { return tecTableId % 100; }
};

}  // namespace SlgGame
