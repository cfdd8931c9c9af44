/*
 * Decides what a castle on the map shows and reacts to changes of its data, the camera's distance,
 * selection and the opening of the home base. OnEnable prepares the shared flags and then runs
 * OnRefresh with all bits set; later refreshes handle only the bits in their mask. Changes of
 * distance end in SetTheHeadUI, which chooses between model and icon. IsInHomeState on the proxy
 * keeps the model and most effects away while the home is open, so it must be current before
 * anything is refreshed. OnDisable takes down what was shown and clears cacheContent, which turns
 * late calls into no-ops.
 */
#include "worldmap/objects/kinds/castle/MapCastleViewState_Model.h"

#include "army/StrategyCenter.h"
#include "engine/core/D.h"
#include "facade/Castle.h"
#include "facade/Common.h"
#include "facade/MapObjects.h"
#include "game/TimeMod.h"
#include "localization/Lang.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/heads/bubbles/Speech.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/hooks/HotfixMods.h"
#include "worldmap/objects/kinds/building/BuildingSteps.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/BigSceneUtils.h"

namespace SlgGame {

using Changed = DataRefreshedBitFlag;
using Velkin::BigSceneFx::BigSceneUtils;
using enum Collapsiable::eCollapsibleState;

void MapCastleViewState_Model::OnEnable(MapCastleContent* owner) {
  cacheContent = owner;
  // OnDisable leaves the fight logic alone; its counterpart is in OnRelease, so it outlives a
  // disabled state.
  if (IsFirstEnterState) owner->ResProxy->fightLogic.OnCreate();
  const Collapsiable::CollapsibleRoot* root = owner->GetCollapsibleRoot();
  // Set before the two refreshes below, which both read it to decide on effects and model.
  owner->ResProxy->IsInHomeState = root && (root->CurrentState() == Expanding || root->CurrentState() == Expanded);
  owner->ResProxy->RefreshStateEffect();
  OnRefresh(owner, Changed::All);
  RefreshAllianceHelp();
  GreetBountyHunter(owner);
  // Removing first keeps a single subscription even if the state is enabled twice in a row.
  Facade::Bounty::OnRefreshMapAllianceHelp -= {this, &MapCastleViewState_Model::RefreshAllianceHelp};
  Facade::Bounty::OnRefreshMapAllianceHelp += {this, &MapCastleViewState_Model::RefreshAllianceHelp};
}

void MapCastleViewState_Model::RefreshAllianceHelp() {
  if (!cacheContent) return;
  MapCastle& castle = *cacheContent->OBJ;
  // The hook may be unset; the id is then 0, which stands for no help.
  castle.BountyAllianceHelpId = Facade::Castle::GetOwnerAllianceHelpId ? Facade::Castle::GetOwnerAllianceHelpId(castle.id) : 0;
  // From afar there is none for an ally, as SetTheHeadUI says.
  cacheContent->ResProxy->ShowOrHide3DUI(BountyBubble,
                                         castle.BountyAllianceHelpId == 0 || ViewDist() <= BigSceneUtils::GetViewLodDist(3));
}

void MapCastleViewState_Model::GreetBountyHunter(MapCastleContent* owner) {
  MapCastle& castle = *owner->OBJ;
  const int64_t now = TimeMod::Inst().GetServerTime(), born = castle.BountyCreateTime();
  // Only a bounty created within a second of the server's time is greeted: at 1000 that is 999 to
  // 1001, while 998 and 1002 return. The exchange stands last, so greeted_ changes only for a
  // castle that passed the time test, and the same castle is not greeted twice in a row.
  if (born == 0 || born < now - 1 || born > now + 1 || std::exchange(greeted_, castle.id) == castle.id) return;
  PlayBountyBirthEffect(*owner, castle.BountyId());
  const std::string text = Lang::Get("Mercenary_Dig2_pvp_dialogue4"), icon = castle.GetPlayerInfo()->PlayerIcon();
  ShowBuildDialog(owner, int32_t(BountyMirrorPVPDialogue), text, icon, 10);
  Facade::Common::OnMainPageShowMirrirDialog(text, icon);
}

void MapCastleViewState_Model::OnDisable(MapCastleContent* owner) {
  MapCastleContentResProxy& proxy = *owner->ResProxy;
  // Goes first, so that a foe marked along with the castle is freed too.
  SetOBJSelected(owner->OBJ, false);
  proxy.HideStateEffect();
  proxy.Hide3DUI({SelectMapBuild, BattleSkill, BuildingName, IronBloodBuff, IronBloodStateTime, CastleOfficer, MapBattleBuildInfo,
                  BountyMirrorPVPTips, BountyBubble});
  HideDialogUI();
  proxy.ShowOrHideLodIcon(false, false);
  proxy.HideHeadIcon();
  proxy.HideMainModel();
  cacheContent = nullptr;
  Facade::Bounty::OnRefreshMapAllianceHelp -= {this, &MapCastleViewState_Model::RefreshAllianceHelp};
}

void MapCastleViewState_Model::OnRefresh(MapCastleContent* owner, uint64_t mask) {
  MapCastleContentResProxy& proxy = *owner->ResProxy;
  MapCastle* castle = owner->OBJ;
  // A full refresh is the one OnEnable asks for; several branches below treat it apart from a real
  // change.
  const bool full = mask == Changed::All;

  if (mask & (Changed::LevelChanged | Changed::CastleSkinChange | Changed::MapCastleGunLevelChanged | Changed::ModelInfoChanged))
    proxy.ShowOrRefreshMainModel(!proxy.IsInHomeState);
  BuildingSteps::RefreshAttackers(proxy, *castle, mask);
  // Also runs on a full refresh, so a castle that comes into view during a battle is placed for
  // it.
  if (mask & Changed::MapBattleObjBattleStateChanged) proxy.MakeRoomForBattle();
  if (mask & Changed::BattleStateChanged) {
    proxy.ShowOrHide3DUI(BattleSkill, castle->IsInFightingState());
    if (castle->IsInFightingState()) {
      StrategyCenter::Fight(castle, 0);
    } else {
      // SetObjId reports its changes through this mask. They go into a throwaway, so the refresh
      // under way does not take them up.
      uint64_t unheard = 0;
      castle->SetObjId(0, unheard);
      // On a full refresh no fight has just ended, so there is none to leave.
      if (!full) StrategyCenter::LeaveFight(castle);
    }
  }
  // From afar nothing burns: the effects come back with the model.
  if (mask & Changed::StateChanged && !proxy.IsInHomeState && !MapModMain::Inst().IsSeenFromAfar()) proxy.RefreshStateEffect();
  if (mask & Changed::PositionChanged) proxy.fightLogic.OnUpdate();
  proxy.UIProxy->OnRefresh(mask);

  // A full refresh skips this, as OnLodChanged below calls SetTheHeadUI anyway. True makes the
  // player's own head icon be hidden before it is shown anew.
  if (!full && mask & Changed::AllianceLeaderChange) SetTheHeadUI(ViewDist(), true);
  // SetTheHeadUI touches the two iron blood signs only on that kind of map, so on any other they
  // must be hidden here.
  if (mask & Changed::MapConfIdChanged)
    castle->MapType() == MapCastle::kIronBloodMap ? SetTheHeadUI(ViewDist(), true) : SetIronBloodUI(owner, false);
  if (full) {
    OnLodChanged(owner, MapLod());
    OnViewLodChanged(owner, MapModMain::Inst().ViewLod);
  } else if (mask &
             (Changed::AllianceChanged | Changed::RelationChanged | Changed::AllianceLeaderChange | Changed::PlayerServerChanged)) {
    if (MapModMain::Inst().IsSeenFromAfar()) SetTheHeadUI(ViewDist(), false);  // from afar only some have an icon
    // Does nothing for a castle without an icon, so it needs no test of distance.
    proxy.RefreshLodIconInfo();
  }
}

void MapCastleViewState_Model::OnLodChanged(MapCastleContent* owner, int32_t lod) {
  owner->ResProxy->UIProxy->OnLodChanged(lod);
  SetTheHeadUI(ViewDist(), false);
}

void MapCastleViewState_Model::OnViewLodChanged(MapCastleContent*, int32_t viewLod) {
  // Other view levels change nothing here.
  if (viewLod == 2 || viewLod == 3 || viewLod == 6 || viewLod == 7) SetTheHeadUI(ViewDist(), false);
}

// Two distances make three bands. If level 2 lay at 100 and level 3 at 200, a castle at 80 would
// show model and name, at 150 icon and name, and at 250 only the icon, and that just for the
// player, his alliance or in a blood battle.
void MapCastleViewState_Model::SetTheHeadUI(float viewDist, bool isRelease) {
  if (!cacheContent) return;
  MapCastleContentResProxy& proxy = *cacheContent->ResProxy;
  const MapCastle& castle = *cacheContent->OBJ;
  const bool near = viewDist <= BigSceneUtils::GetViewLodDist(2), named = viewDist <= BigSceneUtils::GetViewLodDist(3);

  if (near) proxy.HideHeadIcon();
  if (castle.BountyAllianceHelpId > 0) proxy.ShowOrHide3DUI(BountyBubble, named);
  proxy.ShowOrHide3DUI(BuildingName, named);
  proxy.ShowOrHide3DUI(CastleOfficer, named);
  if (castle.MapType() == MapCastle::kIronBloodMap) SetIronBloodUI(cacheContent, named);
  if (near) {
    proxy.ShowMainModel();
    // True brings back the state effects, which had ended with the icon's arrival.
    return proxy.ShowOrHideLodIcon(false, true);
  }

  if (castle.IsMy()) proxy.ShowHeadIcon(LODCastle, isRelease);
  // A jump of the camera may skip the distances between, so a stranger's model goes here too.
  proxy.HideMainModel();
  // Needed for a stranger beyond level 3: the call below then hides the icon and would leave
  // running effects alone.
  proxy.HideStateEffect();
  proxy.ShowOrHideLodIcon(named || castle.IsMy() || castle.IsMyAlliance() || GameState::SceneState() == ESceneState::BloodBattle,
                          false);
}

void MapCastleViewState_Model::SetIronBloodUI(MapCastleContent* content, bool show) {
  content->ResProxy->ShowOrHide3DUI(IronBloodBuff, show);
  content->ResProxy->ShowOrHide3DUI(IronBloodStateTime, show);
}

void MapCastleViewState_Model::OnCollapsibleStateChanged(MapCastleContent* owner, Collapsiable::eCollapsibleState state) {
  // Other states of the root are passing ones and change nothing here. Expanding already counts as
  // home.
  if (state != Collapsed && state != Expanding && state != Expanded) return;
  owner->ResProxy->IsInHomeState = state != Collapsed;
  // Follows the flag, since an open home must not be sunk.
  owner->ResProxy->MakeRoomForBattle();
  if (owner->ResProxy->IsInHomeState) return owner->ResProxy->HideEffectForEnterHome();
  // Its height tells nothing: it sinks for battles.
  const host::Vec3 shown = owner->MainGO()->transform()->Position(), place = owner->OBJ->Position();
  if (shown.x != place.x || shown.z != place.z) {
    // The castle was moved while its home was open. The old place is handed over before
    // SyncPositoin puts the model at the new one.
    MapMainFix::OnMapCityMoveBegin(owner->OBJ, shown);
    owner->ResProxy->SyncPositoin(place);
  }
  // The opening home has shown the model.
  MapModMain::Inst().IsSeenFromAfar() ? owner->ResProxy->HideMainModel() : owner->ResProxy->RefreshStateEffect();
}

void MapCastleViewState_Model::SetOBJSelected(MapCastle* castle, bool selected) {
  castle->IsSelecting = selected;
  // Whoever was marked is freed, also after the fight.
  const int64_t foeId = std::exchange(markedFoe_, selected ? castle->BattleTargetObjectId() : 0);
  // Selected while fighting 7, the castle stores 7. On release the exchange returns 7 and stores
  // 0, so 7 is found and freed even if the fight is long over.
  MapObjBase* foe = MapObjMgrMod::Inst().GetMapObj(selected ? markedFoe_ : foeId);
  if (!foe) return;
  foe->IsSelecting = selected;
  foe->RefreshDataDirectly(Changed::SelectedChanged);
}

void MapCastleViewState_Model::OnSelect(MapCastleContent* owner, bool isSelect, bool) {
  MapCastleContentResProxy& proxy = *owner->ResProxy;
  MapCastle* castle = owner->OBJ;
  SetOBJSelected(castle, isSelect);
  // Below the root of the player's own lies his town, too.
  const Collapsiable::CollapsibleModel* model = castle->IsMy() ? proxy.MainModel() : nullptr;
  isSelect ? proxy.ShowMatColorTweening(model ? model->TryGetGameObject() : nullptr) : proxy.HideMatColorTweening();
  if (!isSelect) return proxy.Hide3DUI({SelectMapBuild, BountyMirrorPVPTips});  // it may have become a bounty's meanwhile
  // A bounty that belongs to someone else gets a tip naming its owner instead of the usual menu.
  if (!castle->IsBountyObj || castle->BountyIsMy()) return void(proxy.Show3DUI(SelectMapBuild));
  if (auto tips = std::dynamic_pointer_cast<UI3DHeadMirrorTips>(proxy.Show3DUI(BountyMirrorPVPTips)))
    tips->SetDialogTextContent(Lang::Get("Mercenary_Dig2_pvp_NotOwnerTips", castle->BountyOwnerPlayerName()));
  else VlkGame::D::Error("Show EHeadUIType.BountyMirrorPVPTips Error!");
}

void MapCastleViewState_Model::OnClick(MapCastleContent* owner, int64_t) {
  if (MapLod() < 3) UI3DInteractionMod::Inst().Show(owner->OBJ, false);
}

}  // namespace SlgGame
