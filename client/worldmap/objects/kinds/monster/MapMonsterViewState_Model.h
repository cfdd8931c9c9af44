#pragma once
#include "worldmap/objects/display/parts/DialogBubble.h"
#include "worldmap/objects/display/parts/NamedEffect.h"
#include "worldmap/objects/kinds/monster/MapMonsterContent.h"

namespace SlgGame {

class MapMonsterViewState_Model : public BattleViewState<MapMonsterContent, MapMonster> {
 public:
  // Of a summoned monster's birth. They are read when the first is born.
  static std::string GVECallMonsterBirthPlayEffect;
  static float GVECallMonsterBirthPlayTime;

  void OnEnable(MapMonsterContent* content) override;
  void OnDisable(MapMonsterContent* content) override;
  void OnRefresh(MapMonsterContent* content, uint64_t mask) override;
  void OnViewLodChanged(MapMonsterContent* content, int32_t viewLod) override;
  void OnSelect(MapMonsterContent* content, bool isSelect, bool isShowControlMenu) override;
  void OnClick(MapMonsterContent* content, int64_t childObjId) override;
  void OnSCDoAction(MapMonsterContent* content, uint64_t mask) override;
  void RefreshMapObjSkin(bool refreshFlag) override;
  void ShowBuildDialog(MapMonsterContent* content, int32_t uiType, const std::string& showInfo, const std::string& headicon,
                       float hideTime) override {
    dialog_.Show(*content, uiType, showInfo, headicon, hideTime, true);
  }
  void HideDialogUI() { dialog_.Hide(); }

  // The shield of an invader that gathers his forces.
  void CheckBossInvadeEffect(MapMonsterContent* content);
  void RemoveBossInvadeEffect();
  // A summoned monster shoots at its summoner's castle.
  void AutoPlaySkills();

 private:
  void PlayBirth(MapMonsterContent& content);
  void RefreshNames(MapMonsterContent& content);
  void TellModelStands();

  MapMonsterContent* _Content = nullptr;  // while it is enabled
  NamedEffect invaderShield_;
  int64_t born_ = 0;  // the last monster that was shown being born
  DialogBubble dialog_;
};

}  // namespace SlgGame
