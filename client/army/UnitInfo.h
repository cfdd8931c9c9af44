#pragma once
#include <cstdint>

namespace ECS::Zarn {

// How a kind of unit looks and stands, shared by all who show it.
struct UnitInfo {
  int64_t unitId = 0;
  int32_t layer = 0;
};

// As many of them as one object of the map shows.
struct UnitInfoEx {
  UnitInfo* unitInfo = nullptr;
  int32_t num = 0;
};

}  // namespace ECS::Zarn
