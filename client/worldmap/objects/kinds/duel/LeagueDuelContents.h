/*
 * Declares how league duel buildings are displayed, on top of the generic building content. A
 * common proxy adds the protection hook, the arsenal's proxy fills it with an effect, and the drop
 * uses the common one as it is. The view state calls the hook through the proxy type it is given.
 * The aliases at the end give both kinds the same set of names for content, proxy, fight logic,
 * state and machine.
 */
#pragma once
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/kinds/building/BuildingContent.h"
#include "worldmap/objects/kinds/building/ModelEffectsResProxy.h"
#include "worldmap/objects/kinds/duel/LeagueDuelObjects.h"

namespace SlgGame {

// Neither kind has an entity of its own.
struct LeagueDuelFightLogic {
  // Empty, but needed: it offers the calls of a fight logic, so that shared code can make them on
  // these proxies as on others.
  void OnCreate() {}
  void OnRelease() {}
};

class LeagueDuelResProxy : public ModelEffectsResProxy {
 public:
  using ModelEffectsResProxy::ModelEffectsResProxy;
  // The concrete type is named here, so its empty calls cost nothing and need no virtual dispatch.
  LeagueDuelFightLogic fightLogic;

  void OnModelLoaded(int32_t handle) override;
  // Shows the protection where the object shows and its state asks for it.
  virtual void RefreshProtect() {}
};

class LeagueDuelBuildContentResProxy : public LeagueDuelResProxy {
 public:
  using LeagueDuelResProxy::LeagueDuelResProxy;

  void OnRelease() override;
  // Called when the zoom crosses the battle layer's boundary; enterNear tells the direction.
  void OnBattleLayerViewLodChange(bool enterNear) override;
  // Safe to repeat, as it works out the answer afresh each time: the owner shows, its basics exist
  // and the state is Protect. If one of these fails, ShowProtect(false) stops a running shield.
  void RefreshProtect() override { ShowProtect(_owner->IsShowing() && Basics() && Basics()->State() == EBuildState::Protect); }
  void ShowProtect(bool show);

 private:
  // Reads through the base data pointer with a static cast, so this proxy must be bound to a
  // LeagueDuelBuild and nothing else.
  const LeagueDuelBuildBasicesComponent* Basics() const;

  // Holds the running shield so that it can be stopped later; the model's release does not go
  // through it, which is why OnRelease stops it by hand.
  EffectSlot _protectEffect;
};

template <class MAPOBJ, class Proxy>
class LeagueDuelViewState : public BuildingModelState<MAPOBJ, Proxy> {
 public:
  using Content = BuildingContent<MAPOBJ, Proxy>;
  using BuildingModelState<MAPOBJ, Proxy>::BuildingModelState;

  void OnDisable(Content* owner) override;
  // The mask tells which parts changed; a part whose bits are missing keeps what it shows.
  void OnRefresh(Content* owner, uint64_t mask) override;
};

class LeagueDuelBuildContent : public BuildingContent<LeagueDuelBuild, LeagueDuelBuildContentResProxy> {
 public:
  LeagueDuelBuildContent();
};
using LeagueDuelBuildContentFightLogic = LeagueDuelFightLogic;
using LeagueDuelBuildViewState_Model = LeagueDuelViewState<LeagueDuelBuild, LeagueDuelBuildContentResProxy>;
using LeagueDuelBuildViewFSM = LeagueDuelBuildContent::FSM;

class LeagueDuelDropContent : public BuildingContent<LeagueDuelDrop, LeagueDuelResProxy> {
 public:
  LeagueDuelDropContent();
};
using LeagueDuelDropContentResProxy = LeagueDuelResProxy;
using LeagueDuelDropContentFightLogic = LeagueDuelFightLogic;
using LeagueDuelDropViewState_Model = LeagueDuelViewState<LeagueDuelDrop, LeagueDuelResProxy>;
using LeagueDuelDropViewFSM = LeagueDuelDropContent::FSM;

}  // namespace SlgGame
