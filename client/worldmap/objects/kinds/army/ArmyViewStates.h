/*
 * Declares the three ways an army's content can present itself: model, icon and hidden. The states
 * work on the content passed into each call and keep just their selection flags, which OnDisable
 * resets. Model and icon forward data and LOD changes to the content's UIProxy, while the hidden
 * state merely remembers and reports a selection. Derived kinds adjust the behaviour through
 * HideAllUIs and ShowsHpWhenSelected.
 */
#pragma once
#include "worldmap/objects/kinds/army/ArmyContent.h"

namespace SlgGame {

class ArmyViewState_Model : public BattleViewState<ArmyContent, MapTeam> {
 public:
  void OnEnable(ArmyContent* owner) override;
  void OnDisable(ArmyContent* owner) override;
  void OnRefresh(ArmyContent* owner, uint64_t mask) override;
  void OnSelect(ArmyContent* owner, bool isSelect, bool isShowControlMenu) override;
  void OnClick(ArmyContent* owner, int64_t childObjId) override;
  void OnLodChanged(ArmyContent* owner, int32_t lod) override { owner->ResProxy->UIProxy->OnLodChanged(lod); }
  // Sends the unchanged LOD again, so that the UIProxy goes through its LOD handling with the new
  // visibility.
  void OnLogicVisibleChanged(ArmyContent* owner) override { OnLodChanged(owner, MapLod()); }
  void OnViewLodChanged(ArmyContent* owner, int32_t viewLod) override { RefreshHeadUI(owner, viewLod); }

  // For the view levels 2 and 3; -1 is whichever of them it is now.
  void RefreshHeadUI(ArmyContent* owner, int32_t viewLod);
  // Also runs from OnDisable, so an override must cope with being called when the state is being
  // left.
  virtual void HideAllUIs(ArmyContent* owner);
  static void SetOBJSelected(MapTeam* army, bool selected) { army->IsSelecting = selected; }

 private:
  bool _isSelect = false, _isShowControlMenu = false;
};

class ArmyViewState_Icon : public ObjectViewState<ArmyContent, MapTeam> {
 public:
  void OnEnable(ArmyContent* owner) override { OnRefresh(owner, DataRefreshedBitFlag::All); }
  void OnDisable(ArmyContent* owner) override;
  void OnRefresh(ArmyContent* owner, uint64_t mask) override;
  void OnSelect(ArmyContent* owner, bool isSelect, bool isShowControlMenu) override;
  void OnLodChanged(ArmyContent* owner, int32_t lod) override { owner->ResProxy->UIProxy->OnLodChanged(lod); }

 protected:
  // As an icon, a selected army shows HP just when it joins a rally; OnSelect still refuses it to
  // garrisons.
  virtual bool ShowsHpWhenSelected(const ArmyContent& owner) const { return owner.JoinsRally(); }
  bool _isSelect = false;
};

class ArmyViewState_Hide : public ObjectViewState<ArmyContent, MapTeam> {
 public:
  void OnEnable(ArmyContent* owner) override;
  void OnDisable(ArmyContent* owner) override { _isSelect = false; }
  // The assignment inside the call stores the flag and hands on the same value.
  void OnSelect(ArmyContent* owner, bool isSelect, bool) override { MarchSteps::ReportSelected(*owner->OBJ, _isSelect = isSelect); }

 protected:
  bool _isSelect = false;
};

}  // namespace SlgGame
