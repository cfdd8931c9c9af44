#pragma once
#include <cstdint>
#include <span>

namespace SlgGame {

class MapCity;
class MapCityContent;
class MapCityMapObj;

// Makes a city a building that armies can be shown to fight at.
class MapCityContentFightLogic {
 public:
  explicit MapCityContentFightLogic(MapCityContent* content) : _content(content) {}

  MapCity* OBJ() const;
  bool IsInBattle = false;
  int32_t CurMainHeroId = 0;  // who leads the garrison

  void OnCreate();
  // The armies' building went with the last one, as when the map changes its server while the city is in view.
  void OnNewStandIn() {
    if (_isBuildCreate) OnCreate();
  }
  void OnRelease();
  void Fight(int32_t mainHeroId);
  void LeaveFight();
  void ChangeMainHero(int32_t mainHeroId);
  void PlaySkill(int32_t unitId, int32_t skillId, int64_t targetArmyId, std::span<const int64_t> targetArmyIds);
  void RefreshAllianceInfo();

 private:
  MapCityMapObj* Building() const;

  MapCityContent* _content;
  bool _isBuildCreate = false;
};

}  // namespace SlgGame
