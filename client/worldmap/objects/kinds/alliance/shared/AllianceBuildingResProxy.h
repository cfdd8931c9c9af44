#pragma once
// What flags, fortresses and fields put into the scene. `Base` is one of the two proxies with effects.
#include "worldmap/objects/cities/banner/AllianceFlagModelProcessor.h"
#include "worldmap/objects/display/parts/BattleReactions.h"
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/display/proxies/CommonContentResProxyWithLod.h"
#include "worldmap/objects/kinds/alliance/shared/ConstructionModel.h"

namespace SlgGame {

// These buildings have no entity of their own: their view states do the fighting.
template <class MAPOBJ>
struct AllianceBuildingFightLogic {
  const CommonContentResProxy* proxy;

  MAPOBJ* OBJ() const { return static_cast<MAPOBJ*>(proxy->BaseData()); }
  void OnCreate() {}
  void OnRelease() {}
};

// The banner on the model's child "flag", the scaffold, and the blast of a battle.
template <class Base, class MAPOBJ>
class AllianceBuildingResProxy : public BattleResProxy<Base, MAPOBJ>, public ConstructionModel {
 public:
  AllianceBuildingFightLogic<MAPOBJ> fightLogic{this};

  void OnRelease() override;
  void HideModel() override;
  void DestroyModel() override;
  void OnModelLoaded(int32_t handle) override;
  void OnLodChanged(int32_t lod) override;

  virtual void SetAllianceInfo();  // the banner, and its colour on the model
  virtual void SetAllianceFlag();
  void UpdateBuildingAnimation(int32_t lod = -1);
  void ShowBeAttackedEffect(bool show);
  virtual float GetEffectScale() const { return 1; }

  // A type that the kind doesn't have is ignored.
  virtual void ShowOrRefreshUI(EHeadUIType type) = 0;
  void HideUI(EHeadUIType type) { this->UIProxy->HideHeadUI(type); }
  virtual void HideUI() = 0;

 protected:
  AllianceBuildingResProxy(CommonContent* content, uint32_t constructionKey)
      : BattleResProxy<Base, MAPOBJ>(content), ConstructionModel(content, constructionKey) {}
  virtual void OnModelShown() {}  // before the banner is set

 private:
  AllianceFlagModelProcessor _allianceFlagModelProcessor;
  EffectSlot _beAttackedEffect;
};

// Adds fire, and two ways to mark the building's land: a plate on the ground, and a line around it.
template <class Base, class MAPOBJ>
class TerritoryResProxy : public AllianceBuildingResProxy<Base, MAPOBJ> {
 public:
  explicit TerritoryResProxy(CommonContent* content) : AllianceBuildingResProxy<Base, MAPOBJ>(content, 1) {}

  void OnRelease() override;
  void HideModel() override;
  void DestroyModel() override;
  void OnLodChanged(int32_t lod) override;
  IMapBattleMarch* GetBattleBuild() override { return this->Obj(); }
  void SetAllianceInfo() override;

  void ShowFire(bool show);
  void RefreshFire() { ShowFire(Burns()); }

  void ShowFlagEffectRing(int32_t radius, bool selectedOne);  // nothing while it shows
  void HideFlagEffectRing();

  // Whoever loads the line's effect names it here, with OnEffectLoaded as the callback.
  std::string _AlncAreaEffectName;
  Ref<host::GameObject> _AlncAreaEffectGo;
  bool IsShowBuildingLine = false;
  void OnEffectLoaded(int32_t handle);
  void RefreshLineEffect() {}
  void PlayHit() {}

 protected:
  // No fire burns where no model is drawn.
  void FireInSight(bool inSight) {
    fireInSight_ = inSight;
    RefreshFire();
  }

 private:
  bool Burns() const;
  void PaintFlagEffectRing();
  host::Vec3 CellCenter() const;

  Ref<host::GameObject> _flagEffectRing;
  EffectSlot _fireEffect;
  bool fireInSight_ = false;
};

}  // namespace SlgGame
