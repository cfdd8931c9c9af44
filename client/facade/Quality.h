#pragma once
#include <cstdint>

#include "host/base/Action.h"

namespace SlgGame::Facade {

// Wishes that go over the quality settings. Each answers with the number to take it back by, -1 where nobody noted it.
struct Quality {
  static Action<> OnQualitySettingChanged;

  static Func<int32_t, bool> SetCopyTransDepth;
  static Func<int32_t, int32_t> SetTransMipMap, SetOpaqueMipMap;
  static Func<int32_t, int32_t> SetOpaqueDownsampling;  // 0 none, 1 half as wide, 2 and 3 a quarter: boxes, bilinear
  static Action<int32_t> ResetCopyTransDepth, ResetTransMipMap, ResetOpaqueMipMap, ResetOpaqueDownsampling;
};

}  // namespace SlgGame::Facade
