/*
 * Takes the objects of a kind from their table to the screen. LoadData hooks the manager to the
 * handler of its layer and has the objects and their nodes made; the handler's actions then bring
 * culling ids back here. Each id is looked up, and its object is marked and its content shown or
 * hidden. Removal takes the node first and then the content, and Free lets go of the object last.
 */
#include "worldmap/objects/display/layers/ClientObjectMgrBase.h"

#include "engine/core/D.h"
#include "engine/core/facade/Common.h"
#include "facade/Message.h"
#include "host/base/Clock.h"
#include "messages/game/alliance.h"
#include "util/math/MathUtil.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using Velkin::BigSceneFx::NodeHelper;

namespace {
// What is no number counts as less.
float AtLeast(float least, float radius) { return radius > least ? radius : least; }
}  // namespace

void ClientObjectMgr::LoadData() {
  const std::string name = host::ShortName(typeid(*this));
  if (_ownerLayer) host::Console::Write(host::LogType::Error, name + ".LoadData _ownerLayer is not clear!");
  ClientLayerHandler* handler = Handler();
  if (!handler || !handler->OwnerLayer()) return VlkGame::D::Error("{0}.LoadData: its layer is not built", name);
  // Hooked up before the nodes are made, so that their first culling results find the manager.
  handler->OnDataEnterViewAction = {this, &ClientObjectMgr::Entered};
  handler->OnDataExitViewAction = {this, &ClientObjectMgr::Left};
  _ownerLayer = handler->OwnerLayer();
  // On false _dataInitialized stays false, so Clear will not end the layer, yet _ownerLayer is set
  // and nodes can still be made.
  if (!InitDataFromTable()) return;
  DataInitPostProcess();
  _dataInitialized = true;
  AfterDataLoad();
}

void ClientObjectMgr::CreateTableNode(ClientObjBase& obj) const {
  const host::Vec3 at = obj.Position();
  // The radius is the largest of 1, the kind's x and the object's x: 0 and 3 give 3, 0 and 0.5
  // give 1.
  obj.node = NodeHelper::CreateNode(obj.id, _ownerLayer->ID, true, ViewLodMask(), Tag(), HideInWarFog(), 0, false, at.x, at.y, at.z,
                                    AtLeast(AtLeast(1, Radius().x), obj.Radius().x), false);
}

int64_t ClientObjectMgr::CreatePlainNode(ClientObjBase& obj) const {
  if (!_ownerLayer) return 0;
  const host::Vec3 at = obj.Position();
  // A position off the map is logged, but the node is made all the same.
  if (!MapUtils::IsValidPos(at))
    host::Console::Write(host::LogType::Error, Format("{0}位置{1}超出大地图范围，请检查表格,id={2}", host::FullName(typeid(obj)),
                                                      Utils::MathUtil::Vector3ToString(at), obj.id));
  // Unlike the table nodes, these count the object's y radius too.
  float radius = AtLeast(AtLeast(AtLeast(1, Radius().x), obj.Radius().x), obj.Radius().y);
  return obj.node = NodeHelper::CreateNode(obj.id, _ownerLayer->ID, at.x, at.y, at.z, radius, true);
}

void ClientObjectMgr::RemoveTableNode(ClientObjBase& obj) const {
  // The handle is zeroed as it is handed over, so a second call does nothing.
  if (obj.node) NodeHelper::RemoveNode(std::exchange(obj.node, 0));
}

void ClientObjectMgr::RemoveNodeAndContent(ClientObjBase& obj) {
  RemoveTableNode(obj);
  RemoveContent(obj.baseContent);
}

void ClientObjectMgr::Free(std::shared_ptr<ClientObjBase> removed) {
  removed->Steps.Cancel();
  // The empty lambda holds the last share until the queue lets go of it; the object's steps are
  // cancelled at once.
  VlkGame::Facade::Common::External::NextFrameExecute += [removed = std::move(removed)] {};
}

bool ClientObjectMgr::OnDataEnterViewport(int64_t cullingDataId) {
  ClientObjBase* obj = Find(cullingDataId);
  if (!obj) return false;
  obj->CullingVisible = true;
  CreateOrRefreshContent(obj);
  return true;
}

bool ClientObjectMgr::OnDataLeaveViewport(int64_t cullingDataId) {
  ClientObjBase* obj = Find(cullingDataId);
  if (!obj) return false;
  obj->CullingVisible = false;
  // The content stays bound while out of view, and the next entry shows it again without a new
  // Bind.
  if (obj->baseContent) obj->baseContent->OnInvisible();
  return true;
}

void ClientObjectMgr::CreateOrRefreshContent(ObjectDataBase* obj) {
  if (ClientLayerHandler* handler = Handler()) handler->CreateOrRefreshContent(*obj);
}

void ClientObjectMgr::RemoveContent(Velkin::BigSceneFx::Content* content) {
  if (content && Handler()) Handler()->RemoveContent(static_cast<ObjectContent*>(content));
}

void ClientObjectMgr::CheckUpdate(float dt) {
  if (!NeedUpdate || (_updateTimer += dt) < UpdateInterval) return;
  Update();
  // Starts from 0 and drops the surplus: with steps of 0.4 and an interval of 1, Update runs at
  // 1.2 and next after another 1.2.
  _updateTimer = 0;
}

void ClientObjectMgr::RequestStrongholds(const std::vector<int64_t>& ids) {
  if (ids.empty()) return;
  auto request = Message::CSGetStrongHoldInfo::New();
  request->StrongHoldListList(ids);
  Facade::Message::PushMsg(request);
}

float ClientObjectMgr::RealTime() { return host::Clock::Coarse(host::Clock::RealTime()); }

}  // namespace SlgGame
