#pragma once
// Who stands and walks where on a city's model while it is besieged.
#include <optional>
#include <unordered_map>
#include <vector>

#include "ecs/Ecs.h"

namespace ECS::Zarn {

struct NPCSiegeData {
  int32_t NPCId = 0, PathId = 0;
  void Fields(host::FieldList& f);
};

struct PatrolSiegeData {
  int32_t TemplateId = 0;
  Vec3 Position{0}, Rotation{0}, Scale{0};
  int32_t PathId = 0;
  bool IsReverse = false;
  void Fields(host::FieldList& f);
};

struct GarrisonSiegeData {
  int32_t TemplateId = 0;
  Vec3 Position{0}, Rotation{0}, Scale{0};
  void Fields(host::FieldList& f);
};

struct HeroSiegeData {
  Vec3 Position{0}, Rotation{0}, Scale{0};
  void Fields(host::FieldList& f);
};

struct PathSiegeData {
  int32_t PathId = 0;
  std::vector<Vec3> WayPointList;
  void Fields(host::FieldList& f);
};

struct CitySiegeData {
  // Makes PathSiegeDataDic, once. Throws where two paths have one id.
  void InitPathData();
  void Fields(host::FieldList& f);

  int32_t ModelId = 0;
  Vec3 BattleFacePos{0}, HPWordAniPos{0};
  float NPCRunSpeed = 0, PatrolSpeed = 0;
  std::vector<PatrolSiegeData> PatrolSiegeDataList;
  std::vector<GarrisonSiegeData> GarrisonSiegeDataList;
  Zarn::HeroSiegeData HeroSiegeData;
  std::vector<PathSiegeData> PathSiegeDataList;
  std::optional<std::unordered_map<int32_t, PathSiegeData>> PathSiegeDataDic;
};

}  // namespace ECS::Zarn
