/*
 * Specialises the common army content for MapBattleArmy: the fight logic reacts to data changes,
 * the proxy forwards skills and cleans up on release, and the model state controls the health
 * widget. MapBattleArmyContent ties them together through its constructor, while the hide state
 * and the view FSM are the common army ones under local names.
 */
#pragma once
#include "worldmap/objects/kinds/army/ArmyViewStates.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"

namespace SlgGame {

class MapBattleArmyContentFightLogic : public ArmyFightLogic {
 public:
  using ArmyFightLogic::ArmyFightLogic;
  // Narrows the return type so that callers need no cast; the static_cast is unchecked and relies
  // on this logic being attached to a MapBattleArmy only.
  MapBattleArmy* OBJ() const override { return static_cast<MapBattleArmy*>(ArmyFightLogic::OBJ()); }
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  void RefreshCannon();
};

class MapBattleArmyContentResProxy : public ArmyResProxy {
 public:
  using ArmyResProxy::ArmyResProxy;
  void OnPlaySkill(int32_t skillId, int32_t unitId, int64_t targetArmyId, const std::vector<int64_t>& targets) override;
  void OnPassiveSkill(int32_t skillId, int32_t unitId, const std::vector<int64_t>& targets, bool skipSkillPlay);
  void PlayKillStreak(int32_t num) {}
  void OnRelease() override;
};

class MapBattleArmyState_Model : public ArmyViewState_Model {
 public:
  void OnEnable(ArmyContent* owner) override;
  void OnDisable(ArmyContent* owner) override;
  void OnPassiveSkill(ArmyContent* owner, int32_t skillId, int32_t unitId, const Ids& targetArmyIds, bool skipPlaySkill) override;
};

class MapBattleArmyViewState_Icon : public ArmyViewState_Icon {
 protected:
  // Overrides the base's choice for whichever army is passed in, without looking at it.
  bool ShowsHpWhenSelected(const ArmyContent&) const override { return true; }
};
using MapBattleArmyViewState_Hide = ArmyViewState_Hide;
using MapBattleArmyViewFSM = ArmyViewFSM;

class MapBattleArmyContent : public ArmyContent {
 public:
  MapBattleArmyContent();
  MapBattleArmy* Army() const { return static_cast<MapBattleArmy*>(OBJ); }
};

}  // namespace SlgGame
