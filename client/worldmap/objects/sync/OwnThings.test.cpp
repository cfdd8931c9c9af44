// The player's castle, his alliance's, and his marches.
#include "engine/core/ClearMode.h"
#include "facade/Alliance.h"
#include "facade/Player.h"
#include "messages/game/alliance.h"
#include "messages/game/battle.h"
#include "messages/game/march_commands.h"
#include "messages/game/marches.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/castle/MapCastleContent.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/NearObjectMgrMod.h"
#include "worldmap/objects/testing/KindsTest.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/nodes/NodeHelper.h"

using namespace SlgGame;
using namespace SlgGame::Message;
using Velkin::BigSceneFx::eViewContentState, Velkin::BigSceneFx::NodeHelper;

namespace {

constexpr int64_t kMarch = 200'001, kAlliance = 7;
constexpr int32_t kOk = 100'200;

// Collects the ids of ended marches and of the tips shown, and builds the server records that the
// tests feed in through Recv.
class OwnThings : public KindsTest {
 protected:
  OwnThings() : KindsTest({}, R"({"Model_Base": [{"id": 1, "ECSUnitModel": "Cart", "ModelScale": 1}]})") {
    Facade::Player::MyMarchDelete += {this, [this](int64_t id, int32_t) { deleted.push_back(id); }};
    MapMainFix::ShowTips += {this, [this](int32_t id) { tips.push_back(id); }};
  }

  void RecvOwnCastle(int64_t id = kPlayer) {
    auto reply = SCRetPlayerCastle::New();
    reply->PlayerCatle(Castle(id));
    // The owner stays kPlayer whatever the id, so another id means the same player's castle under
    // a new number.
    reply->PlayerCatle()->Castle()->Playerid(kPlayer);
    Recv(reply);
  }
  // Built from the castle's own record, so the list entry and a castle seen on the map agree on
  // object and place. The server can differ, to make a member who stands elsewhere.
  static Held<AlncSimpleCastle> Member(int64_t id, int32_t server = 1) {
    const auto record = Castle(id, 300);
    auto entry = AlncSimpleCastle::New();
    entry->SimpleObj(record->ObjHeader()->SimpleMapObj());
    entry->Pos(record->ObjHeader()->Pos());
    entry->Playerid(id);
    entry->Race(1);
    entry->Lv(1);
    entry->ServerId(server);
    entry->MapConfId("1");
    return entry;
  }
  // Far from the view, so that nothing is drawn.
  static Held<MapObject> March(int64_t id = kMarch, HMarchType type = HM_MINE, int32_t seconds = 100) {
    auto record = Record(id, 300);
    auto path = HMarchPathInfo::New();
    path->RoutePosList({MapUtils::ClientPosToMsgMapPos({800, 0, 500}), MapUtils::ClientPosToMsgMapPos({900, 0, 500})});
    path->Pos(record->ObjHeader()->Pos());
    // The route is 100 units long and speed is written in ten-thousandths: 100 seconds give
    // 10'000, or one unit a second, and 50 seconds give 20'000.
    path->Speed(1'000'000 / seconds);
    path->ReachTime(1'700'000'000 + seconds);
    record->HMarch(MapObjectHMarch::New());
    auto& march = *record->HMarch();
    march.MarchType(type);
    march.MarchState(HS_MOVING);
    march.PlayerId(kPlayer);
    march.Path(path);
    return record;
  }
  // The message stands for the full list, so a march known before but absent from records has
  // ended.
  void RecvMarches(const Records& records) {
    auto all = SCGetAllMarchInfo::New();
    all->MapObjList(records);
    Recv(all);
  }

  PlayerMarchData& marches = PlayerMarchData::Inst();
  std::vector<int64_t> deleted;
  std::vector<int32_t> tips;
};

TEST_F(OwnThings, CastleAndMarchesWaitForTheMapUnlessTheyEndMeanwhile) {
  map->UnloadBigScene();
  RecvOwnCastle();
  RecvMarches({March(), March(kMarch + 1)});
  // The removal arrives while both marches are still held back, so it has to cancel the waiting
  // one; only kMarch + 1 may appear on entering.
  auto removal = SCHMarchRemove::New();
  removal->ObjId(kMarch);
  Recv(removal);
  EXPECT_EQ(registry.AllMapObjs().Count(), 0);
  Enter();
  log.Take();  // it has no cities
  EXPECT_EQ(player.MyCastle, registry.GetMapObj(kPlayer));
  EXPECT_TRUE(player.MyCastle && !marches.Get(kMarch) && marches.Get(kMarch + 1)->node);

  RecvMarches({March(kMarch + 2)});
  EXPECT_TRUE(marches.AllCount() == 1 && marches.Get(kMarch + 2)) << "one has ended while nobody could tell";

  map->UnloadBigScene();
  RecvMarches({March()});
  // An empty list must also cancel the march held back by the line before.
  RecvMarches({});  // he has none any more
  Enter();
  log.Take();
  EXPECT_FALSE(marches.Get(kMarch));
}

TEST_F(OwnThings, ReconnectingKeepsOnlyTheCastleAndLeavingKeepsItReadable) {
  RecvOwnCastle();
  RecvMarches({March()});
  Show(Mine());
  MapCastle* castle = player.MyCastle;
  const int64_t node = castle->node;
  // The castle keeps the very same node through a reconnect, while the march goes and is reported
  // as deleted.
  module.Clear(ClearMode::ForReconnect);
  EXPECT_EQ(registry.AllMapObjs().Count(), 1);
  EXPECT_TRUE(node && castle->node == node);
  EXPECT_EQ(deleted, std::vector{kMarch});

  registry.ClearAllData(ClearMode::CrossServer);
  // After the change of server the same id yields a new object. The player's pointer still leads
  // to the old one, which has lost its node but can be read.
  EXPECT_NE(Show(Castle()), castle);
  EXPECT_TRUE(player.MyCastle == castle && castle->id == kPlayer && !castle->node);
  RecvOwnCastle();
  // Removing the castle from the registry must clear both pointers to it, the player's and the
  // class's.
  registry.RemoveMapObj(kPlayer);
  EXPECT_FALSE(player.MyCastle || MapCastle::MyCastle);
}

TEST_F(OwnThings, ACastleThatMovesWhileThePlayerIsAtHomeStandsThereWhenHeLeaves) {
  RecvOwnCastle();
  registry.EnableViewportRequest = true;
  GameState::HomeState(EHomeState::InHome);
  // A move reaches the client as a deletion followed by an addition, both with the reason Move.
  // The offset counts from the castle's usual place, not from where it stands now.
  auto move = [&](float east) {
    const auto record = Castle(kPlayer, east);
    Change(record, eSMOCT_Del, eSMORT_Move);
    Change(record, eSMOCT_Add, eSMORT_Move);
  };
  const float before = player.MyCastle->Position().x;
  auto away = [&] { return player.MyCastle->Position().x - before; };
  move(300);
  EXPECT_EQ(away(), 0);
  GameState::HomeState(EHomeState::OutHome);
  Seconds(0.5f);
  EXPECT_EQ(away(), 300);

  GameState::HomeState(EHomeState::InHome);
  move(200);
  // The castle's own record puts it back at its usual place, and the move to 200 received before
  // it must not be applied afterwards.
  RecvOwnCastle();
  GameState::HomeState(EHomeState::OutHome);
  Seconds(0.5f);
  EXPECT_EQ(away(), 0) << "its own record came later";

  GameState::HomeState(EHomeState::InHome);
  move(200);
  // With requests switched off as he leaves, the move to 100 arrives before any time runs. The
  // result of 100 shows that the earlier 200 does not come back over it.
  registry.EnableViewportRequest = false;
  GameState::HomeState(EHomeState::OutHome);
  move(100);
  registry.EnableViewportRequest = true;
  Seconds(0.5f);
  EXPECT_EQ(away(), 100) << "it moved again as he left";
}

TEST_F(OwnThings, ANewIdForTheCastleKeepsItsNodeAndDisplacesTheHolder) {
  RecvOwnCastle();
  Show(Castle(kCastle, 5));
  MapCastle* castle = player.MyCastle;
  // The id belongs to another castle at this point. The player's object takes it over, the holder
  // disappears, and the layer's content is found under the new key and no longer under the old.
  RecvOwnCastle(kCastle);
  EXPECT_EQ(registry.GetMapObj(kCastle), castle);
  EXPECT_EQ(registry.GetAllMapObjCountByType<MapCastle>(), 1);
  EXPECT_EQ(module.LayerMapCastle->GetContentByKey(kCastle), castle->baseContent);
  EXPECT_FALSE(NodeHelper::Exist(kPlayer, module.LayerIDMapCastle));
}

TEST_F(OwnThings, MembersNeverGrowStaleUntilTheyLeave) {
  const auto guest = Castle();
  guest->Castle()->PlayerServerId(9);
  RecvOwnCastle();
  View({guest});
  player.AllianceId = kAlliance;
  Facade::Player::OnAllianceJoin();
  registry.ReqAllianceMemberCastleData();
  EXPECT_EQ(Sent<CSRequestAlncCastleList>().size(), 1u);
  auto list = SCRetAlncCastleList::New();
  list->AlncId(kAlliance);
  list->LeaderPlayerId(kCastle);
  // Of four entries two count: the player's own castle and the one on server 9 are left out.
  list->CastlelistList({Member(kPlayer), Member(kCastle), Member(kCastle + 1), Member(kCastle + 2, 9)});
  Recv(list);
  ASSERT_EQ(registry.GetMyAllianceCastle().size(), 2u);
  MapCastle* leader = registry.GetCastle(kCastle);
  EXPECT_TRUE(leader->IsMyAllianceLeader() && leader->RelationType() == eRelationType::Ally);
  // With this serial a member's castle is never behind the current view, so it does not age out of
  // the map.
  EXPECT_EQ(leader->DataSerialNum(), MapObjMgrMod::kForever);
  EXPECT_EQ(leader->PlayerServerId(), 9) << "where he is at home, not where his castle stands";

  auto update = SCAlncCastleUpdate::New();
  update->UpdateType(eACUT_REMOVE);
  update->AlncCastle(Member(kCastle));
  Recv(update);
  EXPECT_EQ(leader->RelationType(), eRelationType::Other);
  // From here on it ages like any stranger's castle, counting from the latest complete view.
  EXPECT_EQ(leader->DataSerialNum(), registry.CompleteSerialNum());

  MapCastle* other = registry.GetCastle(kCastle + 1);
  // The full list brings the leader back, so there are two members again before the shorter list
  // arrives.
  Recv(list);
  Settle();
  auto moved = Member(kCastle + 1);
  moved->Pos(Castle(1, 5)->ObjHeader()->Pos());
  list->CastlelistList({moved});
  Recv(list);
  Settle();
  EXPECT_EQ(registry.GetMyAllianceCastle().size(), 2u) << "nobody has asked: it may be a part of the list";
  // Once the cached id is cleared and the list requested, the same single entry counts as the
  // whole list, and whoever is missing from it has left.
  registry.ClearAlncCacheId();
  registry.ReqAllianceMemberCastleData();
  Recv(list);
  // A castle without content is compared as Null, so the test fails there instead of crashing.
  EXPECT_EQ(other->Content() ? other->Content()->ViewState() : eViewContentState::Null, eViewContentState::Showing)
      << "it came into view while nobody told of it";
  EXPECT_EQ(leader->DataSerialNum(), registry.CompleteSerialNum()) << "he has left meanwhile";
  EXPECT_EQ(registry.GetMyAllianceCastle().size(), 1u);
  player.AllianceId = 0;
  Facade::Player::OnAllianceOut();
  EXPECT_TRUE(registry.GetMyAllianceCastle().empty());
  EXPECT_EQ(other->RelationType(), eRelationType::Other);
  EXPECT_EQ(other->DataSerialNum(), registry.CompleteSerialNum());
}

TEST_F(OwnThings, AnEnemysMarchTurnsRedAsSoonAsHeIsOne) {
  auto record = March();
  record->HMarch()->PlayerId(9);
  record->HMarch()->AllianceId(kAlliance);
  View({record});
  Frames();
  MapObjBase* march = registry.GetMapObj(kMarch);
  std::vector<uint64_t> told;
  march->RegDataRefreshEvent({this, [&](IObjEventData& e) { told.push_back(static_cast<DataRefreshedEvent&>(e).DataDirtyMask); }});
  player.AddEnemyAlliance(kAlliance);
  // The second call changes no relation, so only one refresh may be told.
  for (int again = 0; again < 2; ++again) registry.OnAllianceEnemyChange();
  EXPECT_EQ(march->RelationType(), eRelationType::Enemy);
  EXPECT_EQ(told, std::vector{DataRefreshedBitFlag::RelationChanged});
}

TEST_F(OwnThings, WhoMarchesAtTheCastleTurnsRedThoughHeIsKnownBeforeIt) {
  auto record = March();
  record->HMarch()->PlayerId(9);
  record->HMarch()->TargetObjId(kPlayer);
  View({record});
  Frames();
  // The march is already on the map as a stranger's when its target turns out to be the player's
  // castle, so the castle's arrival must bring its relation up to date.
  RecvOwnCastle();
  EXPECT_EQ(registry.GetMapObj(kMarch)->RelationType(), eRelationType::Enemy);
}

TEST_F(OwnThings, TheAllianceHearsOfItsLeaderAndItsCities) {
  Rows(R"({"MapPos_City": [{"id": 4, "BuildingID": 40}]})");
  std::vector<int64_t> told;
  Facade::Alliance::OnAllianceLeaderChange += {this, [&](int64_t before, int64_t now) { told.insert(told.end(), {before, now}); }};
  Facade::Alliance::OnAllianceOccupyTheCity += {this, [&](int32_t building) { told.push_back(building); }};
  // Each change is told with the leader before and after: 0 to kCastle, then kCastle to kPlayer.
  for (int64_t leader : {kCastle, kPlayer}) {
    auto change = SCLeaderChange::New();
    change->LeaderPlayerId(leader);
    Recv(change);
  }
  // Only the first battle is told, as building 40 from the row of city 4. The second is lost, and
  // city 5 has no row, which is logged.
  for (auto [type, won, city] :
       {std::tuple{BattleType::CITY, true, 4}, {BattleType::CITY, false, 4}, {BattleType::CITY, true, 5}}) {
    auto result = SCBattleResult::New();
    result->BattleType(type);
    result->Result(won);
    result->CityId(city);
    Recv(result);
  }
  EXPECT_TRUE(Logged("找不到 id:5"));
  EXPECT_EQ(told, (std::vector<int64_t>{0, kCastle, kCastle, kPlayer, 40}));
}

TEST_F(OwnThings, MarchesTakeOverTheirIdsAndLeaveTheirListsOnce) {
  View({March(), Mine()});
  MapObjBase* seen = registry.GetMapObj(kMarch);
  // The first march was already seen in the view and its object is kept. The second is an
  // exploring one and goes to the bounty list, outside AllCount. The third has the id of a mine
  // and is refused.
  RecvMarches({March(), March(kMarch + 1, HM_EXPLORE), March(kMine)});
  EXPECT_TRUE(Logged("id:300001 已有对象 类型为:MapResMine, 不是创建类型MapCommonMarch"));
  EXPECT_EQ(marches.Get(kMarch), seen);
  EXPECT_TRUE(marches.AllCount() == 1 && marches.GetBountyMarch(kMarch + 1));

  registry.RemoveMapObj(kMarch);
  EXPECT_EQ(marches.AllCount(), 0);
  // The march changes its type here and so its list. The empty message after it must end it in
  // both, with a single report in deleted.
  RecvMarches({March(kMarch + 1, HM_MINE)});
  RecvMarches({});
  EXPECT_TRUE(marches.BountyMarchs().empty() && marches.AllArmys().empty() && !registry.GetMapObj(kMarch + 1));
  EXPECT_EQ(deleted, (std::vector{kMarch, kMarch + 1}));
}

TEST_F(OwnThings, AMarchThatIsRemovedAsItLosesItsNodeGetsNoOther) {
  RecvMarches({March()});
  MapObjBase* cart = registry.GetMapObj(kMarch);
  // The change to HM_BATTLE takes the old node away, and this handler removes the march in the
  // middle of that update. The update must then not go on to create a new node for an object that
  // has been given back.
  cart->RegNodeRemovedEvent({this, [&](IObjEventData&) { registry.RemoveMapObj(kMarch); }});
  RecvMarches({March(kMarch, HM_BATTLE)});
  EXPECT_TRUE(marches.AllArmys().empty());
  EXPECT_EQ(cart->node, 0) << "it lies in the pool";
}

TEST_F(OwnThings, ASpeedUpCountsOnlyWhenGrantedAndWithAnotherArrival) {
  RecvMarches({March()});
  int updates = 0;
  Facade::Player::MyMarchUpdate += {this, [&](int64_t) { ++updates; }};
  // The count runs on through the three replies: a grant with the same arrival adds nothing, a
  // refusal with code 5 only shows its tip, and a grant that halves the time adds one.
  for (auto [code, seconds, expected] : {std::tuple{kOk, 100, 0}, {5, 50, 0}, {kOk, 50, 1}}) {
    auto reply = SCHMarchAddSpeed::New();
    reply->Code(code);
    reply->March(March(kMarch, HM_MINE, seconds));
    Recv(reply);
    EXPECT_EQ(updates, expected);
  }
  EXPECT_EQ(tips, std::vector{5});

  // Less than a second is saved: 100.4 seconds become 100.
  auto slow = March();
  auto reply = SCHMarchAddSpeed::New();
  // 9'960 stands for 0.996 units a second, while the arrival time in the record stays the same as
  // in the reply. The new speed must be taken over even so.
  slow->HMarch()->Path()->Speed(9'960);
  RecvMarches({slow});
  reply->Code(kOk);
  reply->March(March());
  Recv(reply);
  EXPECT_EQ(marches.Get(kMarch)->Speed(), 1);
}

TEST_F(OwnThings, NearnessHoldsBothWaysUntilItEndsOrThePlayerLeaves) {
  auto& near = NearObjectMgrMod::Inst();
  View({Mine(), Castle()});
  // The mine is reported twice but may be listed only once, ahead of the castle.
  for (auto [layer, id] : {std::pair{5, kMine}, {5, kMine}, {4, kCastle}}) NodeHelper::OnNearTargetAction(3, 10, layer, id);
  EXPECT_EQ(*near.GetNearByObjId(10), (std::vector{kMine, kCastle}));
  EXPECT_EQ(*near.GetNearByLayerObjId(kMine, 3), std::vector<int64_t>{10});
  EXPECT_EQ(near.GetNearByObj<MapCastle>(10), registry.GetMapObj(kCastle));
  EXPECT_EQ(near.GetNearAllByObj<MapObjBase>(10).size(), 2u);
  // The neighbours are on layers 5 and 4, so ignoring 6 changes nothing, while ignoring 5 gives
  // false although the castle is near too.
  EXPECT_TRUE(near.HasNearObj(10, 6) && !near.HasNearObj(10, 5));
  NodeHelper::OnFarTargetAction(3, 10, 5, kMine);
  near.Clear(ClearMode::ForReconnect);
  // With the mine gone, layer 5 no longer hides the castle, and the mine's own side of the pair
  // has vanished as well. The reconnect has cleared nothing.
  EXPECT_TRUE(near.HasNearObj(10, 5) && !near.GetNearByObjId(kMine));
  near.Clear(ClearMode::ForLogin);
  EXPECT_EQ(near.GetDebugString(), "");
}

}  // namespace
