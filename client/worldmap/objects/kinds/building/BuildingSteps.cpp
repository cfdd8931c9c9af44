/*
 * Shared steps for building displays: selection marks, the attackers' widget, transparency in
 * battle and visibility by home state. They keep no state, and work from the content, proxy or
 * march data passed in.
 */
#include "worldmap/objects/kinds/building/BuildingSteps.h"

#include "worldmap/objects/display/proxies/CommonContentResProxyWithEffect.h"
#include "worldmap/objects/kinds/building/IMapBattleMarch.h"
#include "worldmap/objects/model/ObjectDataBase.h"

namespace SlgGame {

void BuildingSteps::MarkSelected(CommonContent& content, bool selected) {
  CommonContentResProxy& proxy = *content.BaseResProxy;
  if (!selected) {
    proxy.HideMatColorTweening();
    proxy.HideRing();
    // The qualified name calls CommonContent's own version and bypasses any override.
    return content.CommonContent::OnOperationStateChanged();  // it may have to show its footprint instead
  }
  proxy.ShowMatColorTweening();
  proxy.ShowSelectRing(eColliderRingColor::Green, float(proxy.BaseData()->ModelWidth()), float(proxy.BaseData()->ModelHeight()));
}

void BuildingSteps::RefreshAttackers(CommonContentResProxy& proxy, const IMapBattleMarch& build, uint64_t mask) {
  // The widget needs troops on either side and no battle yet: 0 attackers with 2 defenders shows
  // it, and the start of the battle hides it.
  if (mask & DataRefreshedBitFlag::MapBattleObjMarchInfoChanged)
    proxy.ShowOrHide3DUI(EHeadUIType::MapBattleBuildInfo, !build.InBattle() && (build.AtkCount() > 0 || build.DefCount() > 0));
}

void BuildingSteps::RefreshTransparency(CommonContentResProxyWithEffect& proxy, const IMapBattleMarch& build, uint64_t mask) {
  if (!(mask & DataRefreshedBitFlag::MapBattleObjBattleStateChanged)) return;
  if (build.InBattle()) proxy.StartChangeModelToTransparent();
  else proxy.RevertModelToTransparent();
}

void BuildingSteps::FollowHomeState(CommonContent& content, EHomeState state) {
  // States in between, such as EnteringHome, leave the object as it was; only the two settled ones
  // switch it.
  if (content.MainGO() && (state == EHomeState::OutHome || state == EHomeState::InHome))
    content.MainGO()->SetActive(state == EHomeState::OutHome);
}

}  // namespace SlgGame
