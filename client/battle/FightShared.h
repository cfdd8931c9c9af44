#pragma once
// Reads the tables for marches and battles: their constants, and what units look like. Main thread only.
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>

namespace ECS::Zarn {
struct UnitInfo;
struct UnitInfoEx;
}  // namespace ECS::Zarn

namespace SlgGame {

class MapObjBase;
namespace TableMain {
struct TableModel_Base;
}

struct FightShared {
  enum class EUnitType : int32_t { None, Hero, Titan, Soldier, Car, Mecha };
  using Unit = std::shared_ptr<ECS::Zarn::UnitInfo>;
  using Equipment = std::optional<std::span<const std::string>>;  // ids of KPMecha_Equip

  // Into FightConst. Throws at the first parameter that is missing or malformed; the later ones keep their values.
  static void LoadFightConstConfig();

  // One record an id, made at the first request; each request sets its layer. A car is asked for by its model's id.
  // None, with an error in the log, where a row is missing.
  static Unit AddOrGetUnitInfo(int64_t unitId, EUnitType unitType, int32_t layer, std::string_view mechaId = {},
                               Equipment equipList = {}, const std::string& skinID = {});
  // A new record from a model's row alone. It is not kept.
  static Unit AddOrGetUnitInfo(int64_t id, int32_t modelId, std::string_view name, float scale, float dynamicScaleRatio,
                               float baseDis, float maxDis);
  // NPCs have no records.
  static Unit AddOrGetNpcUnitInfo(int32_t unitId, int32_t refreshGroupId, float scale, float dynamicScaleRatio, float baseDis,
                                  float maxDis, int32_t index, int32_t level) {
    return nullptr;
  }
  static std::string GetPrefabName(const TableMain::TableModel_Base* modelBaseCfg);
  static void Clear();

  // The cell "json_str" of a row; empty where there is none.
  static std::string Get(std::string_view tableName, int32_t id);
  // Complains of a map object without units.
  static void ToDebugError(std::span<const ECS::Zarn::UnitInfoEx> unitInfos, const MapObjBase* mapObj);
};

}  // namespace SlgGame
