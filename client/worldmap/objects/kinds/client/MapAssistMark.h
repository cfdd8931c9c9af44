/*
 * Declares the mark, its picture and the manager that feeds them. MapMarkType decides most of the
 * differences between the two sorts: the object type, the levels at which it shows and whether it
 * has a model. The content owns a resource proxy and a state machine, whose single Model state
 * turns view changes into calls on that proxy.
 */
#pragma once
// A mark of MapAssistData on the map, under the id by which that finds it. Bookmarks are a head widget from map level 3 on;
// the alliance's marks show from level 2, and may have an effect on the ground.
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/display/layers/ClientObjectMgrBase.h"
#include "worldmap/objects/kinds/client/PlacedClientObj.h"
#include "worldmap/objects/marks/MapMarkInfo.h"
#include "worldmap/objects/model/ContentFlags.h"

namespace SlgGame {

class MapAssistMark : public PlacedClientObj<ClientObjBase> {
 public:
  // The range for both sorts; MapAssistMarkViewFSM narrows it for bookmarks.
  static constexpr KindInfo Kind{
      .type = eMapObjType::MapAssistMark, .contentFlag = ContentFlags::FocusLod, .states = KindInfo::ModelAt(2, 4)};

  // Stays None until the manager's Ensure sets it, and until then the object counts as a bookmark
  // in ObjType.
  eMapMarkType MapMarkType = eMapMarkType::None;

  eMapObjType ObjType() const override { return MapMarkType == eMapMarkType::AlncMark ? eMapObjType::MapAllianceMark : Kind.type; }
  // Node and picture follow.
  void SetPosition(float x, float y, float z);
};

class MapAssistMarkContent;

class MapAssistMarkContentResProxy : public CommonContentResProxy {
 public:
  using CommonContentResProxy::CommonContentResProxy;
  void ShowModel() override;
  // Keeps the handle, so that showing it again is cheap; DestroyModel gives it up.
  void HideModel() override { VF::SetVisible(_modelHandle, false); }
  void DestroyModel() override;
};

class MapAssistMarkViewFSM : public ObjectViewFSM<MapAssistMarkContent, MapAssistMark> {
 public:
  using ObjectViewFSM::ObjectViewFSM;
  void SetViewStateByMapLod(int32_t mapLod) override;
};

class MapAssistMarkContent : public CommonObjectContent<MapAssistMark> {
 public:
  MapAssistMarkContent();
  MapAssistMarkContentResProxy* ResProxy;
  MapAssistMarkViewFSM* ViewFSM;
};

class MapAssistMarkViewState_Model : public ObjectViewState<MapAssistMarkContent, MapAssistMark> {
 public:
  void OnEnable(MapAssistMarkContent* owner) override;
  void OnDisable(MapAssistMarkContent* owner) override;
  // Showing again is enough, as ShowModel compares versions itself.
  void OnRefresh(MapAssistMarkContent* owner, uint64_t) override { OnEnable(owner); }
  void OnLodChanged(MapAssistMarkContent* owner, int32_t lod) override { owner->ResProxy->UIProxy->OnLodChanged(lod); }
  void OnLOD3UIToggle(MapAssistMarkContent* owner) override { owner->ResProxy->Show3DUI(EHeadUIType::MapAssistMark); }
};

class MapAssistMarkMgr : public ClientObjectMgr_Dynamic<MapAssistMark, MapAssistMarkContent> {
 public:
  void Start() override { Wire(true); }
  // The objects go first, then the events that Start connected.
  void Dispose() override {
    ClientObjectMgr_Dynamic::Dispose();
    Wire(false);
  }
  // No table lists the marks: they come with the events, so this only empties the map.
  bool InitDataFromTable() override {
    _dataMap.clear();
    return false;
  }

  void OnAllBookMarkInit() { OnAllMarkInit(eMapMarkType::BookMark); }
  void OnBookMarkChanged(int64_t id) { OnMarkChanged(id, eMapMarkType::BookMark); }
  void OnBookMarkDelete(int64_t id) { Remove(id); }
  void OnBookMarkDeleteAll();
  void OnAllAlncMarkInit() { OnAllMarkInit(eMapMarkType::AlncMark); }
  void OnAlncMarkChanged(int64_t id) { OnMarkChanged(id, eMapMarkType::AlncMark); }
  void OnAlncMarkDelete(int64_t id) { Remove(id); }
  void OnAlncMarkDeleteAll();
  // The arguments aren't used. Ensure reads the server and map from PlayerBaseDataMain, which must
  // be up to date by the time this is called.
  void OnCrossServerFinish(int32_t serverId, const std::string& mapId, int32_t activityId) { OnAllAlncMarkInit(); }
  void OnAllMarkInit(eMapMarkType markType);
  void OnMarkChanged(int64_t id, eMapMarkType markType);

 private:
  void Wire(bool on);
  // Sets isNew, by which OnMarkChanged tells a mark just filled from one that it has to update.
  MapAssistMark* Ensure(int64_t id, const MapMarkInfo& info, bool& isNew);
};

}  // namespace SlgGame
