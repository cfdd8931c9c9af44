/*
 * Drives instances, their seats, made-up troops and scene monsters through the real managers, with
 * a small set of prefabs and config rows in place of game data. The fixture starts the one
 * InstanceObjMod that all cases share, and its destructor leaves the instance before disposing of
 * it, so that no state reaches the next case. Objects are made through the registry, matched with
 * records by their deployment row, and then checked through lookups, nodes and log lines. Loads
 * and view changes take effect only after FinishLoads or Settle, so expectations about pictures
 * come after those calls.
 */
#include "facade/MapObjects.h"
#include "game/OpStateMain.h"
#include "worldmap/objects/kinds/client/CreateSeat.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/objects/kinds/client/MapSceneMonster.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/KindsTest.h"
#include "worldmap/objects/testing/PlainKind.h"
#include "worldmap/view/camera/CameraControlComponent.h"

using namespace SlgGame;
using Velkin::BigSceneFx::NodeHelper;
using enum InstanceTypeDefine;

namespace {

// The least that can stand on a deployment row: a plain map object with an InsObjComponent that
// holds the row's id.
struct Troop : PlainObj, IInsObj {
  MapObjBase* MapObj() override { return this; }
  // Inside this struct the method hides the type of the same name, so the type has to be written
  // with its namespace.
  SlgGame::InsObjComponent* InsObjComponent() const override { return place; }
  // The any_cast matches the exact type only: an int literal would throw, which is why the callers
  // write int64_t(10).
  bool FakeInit(const std::any& deployId) override {
    place->DeployCfgId(std::any_cast<int64_t>(deployId));
    return true;
  }
  void CreateNode() override { node = NodeHelper::CreateNode(id, MapModMain::Inst().LayerIDMapWormTower, 9, 105, 9, 1, true); }
  SlgGame::InsObjComponent* place = AddComponent<SlgGame::InsObjComponent>();
};

class Instances : public KindsTest {
 protected:
  Instances()
      : KindsTest({{"trial/Ring.prefab", "{}"},
                   {"trial/Cave.prefab", "{}"},
                   {"trial/eff_scene_fuben_dige_jiahao_01.prefab", "{}"},
                   {"trial/eff_scene_fuben_dige_shuzi_1.prefab", "{}"}},
                  R"({
    "MapPos_Instance": [{"id": 1, "Position": [100, 105, 100], "SceneObj": "Ring.prefab", "SceneObjPosition": [1, 0, 0]},
                        {"id": 2, "Position": [200, 105, 200], "SceneObj": "Cave.prefab", "SceneObjPosition": [0, 0, 0]}],
    "MapPos_InstanceDeploy": [
      {"id": 30, "InstanceId": 1, "ObjType": 6, "LocalPosition": [4, 0, 0], "Rotation": [0, 0, 0]},
      {"id": 10, "InstanceId": 1, "ObjType": 3, "LocalPosition": [0, 0, 0], "Rotation": [0, 0, 0]},
      {"id": 20, "InstanceId": 1, "ObjType": 9, "LocalPosition": [2, 0, 0], "Rotation": [0, 0, 0]},
      {"id": 40, "InstanceId": 1, "ObjType": 1, "LocalPosition": [9, 0, 0], "Rotation": [0, 0, 0]}]})") {
    instance.Start();
  }
  ~Instances() override {
    instance.ExitInstance();
    instance.Dispose();
  }

  // A server record that names its deployment row. An id of 0 stands for a row whose object has no
  // server id yet.
  static Held<Message::MapObject> At(int64_t deployId, int64_t id) {
    auto record = Record(id);
    record->ObjHeader()->InstanceData(Message::MapObjInstanceData::New());
    record->ObjHeader()->InstanceData()->InstanceDeployId(deployId);
    return record;
  }

  InstanceObjMod& instance = InstanceObjMod::Inst();
};

// The failed entries must leave no trace: neither the id -1 nor the unknown row 9 sends anything
// or puts the player inside.
TEST_F(Instances, OnlyAPrairiesPreviewStartsAndOnlyTheLastDecorationStays) {
  instance.EnterInstance(-1, 1, IPT_Prairie);
  instance.EnterInstance(0, 9, IPT_Prairie);
  EXPECT_TRUE(Logged("找不到 id:9") && !instance.IsInInstance && sent.empty());
  instance.EnterInstance(0, 2, IPT_Mirror);
  instance.StartInstance(5);
  EXPECT_TRUE(Logged("当前没有处于副本预览状态"));
  instance.EnterInstance(0, 1, IPT_Prairie);
  instance.StartInstance(5);
  // Counts all requests since the case began, the previews' included, so a start that reused the
  // open request would fall short.
  EXPECT_EQ(Sent<Message::CSReqSimpleMapData>().size(), 3u) << "though the view is the same, and its serial open";
  // Both decorations finish loading only here, after the second row has replaced the first, so a
  // late Cave must be dropped. Ring stands at the row's position plus its own offset: 100 + 1 =
  // 101.
  FinishLoads();
  EXPECT_FALSE(host::GameObject::Find("Cave(Clone)"));
  EXPECT_EQ(host::GameObject::Find("Ring(Clone)")->transform()->Position(), host::Vec3(101, 105, 100));
}

// Of the four rows of instance 1, three have a type on which an army can be placed; row 40 gets no
// seat. Hence three new nodes, and the second load adds none.
TEST_F(Instances, SeatsAreNumberedByTheirRowsAndTheLaterWinsATie) {
  const int nodes = NodeHelper::NodeCount();
  instance.EnterInstance(0, 1, IPT_Prairie);
  CreateSeatMgr& seats = *instance.SeatMgr;
  seats.LoadCreateSeat();
  seats.LoadCreateSeat();
  EXPECT_TRUE(Logged("重复加载"));
  EXPECT_EQ(NodeHelper::NodeCount(), nodes + 3);
  // Row 30 comes first in the table, so its seat number doesn't follow the order of the listing.
  EXPECT_EQ(seats.GetObject(30)->Seat, 2);
  // Rows 10 and 20 stand at x 100 and 102, both exactly 1 away from 101. The limit is inclusive,
  // so both qualify and 20 wins; with 0.9 neither does. The height, 0 against 105, doesn't count.
  EXPECT_EQ(seats.GetNearestObj({101, 0, 100}, 1), seats.GetObject(20));
  EXPECT_FALSE(seats.GetNearestObj({101, 0, 100}, 0.9f));
}

TEST_F(Instances, ASeatThatComesIntoViewDuringADragShowsItsMarker) {
  instance.EnterInstance(0, 1, IPT_Prairie);
  instance.SeatMgr->LoadCreateSeat();
  // Asked for before the camera gets there: the wish has to be remembered until the seat has
  // something to show.
  instance.SeatMgr->RefreshVisible(true);
  Control().ResetPos({100, 105, 100}, 30);
  Settle();
  const CreateSeat* seat = instance.SeatMgr->GetObject(10);
  for (const char* part : {"eff_scene_fuben_dige_jiahao_01", "eff_scene_fuben_dige_shuzi_1"}) EXPECT_TRUE(Shown(seat, part));
  instance.SeatMgr->RefreshVisible(false);
  EXPECT_FALSE(Shown(seat, "eff"));
  EXPECT_TRUE(Logged("未处理的 eInstanceDeployType:OurCastle"));
}

// After the swap the first troop stands on row 20 and the second on row 10, so a record for row 20
// must find the first.
TEST_F(Instances, ATroopTakesTheServersIdAndOnlySingleRemovalsAreTold) {
  std::vector<int64_t> removed;
  Facade::Instance::OnInstanceObjDel += {this, [&](int64_t deployId) { removed.push_back(deployId); }};
  instance.EnterInstance(5, 1, IPT_Prairie);
  Troop *first = registry.CreateFakeObj<Troop>(int64_t(10)), *second = registry.CreateFakeObj<Troop>(int64_t(20));
  instance.AddInsObj(first);
  instance.AddInsObj(second);
  instance.SwapFakeInsMyArmy(10, 20);
  // The record finds its troop by row, but an id of 0 isn't taken over: the troop keeps its
  // negative one.
  EXPECT_EQ(instance.UpdateOrCreateInsObj(*At(20, 0)), first);
  EXPECT_LT(first->id, 0);
  instance.UpdateOrCreateInsObj(*At(20, 77));
  EXPECT_EQ(instance.GetInsObjByObjId<Troop>(77), first);
  EXPECT_TRUE(NodeHelper::Exist(77, module.LayerIDMapWormTower));
  EXPECT_TRUE(!instance.UpdateOrCreateInsObj(*At(40, 78)) && Logged("未处理的 eInstanceDeployType"));

  instance.RemoveInsObjByObjId(77);
  // Clears the second troop from row 10 without an event, so the list holds just the 20 from the
  // single removal before.
  instance.FinalInstance();
  EXPECT_EQ(removed, std::vector<int64_t>{20});
  EXPECT_FALSE(first->node || second->node || instance.GetInsObjByDeployId(10));
}

TEST_F(Instances, AnObjectThatTheRegistryRemovesIsNoLongerListed) {
  instance.EnterInstance(5, 1, IPT_Prairie);
  Troop* troop = registry.CreateFakeObj<Troop>(int64_t(10));
  instance.AddInsObj(troop);
  instance.UpdateOrCreateInsObj(*At(10, 77));
  // The fake id still finds the troop after it has taken the server's id 77.
  registry.RemoveFakeObj(troop->FakeId());
  EXPECT_FALSE(instance.GetInsObjByDeployId(10) || instance.GetInsObjByObjId(77));
  // The list of a class stays once it has had an object, so it's empty here and not null.
  EXPECT_TRUE(instance.GetAllInsObj<Troop>()->empty());
}

TEST_F(Instances, SceneMonstersStandWhereTheyArePutAndRingOnlyWhereTheyCare) {
  auto& monsters = MapSceneMonsterMgr::GetInstance();
  CreateSceneMonsterParam param{.MonsterDeployID = 101, .Position = kStart, .Size = {2, 2}};
  MapSceneMonster* careless = monsters.UpdateOrCreateObj(0, param);
  param.CareMoveCityCollider = true;
  param.Position.x += 3;
  MapSceneMonster* careful = monsters.UpdateOrCreateObj(0, param);
  // An id of 0 asks for a new one, and these count downwards.
  EXPECT_EQ(careful->id, careless->id - 1);
  OpStateMain::CurrentState = eOpState::AllianceTrap;
  Settle();
  EXPECT_EQ(NodeHelper::GetPosition(careful->node), param.Position);
  // Selecting replaces the footprint by the selection ring; letting go has to bring the footprint
  // back.
  for (bool selected : {true, false}) careful->EventHandler().Notify_Select(selected, false);
  EXPECT_TRUE(ContentOf(careful).BaseResProxy->ColliderRingVisiable());
  EXPECT_FALSE(ContentOf(careless).BaseResProxy->ColliderRingVisiable());
  EXPECT_EQ(careless->ecsState, eObjECSState::Show);
  // A width of 2 is what it has already, so its node stays. With 3 the node is made anew, and the
  // monster is hidden until the view settles.
  for (auto [width, state] : {std::pair{2, eObjECSState::Show}, {3, eObjECSState::Hide}}) {
    param.Size[0] = width;
    monsters.UpdateOrCreateObj(careless->id, param);
    EXPECT_EQ(careless->ecsState, state) << "another army takes its place";
  }
  Settle();
  EXPECT_EQ(careless->ecsState, eObjECSState::Show);

  const host::Vec3 there = kStart + host::Vec3(0, 0, 4);
  careless->SetPosition(there, {1, 0, 0, 0});
  // Hiding and showing again rebuilds the picture from the stored position, which must be the new
  // one.
  for (bool hidden : {true, false}) {
    careless->ForceInVisible(hidden);
    Settle();
  }
  EXPECT_EQ(ContentOf(careless).MainGO()->transform()->Position(), there);

  monsters.FakeObjToInsObj(careful, 77);
  EXPECT_EQ(monsters.GetArmyById(77), careful);
  monsters.RemoveObjById(77);
  EXPECT_FALSE(careful->node) << "though it was made under another id";
  // The careless monster is still in the dictionary; it has to drop out although the manager isn't
  // asked.
  registry.RemoveAllFakeObj();
  EXPECT_TRUE(monsters.MapSceneMonsterDic.empty());
}

}  // namespace
