/*
 * Keeps the camera on one march and tells the news of its way. Begin registers for the march's
 * events, watches for mines near it and orders the camera to follow; End takes all of that back.
 * March_ is the state they share, and null means that nothing is followed. Changed ends the
 * following when the march is gone or a stranger's march arrives, and an arrival also breaks the
 * trees around it.
 */
#include "sample/hotfix/map/Following.h"

#include "facade/Wiring.h"
#include "host/objects/GameObject.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapOrders.h"
#include "sample/hotfix/map/MapTouch.h"
#include "sample/hotfix/map/Names.h"
#include "sample/hotfix/map/News.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"
#include "worldmap/objects/kinds/moving/MarchStateMod.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Map = Velkin::BigSceneFx;
using host::GameObject;
using host::Vec3;
using Map::NodeHelper;

namespace SlgGame::Hotfix {
namespace {

Map::CameraControlCommandQueueComponent& Orders() {
  return *MapMod::Engine().Camera->GetComponent<Map::CameraControlCommandQueueComponent>();
}

}  // namespace

Following& Following::Inst() {
  static Following inst;
  return inst;
}

// Connects or disconnects the same three handlers, depending on the flag, so both directions stay
// in step.
void Following::Wire(bool on) {
  const Wiring wire{on};
  wire(MapTouch::Inst().StopsFollowing, {this, &Following::Dragged});
  wire(NodeHelper::OnNearTargetAction, {this, &Following::Near});
  wire(NodeHelper::OnFarTargetAction, {this, &Following::Far});
}

void Following::Begin(MapSingle& march) {
  // The camera follows the displayed object, so a march without content can't be followed. The
  // return below then leaves an earlier following as it is.
  GameObject* root = march.baseContent ? static_cast<CommonContent*>(march.baseContent)->MainGO() : nullptr;
  if (!root || march_ == &march) return;
  // The former march must lose its handlers and its watch before march_ is overwritten, because
  // End finds it only there.
  End();
  march_ = &march;
  march.RegDataRefreshEvent({this, &Following::Changed});
  march.RegNodeRemovedEvent({this, &Following::Changed});
  NodeHelper::AddWatchNearObject(march.node, MapModMain::Inst().LayerIDMapResMine, 3);
  MarchStateMod::Inst().SetFollowSceneObject(root);
  // End is also the callback of the camera's order, so the following is cleaned up if the order
  // calls it.
  Orders().Push_Following(root, {this, &Following::End}, Map::Interpolation::Method::SimulatedAccelerationAndDeceleration);
  Orders().Execute(Map::CameraActionPlayMode::StopOthers, nullptr, nullptr, true);
}

// It never ends by itself.
void Following::End() {
  // Cleared before anything else, so a call that comes back here during the clean-up finds null
  // and returns.
  MapSingle* march = std::exchange(march_, nullptr);
  if (!march) return;
  march->UnRegDataRefreshEvent({this, &Following::Changed});
  march->UnRegNodeRemovedEvent({this, &Following::Changed});
  // End may run because the node was removed, so the node is looked up before its watch is taken
  // off.
  if (NodeHelper::FindEntity(march->node)) NodeHelper::RemoveWatchNearObject(march->node, MapModMain::Inst().LayerIDMapResMine);
  MarchStateMod::Inst().ClearFollowSceneObject();
  Orders().StopCurrent();
}

// Who drags the map away. A tap on the march follows it again.
bool Following::Dragged() {
  if (!march_) return false;
  MapOrders::Inst().Select(nullptr);
  End();
  return true;
}

void Following::Near(int32_t, int64_t, int32_t layer, int64_t id) {
  if (layer != MapModMain::Inst().LayerIDMapResMine) return;
  News::Say("news_near_mine", Names::InNews(MapObjMgrMod::Inst().GetObject(id)));
}

void Following::Far(int32_t, int64_t watcher, int32_t layer, int64_t id) {
  // Null for another layer and also for a mine that no longer exists, so there is always something
  // to name in the news.
  ObjectDataBase* mine = layer == MapModMain::Inst().LayerIDMapResMine ? MapObjMgrMod::Inst().GetObject(id) : nullptr;
  if (!mine) return;
  // Who works in a mine is hidden, but hasn't left it.
  const auto* march = MapObjMgrMod::Inst().GetMapObj<MapSingle>(watcher);
  // A march that is no longer found counts as having left.
  if (!march || march->HMarchState() != Message::HS_WORKING) News::Say("news_far_mine", Names::InNews(mine));
}

// Handles both registered events. Anything but a data refresh means the removal of the node, and
// then there is nothing left to follow.
void Following::Changed(IObjEventData& event) {
  const auto* refresh = dynamic_cast<DataRefreshedEvent*>(&event);
  if (!refresh) return End();
  // A stranger's march changes its state where it arrives.
  if (march_->IsMy() || !(refresh->DataDirtyMask & DataRefreshedBitFlag::StateChanged)) return;
  // A copy, because End below clears march_ while the trees still need the place.
  const Vec3 place = march_->Position();
  auto isAt = [&](int64_t id) {
    constexpr float kBeforeCastle = 12;
    const ObjectDataBase* goal = MapObjMgrMod::Inst().GetObject(id);
    return goal && glm::distance(goal->Position(), place) < kBeforeCastle;
  };
  // Still moving, and neither its target nor its own castle is within 12: the state changed on the
  // way, so the camera stays with it. At 10 from the target it counts as arrived.
  if (march_->IsMoving() && !isAt(march_->TargetObjectId()) && !isAt(march_->PlayerId())) return;  // it has turned round
  End();
  constexpr std::pair<uint32_t, const char*> kHarms[] = {{Map::EOverrideEffect::Falling, "news_trees_fall"},
                                                         {Map::EOverrideEffect::Fire, "news_trees_burn"},
                                                         {Map::EOverrideEffect::Blow, "news_trees_blow"}};
  // The three harms take turns over all arrivals, so the fourth is a fall again.
  auto [effect, words] = kHarms[arrivals_++ % 3];
  // The area always has the number 1, so the last one is removed first and only one exists at a
  // time.
  Map::ActiveScene()->RemoveBreakingTreeArea(1);
  Map::ActiveScene()->CreateBreakingArea(1, place, 8, effect, 1 << int(Map::ESceneResType::Tree));
  News::Say(words);
}

}  // namespace SlgGame::Hotfix
