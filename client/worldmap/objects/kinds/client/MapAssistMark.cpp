/*
 * Keeps one map object for each bookmark and alliance mark that MapAssistData reports, and draws
 * it. Events reach the manager, which creates a missing object through Ensure, or moves a known
 * one, raises its version and notifies its view. The view's Model state then has the resource
 * proxy show the ground effect and the head widget. The version is the link between the two: the
 * proxy stores the one it last applied and sets the model up again only when the mark's differs.
 */
#include "worldmap/objects/kinds/client/MapAssistMark.h"

#include "config/tables/TableMap_Mark.h"
#include "engine/core/D.h"
#include "facade/MapAssist.h"
#include "facade/Wiring.h"
#include "facade/World.h"
#include "host/objects/GameObject.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/marks/MapAssistData.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/view/visuals/SimpleGameObjParam.h"

namespace SlgGame {

using VlkGame::D;
using enum eMapMarkType;

MAP_LAYER(MapAssistMark, ClientObjectLayerHandler<MapAssistMark, MapAssistMarkContent>);

// Works before there is a node or a picture, when only the stored position changes. The root keeps
// its own height: at y 7, a call with (3, 5, 9) puts it at (3, 7, 9), while the node gets the 5.
void MapAssistMark::SetPosition(float x, float y, float z) {
  _position = {x, y, z};
  if (host::GameObject* root = baseContent ? static_cast<MapAssistMarkContent*>(baseContent)->MainGO() : nullptr)
    root->transform()->Position({x, root->transform()->Position().y, z});
  if (node) Velkin::BigSceneFx::NodeHelper::SetPosition(node, x, y, z, false);
}

void MapAssistMarkContentResProxy::ShowModel() {
  const auto* mark = static_cast<MapAssistMark*>(_baseData);
  if (!mark || mark->MapMarkType != AlncMark) return;
  const MapMarkInfo* info = MapAssistData::Inst().GetMarkInfoByMarkID(mark->id, AlncMark);
  if (!info) return D::Error("[MapAssistMarkContentResProxy] ShowModel id:{0} type:{1} get info invalid ! ", mark->id, "AlncMark");
  const auto* row = info->Config();
  // A mark whose row has lost its effect may still have the model from before, so that is hidden.
  if (!row || std::string_view(row->Effect).empty()) return HideModel();

  // One from the cache may be that of an earlier mark with this id, whose versions counted from 1 too.
  const bool fresh = VF::IsInvalid(_modelHandle);
  // The key includes ObjType, which differs between the two sorts of mark, so a bookmark and an
  // alliance mark with equal ids don't share a model.
  if (fresh)
    _modelHandle = VF::CreateCommonlyGameObject(_mainModelGameObjectType, VF::GetKeyForMapObj(int(mark->ObjType()), mark->id, 0));
  if (fresh || VF::GetVersion(_modelHandle) != mark->version) {
    Velkin::BigSceneFx::View::SimpleGameObjParam param;
    param.Layer(_goLayer);
    param.LocalPosition({0, 0.05f, 0});
    param.SetScale(15);
    VF::SetParam(_modelHandle, param);
    VF::SetVersion(_modelHandle, mark->version);
    // A fresh handle must be attached and loaded whatever SetResName answers, as nothing has put
    // it under this root yet. Otherwise an unchanged name saves the reload.
    if (VF::SetResName(_modelHandle, std::string(row->Effect)) || fresh) {
      VF::AttachTo(_modelHandle, _mainGo);
      VF::Load(_modelHandle, nullptr);
    }
  }
  VF::SetVisible(_modelHandle, true);
}

// Also while it loads: the next mark would take it for its own.
void MapAssistMarkContentResProxy::DestroyModel() {
  // Bookmarks get here without a model, since ShowModel makes none for them.
  if (VF::IsValid(_modelHandle)) {
    VF::Detach(_modelHandle);
    VF::DestroyGameObject(_modelHandle, true, false);
  }
}

// Both sorts share one range of levels, which starts at 2 for the alliance's sake. Bookmarks are
// taken out of that level here.
void MapAssistMarkViewFSM::SetViewStateByMapLod(int32_t mapLod) {
  if (mapLod == 2 && Owner->OBJ->MapMarkType != AlncMark) EnterState(EObjectViewStateType::Null);
  else ObjectViewFSM::SetViewStateByMapLod(mapLod);
}

MapAssistMarkContent::MapAssistMarkContent() {
  // One state object serves all marks, so it may hold nothing about a single one; the owner comes
  // with each call.
  static const auto model = std::make_shared<MapAssistMarkViewState_Model>();
  ResProxy = MakeResProxy<MapAssistMarkContentResProxy>(this);
  ViewFSM = MakeFSM<MapAssistMarkViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, model);
}

// Also runs on every refresh, so both calls must bear repeating.
void MapAssistMarkViewState_Model::OnEnable(MapAssistMarkContent* owner) {
  owner->ResProxy->ShowModel();
  owner->ResProxy->Show3DUI(EHeadUIType::MapAssistMark);
}

// The model is only hidden, so the next OnEnable finds it with its version and needn't load it
// again.
void MapAssistMarkViewState_Model::OnDisable(MapAssistMarkContent* owner) {
  owner->ResProxy->HideModel();
  owner->ResProxy->Hide3DUI({EHeadUIType::MapAssistMark});
}

// Connects and disconnects by the same list, so an event added here is released on Dispose too.
void MapAssistMarkMgr::Wire(bool on) {
  using Self = MapAssistMarkMgr;
  using Events = Facade::MapAssist;
  const Wiring wire{on};
  wire(Events::OnAllBookMarkInit, {this, &Self::OnAllBookMarkInit});
  wire(Events::OnBookMarkChanged, {this, &Self::OnBookMarkChanged});
  wire(Events::OnBookMarkDelete, {this, &Self::OnBookMarkDelete});
  wire(Events::OnBookMarkDeleteAll, {this, &Self::OnBookMarkDeleteAll});
  wire(Events::OnAllAlncMarkInit, {this, &Self::OnAllAlncMarkInit});
  wire(Events::OnAlncMarkChanged, {this, &Self::OnAlncMarkChanged});
  wire(Events::OnAlncMarkDelete, {this, &Self::OnAlncMarkDelete});
  wire(Events::OnAlncMarkDeleteAll, {this, &Self::OnAlncMarkDeleteAll});
  wire(Facade::CrossServer::OnCrossServerOrSceneStateChg, {this, &Self::OnCrossServerFinish});
}

// An alliance marks places on all servers.
MapAssistMark* MapAssistMarkMgr::Ensure(int64_t id, const MapMarkInfo& info, bool& isNew) {
  MapAssistMark* mark = GetOrCreateMapObj(id, isNew);
  // The type must be set before anything asks for ObjType, and the position before the node is
  // made from it. The map's y is the world's z.
  if (isNew) {
    mark->version = 1;
    mark->MapMarkType = info.MapMarkType;
    mark->SetPosition(info.Pos.x, MapUtils::TerrainFlat, info.Pos.y);
    CreateNode(mark);
  }
  const auto& player = PlayerBaseDataMain::Inst();
  // A mark without a map id fits any map of its server. If the player is on server 12, a mark of
  // 12 with no map id shows and one of 13 is hidden. Bookmarks aren't filtered.
  const bool here = info.ServerId == player.CurrentServerID() && (info.MapConfId.empty() || info.MapConfId == player.MapConfID);
  if (info.MapMarkType == AlncMark) mark->ForceInVisible(!here);
  return mark;
}

// Marks that exist already keep their position and version; for them this only works out anew
// whether they are visible.
void MapAssistMarkMgr::OnAllMarkInit(eMapMarkType markType) {
  bool isNew;
  if (markType == BookMark)
    for (const auto& [id, info] : MapAssistData::Inst().BookMarkDic()) Ensure(id, *info, isNew);
  else
    for (const MapMarkInfo* info : MapAssistData::Inst().AlncMarkInfos()) Ensure(info->OnlyId, *info, isNew);
}

void MapAssistMarkMgr::OnMarkChanged(int64_t id, eMapMarkType markType) {
  const MapMarkInfo* info = MapAssistData::Inst().GetMarkInfoByMarkID(id, markType);
  if (!info) return D::Error("[MapAssistMarkMgr.OnMarkChanged] create mark obj get info error id : {0}", id);
  bool isNew;
  MapAssistMark* mark = Ensure(id, *info, isNew);
  // Ensure has just given a new mark all its data, so there's nothing to refresh.
  if (isNew) return;
  mark->SetPosition(info->Pos.x, MapUtils::TerrainFlat, info->Pos.y);
  // Must precede the notice: with the old version ShowModel would take the model for up to date.
  ++mark->version;
  mark->EventHandler().Notify_DataRefreshed(DataRefreshedBitFlag::All);
}

// Finds the objects through the data, so the event has to come while the bookmarks are still
// listed there.
void MapAssistMarkMgr::OnBookMarkDeleteAll() {
  for (const auto& [id, info] : MapAssistData::Inst().BookMarkDic()) Remove(id);
}

void MapAssistMarkMgr::OnAlncMarkDeleteAll() {
  for (const MapMarkInfo* info : MapAssistData::Inst().AlncMarkInfos()) Remove(info->OnlyId);
}

}  // namespace SlgGame
