/*
 * Defines the slots for temporary rendering wishes: the number that a Set slot returns goes to its
 * matching Reset slot.
 */
#include "facade/Quality.h"

namespace SlgGame::Facade {

Action<> Quality::OnQualitySettingChanged;
Func<int32_t, bool> Quality::SetCopyTransDepth;
Func<int32_t, int32_t> Quality::SetTransMipMap, Quality::SetOpaqueMipMap;
Func<int32_t, int32_t> Quality::SetOpaqueDownsampling;
Action<int32_t> Quality::ResetCopyTransDepth, Quality::ResetTransMipMap, Quality::ResetOpaqueMipMap,
    Quality::ResetOpaqueDownsampling;

}  // namespace SlgGame::Facade
