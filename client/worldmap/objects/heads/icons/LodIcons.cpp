/*
 * Sets up the marks that stand over castles seen from afar. The leader's needs only its settings,
 * while the member's banner is filled by RefreshBanner when it is shown, when its data changes and
 * when the player's own castle is updated.
 */
#include "worldmap/objects/heads/icons/LodIcons.h"

#include "facade/Player.h"
#include "worldmap/objects/components/owner/MapObjAllianceInfoComponent.h"
#include "worldmap/objects/heads/icons/UIAllianceFlagComponent.h"

namespace SlgGame {

void UILODLeaderLogic::OnInit() {
  MapHeadWidget::OnInit();
  AutoClose = IsCanScale = false;
  CanCenterOffset = true;
  UseProfileLists(ProfileLists::CastleFlag, true);
}

void UILODAllianceRemberLogic::OnInit() {
  MapHeadWidget::OnInit();
  Bind(_flagItem, "ItemAllianceItem");
  AutoClose = IsCanScale = false;
  CanCenterOffset = true;
  UseProfileLists(ProfileLists::CastleFlag);
  // Lasts until Dispose, which must remove the same pair of object and method.
  Facade::Player::MyCastleUpdate += {this, &UILODAllianceRemberLogic::RefreshBanner};
}

void UILODAllianceRemberLogic::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  RefreshBanner();
}

void UILODAllianceRemberLogic::OnRefresh(uint64_t dataDirtyMask) {
  MapHeadWidget::OnRefresh(dataDirtyMask);
  RefreshBanner();
}

void UILODAllianceRemberLogic::Dispose() {
  Facade::Player::MyCastleUpdate -= {this, &UILODAllianceRemberLogic::RefreshBanner};
  MapHeadWidget::Dispose();
}

void UILODAllianceRemberLogic::RefreshBanner() {
  const ObjectDataBase* castle = ObjectOf(Parameter);
  // The parameter may name no object or something other than a castle; the banner then keeps its
  // last flag.
  if (!castle || castle->ObjType() != eMapObjType::Castle) return;
  if (const auto* alliance = castle->GetComponent<MapObjAllianceInfoComponent>()) _flagItem->SetData(alliance->AllianceFlagData());
}

}  // namespace SlgGame
