#pragma once
#include "worldmap/objects/kinds/alliance/MapAllianceRes.h"
#include "worldmap/objects/kinds/alliance/shared/AllianceBuildingContent.h"

namespace SlgGame {

using MapAllianceResContentFightLogic = AllianceBuildingFightLogic<MapAllianceRes>;
using MapAllianceResViewFSM = ObjectViewFSM<MapAllianceResContent, MapAllianceRes>;

class MapAllianceResContentResProxy : public AllianceBuildingResProxy<CommonContentResProxyWithLodAndEffect, MapAllianceRes> {
 public:
  explicit MapAllianceResContentResProxy(MapAllianceResContent* content);

  void OnRelease() override;
  void HideModel() override;
  void ShowLodModel() override;
  void SetAllianceFlag() override;
  void ShowOrRefreshUI(EHeadUIType type) override;
  using AllianceBuildingResProxy::HideUI;
  void HideUI() override;

  // Whether anybody works there, and whether the player does.
  void RefreshCollectingEffect();
  // On the child "effect", in place of the one that plays; without a name none.
  void RefreshEffect(const std::string& effectName);

 protected:
  void OnModelShown() override { RefreshCollectingEffect(); }

 private:
  MapAllianceResContent* const _content;
  Ref<host::GameObject> _effectBone;
};

class MapAllianceResContent : public AllianceBuildingContent<MapAllianceRes, MapAllianceResContentResProxy> {
 public:
  MapAllianceResContent();
  MapAllianceResViewFSM* ViewFSM;

  // The player's march that gathers here, or 0. The registry refreshes the field when that march changes.
  void CollectingMyArmyId(int64_t armyId);

 private:
  int64_t _collectingMyArmyId = 0;
};

class MapAllianceResViewState_Model
    : public AllianceBuildingViewState<MapAllianceResViewState_Model, MapAllianceResContent, MapAllianceRes> {
 public:
  void OnEnable(MapAllianceResContent* owner) override;
  void OnRefresh(MapAllianceResContent* owner, uint64_t mask) override;
  void OnLodChanged(MapAllianceResContent* owner, int32_t lod) override { owner->ResProxy->OnLodChanged(lod); }
  void OnViewLodChanged(MapAllianceResContent* owner, int32_t viewLod) override;
  void OnHomeStateChange(MapAllianceResContent* owner, EHomeState state) override;
};

}  // namespace SlgGame
