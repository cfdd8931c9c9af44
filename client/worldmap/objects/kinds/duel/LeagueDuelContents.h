#pragma once
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/display/parts/ModelEffects.h"
#include "worldmap/objects/display/proxies/CommonContentResProxyWithLod.h"
#include "worldmap/objects/kinds/building/BuildingContent.h"
#include "worldmap/objects/kinds/duel/LeagueDuelObjects.h"

namespace SlgGame {

// Neither kind has an entity of its own.
struct LeagueDuelFightLogic {
  void OnCreate() {}
  void OnRelease() {}
};

// A model with the effects of its row.
class LeagueDuelResProxy : public CommonContentResProxyWithLodAndEffect {
 public:
  using CommonContentResProxyWithLodAndEffect::CommonContentResProxyWithLodAndEffect;
  LeagueDuelFightLogic fightLogic;

  void OnRelease() override;
  void ShowModel() override;
  void HideModel() override;
  void OnModelLoaded(int32_t handle) override;
  void OnLodChanged(int32_t lod);
  void ShowOrHideLod3Icon() { BuildingSteps::FollowLod3Switch(*_owner); }
  IMapBattleMarch* GetBattleBuild() override { return Build(); }

  void LoadMineResEffect() { modelEffects_.Load(Build() ? Build()->ModelMapCfg() : nullptr); }
  void OnInstanceEffect(const std::string& name, host::GameObject* instance) { modelEffects_.OnInstanceEffect(name, instance); }
  host::Vec3 GetEffectScale(const std::string& name) const { return modelEffects_.GetEffectScale(name); }
  void ShowModelEffect(bool show) { modelEffects_.Show(show); }
  void ReleaseEffect() { modelEffects_.Release(); }
  // Shows the protection where the object's state asks for it.
  virtual void RefreshProtect() {}

 private:
  using Base = CommonContentResProxyWithLodAndEffect;
  MapBuildBattle* Build() const { return static_cast<MapBuildBattle*>(_baseData); }

  ModelEffects modelEffects_{this};
};

class LeagueDuelBuildContentResProxy : public LeagueDuelResProxy {
 public:
  using LeagueDuelResProxy::LeagueDuelResProxy;

  void OnRelease() override;
  void OnBattleLayerViewLodChange(bool enterNear) override;
  void RefreshProtect() override { ShowProtect(Basics() && Basics()->State() == EBuildState::Protect); }
  void ShowProtect(bool show);

 private:
  const LeagueDuelBuildBasicesComponent* Basics() const;

  EffectSlot _protectEffect;
};

template <class MAPOBJ, class Proxy>
class LeagueDuelViewState : public BuildingModelState<MAPOBJ, Proxy> {
 public:
  using Content = BuildingContent<MAPOBJ, Proxy>;
  LeagueDuelViewState(EHeadUIType name, EHeadUIType select, std::optional<EHeadUIType> pop = {})
      : name_(name), pop_(pop), select_(select) {}

  void OnEnable(Content* owner) override;
  void OnDisable(Content* owner) override;
  void OnRefresh(Content* owner, uint64_t mask) override;
  void OnSelect(Content* owner, bool isSelect, bool isShowControlMenu) override;
  void OnClick(Content* owner, int64_t) override { select_.Show(*owner->ResProxy); }

 private:
  const EHeadUIType name_;
  const std::optional<EHeadUIType> pop_;
  SelectWidget select_;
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
