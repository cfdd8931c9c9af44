/*
 * Shows a bounty on the map and plays its birth, digging, fighting and vanishing. The state's
 * OnEnable shows the model and runs a full refresh; later refreshes compare the data with flags
 * kept in the state or the object, so one-time effects aren't repeated. Timed actions are queued
 * on the owner's Steps as proxy methods, which lets OnDisable and EndDigging cancel them by naming
 * the same method. Fight registration begins on first entry and ends when the state is released.
 */
#include "worldmap/objects/kinds/bounty/MapBountyContent.h"

#include "army/StrategyCenter.h"
#include "config/CommonParam.h"
#include "engine/core/AtRestart.h"
#include "facade/Common.h"
#include "facade/MapObjects.h"
#include "game/TimeMod.h"
#include "host/animation/Animation.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/components/owner/MapBountyBasicesComponent.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"
#include "worldmap/objects/display/parts/DialogBubble.h"
#include "worldmap/objects/hooks/HotfixMods.h"

namespace SlgGame {

using Changed = DataRefreshedBitFlag;
using Proxy = MapBountyContentResProxy;
using State = MapBountyViewState_Model;

MAP_KIND(Bounty, MapBounty, MapObjectLayerHandler<MapBounty, MapBountyContent>);

void MapBountyContentFightLogic::OnCreate() { StrategyCenter::BuildCreate(content_.Data()); }
void MapBountyContentFightLogic::OnRelease() { StrategyCenter::BuildDestroy(content_.Data()); }

void Proxy::OnRelease() {
  effectHandler.Stop();
  BattleResProxy::OnRelease();
}

void Proxy::HideModel() {
  effectHandler.Stop();
  BattleResProxy::HideModel();
}

void Proxy::OnModelLoaded(int32_t handle) {
  // A load that finishes for a handle no longer in use is ignored, so the colour goes only to the
  // current model.
  if (handle == _modelHandle) VF::ChangeColor(handle, Obj()->Color(), 0.08f);
}

void Proxy::PlayBountyOpenAnimation() {
  // The bubble is hidden even if there is no main object to animate.
  UIProxy->HideHeadUI(EHeadUIType::CaveBubble);
  if (!_mainGo) return;
  if (auto* animation = _mainGo->GetComponentInChildren<host::Animation>()) animation->Play("open");
  // Any earlier end callback and glitter are dropped first, so a repeated call leaves one of each.
  _owner->Steps.Cancel({this, &Proxy::PlayBoxOpenEnd});
  effectHandler.Stop();
  effectHandler.Play("Eff_dashijie_baoxiangshanguang.prefab", _mainGo);
  _owner->Steps.After(0.5f, {this, &Proxy::PlayBoxOpenEnd});
}

void Proxy::PlayBoxOpenEnd() {
  if (Obj()) Facade::Common::OnBountyPlayOpenBoxEnd(Obj()->Position());
}

void Proxy::TellModelStands() {
  if (Obj()) Facade::Bounty::BountyEnable(Obj(), _mainGo);
}

float State::BoxOpenTime = -1;
// The cached setting is static and would outlive a restart; going back to -1 makes the next
// digging read it again.
static const VlkGame::AtRestart renew([] { State::BoxOpenTime = -1; });

void State::OnInit(Content* owner) {
  // A state can serve another bounty later. A new id lets the birth effect play again, while the
  // same id coming back into view keeps it spent.
  if (std::exchange(born_, owner->OBJ->id) != owner->OBJ->id) playBirthEffect = false;
}

void State::OnEnable(Content* owner) {
  if (owner->LacksProxy()) return;
  Proxy& proxy = *owner->ResProxy;
  const MapBounty& bounty = *owner->OBJ;
  if (IsFirstEnterState) proxy.fightLogic.OnCreate();
  proxy.ShowModel();
  if (bounty.eBountyType == MapBounty::EBountyType::Castle) {
    proxy.Show3DUI(EHeadUIType::BuildingName);
    proxy.Show3DUI(EHeadUIType::CastleOfficer);
  }
  const int64_t age = int64_t(TimeMod::Inst().GetServerTime()) - bounty.BirthTime();
  // The age may be off by one second either way: born at 100, it plays at server time 99 to 101
  // but not at 102. The flag is spent only when the age fits, because && stops before the
  // exchange.
  if (std::abs(age) <= 1 && !std::exchange(playBirthEffect, true)) PlayBountyBirthEffect(*owner, bounty.BountyId);
  OnRefresh(owner, Changed::All);
  // Counted from entry; leaving the state within the half second cancels it in OnDisable.
  owner->Steps.After(0.5f, {&proxy, &Proxy::TellModelStands});
}

void State::OnDisable(Content* owner) {
  using enum EHeadUIType;
  Proxy& proxy = *owner->ResProxy;
  EndDigging(*owner);
  owner->Steps.Cancel({&proxy, &Proxy::TellModelStands});
  proxy.HideModel();
  proxy.Hide3DUI({BuildingName, CollectionState, BattleSkill, BountyBubble, CastleOfficer});
}

void State::OnRefresh(Content* owner, uint64_t mask) {
  Proxy& proxy = *owner->ResProxy;
  MapBounty* bounty = owner->OBJ;
  const bool full = mask == Changed::All, fighting = bounty->IsInFightingState();
  // A full refresh, such as the one from OnEnable, doesn't report an update or a leave, but it
  // does start a fight that is already under way.
  if (!full && mask & (Changed::BuildMarchId | Changed::BattleStateChanged)) StrategyCenter::BuildUpdate(bounty);
  proxy.ShowOrHide3DUI(EHeadUIType::BattleSkill, fighting);
  if (fighting) StrategyCenter::Fight(bounty, 0);
  else if (!full) StrategyCenter::LeaveFight(bounty);

  if (EBountyType(bounty->BountyType()) == EBountyType::eBT_TREASURE) RefreshDigging(*owner);
  proxy.UIProxy->OnRefresh(mask);
  // DisAppearing is set on the first pass, so further refreshes with CastleState 1 don't play the
  // move again.
  if (bounty->CastleState == 1 && !std::exchange(bounty->DisAppearing, true)) MapMainFix::OnOnlyPlayMapCityMove(bounty->Position());
  proxy.Show3DUI(EHeadUIType::BountyBubble);
}

// The box opens when half of the digging is done.
void State::RefreshDigging(Content& content) {
  Proxy& proxy = *content.ResProxy;
  const int64_t left = content.OBJ->ProBar();
  // Covers 0 when nobody digs as well as a negative rest once the end time has passed.
  if (left < 1) return EndDigging(content);
  if (BoxOpenTime < 0) BoxOpenTime = CommonParam<float>::GetValue("Mercenary_Dig_boxtime", 0);
  const float half = BoxOpenTime * 0.5f;
  // The delay is half of BoxOpenTime, counted from the refresh that arms it. With BoxOpenTime 3
  // the delay is 1.5 s: 2 seconds left arms it, 1 second left does not. The flag comes last in the
  // condition, so a refresh that fails the time or home check leaves a later one free to arm it.
  if (half < float(left) && GameState::HomeState() == EHomeState::OutHome && !std::exchange(inPlayOpenAnimation, true))
    content.Steps.After(half, {&proxy, &Proxy::PlayBountyOpenAnimation});
  proxy.Show3DUI(EHeadUIType::CaveBubble);
}

void State::EndDigging(Content& content) {
  // Clearing the flag together with the pending step lets the next digging open the box again.
  inPlayOpenAnimation = false;
  content.Steps.Cancel({content.ResProxy, &Proxy::PlayBountyOpenAnimation});
  content.ResProxy->Hide3DUI({EHeadUIType::CaveBubble});
}

void State::OnSelect(Content* owner, bool isSelect, bool) {
  if (isSelect) owner->ResProxy->ShowMatColorTweening();
  else owner->ResProxy->HideMatColorTweening();
}

void State::OnClick(Content* owner, int64_t) { UI3DInteractionMod::Inst().Show(owner->OBJ, false); }

void State::OnViewLodChanged(Content* owner, int32_t viewLod) {
  // Only levels 2 and 3 act here; other levels leave the model as it is.
  if (viewLod == 2 || viewLod == 3) owner->ResProxy->ShowModel();
}

}  // namespace SlgGame
