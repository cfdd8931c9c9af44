/*
 * Names the members of the siege records for a FieldList and builds the lookup of paths by id. The
 * list of paths has to be filled before InitPathData runs, because the lookup is made from it once
 * and holds copies. CityConfigCache::CreateSiegeConfig makes that call when it takes a siege in.
 */
#include "army/data/CitySiegeData.h"

#include "host/base/Format.h"
#include "host/objects/Fields.h"

namespace ECS::Zarn {

void NPCSiegeData::Fields(host::FieldList& f) {
  f("NPCId", NPCId);
  f("PathId", PathId);
}
void HeroSiegeData::Fields(host::FieldList& f) {
  f("Position", Position);
  f("Rotation", Rotation);
  f("Scale", Scale);
}
void PathSiegeData::Fields(host::FieldList& f) {
  f("PathId", PathId);
  f("WayPointList", WayPointList);
}

void PatrolSiegeData::Fields(host::FieldList& f) {
  f("TemplateId", TemplateId);
  f("Position", Position);
  f("Rotation", Rotation);
  f("Scale", Scale);
  f("PathId", PathId);
  f("IsReverse", IsReverse);
}

void GarrisonSiegeData::Fields(host::FieldList& f) {
  f("TemplateId", TemplateId);
  f("Position", Position);
  f("Rotation", Rotation);
  f("Scale", Scale);
}

// PathSiegeDataDic is left out, since InitPathData derives it from PathSiegeDataList.
void CitySiegeData::Fields(host::FieldList& f) {
  f("ModelId", ModelId);
  f("BattleFacePos", BattleFacePos);
  f("HPWordAniPos", HPWordAniPos);
  f("NPCRunSpeed", NPCRunSpeed);
  f("PatrolSpeed", PatrolSpeed);
  f("PatrolSiegeDataList", PatrolSiegeDataList);
  f("GarrisonSiegeDataList", GarrisonSiegeDataList);
  f("HeroSiegeData", HeroSiegeData);
  f("PathSiegeDataList", PathSiegeDataList);
}

void CitySiegeData::InitPathData() {
  // The optional itself marks the work as done, so a siege without paths, whose table is empty,
  // isn't gone through again either. Paths added to the list after this don't reach the table.
  if (PathSiegeDataDic) return;
  PathSiegeDataDic.emplace();
  for (const PathSiegeData& path : PathSiegeDataList)
    if (!PathSiegeDataDic->try_emplace(path.PathId, path).second)
      throw std::invalid_argument(host::Format("The siege of model {0} has path {1} twice", ModelId, path.PathId));
}

}  // namespace ECS::Zarn
