/*
 * Reads asset names out of the columns of a single parameter row, where each column packs several
 * names separated by a hash sign. Pieces splits a whole column and Piece picks one name from it;
 * the public functions only choose the column and turn a level into an index.
 */
#include "worldmap/objects/cities/MapCityUtil.h"

#include "config/tables/TableFamousCity_Main.h"
#include "config/tables/TableFamousCity_Param.h"
#include "host/base/Text.h"

namespace SlgGame {

using Param = TableMain::TableFamousCity_Param;

namespace {

// The column comes as a member pointer. A missing row and an empty column both give an empty list.
MapCityUtil::Names Pieces(auto column) {
  const Param* row = MapCityUtil::GetConfig();
  return row && !(row->*column).empty() ? host::Split(row->*column, "#") : MapCityUtil::Names();
}

std::optional<std::string_view> Piece(auto column, int64_t index) {
  MapCityUtil::Names names = Pieces(column);
  // A negative index turns into a huge unsigned number, so this one comparison refuses it too:
  // level 0 becomes -1 and gives nothing.
  return size_t(index) < names.size() ? std::optional(names[size_t(index)]) : std::nullopt;
}

}  // namespace

int32_t MapCityUtil::CenterFamousCityID = 7001;

const Param* MapCityUtil::GetConfig() { return Param::Get(1); }

const TableMain::TableFamousCity_Main* MapCityUtil::GetCenterFamousCityConfig() {
  return TableMain::TableFamousCity_Main::Get(CenterFamousCityID);
}

std::optional<std::string_view> MapCityUtil::CityStateChgPlayEffectInfo(int32_t level) {
  // Widening before the subtraction keeps even the lowest level from overflowing.
  return Piece(&Param::CityModelBlink, int64_t(level) - 1);
}

std::optional<std::string_view> MapCityUtil::CityStateGassionPlayEffectInfo(int32_t level) {
  return Piece(&Param::CityModelLight, int64_t(level) - 1);
}

MapCityUtil::Names MapCityUtil::CenterCityStageEffectInfos() { return Pieces(&Param::BigRobotStripe); }
MapCityUtil::Names MapCityUtil::CenterCityRobotEffectInfos() { return Pieces(&Param::BigSwordEffect); }
std::string_view MapCityUtil::FromCityLevelGetBaseDecorationName(int32_t index) {
  return Piece(&Param::Pedestal, index).value_or("");
}

}  // namespace SlgGame
