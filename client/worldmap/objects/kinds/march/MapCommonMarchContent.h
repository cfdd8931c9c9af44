/*
 * Declares what puts a march on screen: a content with its resource proxy and state machine, and
 * the two states between which that machine switches. Each state is handed the content as owner
 * and keeps no data, so it works on the march and proxy it is given. The model state also handles
 * selection, clicks and view levels.
 */
#pragma once
#include "worldmap/objects/kinds/march/MapCommonMarchContentResProxy.h"

namespace SlgGame {

using MapCommonMarchViewFSM = ObjectViewFSM<MapCommonMarchContent, MapCommonMarch>;

class MapCommonMarchContent : public CommonObjectContent<MapCommonMarch> {
 public:
  MapCommonMarchContent();
  MapCommonMarchContentResProxy* ResProxy;
  MapCommonMarchViewFSM* ViewFSM;

  void ReleaseContent() override;
};

class MapCommonMarchViewState_Model : public ObjectViewState<MapCommonMarchContent, MapCommonMarch> {
 public:
  static EHeadUIType GetSelectUIType(const MapCommonMarch& march);

  void OnEnable(MapCommonMarchContent* owner) override;
  void OnDisable(MapCommonMarchContent* owner) override;
  void OnRefresh(MapCommonMarchContent* owner, uint64_t mask) override;
  void OnRefresh3DUI(MapCommonMarchContent* owner, uint64_t mask) override { owner->ResProxy->UIProxy->OnRefresh(mask); }
  void OnSelect(MapCommonMarchContent* owner, bool isSelect, bool isShowControlMenu) override;
  void OnClick(MapCommonMarchContent* owner, int64_t childObjId) override;
  void OnViewLodChanged(MapCommonMarchContent* owner, int32_t viewLod) override;

 private:
  // Reads and clears in one step: the first call on a selected march gives true, the next one
  // false.
  static bool Deselect(MapCommonMarch& march) { return std::exchange(march.IsSelect, false); }
};

class MapCommonMarchViewState_Icon : public ObjectViewState<MapCommonMarchContent, MapCommonMarch> {
 public:
  void OnEnable(MapCommonMarchContent* owner) override {
    MarchSteps::ShowOnlyOwn(*owner->ResProxy);
    OnRefresh(owner, DataRefreshedBitFlag::All);
  }
  void OnDisable(MapCommonMarchContent* owner) override {
    // Line and army are both let go here; either state builds what it needs anew with the full
    // refresh in its OnEnable.
    owner->ResProxy->ReleaseLine();
    MarchSteps::LeaveArmy(*owner->ResProxy);
  }
  void OnRefresh(MapCommonMarchContent* owner, uint64_t mask) override { MarchSteps::RefreshFromAfar(*owner->ResProxy, mask); }
};

}  // namespace SlgGame
