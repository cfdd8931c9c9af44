/*
 * Draws arsenals and drops of the league duel and shows a shield effect over a protected arsenal.
 * One view state template serves both kinds: it refreshes attackers, protection, transparency and
 * widgets, and calls a virtual RefreshProtect, which does nothing for a drop. The arsenal's proxy
 * starts and stops its shield from model loads, zoom changes, state changes and disabling, so each
 * of these paths has to end in the right shield.
 */
#include "worldmap/objects/kinds/duel/LeagueDuelContents.h"

#include "army/StrategyCenter.h"
#include "config/tables/TableArsenal_Building.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"

namespace SlgGame {

using Changed = DataRefreshedBitFlag;

MAP_KIND(LeagueDuelBuild, LeagueDuelBuild, MapObjectLayerHandler<LeagueDuelBuild, LeagueDuelBuildContent>);
MAP_KIND(LeagueDuelDrop, LeagueDuelDrop, MapObjectLayerHandler<LeagueDuelDrop, LeagueDuelDropContent>);

// A model may finish loading after the view has moved on. Out of sight it is hidden at once; in
// sight it gets its effects only if the owner still shows and the handle is that of the latest
// request, so a late load of an earlier model is ignored.
void LeagueDuelResProxy::OnModelLoaded(int32_t handle) {
  if (!ModelInSight()) {
    HideModelBeforeShowLodUI();
  } else if (_owner->IsShowing() && handle == _modelHandle) {
    RefreshProtect();
    LoadMineResEffect();
  }
}

// Null while no object is bound; callers test it before they read the state or the row.
const LeagueDuelBuildBasicesComponent* LeagueDuelBuildContentResProxy::Basics() const {
  return _baseData ? static_cast<LeagueDuelBuild*>(_baseData)->BasicesComponent() : nullptr;
}

void LeagueDuelBuildContentResProxy::OnRelease() {
  // Stops the shield while the model it is attached to still exists, then lets the base release
  // that model.
  ShowProtect(false);
  LeagueDuelResProxy::OnRelease();
}

void LeagueDuelBuildContentResProxy::OnBattleLayerViewLodChange(bool enterNear) {
  // The model is shown on both sides of the boundary; the shield alone depends on the direction,
  // returning near only if the state still asks for it.
  ShowModel();
  if (enterNear) RefreshProtect();
  else ShowProtect(false);
}

void LeagueDuelBuildContentResProxy::ShowProtect(bool show) {
  // The view level overrules the request: at level 3 or above even show = true stops the effect.
  // At level 2 or below it plays on the main model, with the row's protect value passed along,
  // provided that the arsenal has a row.
  if (!show || MapModMain::Inst().ViewLod > 2) _protectEffect.Stop();
  else if (Basics() && Basics()->Config())
    _protectEffect.Play(ResDef::GetProtectEffectName(), _mainGo, float(Basics()->Config()->protect), -1);
}

template <class MAPOBJ, class Proxy>
void LeagueDuelViewState<MAPOBJ, Proxy>::OnDisable(Content* owner) {
  // The base is disabled first, so the protection is judged by what the owner shows after that.
  BuildingModelState<MAPOBJ, Proxy>::OnDisable(owner);
  owner->ResProxy->RefreshProtect();
}

template <class MAPOBJ, class Proxy>
void LeagueDuelViewState<MAPOBJ, Proxy>::OnRefresh(Content* owner, uint64_t mask) {
  Proxy& proxy = *owner->ResProxy;
  // A full refresh comes with All and is left out here, as it tells of no single change; just a
  // real change of march or battle state reaches the StrategyCenter.
  if (mask != Changed::All && mask & (Changed::BuildMarchId | Changed::BattleStateChanged)) StrategyCenter::BuildUpdate(owner->OBJ);
  BuildingSteps::RefreshAttackers(proxy, *owner->OBJ, mask);
  if (mask & Changed::LeagueDuelBuildStateChange) proxy.RefreshProtect();
  BuildingSteps::RefreshTransparency(proxy, *owner->OBJ, mask);
  proxy.UIProxy->OnRefresh(mask);
}

// The template's bodies are in this file, so each pair of kind and proxy has to be instantiated
// here; a new pair without its line compiles but does not link.
template class LeagueDuelViewState<LeagueDuelBuild, LeagueDuelBuildContentResProxy>;
template class LeagueDuelViewState<LeagueDuelDrop, LeagueDuelResProxy>;

LeagueDuelBuildContent::LeagueDuelBuildContent()
    : BuildingContent(std::make_shared<LeagueDuelBuildViewState_Model>(
          EHeadUIType::LeagueDuelName, EHeadUIType::LeagueDuelBuildSelect, EHeadUIType::LeagueDuelPop)) {}

LeagueDuelDropContent::LeagueDuelDropContent()
    : BuildingContent(
          std::make_shared<LeagueDuelDropViewState_Model>(EHeadUIType::LeagueDuelDropName, EHeadUIType::LeagueDuelDropSelect)) {}

}  // namespace SlgGame
