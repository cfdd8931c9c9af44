/*
 * Makes banner strings and converts between colours, schedule indexes and places on a ramp of
 * hues. MakeFlag joins row ids from GetLayerConfig with an index from GetRandomFragValue, in the
 * form that AllianceFlagData reads back, and GetFlagSliderColor turns such an index into a colour.
 * The ramp functions use no table: they work on colours with one channel at max and one at min.
 */
#include "worldmap/objects/cities/banner/AllianceFlagUtils.h"

#include "config/CommonParam.h"
#include "config/tables/TableAlliance_Flag.h"
#include "host/base/Format.h"
#include "host/base/Random.h"

namespace SlgGame {

using host::Color;
using host::Random;
using TableMain::TableAlliance_Flag;
using Layer = AllianceConst::EBannerLayer;

// The table and the parameters keep what was read. A second copy here would outlive their rows at a restart.
std::vector<TableAlliance_Flag*> AllianceFlagUtils::GetLayerConfig(Layer layer) {
  // Rows keep the table's order, which matters because callers take the first one as the layer's
  // default.
  std::vector<TableAlliance_Flag*> rows;
  for (TableAlliance_Flag* row : TableAlliance_Flag::array())
    if (row && row->UnionFlagLevel == int32_t(layer)) rows.push_back(row);
  return rows;
}

const std::vector<std::string>& AllianceFlagUtils::AllianceColorSchedule() {
  return CommonParam<std::vector<std::string>>::GetValue("AllianceColorSchedule");
}

std::string AllianceFlagUtils::MakeFlag(bool bRandom, bool bInit) {
  // The extra field in front makes four instead of three, and AllianceFlagData tells the first
  // state by that count.
  std::string banner = bInit ? "0#" : "";
  for (Layer layer : {Layer::Layer1_ShapeFrame, Layer::Layer2_IconImg}) {
    auto rows = GetLayerConfig(layer);
    // A banner lacking a field would be read with its parts shifted, so nothing is returned
    // instead.
    if (rows.empty()) return "";
    // Relies on Range leaving out its upper end, as the result is used as an index.
    banner += ToText(rows[bRandom ? size_t(Random::Range(0, int(rows.size()))) : 0]->id) + "#";
  }
  return banner + ToText(GetRandomFragValue());
}

int32_t AllianceFlagUtils::GetRandomFragValue() {
  const auto& schedule = AllianceColorSchedule();
  return schedule.empty() ? -1 : Random::Range(0, int(schedule.size()));
}

Color AllianceFlagUtils::GetFlagSliderColor(int32_t value, float, float) {
  const auto& schedule = AllianceColorSchedule();
  if (schedule.empty()) return {};
  // The cast makes a negative value huge, so one comparison covers both ends. With five entries, 7
  // and -1 both give entry 0. Text that does not parse gives a default Color32.
  return host::ToColor(host::ParseColor("#" + schedule[size_t(value) < schedule.size() ? size_t(value) : 0]).value_or(host::Color32{}));
}

// The ramp has six segments of 1/6 each, and in each one a single channel moves between min and
// max. With max 1 and min 0, the colour (0, 0.5, 1) is halfway through segment 2: 0.5/6 + 2/6,
// about 0.417. max and min must differ, since their distance is a divisor.
float AllianceFlagUtils::GetFlagColorSliderValue(float max, float min, const Color& c) {
  // Compares with a tolerance relative to the larger value, because channels that went through a
  // division are seldom exactly equal to the ends.
  auto same = [](float a, float b) {
    return std::abs(a - b) < std::max(0.000001f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
  };
  auto on = [&](float segment, float way) { return way / (max - min) / 6 + segment / 6; };
  if (same(c.r, max) && same(c.g, min)) return on(0, c.b - min);
  if (same(c.b, max) && same(c.g, min)) return on(1, max - c.r);
  if (same(c.b, max) && same(c.r, min)) return on(2, c.g - min);
  if (same(c.g, max) && same(c.r, min)) return on(3, max - c.b);
  if (same(c.g, max) && same(c.b, min)) return on(4, c.r - min);
  // The last segment is not tested for, so colours that lie off the ramp end up here too.
  return on(5, max - c.g);
}

Color AllianceFlagUtils::GetRamdomFlagColor(float max, float min, bool bRandom) {
  if (!bRandom) return {max, min, max, 1};
  float v = Random::Range(min, max);
  // Listed in the order of the ramp. Each entry has one channel at max and one at min, so the
  // slider function can place whatever is picked.
  const Color segments[] = {{max, min, v}, {v, min, max}, {min, v, max}, {min, max, v}, {v, max, min}, {max, v, min}};
  return segments[Random::Range(0, 6)];
}

}  // namespace SlgGame
