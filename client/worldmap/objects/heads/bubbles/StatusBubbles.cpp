/*
 * Draws a gathering bubble coloured by the object's relation to the player, and a dig bubble whose
 * bar fills as the work nears its end. The first picks its colour in OnRefresh alone, and only
 * when the relation is marked as changed. The second runs SetData on show and on every refresh,
 * which starts its bar again from zero.
 */
#include "worldmap/objects/heads/bubbles/StatusBubbles.h"

#include "config/CommonParam.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameProgressBar.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/kinds/bounty/MapBounty.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"

namespace SlgGame {

void UI3DCollectionStatus::OnInit() {
  MapHeadWidget::OnInit();
  Bind(_imgBack, "ImgBack");
  Bind(_imgIcon, "ImgIcon");
  Bind(imgBackDi, "ImgBackDi");
  IsCanScale = false;
  CanCenterOffset = true;
  UseProfileLists(ProfileLists::ResStatus);
}

void UI3DCollectionStatus::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  PlayTweenDirectNotOther(Style::Loop);
  Watch(ViewLodDist(2));
}

void UI3DCollectionStatus::OnViewDist(bool far, float) {
  for (const Image& part : {_imgBack, imgBackDi, _imgIcon}) part->Visible(!far);
}

void UI3DCollectionStatus::OnRefresh(uint64_t dataDirtyMask) {
  MapHeadWidget::OnRefresh(dataDirtyMask);
  const ObjectDataBase* object = ObjectOf(Parameter);
  if (!object || !(dataDirtyMask & DataRefreshedBitFlag::RelationChanged)) return;
  const auto* relation = object->GetComponent<MapObjRelationComponent>();
  auto show = [&](const host::Color& tint, const char* sprite) {
    imgBackDi->Color(tint);
    _imgBack->Sprite(sprite);
  };
  // Without a relation component the type decides: AllianceRes is green, everything else red. With
  // one, My is green, Ally blue and any other relation red.
  if (relation ? relation->RelationType == eRelationType::My : object->ObjType() == eMapObjType::AllianceRes)
    show(ResDef::CollectionStatus_Green_Color, "main_zhuangtai_bg_1.png");
  else if (relation && relation->RelationType == eRelationType::Ally)
    show(ResDef::CollectionStatus_Blue_Color, "main_zhuangtai_bg_3.png");
  else show(ResDef::CollectionStatus_Red_Color, "main_zhuangtai_bg_4.png");
}

void UI3DHeadCaveBubble::OnInit() {
  MapHeadWidget::OnInit();
  Bind(bubble, "Imgback");
  Bind(_ImgPro, "ImgPro");
  Bind(progress, "HeroProgress");
  Bind(btnDialog, "BtnDialog");
  bubble->Visible(false);
  progress->Visible(true);
  ScaleBetween(0.7f, 1);
  CanCenterOffset = true;
  InitDistance = 12;
  btnDialog->AddClickCallBack({this, &UI3DHeadCaveBubble::OnClick});
}

void UI3DHeadCaveBubble::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  _data = ObjectOf(param);
  bubble->Visible(false);
  // Ends a running fill when the bubble is hidden.
  UntilHide({progress, &VlkGame::GameProgressBar::StopTween});
  SetData();
}

void UI3DHeadCaveBubble::OnRefresh(uint64_t dataDirtyMask) {
  MapHeadWidget::OnRefresh(dataDirtyMask);
  SetData();
}

void UI3DHeadCaveBubble::SetData() {
  // For an object that is no bounty the bar is left as it is.
  const auto* site = dynamic_cast<const MapBounty*>(_data.get());
  if (!site) return;
  progress->StopTween();
  progress->Value(0);
  bubble->Visible(false);
  // With a parameter of 10 the half is 5: at 6 seconds left the bar fills in 5, at 5 it stays
  // empty. A missing parameter counts as 0, so any time left starts a fill, which then lasts the
  // minimum of 0.2 seconds. When nobody digs, 0 is not above 0 and nothing moves.
  float half = CommonParam<float>::GetValue("Mercenary_Dig_boxtime", 0) * 0.5f;
  if (half < float(site->ProBar())) progress->TweenValueWithTime(1, std::max(half, 0.2f));
}

void UI3DHeadCaveBubble::OnClick(GameObject*) {
  if (_data) _data->EventHandler().Notify_Clicked();
}

}  // namespace SlgGame
