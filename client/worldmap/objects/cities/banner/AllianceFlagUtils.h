#pragma once
#include <string>
#include <vector>

#include "host/base/Math.h"
#include "worldmap/objects/cities/banner/AllianceConst.h"

namespace SlgGame {

namespace TableMain {
struct TableAlliance_Flag;
}

// A banner's colour is either an index into the schedule, or a place on a ramp through six hues.
struct AllianceFlagUtils {
  // Empty where a layer has no rows. The colour is random in any case.
  static std::string MakeFlag(bool bRandom, bool bInit);
  static std::vector<TableMain::TableAlliance_Flag*> GetLayerConfig(AllianceConst::EBannerLayer layer);

  static const std::vector<std::string>& AllianceColorSchedule();  // without their "#"
  static int32_t GetRandomFragValue();                             // -1 without a schedule
  static host::Color GetFlagSliderColor(int32_t value, float /*max*/ = AllianceConst::FlagBgColorMax,
                                        float /*min*/ = AllianceConst::FlagBgColorMin);

  static float GetFlagColorSliderValue(float max, float min, const host::Color& c);  // below 1 for those on the ramp
  static host::Color GetRamdomFlagColor(float max, float min, bool bRandom);
};

}  // namespace SlgGame
