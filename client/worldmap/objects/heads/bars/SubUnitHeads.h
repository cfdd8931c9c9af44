#pragma once
// Over a single hero of an army. Their parameter is a SubUnitInfo* that outlives them; they follow the entity that
// CreateOrRefresh is given, and the army's systems place them.
#include "worldmap/objects/heads/MapHeadWidget.h"

class UIEffectScale;

namespace SlgGame {

struct SubUnitInfo;

class SubUnitHead : public MapHeadWidget {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;

 protected:
  // `id` is that of the widget's own entity.
  void Attach(int64_t id);
  void Detach(host::Transform* node);
  int64_t UnitId() const;

  const SubUnitInfo* _mapUnitInfo = nullptr;
};

class UI3DSubUnitHeadHp : public SubUnitHead {
 public:
  Bar hp, mainMp;
  Image _HpFill;

  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  void OnViewDist(bool far, float) override;
  void RaiseByUnit();

  Node _HeadHP, _HpArea, _HpDieEffect, _imgDie;
  Effect _HpSelectEffect;
  Ref<UIEffectScale> effScale;
  int TotalHp = 0, Hp = 0;  // as last drawn
  Vec3 scale{0.6f, 1, 0};   // of all but the main hero
  std::vector<Vec2> heights_;
};

class UI3DSubUnitHeadName : public SubUnitHead {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  void OnViewDist(bool far, float) override;

  Node _root;
  Label _TxtName, _txtLevel;
  Image _imgLevelBg, _ImgStatus, _StatusIcon, _imgHeroDie;
};

}  // namespace SlgGame
