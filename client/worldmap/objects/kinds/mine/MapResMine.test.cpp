// Mines, and through them what all buildings share.
#include "army/builders/CmdBuildCenters.h"
#include "facade/Audio.h"
#include "game/OpStateMain.h"
#include "game/TimeMod.h"
#include "host/draw/Renderer.h"
#include "worldmap/objects/kinds/mine/MapResMineContent.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/KindsTest.h"
#include "worldmap/scene/BigSceneFx.h"

namespace SlgGame {
namespace {

using namespace Message;
using host::Vec3;
using enum EHeadUIType;

// Rings are told apart by the colour their material holds now: green (0, 1, 0) for a selected
// mine, red (1, 0, 0) for ground that is taken while something is placed.
struct MineTest : KindsTest {
  static host::Color RingColor(host::GameObject* ring) {
    return ring->GetComponent<host::Renderer>()->SharedMaterial()->GetColor("_BaseColor");
  }
};

TEST_F(MineTest, ShowsItsModelFromNearAndItsIconFromAfar) {
  auto* mine = ShowAs<MapResMine>(Mine(401));
  // Model, effect and icon are read together, so a state that is half switched fails as well.
  auto seen = [&] {
    return std::tuple(Shown(mine, "Quarry") != nullptr, Shown(mine, "Dust") != nullptr, HasWidget(mine, LodCommonIconStatic));
  };
  EXPECT_EQ(seen(), std::tuple(true, true, false));
  EXPECT_EQ(Shown(mine, "Dust")->transform()->LocalScale(), Vec3(2, 1, 3));
  EXPECT_EQ(Shown(mine, "Glitter")->transform()->LocalScale(), Vec3(4, 1, 5));
  // The way back is tried with a short jump and a long one, from 50 to 30 and from 50 to 1. After
  // both, the model and its effect must be back and the icon gone.
  for (float distance : {30.0f, 1.0f}) {
    Zoom(50);
    EXPECT_EQ(seen(), std::tuple(false, false, true));
    Zoom(distance);
    EXPECT_EQ(seen(), std::tuple(true, true, false)) << "jumping to " << distance;
  }
  // At 200 the icon goes too, and no widget may be left over.
  Zoom(200);
  EXPECT_EQ(seen(), std::tuple(false, false, false));
  EXPECT_TRUE(widgets.empty());
}

TEST_F(MineTest, AModelThatLoadedWhileTheCameraWasFarHasItsEffects) {
  MapObjBase* mine = Show(Mine(401));
  Zoom(50);
  // The load has to end while the camera is at 50. OnModelLoaded then just hides the model and
  // skips its effect, so coming nearer must supply the effect.
  FinishLoads();
  Zoom(30);
  EXPECT_TRUE(Shown(mine, "Quarry") && Shown(mine, "Dust"));
}

TEST_F(MineTest, AModelThatLoadsAfarShowsAsFarAsItsRowAllows) {
  // At 50 a mine is otherwise seen as an icon. The row raises its model's limit, so the model must
  // show there although the camera was never near.
  Rows(R"({"LodUIControl": [{"id": 101, "showViewlod": 3}]})");
  Zoom(50);
  EXPECT_TRUE(Shown(Show(Mine()), "Farm"));
}

TEST_F(MineTest, AnotherRowMakesItAnotherMine) {
  auto record = Mine(401);
  auto* mine = ShowAs<MapResMine>(record);
  uint64_t told = 0;
  // Masks are joined with OR, as the level bit may come in any of several events.
  mine->RegDataRefreshEvent({this, [&](IObjEventData& event) { told |= static_cast<DataRefreshedEvent&>(event).DataDirtyMask; }});
  // The object and its id stay; the row alone changes from 401 to 101, which swaps Quarry for Farm
  // and must end the effect Dust of the old row.
  record->Mine()->MineResId(101);
  Change(record);
  Settle();
  EXPECT_TRUE(Shown(mine, "Farm") && !Shown(mine, "Quarry") && !Shown(mine, "Dust"));
  EXPECT_TRUE(told & DataRefreshedBitFlag::LevelChanged) << "or its plate keeps the old level";
}

TEST_F(MineTest, ARecordWithoutItsRowIsRefusedAndTheRestApplied) {
  // The bad record comes first on purpose: if its refusal ended the whole batch, the second mine
  // would be missing.
  Show({Mine(777), Mine(101, kMine + 1)});
  EXPECT_TRUE(Logged("[MapResMine.LoadData] invalid MineResId=777"));
  EXPECT_EQ(registry.GetMapObj(kMine), nullptr);
  EXPECT_TRUE(Shown(registry.GetMapObj(kMine + 1), "Farm"));
}

TEST_F(MineTest, AModelThatIsStillLoadingIsNotHandedToTheNextObject) {
  Show(Mine(101));
  // The first mine goes before its load is awaited. When the Farm model arrives late, it must not
  // turn up on the mine that is shown next, whose own model is Sawmill.
  registry.RemoveMapObj(kMine);
  auto* next = ShowAs<MapResMine>(Mine(201, kMine + 1));
  EXPECT_TRUE(Shown(next, "Sawmill"));
  EXPECT_FALSE(Shown(next, "Farm"));
}

TEST_F(MineTest, AModelThatIsStillLoadingGoesWithItsMap) {
  using Velkin::BigSceneFx::View::VF;
  Show(Mine());
  map->UnloadBigScene();
  Enter();
  FinishLoads();
  EXPECT_TRUE(Logged("FamousCity")) << "which this map lacks";
  // The test holds no handle of the abandoned load, so it walks the low numbers and expects that
  // none still has an object. The name is printed to tell which one leaked.
  for (int handle = 1; handle < 100; ++handle) EXPECT_FALSE(VF::GetSafeObj(handle)) << VF::GetResName(handle);
}

TEST_F(MineTest, FollowsItsGatherer) {
  auto record = Mine();
  record->ObjHeader()->BountyHead(BountyHeadMapObject::New());
  // With the player as the owner of the bounty and no march yet, the bubble must show.
  record->ObjHeader()->BountyHead()->OwnerPlayerId(kPlayer);
  auto* mine = ShowAs<MapResMine>(record);
  auto armyOnCreation = [&] {
    // The command comes back as a raw pointer that the caller has to free, hence the unique_ptr
    // around it.
    return std::unique_ptr<CmdBuildCreateCenter::Cmd>(CmdBuildCreateCenter::CreateBuildCmd(static_cast<ObjectDataBase*>(mine)))
        ->ArmyId;
  };
  EXPECT_TRUE(HasWidget(mine, BountyBubble));
  EXPECT_EQ(armyOnCreation(), -1);

  const auto now = int32_t(TimeMod::Inst().GetServerTime());
  MapObjectMine& part = *record->Mine();
  part.MarchObjId(200'007);
  // Ten seconds at 0.5 a second make 5 units since the record. The march then has 20 + 5 = 25, and
  // the mine has 5 less than the 1000 it held, so 995.
  part.SyncTime(now - 10);
  part.GatherSpeed(0.5f);
  part.CurrentCollCnt(20);
  part.MarchLoad(200);
  record->BattleState(BattleState::New());
  // Fighting counts just where a march gathers, so the battle state is sent together with the
  // march id.
  record->BattleState()->IsInBattle(1);
  Change(record);
  // The two widgets exclude each other: the bubble gives way as soon as a march gathers.
  EXPECT_TRUE(HasWidget(mine, CollectionState) && !HasWidget(mine, BountyBubble));
  EXPECT_TRUE(HasWidget(mine, HeadHp)) << "he was found fighting";
  EXPECT_EQ(registry.GetResMineByArmyId(200'007), mine);
  EXPECT_EQ(armyOnCreation(), 200'007);
  EXPECT_EQ(std::pair(mine->CalcRemainCount(), mine->GetCurrentCollectCount()), std::pair(995, 25));
  int32_t remain;
  float time;
  std::string text;
  // A unit weighs 2 here, so a load of 200 takes 100 units. The 25 gathered are a quarter of it,
  // and the other 75 need 150 seconds at 0.5 a second. The tolerance below allows for the clock
  // running on during the test.
  EXPECT_FLOAT_EQ(mine->CalcCollect(remain, time, text, false, 2), 0.25f);
  EXPECT_NEAR(time, 150, 1.5);

  part.GatherSpeed(1000);  // the march's count goes up once a second
  Change(record);
  // A whole second adds 1000, so the remainder stays at 20 whatever the time. If parts of a second
  // counted, it would differ.
  EXPECT_EQ(mine->GetCurrentCollectCount() % 1000, 20);

  // Speed and load are both divisors in these sums. With zeros the share and the time must come
  // out as 0, not as infinity or NaN.
  part.GatherSpeed(0);
  part.MarchLoad(0);
  Change(record);
  EXPECT_EQ(mine->CalcCollect(remain, time, text, false, 2), 0);
  EXPECT_EQ(time, 0);

  // It gathers elsewhere by now. That this mine is empty is told later, when the player looks back at it.
  auto next = Mine(201, kMine + 1, 4);
  // For a while two mines name the same march, and the later one must win the lookup by army.
  next->Mine()->MarchObjId(200'007);
  Show(next);
  // Clearing the first mine must not wipe the entry that leads to the second by now.
  part.MarchObjId(0);
  Change(record);
  EXPECT_EQ(registry.GetResMineByArmyId(200'007), registry.GetMapObj(kMine + 1));
  registry.RemoveMapObj(kMine + 1);
  // Nor may the lookup fall back to the first mine once the second is gone.
  EXPECT_EQ(registry.GetResMineByArmyId(200'007), nullptr);
}

TEST_F(MineTest, SelectingRingsItAndOpensItsMenuOnce) {
  auto* mine = ShowAs<MapResMine>(Mine());
  EventHandler& bus = mine->EventHandler();
  bus.Notify_Select(true, true);
  // The menu opens with the click that follows the selection.
  bus.Notify_Clicked();
  EXPECT_TRUE(HasWidget(mine, SelectMine));
  host::GameObject* ring = Shown(mine, "CastleColliderRing");
  ASSERT_TRUE(ring);
  EXPECT_EQ(ring->transform()->LocalScale(), Vec3(3, 1, 2));
  EXPECT_EQ(RingColor(ring), host::Color(0, 1, 0, 1));

  // Selecting it again closes the menu, and the next click opens it anew, so one menu at most is
  // open.
  bus.Notify_Select(true, true);
  EXPECT_FALSE(HasWidget(mine, SelectMine));
  bus.Notify_Clicked();
  EXPECT_TRUE(HasWidget(mine, SelectMine));
  // Losing the selection takes both the menu and the ring away.
  bus.Notify_Select(false, true);
  EXPECT_FALSE(HasWidget(mine, SelectMine) || Shown(mine, "CastleColliderRing"));
}

TEST_F(MineTest, ShowsItsFootprintWhileSomethingIsPlaced) {
  // The state is set before the objects exist, so they have to ask for it when they appear.
  OpStateMain::CurrentState = eOpState::MoveCity;
  Show({Mine(), Castle(kPlayer, 5)});
  MapObjBase *mine = registry.GetMapObj(kMine), *own = registry.GetMapObj(kPlayer);
  ASSERT_TRUE(Shown(mine, "CastleColliderRing"));  // without being told: it came into view meanwhile
  // The player's own castle is the thing being moved, so it does not block the place.
  EXPECT_FALSE(Shown(own, "CastleColliderRing"));
  mine->EventHandler().Notify_MoveCityColliderStateChanged(true);
  EXPECT_EQ(RingColor(Shown(mine, "CastleColliderRing")), host::Color(1, 0, 0, 1));

  // For other buildings the own castle blocks like the mine does. Normal stands between the two so
  // that the rings must go and then come back.
  for (auto [state, ringed] :
       {std::pair{eOpState::AllianceBuilding, true}, {eOpState::Normal, false}, {eOpState::CommonBuilding, true}}) {
    OpStateMain::CurrentState = state;
    for (MapObjBase* obj : {mine, own}) {
      obj->EventHandler().Notify_OpStateChanged();
      EXPECT_EQ(Shown(obj, "CastleColliderRing") != nullptr, ringed) << int(state);
    }
  }
}

TEST_F(MineTest, IsNotSeenFromInsideTheHomeWhereverItWasOnTheWay) {
  auto* mine = ShowAs<MapResMine>(Mine());
  // The home is entered once from near and once from 200, where the mine is hidden already. Coming
  // back to 30 must not reveal it while the player is inside; the OutHome turn then resets the
  // state for the next distance.
  for (float distance : {30.0f, 200.0f})
    for (EHomeState where : {EHomeState::InHome, EHomeState::OutHome}) {
      Zoom(distance);
      GameState::HomeState(where);
      Frames();
      Zoom(30);
      EXPECT_EQ(Shown(mine, "Farm") != nullptr, where == EHomeState::OutHome) << distance;
    }
}

TEST_F(MineTest, TargetRingsTakeTurnsAndEachObjectGetsItsOwn) {
  int sounds = 0;
  Facade::Audio::AddSound = {this, [&](int32_t id, bool) {
                               // Sounds other than 92 are let through uncounted.
                               sounds += id == 92;
                               return Facade::Audio::Handle();
                             }};
  auto* mine = ShowAs<MapResMine>(Mine());
  auto rings = [&] {
    std::string shown;
    for (std::string ring : {"begin", "loop", "end", "xuanzhong"})
      shown += Shown(mine, "ep_public_anniu_" + ring) ? ring + " " : "";
    return shown;
  };
  mine->EventHandler().Notify_MarchTargetEnter(0, 1);
  // A second enter without an exit between must change nothing: neither a new ring nor more
  // sounds.
  mine->EventHandler().Notify_MarchTargetEnter(0, 1);
  EXPECT_EQ(rings(), "begin loop ");
  EXPECT_EQ(sounds, 2);  // of the content and of its proxy
  // By then the opening ring has run out and the loop carries on alone.
  Seconds(1.2f);
  EXPECT_EQ(rings(), "loop ");
  mine->EventHandler().Notify_MarchTargetExit(0, true);
  EXPECT_EQ(rings(), "end xuanzhong ");
  mine->EventHandler().Notify_MarchTargetEnter(0, 1);
  // The march lets go while the mine is out of sight. The loop must not be waiting when the camera
  // returns.
  Zoom(200);
  mine->EventHandler().Notify_MarchTargetExit(0, true);
  Zoom(30);
  EXPECT_THAT(rings(), testing::Not(testing::HasSubstr("loop")));
  mine->EventHandler().Notify_MarchTargetEnter(0, 1);

  // The mine is removed while it is still a target, so its rings are left running. The next mine
  // must start with its own.
  registry.RemoveMapObj(kMine);
  mine = ShowAs<MapResMine>(Mine(101, kMine + 1));
  mine->EventHandler().Notify_MarchTargetEnter(0, 1);
  EXPECT_EQ(rings(), "begin loop ");
}

TEST_F(MineTest, ABattleOnItsGroundBlastsSinksAndFadesIt) {
  auto record = Mine();
  auto* mine = ShowAs<MapResMine>(record);
  auto* renderer = Shown(mine, "Farm")->GetComponent<host::Renderer>();
  // Fading needs a material of its own. The shared one is kept here to prove that it is put back
  // afterwards.
  host::Material* stone = renderer->SharedMaterial();
  auto height = [&] { return mine->Content()->MainGO()->transform()->Position().y; };
  MapObjectHead& head = *record->ObjHeader();

  // Two marches are on their way, but the player is not in the list of those who sent them.
  head.GoingAttackMarhcNum(2);
  Change(record);
  EXPECT_FALSE(HasWidget(mine, MapBattleBuildInfo)) << "none of the player's business";
  head.GoingPlayerIdList({kPlayer});
  Change(record);
  EXPECT_TRUE(HasWidget(mine, MapBattleBuildInfo));

  // The second round shows that the first left nothing behind, such as a height or a material that
  // was not restored.
  for (int battle = 0; battle < 2; ++battle) {
    head.ExpandBatGround(true);
    head.BatState(true);
    Change(record);
    EXPECT_TRUE(Shown(mine, "Boom") && !HasWidget(mine, MapBattleBuildInfo));
    Seconds(2.5f);
    EXPECT_FALSE(Shown(mine, "Boom") || Shown(mine, "Pennant"));
    // The ground level is 105, and the building sinks by 0.8.
    EXPECT_NEAR(height(), 104.2f, 0.01f);
    EXPECT_LT(renderer->SharedMaterial()->GetColor("_BaseColor").a, 1);

    head.BatState(false);
    Change(record);
    Seconds(1.2f);
    EXPECT_NEAR(height(), 105, 0.01f);
    EXPECT_TRUE(renderer->SharedMaterial() == stone && Shown(mine, "Pennant"));
  }

  // From afar there is no model to fade.
  Zoom(50);
  auto besieged = Mine(401, kMine + 1);
  // This mine comes into view during a battle, and from a distance at which its model is not
  // loaded.
  besieged->ObjHeader()->BatState(true);
  mine = ShowAs<MapResMine>(besieged);
  Seconds(2);
  // Without a model the sinking must wait; it starts when the model has arrived near by.
  EXPECT_EQ(height(), 105);
  Zoom(30);
  FinishLoads();
  Seconds(2.5f);
  EXPECT_NEAR(height(), 104.2f, 0.01f);
  EXPECT_FALSE(Shown(mine, "Dust"));
  // Going far and back runs the showing again, which must not bring the effect back before the
  // battle ends.
  Zoom(200);
  Zoom(30);
  EXPECT_FALSE(Shown(mine, "Dust"));
  besieged->ObjHeader()->BatState(false);
  Change(besieged);
  EXPECT_TRUE(Shown(mine, "Dust"));
}

TEST_F(MineTest, HiddenEffectsServeAgain) {
  auto* mine = ShowAs<MapResMine>(Mine());
  MapResMineContentResProxy& proxy = *mine->Content()->ResProxy;
  auto loadTwo = [&] {
    // The set drops equal handles, so a size of 2 proves that two calls gave two effects.
    return std::set{proxy.LoadEffect("Dust.prefab", proxy.MainGo(), 1), proxy.LoadEffect("Dust.prefab", proxy.MainGo(), 1)};
  };
  const std::set first = loadTwo();
  EXPECT_TRUE(first.size() == 2 && Shown(mine, "Dust"));
  proxy.HideEffect("Dust.prefab");
  EXPECT_FALSE(Shown(mine, "Dust"));
  // Getting the same two handles again means that hidden effects are reused and not loaded anew.
  EXPECT_EQ(loadTwo(), first);
  // Hiding an effect that was never loaded just logs.
  proxy.HideEffect("Rain.prefab");
  EXPECT_TRUE(Logged("找不到特效：Rain.prefab"));
}

}  // namespace
}  // namespace SlgGame
