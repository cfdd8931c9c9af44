#pragma once
#include "worldmap/objects/heads/MapHeadWidget.h"

namespace VkGUI {
class TweenProgressBarValue;
}

namespace SlgGame {

class MapBattleArmy;

// The strength of an army in a battle. A second bar trails behind its losses.
class UI3DBattleArmyInfo : public MapHeadWidget {
 public:
  static std::string ShortCount(int64_t count);  // "999", "1.5K", "2.3M"

  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  void SetInfo();
  void RefreshReplay();
  void Enlarge(bool large);
  void OnReport(int32_t) { Enlarge(true); }
  void OnReportLeft() { Enlarge(false); }
  void OnWatch(int64_t, int64_t) { Enlarge(true); }
  bool InPercent() const;

  Node Root, hpInfoRoot, hpProgressRoot;
  Image defBg, atkBg, hpProgressFillImage, lifeBarRoot;
  Label text, lifeBarValue;
  Bar hpProgress, hpProgressBehind;
  Ref<VkGUI::TweenProgressBarValue> progressBarValue;
  Ref<MapBattleArmy> mapArmy;
  bool haveInit = false;
};

}  // namespace SlgGame
