/*
 * Joins a city's data to its picture and to the player's actions. The content holds the proxy that
 * draws and the state machine that receives view events, and the state turns those events into
 * calls on the proxy.
 */
#pragma once
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/cities/view/MapCityContentResProxy.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/kinds/building/BuildingSteps.h"

namespace SlgGame {

using MapCityViewFSM = ObjectViewFSM<MapCityContent, MapCity>;

// A city in view. Nothing may be placed in its square, which it shows while the player places something or has selected it.
class MapCityContent : public MapStrongholdReqServerContent<MapCity> {
 public:
  MapCityContent();

  MapCityContentResProxy* ResProxy;
  MapCityViewFSM* ViewFSM;

  using Content::IsCollideWith;
  // This override would hide the base overloads but for the using declaration above; it calls the
  // five-argument one with the city's own square.
  bool IsCollideWith(const host::Vec3& targetCenter, int targetWidth, int targetHeight) const override;
  host::Color RelationColor() const override;
  void HideContent() override;
  void RemoveContent() override;
  void OnSelect(bool isSelect, bool isShowControlMenu) override;
  void OnOperationStateChanged() override;
  void ShowColliderRing() override;
  void RefreshArea();

 private:
  // Gives the full side of the square, for collision and drawing alike, so what is blocked matches
  // what is asked to be shown. OBJ must be set.
  int32_t AreaSide() const { return OBJ->IsCenterCity() ? OBJ->RoyalCityEffectRadius() : OBJ->CityEffectRadius(); }

  // Read by RefreshArea, so it has to be set before that call.
  bool selected_ = false;
};

// Its only state, at every map level; the view level decides what shows.
class MapCityViewState_Model : public ObjectViewState<MapCityContent, MapCity> {
 public:
  void OnEnable(MapCityContent* owner) override;
  void OnDisable(MapCityContent* owner) override;
  void OnRelease(MapCityContent* owner) override;
  void OnClick(MapCityContent* owner, int64_t) override { selectUIBase.Show(*owner->ResProxy); }
  void OnLodChanged(MapCityContent* owner, int32_t lod) override;
  void OnViewLodChanged(MapCityContent* owner, int32_t viewLod) override;
  void OnSCDoAction(MapCityContent* owner, uint64_t mask) override;
  void OnRefresh(MapCityContent* owner, uint64_t mask) override;
  void OnRefresh3DUI(MapCityContent* owner, uint64_t mask) override { owner->ResProxy->UIProxy->OnRefresh(mask); }
  void OnSelect(MapCityContent* owner, bool isSelect, bool) override { selectUIBase.OnSelect(*owner->ResProxy, isSelect); }

  // The last level included: 5 still shows the model, 6 does not.
  static constexpr int32_t kLastViewLodWithModel = 5;

 private:
  SelectWidget selectUIBase{EHeadUIType::SelectCityModel};
};

}  // namespace SlgGame
