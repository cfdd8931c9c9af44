/*
 * Tests the nodes through NodeHelper and the scene while frames run: handles, cells, visibility,
 * marching, levels of detail, the central raycast, watching and searching. The fixture supplies a
 * layer and short ways to add nodes and list the visible ones; probes write what an object is told
 * into a log that Heard reads and empties. Changes mostly take effect in later frames, so a test
 * changes something, lets frames or seconds pass and then compares. Where no frame lies between,
 * the immediate effect is the point.
 */
#include <random>

#include "facade/BigScene.h"
#include "game/TimeMod.h"
#include "host/base/MainThread.h"
#include "host/draw/Camera.h"
#include "worldmap/scene/MapObjectHooks.h"
#include "worldmap/scene/nodes/Cells.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"
#include "worldmap/scene/paths/MarchPath.h"
#include "worldmap/scene/testing/SceneTest.h"
#include "worldmap/view/batching/SOverride.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/CameraControlComponent.h"

using namespace Velkin::BigSceneFx;
using testing::ElementsAre;
using Ids = std::vector<int64_t>;

namespace {

struct Nodes : SceneTest {
  Nodes() { layer->LogicHandler()->PrintErrorWhenContentNotFound = false; }
  // Hooks set by a test refer to its local variables, such as mapLod, and must not outlive it.
  ~Nodes() override { MapObjectHooks::Clear(); }

  // The defaults pass the filters, so a test names just what it is about.
  struct Kind {
    bool isStatic = true, perframe = false;
    uint32_t levels = ~0u, tag = 0;
    int serial = 0;
    float radius = 1;
  };
  // So far along x from where the camera looks at first.
  int64_t Add(int64_t id, float x, const Kind& kind) {
    return NodeHelper::CreateNode(id, layer->ID, kind.isStatic, kind.levels, kind.tag, false, kind.serial, false, kStart.x + x, 105,
                                  kStart.z, kind.radius, kind.perframe);
  }
  int64_t Add(int64_t id, float x) { return Add(id, x, Kind()); }
  Ids Visible() const {
    Ids ids;
    for (auto [handle, entity] : NodeHelper::GetNodeEnumerator())
      if (NodeHelper::IsVisible(handle)) ids.push_back(int32_t(handle));
    std::ranges::sort(ids);
    return ids;
  }
  std::string CellOf(int64_t handle) const {
    Entity node = NodeHelper::FindEntity(handle);
    if (!entities.HasComponent<SCDOwnerCell>(node)) return "none";
    Int2 key = entities.GetSharedComponentData<SCDOwnerCell>(node).CellPos;
    return Format("{0},{1}", key.x, key.y);
  }

  Layer* layer = AddLayer("LayerA", {.delayReleaseTime = 100});
  // Members are initialized in order of declaration, so this has to come after `layer`.
  uint64_t mask = uint64_t(1) << layer->ID;
  host::entities::EntityManager& entities = NodeWorldySystem::Inst().EntityManager();
};

TEST_F(Nodes, RunTheirSystemsInOrder) {
  auto order = [](const char* group) {
    std::string names;
    for (auto* system : static_cast<host::entities::SystemGroup*>(NodeHelper::World->GetExistingSystem(group))->Systems())
      names += system->Name() + " ";
    return names;
  };
  // This group is compared as a whole, the next one by a pattern, so that other systems may stand
  // before or after the listed run.
  EXPECT_EQ(order("InitializationSystemGroup"),
            "BeginInitializationCommands SVisibleProcess SCentralRaycast SLodProcess SNearProcess EndInitializationCommands ");
  EXPECT_THAT(order("SimulationSystemGroup"),
              testing::ContainsRegex(
                  "SFrameBegin SViewportRefresh SCellCulling SMoving SCellMaintain SCloseToTarget SViewportCulling SLodGroup"));
  EXPECT_EQ(NodeWorldySystem::GetAllSystems().size(), 22u);
}

TEST_F(Nodes, GoByHandle) {
  int64_t node = Add(5, 0), negative = Add(-7, 3);
  // The layer's id here is 9, as the log below shows, so the handle is 5 plus 9 times 2 to the
  // 52nd.
  EXPECT_EQ(node, 5 + (int64_t(layer->ID) << 52));
  EXPECT_TRUE(negative < 0 && NodeHelper::GetPosition(negative).x == 503);
  EXPECT_EQ(Add(5, 9), 0);
  // A rename to an id that is taken is refused with a message and gives back the handle the node
  // already had.
  EXPECT_EQ(NodeHelper::SetNodeId(5, layer->ID, -7), node);
  int64_t renamed = NodeHelper::SetNodeId(5, layer->ID, 6);
  EXPECT_EQ(entities.Read<CObjInfo>(NodeHelper::FindEntity(renamed)).ObjID, 6);
  // After the rename nothing answers to the old handle. RemoveNode and SetNodeId say so by their
  // result alone; GetCullingRadius also logs it.
  EXPECT_FALSE(NodeHelper::RemoveNode(node) || NodeHelper::SetNodeId(5, layer->ID, 8) || NodeHelper::GetCullingRadius(node));
  // Destroyed past NodeHelper, which still knows the handle. That is why the message is "entity
  // not exist" here and not "node entity not create".
  entities.DestroyEntity(NodeHelper::FindEntity(renamed));
  EXPECT_EQ(NodeHelper::GetViewportPos(6, layer->ID), Const::VPOS_OUT);
  EXPECT_EQ(NodeHelper::CreateNode(9, layer->ID, std::span<const Vec3>(), 1, 0), 0);
  EXPECT_EQ(
      log.Take(),
      "[NodeHelper.CreateNode] entity exist, objId=5 layer=9\n[NodeHelper.SetNodeId] entity exist, objId=-7 layer=9\n"
      "[NodeHelper.GetCullingRadius] node entity not create! objid=5,layer=9\n[NodeHelper.GetViewportPos] entity not exist! objid=6,layer=9\n"
      "CreateNode MarchLine pos?.Length == 0\n");

  SOverride::NeedRefresh = false;
  // The second round meets the area that the first one made and updates it, hence the radius of 4
  // and a single area to remove.
  for (float radius : {2, 4}) scene.CreateBreakingArea(3, kStart, radius, EOverrideEffect::Fire, 32);
  EXPECT_TRUE(SOverride::NeedRefresh && entities.Read<COverrideArea>(NodeHelper::FindEntity(3, 65)).Radius == 4);
  EXPECT_TRUE(scene.RemoveBreakingTreeArea(3) && !scene.RemoveBreakingTreeArea(3));
  NodeHelper::CreateTestNode(3, false);
  EXPECT_TRUE(Logged("totalNodeCount=5") && NodeHelper::Exist(4, 64));
  map->Clear();
  EXPECT_EQ(NodeHelper::NodeCount(), 0);

  map->UnloadBigScene();
  NodeHelper::CreateNode(5, 1, 0, 0, 0, 1, true);
  Enter();
  EXPECT_FALSE(NodeHelper::Exist(5, 1)) << "it would take the place of a node of this map";
}

TEST_F(Nodes, AreOwnedByTheSmallestCellThatHoldsThem) {
  auto at = [&](int id, float x, float radius, bool isStatic = true) {
    return NodeHelper::CreateNode(id, layer->ID, x, 105, x, radius, isStatic);
  };
  // The first three stand at the same place, and the growing radius takes them to other cells. Off
  // the map, the static nodes 5 and 7 get no cell, while the moving node 4 shares the cell of the
  // node with radius 500, as does the one at NAN.
  Ids nodes{at(1, 40, 5), at(2, 40, 20), at(3, 40, 500), at(4, -50, 1, false), at(5, -1, 1), at(6, NAN, 1), at(7, 312'540, 1)};
  Frames(2);
  std::string cells;
  for (int64_t node : nodes) cells += CellOf(node) + " ";
  EXPECT_EQ(cells, "1,1 10001,10001 50016,50016 50016,50016 none 50016,50016 none ");

  NodeHelper::SetPosition(nodes[0], 900, 0, 900, true);
  NodeHelper::SetCullingRadius(nodes[1], 5);
  Frames();
  // No frame runs before the search, so the node still carries CPosChanged and is not found,
  // though it stands right at the center. Node 3 is found thanks to its radius of 500.
  NodeHelper::SetPosition(nodes[0], 110, 0, 45, true);
  Ids found;
  NodeHelper::QueryObjects({110, 0, 45}, 1, mask, 0, false, found, false);
  EXPECT_THAT(found, ElementsAre(3));
  Frames(2);
  // The last part is "1,1" followed by the height 105. The second node fits a small cell now that
  // its radius is 5, and the height comes from the map, since 0 was passed with calcHeight.
  EXPECT_EQ(CellOf(nodes[0]) + " " + CellOf(nodes[1]) + ToText(NodeHelper::GetPosition(nodes[0]).y), "3,1 1,1105");

  auto& version = NodeHelper::World->GetExistingSystem<SCellCulling>()->CurrentDataVersion;
  // A shift of 1.5 is too small to compute the cells again. The 2.5 is measured from the last
  // computed view, not from the last look, which is just 1 away and would not suffice either.
  for (auto [x, recomputed] : {std::pair{1.5f, 0u}, {2.5f, 1u}}) {
    uint32_t before = version;
    LookAt(kStart + Vec3(x, 0, 0));
    EXPECT_EQ(version - before, recomputed);
  }
}

TEST_F(Nodes, ShowWithinTheViewAndTheFilters) {
  // Node 7 with serial 4 is held back, node 8 with serial 5 is not. Serial 0, which the other
  // nodes have, is exempt.
  MapObjectHooks::LastCompleteSerialNumInLod2 = [] { return 5; };
  Add(1, 25.9f);
  Add(2, 26.1f, {.isStatic = false});
  Add(3, 38.6f, {.isStatic = false});
  Add(4, 0, {.levels = 1u << 7});
  Add(5, 0, {.tag = 1});
  Add(6, 0, {.tag = 6});
  Add(7, 0, {.serial = 4});
  Add(8, 0, {.serial = 5});
  int64_t far = Add(9, 400), close = Add(10, 0);
  NodeHelper::SetForceInvisible(far, true);
  // Takes off the mark set just before, so node 9 shows in spite of its distance.
  NodeHelper::SetForceVisible(far, true);
  NodeHelper::SetForceInvisible(close, true);
  // Tag 6 shares bit 2 with the filter and shows, tag 1 does not, and nodes without a tag are not
  // filtered.
  scene.SetNodeTagFilter(2);
  AddProbe("a", layer, 1);
  Cull();
  EXPECT_THAT(Visible(), ElementsAre(1, 6, 8, 9));
  // Expects 3, 2 and 1 for the nodes 1, 2 and 3: the farther out, the lower the value.
  for (int id : {1, 2, 3}) EXPECT_EQ(NodeHelper::GetViewportPos(id, layer->ID), 4 - id);

  // While the camera draws no layer, the visible set stands still. Hiding the layer takes effect
  // only once the mask is back, and then spares node 9, which is forced visible.
  Eye().CullingMask(0);
  scene.SetLayerVisible(layer->ID, false, false);
  Seconds(1);
  EXPECT_EQ(Visible().size(), 4u);
  Eye().CullingMask(1);
  Frames(2);
  EXPECT_THAT(Visible(), ElementsAre(9));
  EXPECT_EQ(Heard(), "a.init a.show a.hide ");
}

TEST_F(Nodes, ShowInPassingWhileTheCameraFlies) {
  for (int id = 1; id <= 30; ++id) Add(id, float(id) * 10);
  Part<CameraControlCommandQueueComponent>().Push_MoveView(kStart + Vec3(300, 0, 0), 3, -1, Interpolation::Method::Linear);
  Part<CameraControlCommandQueueComponent>().Execute(CameraActionPlayMode::StopOthers, nullptr, nullptr, true);
  for (int frame = 0; frame < 60; ++frame) {
    Frames(1);
    // The camera's place counted in nodes, which stand 10 apart. At 4.5, the nodes 4 and 5 have to
    // be visible in that very frame; the first frames are let off.
    const float at = (scene.currentKnow.ViewPos.x - kStart.x) / 10;
    for (int id = 1; id <= 30; ++id)
      if (frame > 10 && std::abs(float(id) - at) < 1) EXPECT_TRUE(NodeHelper::IsVisible(id, layer->ID)) << frame;
  }
}

TEST_F(Nodes, ShowOnlyOnceTheMapHasHeardOfANewLevel) {
  Add(1, 60);
  int shown = 0, early = 0;
  AddProbe("a", layer, 1).then["show"] = [&] {
    ++shown;
    // Counts a show that comes while the level change is still flagged. Node 1 is out of view
    // until the camera rises.
    early += scene.currentKnow.IsLodChanged;
  };
  Frames(5);
  Control().ResetPos(kStart, 300);
  Seconds(1);
  EXPECT_EQ(std::pair(shown, early), std::pair(1, 0));
}

TEST_F(Nodes, ComeAndGoAsOneWithTheirLayerOrTag) {
  Add(1, -20, {.tag = 1});
  Add(2, 20, {.tag = 1});
  Cull();
  auto seen = [&] {
    Frames(2);
    return Visible().size();
  };
  for (bool visible : {false, true}) {
    scene.SetLayerVisible(layer->ID, visible, false);
    EXPECT_EQ(seen(), visible ? 2u : 0u);
    scene.SetLayerVisibleByMask(visible ? mask : 0);
    EXPECT_EQ(seen(), visible ? 2u : 0u);
    scene.SetNodeTagFilter(2);
    EXPECT_EQ(seen(), 0u);
    // Adds to the filter instead of replacing it: 2 | 1 is 3, which shares a bit with the nodes'
    // tag 1. They show again only if their layer does.
    scene.AddOrNodeTagFilter(1);
    EXPECT_EQ(seen(), visible ? 2u : 0u);
  }
  // A layer in this filter is exempt from SetLayerVisibleByMask, so the mask of 0 hides nothing.
  scene.SetUnControlLayerFilter(mask);
  scene.SetLayerVisibleByMask(0);
  EXPECT_EQ(seen(), 2u);
}

TEST_F(Nodes, AMarchLineShowsWhileAPointIsInView) {
  int mapLod = 2;
  MapObjectHooks::MapLod = [&] { return mapLod; };
  const Vec3 aside{100, 0, 0};
  NodeHelper::CreateNode(1, layer->ID, std::array{kStart - aside, kStart}, 1, 0);
  // The line passes through the view but both its points lie 100 away, so it stays hidden until
  // the camera looks at one of them.
  NodeHelper::CreateNode(2, layer->ID, std::array{kStart - aside, kStart + aside}, 1, 0);
  Seconds(0.6f);
  EXPECT_THAT(Visible(), ElementsAre(1));
  mapLod = 3;
  LookAt(kStart + aside);
  // With MapLod at 3, the old set still stands although the view has moved on. Back at 2, the
  // march lines follow.
  EXPECT_THAT(Visible(), ElementsAre(1));
  mapLod = 2;
  Seconds(0.6f);
  EXPECT_THAT(Visible(), ElementsAre(2));
}

TEST_F(Nodes, WalkInAlongTheirPath) {
  int64_t now = SlgGame::TimeMod::Inst().GetServerTimeMS();
  MarchPath march;
  // The first leg covers 100 units in 5 seconds, 20 a second. One second of it has passed, which
  // puts the walkers at 420.
  march.RoutePosList() = {{.pos = {400, 105, 500}, .reachTime = now - 1000},
                          {.pos = {500, 105, 500}, .reachTime = now + 4000},
                          {.pos = {500, 105, 510}, .reachTime = now + 5000}};
  auto walker = [&](int id) { return NodeHelper::CreateNode(id, layer->ID, 420, 105, 500, 1, ~0u, 0, &march, false, 0, false); };
  int64_t node = walker(1), stopped = walker(2);
  // A step of 0.03 is below SetPosition's limit and the walk goes on. The 0.04 on the next line is
  // above it and ends the other walk.
  NodeHelper::SetPosition(node, 420.03f, 105, 500, false);
  NodeHelper::SetPosition(stopped, 420.04f, 105, 500, false);
  for (int change = 1; change <= 8; ++change) {
    NodeHelper::SetForceInvisible(node, change % 2);
    Seconds(0.25f);
  }
  // Two seconds at 20 a second lead from 420 to about 460. Hiding and showing the node on the way
  // must not hold it up.
  EXPECT_NEAR(NodeHelper::GetPosition(node).x, 458, 2.5f);
  EXPECT_EQ(NodeHelper::GetCMovingStateDebug(node) + ToText(Visible().size()), "MovingState:[CurrentPointIndex=0]0");
  Seconds(4);
  EXPECT_EQ(NodeHelper::GetPosition(node), Vec3(500, 105, 510));
  EXPECT_EQ(NodeHelper::GetCMovingStateDebug(node) + NodeHelper::GetPathPointDebug(node), "");
  // The first has arrived in view and has dropped its path data; the other still stands near 420,
  // out of view.
  EXPECT_THAT(Visible(), ElementsAre(1));
}

TEST_F(Nodes, TurnWhereTheyAreWhenThePhoneWakes) {
  const int64_t now = SlgGame::TimeMod::Inst().GetServerTimeMS();
  MarchPath march;
  march.RoutePosList() = {{.pos = {400, 105, 500}, .reachTime = now}, {.pos = {500, 105, 500}, .reachTime = now + 99'000}};
  const int64_t node = NodeHelper::CreateNode(1, layer->ID, 400, 105, 500, 1, ~0u, 0, &march, false, 0, false);
  Seconds(1);
  // Starts 21 seconds after `now`: the one second above and the single long frame of 20 below.
  march.RoutePosList() = {{.pos = {400, 105, 500}, .reachTime = now + 21'000},
                          {.pos = {400, 105, 600}, .reachTime = now + 121'000}};
  host::MainThread::Post([&] { NodeHelper::SetMovingData(node, march); });
  Frames(1, 20);
  // The new path is just beginning, so z is still 500. If the long frame were counted on it again,
  // at one unit a second, z would be near 520.
  EXPECT_NEAR(NodeHelper::GetPosition(node).z, 500, 1);
}

TEST_F(Nodes, TellTheirLevelOfDetail) {
  struct Levels final : ILodable {
    void UpdateLodLevel(int level) override { told.push_back(level); }
    std::vector<int> told;
  } byDistance, byRules;
  NodeHelper::SetLod(Add(1, 0), {10, 20, 30, 40}, kStart, &byDistance, false);
  int64_t node = Add(2, 15);
  NodeHelper::SetLodByViewLodAndDist(node, 7, 0, 1, 3, 100, &byRules);
  // The object given here is ignored, as the first call has set it; the levels of both rules go to
  // byRules.
  NodeHelper::SetLodByViewLodAndDist(node, 7, 1, 1, 3, 1e9f, &byDistance);
  Cull();
  Frames(2);
  // At this field of view a unit of distance counts 0.35.
  for (auto [x, distance] : {std::pair{10.f, 70.f}, {10.f, 130.f}}) LookAt(kStart + Vec3(x, 0, 0), distance);
  // The second look is at about 70 * 0.35 = 24.5, between 20 and 30, hence level 2. The third, at
  // about 45.5, is beyond the last limit of 40, hence -1.
  EXPECT_THAT(byDistance.told, ElementsAre(1, 2, -1));
  // At first the node is 15 from the view's center: 225 exceeds 100, so the second rule gives 1.
  // Then it is 5 away and 25 falls under the first rule, giving 0. From 130 up neither rule holds
  // and the default 7 is told.
  EXPECT_THAT(byRules.told, ElementsAre(1, 0, 7));
  // The nodes point to the two local objects and must go before these do.
  NodeHelper::Clear();
}

TEST_F(Nodes, TheOneUnderTheScreensCentreIsReportedFromClose) {
  Facade::Common::OnCentralRaycastHit += {this, [this](int32_t, int64_t id, bool hit) { heard += Format("{0}:{1} ", id, hit); }};
  for (int id : {1, 2})
    NodeHelper::CreateNode(id, layer->ID, kStart.x + float(id - 1) * 5, 105, kStart.z, 1, ~0u, 0, 2.0f, false, 0, false, false);
  LookAt(kStart, 15);
  EXPECT_EQ(Heard(), "");
  LookAt(kStart, 8);
  LookAt(kStart + Vec3(4, 0, 0), 8);
  // The node that is left is told before the next one is hit.
  EXPECT_EQ(Heard(), "1:True 1:False 2:True ");
  // Switched off, the raycast reports nothing, not even that the hit is lost. That follows once it
  // is on again.
  scene.EnableCentralRaycastTest = false;
  LookAt(kStart, 50);
  EXPECT_EQ(Heard(), "");
  scene.EnableCentralRaycastTest = true;
  Frames(2);
  EXPECT_EQ(Heard(), "2:False ");
}

TEST_F(Nodes, AListenerThatFailsTakesNothingFromTheOthers) {
  struct Failing final : ILodable {
    // The message carries the number of calls, so "level 3" in the log proves that all three nodes
    // were told although the first call threw.
    void UpdateLodLevel(int) override { throw std::runtime_error(Format("level {0}", ++told)); }
    int told = 0;
  } levels;
  Facade::Common::OnCentralRaycastHit +=
      {this, [](int32_t, int64_t, bool hit) { throw std::runtime_error(hit ? "hit" : "missed"); }};
  int near = 0;
  NodeHelper::OnNearTargetAction +=
      {this, [&](int32_t, int64_t, int32_t, int64_t) { throw std::runtime_error(Format("near {0}", ++near)); }};
  for (int id : {1, 2, 3}) {
    int64_t node =
        NodeHelper::CreateNode(id, layer->ID, kStart.x + float(id), 105, kStart.z, 1, ~0u, 0, 0.4f, false, 0, false, false);
    NodeHelper::SetLod(node, {10, 20, 30, 40}, kStart, &levels, false);
  }
  LookAt(kStart + Vec3(1, 0, 0), 8);
  NodeHelper::AddWatchNearObject(NodeHelper::GetEntityHandle(1, layer->ID), layer->ID, 10);
  // The clock begins anew with each test, but the world remembers when it last looked around.
  for (int second = 0; near < 2 && second < 60; ++second) Seconds(1);
  LookAt(kStart + Vec3(2, 0, 0), 8);
  std::string told = log.Take();
  for (const char* each : {"level 3", "near 2", "hit", "missed"}) EXPECT_THAT(told, testing::HasSubstr(each));
  // The handler refers to the local `near`, and the nodes to the local `levels`; both have to be
  // let go before the test ends.
  NodeHelper::OnNearTargetAction = nullptr;
  NodeHelper::Clear();
}

TEST_F(Nodes, WatchersHearOfEachChangeOnce) {
  NodeHelper::OnFarTargetAction += Note<int32_t, int64_t, int32_t, int64_t>("far");
  AddProbe("w", layer, 1);
  Probe& seen = AddProbe("t", layer, 2);
  int64_t watcher = Add(1, 0), target = Add(2, 9.9f), edge = Add(3, 10);
  Cull();
  Heard();
  // Two watches on one layer still report the target once. The node at exactly 10 is not near: the
  // radius is exclusive.
  for (int twice = 0; twice < 2; ++twice) NodeHelper::AddWatchNearObject(watcher, layer->ID, 10);
  Seconds(3);
  EXPECT_EQ(Heard(), "w.near2 t.watched1 ");
  NodeHelper::SetPosition(target, kStart.x + 11, 105, kStart.z, false);
  // Removes one of the two watches; the next line widens the other to 10.5. That takes in the node
  // at 10 while the target, now at 11, is lost. Arrivals are told before departures.
  NodeHelper::RemoveWatchNearObject(watcher, layer->ID);
  NodeHelper::UpdateWatchNearObject(watcher, layer->ID, 10.5f);
  Seconds(1.2f);
  EXPECT_EQ(Heard(), "w.near3 far w.far2 t.left1 ");
  NodeHelper::RemoveNode(edge);
  NodeHelper::UpdateWatchNearObject(watcher, layer->ID, 20);
  Seconds(1.2f);
  EXPECT_EQ(Heard(), "w.near2 t.watched1 far w.far3 ");
  NodeHelper::RemoveNode(watcher);
  // No frame has run since the removal: RemoveNode itself tells the target that its watcher has
  // left.
  EXPECT_EQ(Heard(), "far w.far2 t.left1 ");

  // One that is removed on arrival leaves nobody watched.
  Probe& other = AddProbe("t", layer, 4);
  watcher = Add(5, 0);
  Add(4, 1);
  Cull();
  Heard();
  seen.then["watched5"] = other.then["watched5"] = [&] { NodeHelper::RemoveNode(watcher); };
  NodeHelper::AddWatchNearObject(watcher, layer->ID, 20);
  Seconds(1.2f);
  // Both targets were in reach when the first one heard of the watcher and removed it. The second
  // hears no "watched", but both hear "left".
  EXPECT_EQ(Heard(), "t.watched5 far t.left5 far t.left5 ");

  // One that hides while it is looked around for never was near anything.
  watcher = Add(6, 0);
  Cull();
  NodeHelper::AddWatchNearObject(watcher, layer->ID, 20);
  NodeHelper::SetForceInvisible(watcher, true);
  Frames(1, 1);
  Frames(2);
  EXPECT_EQ(Heard(), "");

  // Nobody else is in view when it goes.
  NodeHelper::SetForceInvisible(watcher, false);
  Seconds(1.2f);
  const std::string near = Heard();
  // Hiding a watcher that has something near counts as leaving it, so both targets hear of it
  // though the node still exists.
  NodeHelper::SetForceInvisible(watcher, true);
  Seconds(2.2f);
  EXPECT_EQ(near + "| " + Heard(), "t.watched6 t.watched6 | far t.left6 far t.left6 ");

  // A target that is removed as another comes near never was.
  NodeHelper::Clear();
  Probe& last = AddProbe("w", layer, 7);
  watcher = Add(7, 0);
  const int64_t first = Add(8, 1), second = Add(9, 2);
  // Each arrival removes the other target. Whichever is told first, the other must get neither a
  // "near" nor a "far".
  last.then["near8"] = [&] { NodeHelper::RemoveNode(second); };
  last.then["near9"] = [&] { NodeHelper::RemoveNode(first); };
  Cull();
  Heard();
  NodeHelper::AddWatchNearObject(watcher, layer->ID, 10);
  Seconds(2.2f);
  EXPECT_EQ(Heard(), "w.near8 ");
}

TEST_F(Nodes, SearchesFindWhatAScanFinds) {
  // The default seed gives the same nodes in each run.
  std::minstd_rand random;
  std::vector<std::pair<float, int64_t>> scanned;
  const Vec3 center{300, 0, 310};
  for (int id = 1; id < 2000; ++id) {
    Vec3 at{float(random() % 100'000) / 100, 105, float(random() % 100'000) / 100};
    float radius = float(id % 40), reach = radius + 60;
    NodeHelper::CreateNode(id, layer->ID, id % 7, ~0u, uint32_t(id % 3), false, 0, false, at.x, at.y, at.z, radius, false);
    // The plain rule to compare with: tags 0 and 1 pass the mask 1, tag 2 does not, and the node's
    // own radius widens the reach.
    if (id % 3 != 2 && GroundDistanceSqr(at, center) <= reach * reach) scanned.emplace_back(GroundDistanceSqr(at, center), id);
  }
  std::ranges::sort(scanned);
  Frames(2);
  Ids found;
  NodeHelper::QueryNearest(center, 60, mask, 1, false, found, 1000, false);
  // More than 10 hits are required so that two empty lists do not pass as equal. The order is
  // compared as well, nearest first.
  EXPECT_TRUE(found.size() > 10 && std::ranges::equal(found, scanned, {}, {}, &std::pair<float, int64_t>::second));
  NodeHelper::QueryNearest(center, 60, mask, 1, false, found, 2, false);
  NodeHelper::QueryNearest(center, 60, ~mask, 1, false, found, 9, false);
  NodeHelper::QueryNearest(center, 60, mask, 1, true, found, 9, false);
  // The searches append, so the list keeps growing: the limit of 2 adds two, while the other
  // layers and the search for visible nodes add none.
  EXPECT_EQ(found.size(), scanned.size() + 2);
}

TEST_F(Nodes, SearchesDifferAtTheirEdges) {
  Add(0, 10);
  Add(1, 10);
  Add(2, 14);
  Add(3, 10, {.isStatic = false});
  Add(4, 11);
  NodeHelper::CreateSceneResNode(5, layer->ID, kStart.x + 10, 105, kStart.z, 1, ~0u);
  Frames(2);
  const Vec3 center = kStart + Vec3(10, 0, 0);
  Ids square, circle, cell;
  NodeHelper::QueryObjects(center, 3, mask, 0, false, square, false);
  NodeHelper::QueryNearest(center, 3, mask, 0, false, circle, 9, true);
  NodeHelper::HQueryObject(center, 3, 1, mask, 0, false, cell, false);
  // Node 0 has the id that the square search leaves out, node 2 lies exactly at the reach of 3 + 1
  // = 4, and node 5 is a scene resource, which this search does not include.
  EXPECT_THAT(square, testing::UnorderedElementsAre(1, 3, 4));
  // The circle takes all six: it includes its edge and the id 0, and here scene resources are
  // asked for.
  EXPECT_EQ(circle.size(), 6u);
  // Leaves out node 1 as the searcher itself, and node 3 because it is not static and belongs to
  // another cell than the one looked into.
  EXPECT_THAT(cell, testing::UnorderedElementsAre(0, 4));
}

}  // namespace
