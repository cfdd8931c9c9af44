/*
 * Declares the view side of the fortress: the content, its resource proxy and the Model state that
 * drives it. The proxy derives from the variant without LOD handling and so carries its own
 * methods for swapping model and icon. State callbacks get the content as owner and hold nothing
 * of their own.
 */
#pragma once
#include "worldmap/objects/kinds/alliance/MapAllianceFortress.h"
#include "worldmap/objects/kinds/alliance/shared/TerritoryContent.h"

namespace SlgGame {

using MapAllianceFortressContentFightLogic = AllianceBuildingFightLogic<MapAllianceFortress>;
using MapAllianceFortressViewFSM = ObjectViewFSM<MapAllianceFortressContent, MapAllianceFortress>;

// It chooses between model and icon by the camera alone, without a row of LodUIControl.
class MapAllianceFortressContentResProxy : public TerritoryResProxy<CommonContentResProxyWithEffect, MapAllianceFortress> {
 public:
  using TerritoryResProxy::TerritoryResProxy;
  static const std::vector<std::string>& RelationIcons();  // of the player's alliance, and of others
  static const std::vector<int32_t>& LodIconSize();

  // Hiding also closes the labels and stops the dome, so a later show has to bring them back, as
  // ShowOrHideModelAndLod3Icon does.
  void HideModel() override;
  void DestroyModel() override;
  void OnRelease() override;
  void SetAllianceInfo() override;
  float GetEffectScale() const override;
  void ShowOrRefreshUI(EHeadUIType type) override;
  using TerritoryResProxy::HideUI;
  void HideUI() override;

  void RefreshStateEffect();  // the dome over the kernel of a city
  void DestroyMapCityKernelEffect() { mapCityKernelEffect.Stop(); }

  void ShowOrHideModelAndLod3Icon();
  // May be called repeatedly with the same value: a second true refreshes the open icon, a second
  // false finds nothing left to release.
  void ShowOrHideLodIcon(bool show);
  void RefreshLodIconInfo();

 private:
  // Non-null only while the LOD icon is open. Each path that closes the icon must reset it, or
  // ShowOrHideLodIcon would refresh a closed icon instead of opening a new one.
  std::shared_ptr<UILODCommonIcon> uiLodComponent;
  EffectSlot mapCityKernelEffect;
};

class MapAllianceFortressContent : public TerritoryContent<MapAllianceFortress, MapAllianceFortressContentResProxy> {
 public:
  MapAllianceFortressContent();
  MapAllianceFortressViewFSM* ViewFSM;

  void ShowColliderRing() override;
};

class MapAllianceFortressViewState_Model
    : public AllianceBuildingViewState<MapAllianceFortressViewState_Model, MapAllianceFortressContent, MapAllianceFortress> {
 public:
  void OnEnable(MapAllianceFortressContent* owner) override;
  void OnRefresh(MapAllianceFortressContent* owner, uint64_t mask) override;
  void OnViewLodChanged(MapAllianceFortressContent* owner, int32_t viewLod) override;
  void OnLOD3UIToggle(MapAllianceFortressContent* owner) override { owner->ResProxy->ShowOrHideModelAndLod3Icon(); }
};

}  // namespace SlgGame
