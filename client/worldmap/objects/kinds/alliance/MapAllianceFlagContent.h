/*
 * Ties the flag's content, resource proxy and Model state together by template arguments. The
 * content owns the link to both: its ResProxy does the drawing and its ViewFSM calls the state.
 * The state's callbacks receive the content as owner, so per-flag data belongs in the content or
 * proxy and not in the state.
 */
#pragma once
#include "worldmap/objects/kinds/alliance/MapAllianceFlag.h"
#include "worldmap/objects/kinds/alliance/shared/TerritoryContent.h"

namespace SlgGame {

using MapAllianceFlagContentFightLogic = AllianceBuildingFightLogic<MapAllianceFlag>;
using MapAllianceFlagViewFSM = ObjectViewFSM<MapAllianceFlagContent, MapAllianceFlag>;

class MapAllianceFlagContentResProxy : public TerritoryResProxy<CommonContentResProxyWithLodAndEffect, MapAllianceFlag> {
 public:
  using TerritoryResProxy::TerritoryResProxy;

  void ShowModel() override;
  host::Color GetLodUIColor() const override;
  void SetAllianceInfo() override;
  void SetAllianceFlag() override;
  float GetEffectScale() const override;
  void ShowOrRefreshUI(EHeadUIType type) override;
  using TerritoryResProxy::HideUI;
  // The using declaration above keeps the base's other HideUI overloads callable, which this
  // override would otherwise hide.
  void HideUI() override;

 protected:
  bool ConstructionInSight(int32_t lod) const override;
};

class MapAllianceFlagContent : public TerritoryContent<MapAllianceFlag, MapAllianceFlagContentResProxy> {
 public:
  MapAllianceFlagContent();
  MapAllianceFlagViewFSM* ViewFSM;
};

class MapAllianceFlagViewState_Model
    : public AllianceBuildingViewState<MapAllianceFlagViewState_Model, MapAllianceFlagContent, MapAllianceFlag> {
 public:
  void OnEnable(MapAllianceFlagContent* owner) override;
  void OnRefresh(MapAllianceFlagContent* owner, uint64_t mask) override;
  void OnLodChanged(MapAllianceFlagContent* owner, int32_t lod) override;
  void OnViewLodChanged(MapAllianceFlagContent* owner, int32_t viewLod) override;
};

}  // namespace SlgGame
