#pragma once
#include <optional>
#include <string_view>
#include <vector>

namespace SlgGame {

namespace TableMain {
struct TableFamousCity_Main;
struct TableFamousCity_Param;
}  // namespace TableMain

// The assets that row 1 of FamousCity_Param names. The names last as long as the table's rows.
struct MapCityUtil {
  using Names = std::vector<std::string_view>;
  static int32_t CenterFamousCityID;

  static const TableMain::TableFamousCity_Param* GetConfig();
  static const TableMain::TableFamousCity_Main* GetCenterFamousCityConfig();

  // Levels count from 1: the burst when a contest begins, and what glows while it lasts.
  static std::optional<std::string_view> CityStateChgPlayEffectInfo(int32_t level);
  static std::optional<std::string_view> CityStateGassionPlayEffectInfo(int32_t level);
  // The royal centre's belts and guardians, by stage.
  static Names CenterCityStageEffectInfos();
  static Names CenterCityRobotEffectInfos();
  static std::string_view FromCityLevelGetBaseDecorationName(int32_t index);  // from 0; empty for none
};

}  // namespace SlgGame
