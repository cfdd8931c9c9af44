#pragma once
#include <set>

#include "worldmap/objects/kinds/army/ArmyViewStates.h"
#include "worldmap/objects/kinds/army/MapArmy.h"

namespace SlgGame {

class MapArmyContentFightLogic : public ArmyFightLogic {
 public:
  using ArmyFightLogic::ArmyFightLogic;
  void OnShow() override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  host::Color _color, _campColor;  // as its army wears them
};

class MapArmyContentResProxy : public ArmyResProxy {
 public:
  using ArmyResProxy::ArmyResProxy;
  void OnRelease() override;
  // Only what changes something. BattleSkill is another name of HeadHp, which is refreshed each time it is asked for.
  void ShowOrHide3DUI(EHeadUIType type, bool isShow) override;

 private:
  std::set<EHeadUIType> _cacheShowHeadUI;
};

class MapArmyViewState_Model : public ArmyViewState_Model {
 public:
  void HideAllUIs(ArmyContent* owner) override;
};
using MapArmyViewState_Icon = ArmyViewState_Icon;
using MapArmyViewState_Hide = ArmyViewState_Hide;
using MapArmyViewFSM = ArmyViewFSM;

class MapArmyContent : public ArmyContent {
 public:
  explicit MapArmyContent(const KindInfo& kind = MapArmy::Kind);
  MapArmy* Army() const { return static_cast<MapArmy*>(OBJ); }
  bool JoinsRally() const override { return Army()->IsJoinRally(); }
};

}  // namespace SlgGame
