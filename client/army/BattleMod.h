#pragma once
#include <memory>
#include <string>

#include "engine/core/VlkModule.h"

namespace ECS::Zarn {
struct UnitInfo;
}

namespace SlgGame {

namespace TableMain {
struct TableModel_Base;
}

// Describes units to the hot-update half by their models alone.
class BattleMod : public VlkGame::VlkModule {
 public:
  static BattleMod& Inst();

  // A new one each time; none for an id below 1. A missing row is logged, and gives a unit without a model.
  static std::shared_ptr<::ECS::Zarn::UnitInfo> AddOrGetUnitInfo(int64_t id, int32_t modelId, const std::string& name, float scale,
                                                                 float dynamicScaleRatio, float baseDis, float maxDis);
  static std::string GetPrefabName(const TableMain::TableModel_Base* modelBaseCfg);
};

}  // namespace SlgGame
