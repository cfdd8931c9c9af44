#pragma once
#include "worldmap/objects/display/parts/DialogBubble.h"
#include "worldmap/objects/heads/EHeadUIType.h"
#include "worldmap/objects/kinds/castle/MapCastleContent.h"

namespace SlgGame {

// A castle's only state. It goes by the camera's distance: model and name; then icon and name; then, for the player and his
// allies, the icon alone.
class MapCastleViewState_Model : public BattleViewState<MapCastleContent, MapCastle> {
 public:
  void OnEnable(MapCastleContent* owner) override;
  void OnDisable(MapCastleContent* owner) override;
  void OnRelease(MapCastleContent* owner) override { owner->ResProxy->fightLogic.OnRelease(); }
  void OnRefresh(MapCastleContent* owner, uint64_t mask) override;
  void OnLodChanged(MapCastleContent* owner, int32_t lod) override;
  void OnViewLodChanged(MapCastleContent* owner, int32_t viewLod) override;
  void OnLOD3UIToggle(MapCastleContent*) override { SetTheHeadUI(ViewDist(), false); }
  void OnCollapsibleStateChanged(MapCastleContent* owner, Collapsiable::eCollapsibleState state) override;
  void OnSelect(MapCastleContent* owner, bool isSelect, bool isShowControlMenu) override;
  void OnClick(MapCastleContent* owner, int64_t childObjId) override;
  void ShowBuildDialog(MapCastleContent* owner, int32_t uiType, const std::string& text, const std::string& headIcon,
                       float hideTime) override {
    dialog_.Show(*owner, uiType, text, headIcon, hideTime, false);
  }

  void SetTheHeadUI(float viewDist, bool isRelease);
  void SetIronBloodUI(MapCastleContent* content, bool show);
  // With whoever it fights.
  void SetOBJSelected(MapCastle* castle, bool selected);
  void HideDialogUI() { dialog_.Hide(); }

 private:
  using enum EHeadUIType;

  void RefreshAllianceHelp();
  void GreetBountyHunter(MapCastleContent* owner);

  MapCastleContent* cacheContent = nullptr;  // while it is enabled
  int64_t greeted_ = 0;                      // the last castle with a new bounty
  int64_t markedFoe_ = 0;                    // whom the castle fought when it was selected
  DialogBubble dialog_;
};

}  // namespace SlgGame
