/*
 * Forwards questions about armies to ArmyManager, which holds the answers; nothing is kept here.
 * Most calls pass a bare id, while the centre queries take the map object and use its id.
 */
#include "army/MapObjEx.h"

#include "army/managers/ArmyManager.h"
#include "worldmap/objects/model/ObjectDataBase.h"

using ECS::Zarn::ArmyManager;

namespace SlgGame {

bool MapObjEx::ContainsArmy(int64_t id) { return ArmyManager::Inst().ContainsArmy(id); }
int32_t MapObjEx::GetArmyTotalMembers(int64_t id) { return ArmyManager::Inst().GetArmyTotalMembers(id); }
int32_t MapObjEx::GetUnitCnt(int64_t id) { return ArmyManager::Inst().GetArmyUnitCount(id); }
bool MapObjEx::GetArmyPos(int64_t id, host::Vec3& position) { return ArmyManager::Inst().GetArmyPos(id, position); }

bool MapObjEx::GetArmyPos(int64_t id, host::Vec3& position, host::Quat& rotation) {
  return ArmyManager::Inst().GetArmyPos(id, position, rotation);
}

bool MapObjEx::GetArmyCenterPos(const ObjectDataBase* obj, host::Vec3& position) {
  // A null object gives false before ArmyManager is asked, and `position` is then left as the
  // caller had it.
  return obj && ArmyManager::Inst().GetArmyCenter(obj->id, position);
}

bool MapObjEx::GetArmyCenterPos(const ObjectDataBase* obj, host::Vec3& position, host::Quat& rotation) {
  return obj && ArmyManager::Inst().GetArmyCenter(obj->id, position, rotation);
}

}  // namespace SlgGame
