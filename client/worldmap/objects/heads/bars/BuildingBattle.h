#pragma once
// Over a building that is fought for.
#include "worldmap/objects/heads/MapHeadWidget.h"

namespace SlgGame {

// How many marches attack it, and how many defend it.
class UI3DBattleMarchInfo : public MapHeadWidget {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  void OnViewDist(bool far, float) override;
  void SetInfo();

  Node AtkRoot, DefRoot;
  Label AtkCount, DefCount;
  Ref<ObjectDataBase> _mapBattleMarchInfo;
  bool far_ = false;
};

// The life of a whole stronghold. Its template does the work.
class UI3DCityBuildingHp : public GameSceneUIBase {};

// A part of such a template that comes and goes with its tweens.
class CityBuildingHpTweenItem : public VlkGame::GameUIComponent {
 public:
  void OnShow(const std::any& param) override;
  virtual void Show() { Visible(true); }
  virtual void ShowWithTween() {
    Visible(true);
    PlayTweenDirect(Style::ControlShow);
  }
  virtual void Hide() { Visible(false); }
  virtual void HideWithTween() { PlayTweenDirect(Style::ControlHide); }
};

}  // namespace SlgGame
