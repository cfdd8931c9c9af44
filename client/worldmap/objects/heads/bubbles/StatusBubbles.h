#pragma once
#include "worldmap/objects/heads/MapHeadWidget.h"

namespace SlgGame {

// Somebody gathers here: its colour says who.
class UI3DCollectionStatus : public MapHeadWidget {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  void OnViewDist(bool far, float) override;
  Image _imgBack, _imgIcon, imgBackDi;
};

// Fills while a bounty's treasure is dug up. A click on it is a click on the bounty.
class UI3DHeadCaveBubble : public MapHeadWidget {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  void SetData();
  void OnClick(GameObject*);

  Node bubble, _ImgPro;
  Bar progress;
  Button btnDialog;
  Ref<ObjectDataBase> _data;
};

}  // namespace SlgGame
