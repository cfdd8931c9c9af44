#pragma once
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/display/parts/BattleReactions.h"
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/display/parts/ModelEffects.h"
#include "worldmap/objects/display/proxies/CommonContentResProxyWithLod.h"
#include "worldmap/objects/kinds/building/BuildingSteps.h"
#include "worldmap/objects/kinds/mine/MapResMine.h"

namespace SlgGame {

// A mine has no entity of its own.
struct MapResMineContentFightLogic {
  void OnCreate() {}
  void OnRelease() {}
};

class MapResMineContentResProxy : public BattleResProxy<CommonContentResProxyWithLodAndEffect, MapResMine> {
 public:
  using BattleResProxy::BattleResProxy;
  MapResMineContentFightLogic fightLogic;

  void OnRelease() override;
  void ShowModel() override;
  void HideModel() override;
  void OnModelLoaded(int32_t handle) override;
  void OnLodChanged(int32_t lod);
  void ShowOrHideLod3Icon() { BuildingSteps::FollowLod3Switch(*_owner); }
  IMapBattleMarch* GetBattleBuild() override { return Obj(); }

  // Those of the model's row.
  void LoadMineResEffect() { modelEffects_.Load(Obj() ? Obj()->ModelMapCfg() : nullptr); }
  void OnInstanceEffect(const std::string& name, host::GameObject* instance) { modelEffects_.OnInstanceEffect(name, instance); }
  host::Vec3 GetEffectScale(const std::string& name) const { return modelEffects_.GetEffectScale(name); }
  void ShowModelEffect(bool show) { modelEffects_.Show(show); }
  void ReleaseEffect() { modelEffects_.Release(); }

  // One more, on the child "effect"; without a name all such end.
  void RefreshEffect(const std::string& name);
  void RefreshCollectingEffect() {}
  void ShowBeAttackedEffect(bool show);

 protected:
  bool BountyIsMine() const override { return Obj()->BountyIsMy(); }

 private:
  Ref<host::GameObject> _effectBone;
  ModelEffects modelEffects_{this};
  EffectSlot _beAttackedEffect;
};

using MapResMineViewFSM = ObjectViewFSM<MapResMineContent, MapResMine>;

class MapResMineContent : public CommonObjectContent<MapResMine> {
 public:
  MapResMineContent();
  MapResMineContentResProxy* ResProxy;
  MapResMineViewFSM* ViewFSM;

  host::Color RelationColor() const override;
};

class MapResMineViewState_Model : public BattleViewState<MapResMineContent, MapResMine> {
 public:
  void OnEnable(MapResMineContent* owner) override;
  void OnDisable(MapResMineContent* owner) override;
  void OnRefresh(MapResMineContent* owner, uint64_t mask) override;
  void OnSelect(MapResMineContent* owner, bool isSelect, bool isShowControlMenu) override;
  void OnClick(MapResMineContent* owner, int64_t) override { select_.Show(*owner->ResProxy); }
  void OnLodChanged(MapResMineContent* owner, int32_t lod) override { owner->ResProxy->OnLodChanged(lod); }
  void OnViewLodChanged(MapResMineContent* owner, int32_t viewLod) override;
  void OnHomeStateChange(MapResMineContent* owner, EHomeState state) override { BuildingSteps::FollowHomeState(*owner, state); }
  void OnLOD3UIToggle(MapResMineContent* owner) override { owner->ResProxy->ShowOrHideLod3Icon(); }

 private:
  SelectWidget select_{EHeadUIType::SelectMine};
};

}  // namespace SlgGame
