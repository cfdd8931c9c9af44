/*
 * Declares a landmark's data object, its content, the proxy that holds its loaded model and the
 * one view state that drives them. The state turns enabling, refreshes and level changes into
 * ShowModel or HideModel on the proxy. OnModelLoaded then stores the object that was loaded.
 */
#pragma once
#include "worldmap/objects/cities/bases/MapStronghold.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/model/ContentFlags.h"

namespace SlgGame {

// A landmark: a plain model that shows at all map levels but the last.
class MapModel : public Placed<ClientObjBase> {
 public:
  static constexpr KindInfo Kind{.type = eMapObjType::MapModel,
                                 .contentFlag = ContentFlags::FocusLod | ContentFlags::FocusLOD3UIToggle,
                                 .clickType = MapConst::ClickType_Village,
                                 .states = KindInfo::ModelAt(1, 4)};

  MapModel();
  // False, with a log line, without a row of Model_Map.
  bool InitData(int64_t objId, int32_t modelID, std::span<const float> position, std::span<const float> rotation);

  eMapObjType ObjType() const override { return Kind.type; }
  host::Vec2 Radius() const override { return _radius; }
  const TableMain::TableModel_Map* ModelMapCfg() const { return _modelMapCfg; }

 private:
  MapObjModelInfoComponent* _modelInfoComponent;
  // Null until InitData finds the row, and null again if a later call doesn't find one.
  const TableMain::TableModel_Map* _modelMapCfg = nullptr;
  host::Vec2 _radius{0};
};

class MapModelContentResProxy : public CommonContentResProxy {
 public:
  using CommonContentResProxy::CommonContentResProxy;
  // Set by OnModelLoaded and dropped in OnRelease; hiding the model doesn't clear it here.
  Ref<host::GameObject> Model;

  void OnRelease() override {
    Model = nullptr;
    CommonContentResProxy::OnRelease();
  }
  // Hiding also frees the head UI, so nothing is left floating over a place whose model is gone.
  void HideModel() override {
    CommonContentResProxy::HideModel();
    UIProxy->Free();
  }
  void OnModelLoaded(int32_t handle) override;
};

class MapModelContent;
using MapModelViewFSM = ObjectViewFSM<MapModelContent, MapModel>;

class MapModelContent : public CommonObjectContent<MapModel> {
 public:
  MapModelContent();
  // Assigned in the constructor, like ViewFSM, so both can be used as soon as the content exists.
  MapModelContentResProxy* ResProxy;
  MapModelViewFSM* ViewFSM;

  host::Color RelationColor() const override;
};

// Holds no data of its own: visibility is worked out anew from the level on each call, so repeated
// refreshes give the same result.
class MapModelViewState_Model : public ObjectViewState<MapModelContent, MapModel> {
 public:
  void OnEnable(MapModelContent* owner) override { ShowModeByLod(owner, MapLod()); }
  void OnDisable(MapModelContent* owner) override { owner->ResProxy->HideModel(); }
  void OnRefresh(MapModelContent* owner, uint64_t) override { ShowModeByLod(owner, MapLod()); }
  void OnRefresh3DUI(MapModelContent* owner, uint64_t) override { ShowModeByLod(owner, MapLod()); }
  // Uses the level passed in, where the other handlers ask MapLod.
  void OnLodChanged(MapModelContent* owner, int32_t lod) override { ShowModeByLod(owner, lod); }
  void ShowModeByLod(MapModelContent* owner, int32_t lod) {
    // Level 4 hides the model and any other shows it, so going from 3 to 4 hides it and going back
    // shows it again.
    lod == 4 ? owner->ResProxy->HideModel() : owner->ResProxy->ShowModel();
  }
};

}  // namespace SlgGame
