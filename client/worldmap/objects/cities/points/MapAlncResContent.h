/*
 * Declares the proxy, content and view state that display an alliance resource point. The content
 * creates its proxy, its state machine and one Model state. That state reacts to clicks, selection
 * and level changes by calling the proxy, which handles the model, the icon and the head UI.
 */
#pragma once
#include "worldmap/objects/cities/points/MapAlncRes.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/display/proxies/CommonContentResProxyWithLod.h"
#include "worldmap/objects/kinds/building/BuildingSteps.h"

namespace SlgGame {

class MapAlncResContentResProxy : public CommonContentResProxyWithLodAndEffect {
 public:
  using CommonContentResProxyWithLodAndEffect::CommonContentResProxyWithLodAndEffect;
  // Null until a load succeeds and again after OnRelease.
  Ref<host::GameObject> Model;
  std::shared_ptr<GameSceneUIBase> _collectingUI;  // whoever shows one: it goes when the point has no holder

  void OnRelease() override;
  void HideModel() override;
  void OnModelLoaded(int32_t handle) override;

  void RefreshModelInfoWithLod();
  void RefreshCollectingEffect();
  void ShowOrRefreshUI(EHeadUIType headUIType);  // only the alliance's name
  // Without an argument it hides the alliance's name, the same type that ShowOrRefreshUI lets
  // through.
  void HideUI(EHeadUIType headUIType = EHeadUIType::AllianceName) { UIProxy->HideHeadUI(headUIType); }
  using CommonContentResProxy::ShowOrHide3DUI;
  // Does nothing. Declaring this overload would hide the inherited ones of the same name, so the
  // using line above keeps the version with a type and a flag callable.
  void ShowOrHide3DUI() {}
};

class MapAlncResContent;
using MapAlncResViewFSM = ObjectViewFSM<MapAlncResContent, MapAlncRes>;

class MapAlncResContent : public CommonObjectContent<MapAlncRes> {
 public:
  MapAlncResContent();
  MapAlncResContentResProxy* ResProxy;
  MapAlncResViewFSM* ViewFSM;

  host::Color RelationColor() const override;
  void RemoveContent() override;
  // The event's content isn't read; it just triggers a refresh of the 3D UI.
  void OnExploreGiftChange(IObjEventData&) { OnRefresh3DUI(0); }
};

class MapAlncResViewState_Model : public ObjectViewState<MapAlncResContent, MapAlncRes> {
 public:
  void OnEnable(MapAlncResContent* owner) override;
  void OnDisable(MapAlncResContent* owner) override;
  // A data refresh leaves the model and the icon alone, since those depend on the level and not on
  // the holder.
  void OnRefresh(MapAlncResContent* owner, uint64_t) override { owner->ResProxy->RefreshCollectingEffect(); }
  void OnLOD3UIToggle(MapAlncResContent* owner) override { owner->ResProxy->RefreshModelInfoWithLod(); }
  void OnViewLodChanged(MapAlncResContent* owner, int32_t viewLod) override;
  void OnClick(MapAlncResContent* owner, int64_t childObjId) override;
  void OnSelect(MapAlncResContent* owner, bool isSelect, bool isShowControlMenu) override;
  void OnHomeStateChange(MapAlncResContent* owner, EHomeState state) override { BuildingSteps::FollowHomeState(*owner, state); }

 private:
  // The constructor of MapAlncResContent makes a new state for each content, so this widget isn't
  // shared between points.
  SelectWidget selectUIBase{EHeadUIType::SelectAllianceRes};
};

}  // namespace SlgGame
