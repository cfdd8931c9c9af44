/*
 * Reports a city's fight to StrategyCenter under the city's map object. OnCreate registers the
 * object, Fight, ChangeMainHero and LeaveFight follow the battle, and OnRelease takes the
 * registration back. The object is looked up at every call, so a replaced one is picked up.
 */
#include "worldmap/objects/cities/view/MapCityContentFightLogic.h"

#include "army/StrategyCenter.h"
#include "worldmap/objects/cities/MapCityMapObj.h"
#include "worldmap/objects/cities/view/MapCityContent.h"

namespace SlgGame {

MapCity* MapCityContentFightLogic::OBJ() const { return _content->OBJ; }
MapCityMapObj* MapCityContentFightLogic::Building() const { return OBJ() ? OBJ()->MapCityMapObj : nullptr; }

void MapCityContentFightLogic::OnCreate() {
  IsInBattle = false;
  _isBuildCreate = true;
  if (Building()) StrategyCenter::BuildCreate(Building());
}

// The flags are cleared even if the object has already gone, so a second release reports nothing.
void MapCityContentFightLogic::OnRelease() {
  if (Building() && _isBuildCreate) StrategyCenter::BuildDestroy(Building());
  IsInBattle = _isBuildCreate = false;
}

// A repeated call returns before the hero is stored; a new leader during battle must come through
// ChangeMainHero, which needs the old id for its report.
void MapCityContentFightLogic::Fight(int32_t mainHeroId) {
  if (std::exchange(IsInBattle, true)) return;
  if (Building()) StrategyCenter::Fight(Building(), 0);
  CurMainHeroId = mainHeroId;
}

void MapCityContentFightLogic::LeaveFight() {
  const bool fought = std::exchange(IsInBattle, false);
  if (fought && Building()) StrategyCenter::LeaveFight(Building());
}

void MapCityContentFightLogic::ChangeMainHero(int32_t mainHeroId) {
  if (!IsInBattle || mainHeroId == CurMainHeroId) return;
  if (Building()) StrategyCenter::CityChangeGarrison(Building(), CurMainHeroId, mainHeroId);
  CurMainHeroId = mainHeroId;
}

void MapCityContentFightLogic::PlaySkill(int32_t unitId, int32_t skillId, int64_t targetArmyId,
                                         std::span<const int64_t> targetArmyIds) {
  if (Building())
    StrategyCenter::Skill(Building(), unitId, skillId, targetArmyId, OBJ()->RelationColor(), true, 0, true, targetArmyIds, false);
}

void MapCityContentFightLogic::RefreshAllianceInfo() {
  if (Building()) StrategyCenter::CityBuildingColor(Building(), OBJ()->AllianceColor());
}

}  // namespace SlgGame
