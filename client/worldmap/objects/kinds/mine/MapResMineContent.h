/*
 * Declares how a mine is drawn, as far as it differs from other buildings. The content hands a
 * view state to its base; that state reads the mine on a refresh and switches widgets and effects
 * through the proxy, which owns them until its release.
 */
#pragma once
#include "worldmap/objects/display/parts/BattleReactions.h"
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/kinds/building/BuildingContent.h"
#include "worldmap/objects/kinds/building/ModelEffectsResProxy.h"
#include "worldmap/objects/kinds/mine/MapResMine.h"

namespace SlgGame {

// A mine has no entity of its own.
struct MapResMineContentFightLogic {
  void OnCreate() {}
  void OnRelease() {}
};

class MapResMineContentResProxy : public BattleResProxy<ModelEffectsResProxy, MapResMine> {
 public:
  using BattleResProxy::BattleResProxy;
  MapResMineContentFightLogic fightLogic;

  void OnRelease() override;
  void OnModelLoaded(int32_t handle) override;

  // One more effect, on the child "effect"; without a name all such end.
  void RefreshEffect(const std::string& name);
  void RefreshCollectingEffect() {}
  void ShowBeAttackedEffect(bool show);

 protected:
  // Answers the base from the mine's record. Obj() is not checked, so a mine must be set by then.
  bool BountyIsMine() const override { return Obj()->BountyIsMy(); }

 private:
  // Found at the first RefreshEffect, then kept until OnRelease.
  Ref<host::GameObject> _effectBone;
  EffectSlot _beAttackedEffect;
};

class MapResMineViewState_Model : public BattleViewState<BuildingContent<MapResMine, MapResMineContentResProxy>, MapResMine,
                                                         BuildingModelState<MapResMine, MapResMineContentResProxy>> {
 public:
  MapResMineViewState_Model() : BattleViewState(EHeadUIType::BuildingResName, EHeadUIType::SelectMine) {}
  void OnDisable(Content* owner) override;
  void OnRefresh(Content* owner, uint64_t mask) override;
};

class MapResMineContent : public BuildingContent<MapResMine, MapResMineContentResProxy> {
 public:
  // Each content makes its own view state, so none is shared between mines.
  MapResMineContent() : BuildingContent(std::make_shared<MapResMineViewState_Model>()) {}
};
using MapResMineViewFSM = MapResMineContent::FSM;

}  // namespace SlgGame
