#pragma once
// A place that belongs to a task, under the task's id. It can be watched and tapped, and shows nothing.
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/display/layers/ClientObjectMgrBase.h"
#include "worldmap/objects/kinds/client/PlacedClientObj.h"
#include "worldmap/objects/model/ContentFlags.h"

namespace SlgGame {

class MapSpace : public PlacedClientObj<ClientObjBase> {
 public:
  static constexpr KindInfo Kind{
      .type = eMapObjType::MapSpace, .contentFlag = ContentFlags::FocusLod, .states = KindInfo::ModelAt(2, 3)};

  eMapObjType ObjType() const override { return Kind.type; }
};

class MapSpaceContent;
using MapSpaceContentResProxy = CommonContentResProxy;
using MapSpaceViewFSM = ObjectViewFSM<MapSpaceContent, MapSpace>;
using MapSpaceViewState_Model = ObjectViewState<MapSpaceContent, MapSpace>;

class MapSpaceContent : public CommonObjectContent<MapSpace> {
 public:
  MapSpaceContent();
  MapSpaceContentResProxy* ResProxy;
  MapSpaceViewFSM* ViewFSM;
};

// MapMainFix::MapSpaceMgr_OnSingleTaskUpdate makes, places and removes them here, at each entry of the map and with each task.
class MapSpaceMgr : public ClientObjectMgr_Dynamic<MapSpace, MapSpaceContent> {
 public:
  static Ref<MapSpaceMgr> Inst;

  void Start() override;
  void Dispose() override;
  bool InitDataFromTable() override;
  void OnSingleTaskUpdate();
};

}  // namespace SlgGame
