/*
 * Keeps two tables by id, one of unit kinds and one of their timed behaviours, filled and read
 * independently of each other. Lookups share the stored record instead of copying it, so a change
 * made through one pointer is seen by all who hold it.
 */
#include "army/data/UnitInfo.h"

#include <unordered_map>

namespace ECS::Zarn {
namespace {
std::unordered_map<int64_t, std::shared_ptr<UnitInfo>> unitInfoDic;
std::unordered_map<int64_t, std::shared_ptr<AIDriveData>> unitPerformDic;
}  // namespace

bool UnitInfoTable::AddUnitInfo(std::shared_ptr<UnitInfo> unitInfo) {
  // False means that the id was taken and the new record was dropped. The pointer must not be
  // null, since its id is read first.
  return unitInfoDic.try_emplace(unitInfo->unitId, unitInfo).second;
}

std::shared_ptr<UnitInfo> UnitInfoTable::GetUnitInfo(int64_t unitId) {
  auto found = unitInfoDic.find(unitId);
  return found == unitInfoDic.end() ? nullptr : found->second;
}

bool UnitInfoTable::AddUnitPerformInfo(std::shared_ptr<AIDriveData> info) {
  return unitPerformDic.try_emplace(info->id, info).second;
}

std::shared_ptr<AIDriveData> UnitInfoTable::GetUnitPerformInfo(int32_t id) {
  auto found = unitPerformDic.find(id);
  return found == unitPerformDic.end() ? nullptr : found->second;
}

void UnitInfoTable::Clear() {
  unitInfoDic.clear();
  unitPerformDic.clear();
}

}  // namespace ECS::Zarn
