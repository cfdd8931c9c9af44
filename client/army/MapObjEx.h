#pragma once
#include <cstdint>

#include "host/base/Math.h"

namespace SlgGame {

class ObjectDataBase;

// What map objects ask of the armies that show them. False or 0 where there is no army.
struct MapObjEx {
  static bool ContainsArmy(int64_t id);
  static int32_t GetArmyTotalMembers(int64_t id);  // models
  static int32_t GetUnitCnt(int64_t id);           // the soldiers that they stand for
  static bool GetArmyPos(int64_t id, host::Vec3& position);
  static bool GetArmyPos(int64_t id, host::Vec3& position, host::Quat& rotation);
  static bool GetArmyCenterPos(const ObjectDataBase* obj, host::Vec3& position);  // false while it is hidden, too
  static bool GetArmyCenterPos(const ObjectDataBase* obj, host::Vec3& position, host::Quat& rotation);
};

}  // namespace SlgGame
