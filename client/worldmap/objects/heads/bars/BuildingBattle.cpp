/*
 * Shows over a contested building how many marches attack and defend it, and resets the tweened
 * parts of a stronghold's life display. OnShow stores the object before it calls Watch, whose
 * immediate OnViewDist already reads it through SetInfo. After that SetInfo runs when the camera
 * crosses the distance or a refresh carries the march bit.
 */
#include "worldmap/objects/heads/bars/BuildingBattle.h"

#include "ui/framework/controls/GameLabel.h"
#include "worldmap/objects/kinds/building/IMapBattleMarch.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"

namespace SlgGame {

void UI3DBattleMarchInfo::OnInit() {
  MapHeadWidget::OnInit();
  UseScaleRange();
  AutoClose = false;
  Bind(AtkRoot, "Root:BtnArea:BtnGroup:Atk");
  Bind(DefRoot, "Root:BtnArea:BtnGroup:Def");
  Bind(AtkCount, "Root:BtnArea:BtnGroup:Atk:e_BtnBg:e_text");
  Bind(DefCount, "Root:BtnArea:BtnGroup:Def:e_BtnBg:e_text");
}

void UI3DBattleMarchInfo::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  _mapBattleMarchInfo = ObjectOf(param);
  Watch(ViewLodDist(2));
}

void UI3DBattleMarchInfo::OnHide() {
  MapHeadWidget::OnHide();
  _mapBattleMarchInfo = nullptr;
}

void UI3DBattleMarchInfo::OnRefresh(uint64_t dataDirtyMask) {
  MapHeadWidget::OnRefresh(dataDirtyMask);
  if (dataDirtyMask & DataRefreshedBitFlag::MapBattleObjMarchInfoChanged) SetInfo();
}

void UI3DBattleMarchInfo::OnViewDist(bool far, float) {
  far_ = far;
  SetInfo();
}

void UI3DBattleMarchInfo::SetInfo() {
  // When the camera is far, or the object is no IMapBattleMarch, both counts become 0 and both
  // counters hide.
  const auto* building = far_ ? nullptr : dynamic_cast<const IMapBattleMarch*>(_mapBattleMarchInfo.get());
  int attackers = building ? building->AtkCount() : 0, defenders = building ? building->DefCount() : 0;
  // 3 against 2 turns the counters by 20 and -20 degrees; 3 against 0 leaves the 3 upright and
  // hides the other.
  float tilt = attackers > 0 && defenders > 0 ? 20 : 0;
  auto show = [](const Node& root, const Label& label, int count, float degrees) {
    root->Visible(count > 0);
    if (count <= 0 || !root->gameObject) return;
    label->Text(host::ToText(count));
    root->gameObject->transform()->LocalEulerAngles({0, 0, degrees});
  };
  show(AtkRoot, AtkCount, attackers, tilt);
  show(DefRoot, DefCount, defenders, -tilt);
}

void CityBuildingHpTweenItem::OnShow(const std::any& param) {
  GameUIComponent::OnShow(param);
  // Both tweens go back to their start, so that a part shown again does not begin where an earlier
  // tween left it.
  ResetTweenToBeginning(Style::ControlShow);
  ResetTweenToBeginning(Style::ControlHide);
}

}  // namespace SlgGame
