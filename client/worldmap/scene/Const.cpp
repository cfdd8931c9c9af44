/*
 * Looks up the shader property ids and turns region ids into colours and back, by spreading the id
 * times a fixed step over red, green and blue.
 */
#include "worldmap/scene/Const.h"

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Numbers.h"
#include "host/draw/PropertyBlock.h"

namespace Velkin::BigSceneFx {

const int Const::ShaderPropertyID_HidePercent = host::PropertyId("_HidePercent").value;
const int Const::ShaderPropertyID_ChangeColor = host::PropertyId("_ChangeColor").value;
const int Const::ShaderPropertyID_OffsetUnits = host::PropertyId("_OffsetUnits").value;

host::Color32 Const::GetTerritoryColorById(int regionId) {
  if (regionId > CityMaxNum)
    host::Console::Write(host::LogType::Error,
                         Format("Const::GetRegionColorByRegionId regionId:{0} > CityMaxNum{1}，请检查！", regionId, CityMaxNum));
  // Ids of 0 or less give black without a word; only those that are too large are logged.
  if (regionId <= 0 || regionId > CityMaxNum) return {0, 0, 0, 255};
  // Id 3 gives 5031, which is red 167 and green 19. The largest id gives 16770000, which still
  // fits into three bytes.
  int value = regionId * RegionColorStep;
  return {uint8_t(value), uint8_t(value >> 8), uint8_t(value >> 16), 255};
}

int Const::GetTerritoryIdByColor(host::Color32 color) {
  // Rounding forgives small errors in the colour: red 170 with green 19 makes 5034, which is still
  // 3. Alpha doesn't count, and black gives 0.
  return host::RoundToInt(float(color.r | color.g << 8 | color.b << 16) / float(RegionColorStep));
}

}  // namespace Velkin::BigSceneFx
