#pragma once
#include "worldmap/objects/heads/MapHeadWidget.h"
#include "worldmap/objects/heads/RowImage.h"

namespace SlgGame {

class MapMonster;

class MonsterPlate : public MapHeadWidget {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;

 protected:
  Ref<MapMonster> _mapMonster;
};

// A plate with a level, a bar of life, and an icon for far views.
class MonsterLevelPlate : public MonsterPlate {
 protected:
  void BindLevel(std::string_view id);
  void ShowLevel();
  void ShowName();
  void ShowLife();
  bool HasLifebar() const;

  Label _Name_txt, _Level, hpProgressValue;
  Ptr<RowImage> _imgLodIcon;
  Node hpProgressRoot;
  Bar hpProgress;

 private:
  Vec2 levelSize_{0};  // in the template
};

class UI3DHeadMonsterName : public MonsterLevelPlate {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  void OnViewDist(bool far, float) override;
  bool HasNameBoard() const;

  Ptr<RowImage> _QualityImage, nameRoot;
  Image _imgBossBg;
  bool showNameRoot = false, far_ = false;
};

class UI3DHeadMonsterNameCityBoss : public MonsterLevelPlate {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  void OnViewDist(bool far, float) override;
  Node baseInfoRoot;
};

// An invading boss on its way, and when it arrives.
class UI3DHeadMonsterBossInvadeName : public MonsterPlate {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  void OnViewDist(bool far, float) override;

  Node Image, ImgBackName, ImgBackTime;
  Label _Name_txt;
  CountDown _Time_txt;
};

// One that rallies can attack.
class UI3DHeadMonsterBossInvadeRally : public MonsterPlate {
 public:
  void ShowName(bool show, std::string_view /*name*/);  // always that of the monster's row
  // Without time left it hides; else it counts the monster's own time down.
  void ShowCountDown(bool show, std::string_view format, double time);
  void ShowIcon(bool show);
  void ShowProtect(bool show, std::string_view text);

  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  Node ImgBackName, ImgBackTime, _ImgBackProtect, _imgRally;
  Label _TxtName, _TxtRally, _TxtProtect;
  CountDown _Time_txt;
  Image _imgIcon;
};

}  // namespace SlgGame
