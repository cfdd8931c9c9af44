/*
 * Plays the server and the player's finger against the object registry, and checks what it asks
 * for, holds and shows. A view takes two steps: the answer to a simple request lists under a
 * serial what is in sight, then the registry requests full records for what is new or changed.
 * Ask, SimpleReply and FullReply drive these steps singly, so that a test can delay, split, lose
 * or reorder them. Requests and events pile up in the fixture until Sent or Heard takes them out,
 * so a check sees what came since the last such call, and a bare call serves to discard.
 */
#include "worldmap/objects/sync/MapObjMgrMod.h"

#include "engine/core/ClearMode.h"
#include "facade/Touch.h"
#include "facade/World.h"
#include "host/objects/GameObject.h"
#include "messages/game/march_commands.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/objects/testing/ObjectsTest.h"
#include "worldmap/objects/testing/PlainKind.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/layers/Content.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/TouchBridgeComponent.h"

using namespace SlgGame;
using namespace SlgGame::Message;
using testing::ElementsAre;

namespace {

// The tests number their objects from 1; the id is kPlain plus that number.
class Registry : public ObjectsTest, public PlainKind {
 protected:
  // The places repeat after a hundred, the ids don't: 23 lies at (3, 2), and 101 at (1, 0) like 1.
  static Records Plain(int count, int first = 1) {
    Records records;
    for (int n = first; n < first + count; ++n) records.push_back(Record(kPlain + n, float(n % 10), float(n / 10 % 10)));
    return records;
  }
  MapObjBase* Obj(int n) { return registry.GetMapObj(kPlain + n); }
  // Needs one PlainObj to have been registered before, as the list is null until then.
  int WithNodes() {
    return int(std::ranges::count_if(*registry.GetAllMapObjByType<PlainObj>(), [](MapObjBase* obj) { return obj->node; }));
  }
  // Joins the ids of all full requests in the order in which they were asked for. It takes the
  // requests out, so a second call tells only what was asked for since.
  std::vector<int64_t> Fetched() {
    std::vector<int64_t> all;
    for (const auto& request : Sent<CSReqFullMapData>())
      for (int64_t id : request->ObjIdsList()) all.push_back(id - kPlain);
    return all;
  }
  // `east` counts from kStart, not from where the camera is now. The half second lets it come to
  // rest, without which no request would go out.
  void Look(float east) {
    Control().ResetPos(kStart + host::Vec3(east, 0, 0), 50);
    Seconds(0.5f);
  }
};

TEST_F(Registry, FetchesOnlyWhatIsNewOrChangedAndNotTwiceInThreeSeconds) {
  Hear(Facade::World::OnMapObjDataBatchAllRecved, "complete");
  Records records = Plain(3);
  View({records[0], records[1]});
  EXPECT_THAT(Fetched(), ElementsAre(1, 2));
  Heard();

  // Now the first is unchanged, the second has a newer version and the third is unknown, so only 2
  // and 3 may be fetched. Their full records never arrive.
  records[1]->ObjHeader()->SimpleMapObj()->Version(2);
  const int32_t lost = Ask();
  Recv(SimpleReply(lost, records));
  EXPECT_THAT(Fetched(), ElementsAre(2, 3));
  // The list alone confirms an object whose version is the same; no full record is needed to raise
  // its serial.
  EXPECT_EQ(Obj(1)->DataSerialNum(), lost);
  Recv(SimpleReply(Ask(), records));
  EXPECT_THAT(Fetched(), ElementsAre());
  // With nothing to fetch of its own, this serial completes at once, although the one before it is
  // still open.
  EXPECT_EQ(Heard(), Format("complete({0}) ", lost + 1));
  Seconds(3.1f);
  Recv(SimpleReply(Ask(), records));
  EXPECT_THAT(Fetched(), ElementsAre(2, 3));
}

// The last argument of both replies is the number of parts in which that answer comes, so an
// answer stays open until as many have arrived.
TEST_F(Registry, OverlappingSerialsLoseNothing) {
  const Records records = Plain(2);
  const int32_t older = Ask();
  Recv(SimpleReply(older, records, 2));
  Recv(SimpleReply(older, {}, 2));  // needs nothing, but the full records are still owed
  const int32_t newer = Ask();
  // Only the first of two parts, so the newer serial stays open to the end of the test.
  Recv(SimpleReply(newer, {records[1]}, 2));
  EXPECT_FALSE(registry.ReqSimpleObjData(10, 20, 2, 2, 0, false, true));
  // Only one waiting request is kept, and the later call replaces the earlier: what goes out below
  // has a ReqY of 4000, which is 40 in hundredths, not 2000.
  EXPECT_FALSE(registry.ReqSimpleObjData(30, 40, 2, 2, 0, false, true));
  sent.clear();

  Recv(FullReply(older, {records[0]}, 2));
  EXPECT_LT(registry.CompleteSerialNum(), older);
  Recv(FullReply(older, {records[1]}, 2));
  EXPECT_EQ(registry.LastCompleteSerialNumInLod2(), older);
  EXPECT_EQ(Obj(1)->DataSerialNum(), older);
  // Its data came under the older serial, but the newer list had already named it, and a late
  // record must not set the serial back.
  EXPECT_EQ(Obj(2)->DataSerialNum(), newer);
  const auto parked = Sent<CSReqSimpleMapData>();
  ASSERT_EQ(parked.size(), 1u);
  EXPECT_EQ(parked[0]->ReqY(), 4000);

  // The older serial is complete by now, so whatever else comes under it makes no object.
  Recv(FullReply(older, Plain(1, 9)));
  EXPECT_FALSE(Obj(9));
  Recv(FullReply(0, {}));
  EXPECT_TRUE(Logged("OnSCRetFullMapData 批号非法:0"));
}

TEST_F(Registry, ARecordThatComesAfterTheNextViewIsStillShown) {
  const Records records = Plain(2);
  const int32_t older = Ask();
  Recv(SimpleReply(older, records));
  // The record isn't requested a second time, so this serial has nothing to wait for. The older
  // answer must still be taken when it comes, or the object would never appear.
  Recv(SimpleReply(Ask(), {records[0]}));  // complete: the older one has asked for the record
  Recv(FullReply(older, records));
  Frames();
  EXPECT_TRUE(Obj(1)->node);
  EXPECT_FALSE(Obj(2)->node) << "the newest view doesn't hold the second";
}

// Each part of the list leads to a full request of its own: two records for the first, three for
// the second, each told in as many parts. The serial completes with the fifth record, in whatever
// order they come; after four it must still be open.
TEST_F(Registry, AViewThatIsToldInPartsIsFetchedWhole) {
  const Records records = Plain(5);
  const int32_t serial = Ask();
  Recv(SimpleReply(serial, {records[0], records[1]}, 2));
  Recv(FullReply(serial, {records[0]}, 2));
  Recv(SimpleReply(serial, {records[2], records[3], records[4]}, 2));
  // The replies to both requests may mix.
  Recv(FullReply(serial, {records[2]}, 3));
  Recv(FullReply(serial, {records[3]}, 3));
  Recv(FullReply(serial, {records[1]}, 2));
  EXPECT_LT(registry.CompleteSerialNum(), serial);
  Recv(FullReply(serial, {records[4]}, 3));
  EXPECT_TRUE(Obj(5));
  EXPECT_EQ(registry.CompleteSerialNum(), serial);
}

TEST_F(Registry, AFarViewThatIsAnsweredFirstHidesNothingOfTheNearOne) {
  Show(Plain(1));
  const int32_t near = Ask();
  Recv(SimpleReply(near, Plain(2)));
  // A request of another level overtakes the near one and is answered with nothing. If that raised
  // the serial below which objects are hidden, the first object would vanish while the near
  // answer, which holds it, is still on its way.
  registry.ReqSimpleObjData(kStart.x, kStart.z, 3, 4);
  Recv(SimpleReply(registry.RequestingSerialNum(), {}));
  Recv(FullReply(near, Plain(1, 2)));
  Settle();
  EXPECT_TRUE(PlainObj::NodeHelper::IsVisible(Obj(1)->node));
}

TEST_F(Registry, ALateAnswerHidesNothingWhereThePlayerHasGoneMeanwhile) {
  // So small a server view makes a step of 3 units leave it, and every move below calls for a new
  // request.
  Rows(R"({"Common_Params": [{"id": 1, "ParameterName": "ServerViewportSize", "ParameterValue": "1#1"}]})");
  Show(Plain(1));
  registry.EnableViewportRequest = true;
  // Hiding happens when the scene culls, so culling is forced four times; a single frame without
  // the object counts as a failure.
  auto keepsShowing = [&] {
    bool always = true;
    for (int i = 0; i < 4; ++i) {
      map->Active->ForceCullingNextFrame(true);
      Frames(2);
      always &= PlainObj::NodeHelper::IsVisible(Obj(1)->node);
    }
    return always;
  };
  float east = 0;
  for (bool drags : {false, true}) {
    registry.RefreshViewPort();
    const int32_t late = registry.RequestingSerialNum();
    if (drags) Facade::Touch::OnSingleTouchBegin(0, 0);
    Control().ResetPos(kStart + host::Vec3(east += 3, 0, 0));
    Frames();
    // This answer lacks the object and is the newest there is, but the camera has already moved on
    // and the next request hasn't gone out. In the second round the finger holds that request back
    // even longer.
    Recv(SimpleReply(late, {}));
    EXPECT_TRUE(keepsShowing()) << drags;
    if (drags) Facade::Touch::OnSingleTouchEnd(0, 0, true);
    EXPECT_TRUE(keepsShowing()) << drags;
    ASSERT_EQ(registry.RequestingSerialNum(), late + 1);
    Recv(SimpleReply(late + 1, Plain(1)));
    EXPECT_TRUE(keepsShowing()) << drags;
  }
  // A lost answer must not keep old objects in sight for good: once the newest request is
  // answered, none newer is to come and the hiding goes on.
  Look(east += 3);  // the answer to this one is lost
  Look(east += 3);
  Recv(SimpleReply(registry.RequestingSerialNum(), {}));
  EXPECT_FALSE(keepsShowing()) << "what the newest answer leaves out is gone";
}

TEST_F(Registry, NodesCome32AFrameAndGoFourViewsAfterTheLast) {
  View(Plain(70));
  Frames();
  // Those listed last get their nodes first. The 70 take three steps: 32, 32 and 6.
  EXPECT_TRUE(Obj(70)->node && !Obj(1)->node);
  for (int expected : {32, 64, 70}) {
    EXPECT_EQ(WithNodes(), expected);
    Frames();
  }
  // The other 69 keep their nodes while three views pass without them and lose them together with
  // the fourth. The objects themselves stay registered.
  for (int expected : {70, 70, 70, 1}) {
    View(Plain(1));
    Frames();
    EXPECT_EQ(WithNodes(), expected);
  }
  EXPECT_EQ(registry.GetAllMapObjCountByType<PlainObj>(), 70);

  View(Plain(1, 2));
  View(Plain(1, 3));
  Frames();
  EXPECT_TRUE(Obj(3)->node && !Obj(2)->node) << "the newest view doesn't hold the second";
}

// After the three empty views the first hundred is four views behind and the second three, so
// nothing goes. Two more make it six and five, and both may go, but only 47 of the 200 do, all
// from the second hundred. Each wait of 26 seconds outlasts GCInterval.
TEST_F(Registry, TheTrimKeeps153OfAClassAndWhatWasSeenOfLate) {
  View(Plain(100));
  View(Plain(100, 101));
  for (int i = 0; i < 3; ++i) View({});
  Seconds(26);
  EXPECT_EQ(registry.GetAllMapObjCountByType<PlainObj>(), 200) << "none is five views behind";
  View({});
  View({});
  Seconds(26);
  EXPECT_EQ(registry.GetAllMapObjCountByType<PlainObj>(), 153);
  for (int n = 1; n <= 100; ++n) ASSERT_TRUE(Obj(n)) << "those seen last go first";
}

TEST_F(Registry, AsksWhenTheCameraRestsBeyondTheMargin) {
  const host::Vec2 seen = map->Active->currentKnow.ViewportWorldSize;
  // The server's view is 20 units wider than the visible one, which leaves a margin of 10 on each
  // side.
  Rows(Format(R"({{"Common_Params": [{{"id": 1, "ParameterName": "ServerViewportSize", "ParameterValue": "{0}#{1}"}}]}})",
              seen.x + 20, seen.y + 20));
  registry.EnableViewportRequest = true;
  registry.RefreshViewPort();
  sent.clear();
  // The distance counts from the last request, not from the start: 9 is within the margin, 11 is
  // beyond it and asks, 2 is then only 9 away, and 0 is 11 away and asks again.
  for (auto [east, asked] : {std::pair{9.f, 0u}, {11.f, 1u}, {2.f, 0u}, {0.f, 1u}}) {
    Look(east);
    EXPECT_EQ(Sent<CSReqSimpleMapData>().size(), asked) << east;
  }

  Facade::Touch::OnSingleTouchBegin(0, 0);
  Look(40);
  EXPECT_TRUE(sent.empty()) << "the finger is still down";
  Facade::Touch::OnSingleTouchEnd(0, 0, true);
  Seconds(0.5f);
  auto requests = Sent<CSReqSimpleMapData>();
  ASSERT_EQ(requests.size(), 1u);
  // Requests carry hundredths of a unit.
  EXPECT_NEAR(requests[0]->ReqX(), 54000, 1);
  Facade::Touch::OnSingleTouchBegin(0, 0);
  // A pinch ends with this event alone. It must lift the finger too, or the registry would go on
  // waiting for the end of a drag.
  Facade::Touch::OnSingleTouchEndIgnoreUI(0, 0, false);
  Look(80);
  Look(40);
  EXPECT_EQ(Sent<CSReqSimpleMapData>().size(), 2u) << "after a pinch";
  Facade::Touch::OnSingleTouchBegin(0, 0);
  Facade::Touch::OnSingleTouchEndIgnoreUI(0, 0, false);
  for (float east = 40; east < 80; ++east) {
    Control().ResetPos(kStart + host::Vec3(east, 0, 0));
    Frames();
  }
  EXPECT_GT(Sent<CSReqSimpleMapData>().size(), 1u) << "during one";
  Look(40);
  Sent<CSReqSimpleMapData>();

  Facade::Touch::OnSingleTouchBegin(0, 0);
  Facade::Touch::OnSingleTouchEnd(0, 0, true);
  auto* march = host::GameObject::Create("march");
  auto& orders = Part<Velkin::BigSceneFx::CameraControlCommandQueueComponent>();
  orders.Push_Following(march, nullptr, {});
  orders.Execute({}, nullptr, nullptr, true);
  // The march goes 39 units in steps of one. Every eleventh step leaves the margin of the last
  // request, at 51, 62 and 73, which makes three.
  for (float east = 40; east < 80; ++east) {
    march->transform()->Position(kStart + host::Vec3(east, 0, 0));
    Seconds(0.1f);
  }
  EXPECT_EQ(Sent<CSReqSimpleMapData>().size(), 3u) << "on the way with a march, which the player follows right after a drag";
  host::DestroyNow(march);
  Look(40);
  Sent<CSReqSimpleMapData>();

  Control().ResetPos(kStart + host::Vec3(40, 0, 0), 200);
  Seconds(0.5f);
  requests = Sent<CSReqSimpleMapData>();
  ASSERT_EQ(requests.size(), 1u) << "a higher level always asks";
  EXPECT_EQ(requests[0]->LodLv(), 3);

  // Earlier requests are still unanswered, so this one is parked. The clear has to forget it
  // together with them.
  registry.ReqSimpleObjData(50, 50, 2, 2, 0, false, true);
  registry.Clear(ClearMode::ForLogin);
  sent.clear();
  // The corner is within 10 units of a zero centre, so a last view that was merely zeroed but
  // still counted would swallow this request.
  registry.ReqRefreshViewport(1, 1, 2);
  Seconds(0.5f);
  requests = Sent<CSReqSimpleMapData>();
  ASSERT_EQ(requests.size(), 1u) << "the next world's first view, also in the map's corner";
  Recv(SimpleReply(requests[0]->SerNum(), {}));
  EXPECT_TRUE(sent.empty()) << "what waited for the last world's answers";
}

TEST_F(Registry, AsksForThePlaceWhereATapStopsAFling) {
  Rows(R"({"Common_Params": [{"id": 1, "ParameterName": "ServerViewportSize", "ParameterValue": "1#1"}]})");
  auto& camera = Part<Velkin::BigSceneFx::TouchBridgeComponent>();
  registry.EnableViewportRequest = true;
  registry.RefreshViewPort();
  Seconds(0.5f);
  sent.clear();
  int x = 1200;
  // The camera and the registry hear touches through different entrances, so each touch is given
  // to both.
  camera.OnSingleTouchBegin(x, 300);
  Facade::Touch::OnSingleTouchBegin(x, 300);
  for (int i = 0; i < 5; ++i) {
    camera.OnSingleTouchMoved(x -= 150, 300);
    Frames();
  }
  camera.OnSingleTouchEnd(x, 300, true);
  Facade::Touch::OnSingleTouchEnd(x, 300, true);
  Frames(4);
  // The tap stops the camera short of where the fling would have ended, and doesn't count as a
  // move itself. The last request must still name the place where the camera stands.
  camera.OnSingleTouchBegin(x, 300);
  Facade::Touch::OnSingleTouchBegin(x, 300);
  camera.OnSingleTouchEnd(x, 300, false);
  Facade::Touch::OnSingleTouchEnd(x, 300, false);
  Seconds(1);
  const auto requests = Sent<CSReqSimpleMapData>();
  ASSERT_FALSE(requests.empty());
  EXPECT_NEAR(float(requests.back()->ReqX()) / 100, Control().ViewPos().x, 0.1f);
}

// Changes are ignored in these states, so the removal leaves the object there. One request makes
// up for it afterwards, but none goes out where nothing was missed.
TEST_F(Registry, WhatItMissesAtHomeOrWhileTheGameReconnectsIsAskedForAfterwards) {
  Show(Plain(1));
  registry.EnableViewportRequest = true;
  registry.RefreshViewPort();
  sent.clear();
  for (auto [home, state, changes] : {std::tuple{EHomeState::InHome, GameState::NORMAL, false},
                                      {EHomeState::InHome, GameState::NORMAL, true},
                                      {EHomeState::OutHome, GameState::RECONNECT, true}}) {
    GameState::HomeState(home);
    GameState::EnterState(state);
    if (changes) Change(Plain(1)[0], eSMOCT_Del);
    EXPECT_TRUE(Obj(1) && sent.empty());
    GameState::HomeState(EHomeState::OutHome);
    GameState::EnterState(GameState::NORMAL);
    Seconds(0.5f);
    EXPECT_EQ(Sent<CSReqSimpleMapData>().size(), changes);
  }
}

TEST_F(Registry, RequestsStayOnTheMap) {
  // A centre slightly off the map is moved to its edge, so -10 becomes 0 and 1415 becomes 1400;
  // one further out, or no number at all, is refused. Here -1 means that no request went.
  for (auto [x, expected] : {std::pair{-10.f, 0}, {-25.f, -1}, {1415.f, 140000}, {1420.f, -1}, {NAN, -1}}) {
    const bool went = registry.ReqSimpleObjData(x, 5, 2, 7);
    const auto requests = Sent<CSReqSimpleMapData>();
    EXPECT_EQ(went ? requests.at(0)->ReqX() : -1, expected) << x;
    if (went) EXPECT_EQ(requests[0]->LodLv(), 3);
  }
}

TEST_F(Registry, ChangesComeOncePerVersionAndRemovalsByTheirReason) {
  const auto record = Plain(1)[0];
  Change(record);
  EXPECT_FALSE(Obj(1)) << "an update makes nothing";
  Change(record, eSMOCT_Add);
  MapObjBase* obj = Obj(1);
  obj->RegDataRefreshEvent({this, [this](IObjEventData&) { heard += "refresh "; }});
  // The new object, this update and the full reply all carry one version, and together they cause
  // a single refresh.
  Change(record);
  Recv(FullReply(Ask(), {record}));
  Frames();
  EXPECT_EQ(Heard(), "refresh ");

  Change(record, eSMOCT_Del, eSMORT_Move);
  EXPECT_TRUE(Obj(1));
  auto del = SCMapObjChanged::New();
  del->ChangeType(eSMOCT_Del);
  del->MapObj(record);
  // A plain removal waits for the end of the frame, so whoever is added again before that keeps
  // the object.
  for (auto reason : {eSMORT_None, eSMORT_Move}) {
    Recv(del);
    Change(record, eSMOCT_Add, reason);
    EXPECT_TRUE(Obj(1)) << "added again in the same frame";
  }
  Recv(del);
  View({record});
  Frames();
  EXPECT_TRUE(Obj(1)) << "the view that was told after its removal holds it";
  // With this reason the object stays for about three seconds: it is there after 2.8 and gone
  // after 3.2.
  Change(record, eSMOCT_Del, eSMORT_System);
  Seconds(2.8f);
  EXPECT_TRUE(Obj(1));
  Seconds(0.4f);
  EXPECT_FALSE(Obj(1));

  Heard();
  View({record});
  EXPECT_EQ(Obj(1), obj) << "from the pool";
  obj->Steps.After(0.1f, [this] { heard += "late "; });
  registry.RemoveMapObj(obj->id);
  Seconds(0.5f);
  EXPECT_EQ(Heard(), "") << "neither its refresh nor its timer outlives it";
}

TEST_F(Registry, OnlyWhoIsAddedAgainEscapesALateRemoval) {
  const auto record = Plain(1)[0];
  // An update doesn't call off the pending removal, an add does. A clear drops it as well;
  // otherwise it would hit the object that comes next under the same id.
  for (auto [cleared, next] : {std::pair{false, eSMOCT_Update}, {false, eSMOCT_Add}, {true, eSMOCT_Add}}) {
    Change(record, eSMOCT_Add);
    Change(record, eSMOCT_Del, eSMORT_System);
    if (cleared) registry.Clear(ClearMode::ForReconnect);
    Change(record, next);
    Seconds(3.2f);
    EXPECT_EQ(Obj(1) != nullptr, next == eSMOCT_Add);
  }
  auto del = SCMapObjChanged::New();
  del->ChangeType(eSMOCT_Del);
  del->Reason(eSMORT_Die);
  del->MapObj(record);
  Recv(del);
  Sent<CSReqFullMapData>();
  View({record});
  // The version is the one already known, which normally needs no fetch, but one that died begins
  // anew.
  EXPECT_EQ(Sent<CSReqFullMapData>().size(), 1u) << "or it would show the dead one";
}

TEST_F(Registry, BadRecordsLeaveTheRestOfTheirReplyAlone) {
  using Spoil = void (*)(Held<MapObject>&);
  const std::pair<Spoil, const char*> cases[] = {
      {[](Held<MapObject>& r) { r = MapObject::New(); }, "没有 ObjHeader"},
      {[](Held<MapObject>& r) { r->ObjHeader(MapObjectHead::New()); }, "没有 SimpleMapObj"},
      {[](Held<MapObject>& r) { r->ObjHeader()->ObjType(2); }, "没有 HasHMarch"},
      {[](Held<MapObject>& r) { r->ObjHeader()->ObjType(14); }, "Server_ObjectType_City objId = 3000001"},
      {[](Held<MapObject>& r) { r->ObjHeader()->ObjType(19); }, "没有 BuildId"},
      {[](Held<MapObject>& r) { r->ObjHeader()->ObjType(12); }, ""},
      {[](Held<MapObject>& r) { r->ObjHeader()->ServerId(2); }, ""},
      {[](Held<MapObject>& r) { r->ObjHeader()->MapConfId("2"); }, ""},
  };
  // The second record must become an object whatever is wrong with the first; removing it both
  // proves that and readies the next round. A record that lacks something is logged, while one of
  // another server or map is left out silently.
  for (auto [spoil, line] : cases) {
    Records records = Plain(2);
    spoil(records[0]);
    Recv(FullReply(Ask(), records));
    EXPECT_TRUE(!Obj(1) && registry.RemoveMapObj(kPlain + 2)) << line;
    if (*line) EXPECT_TRUE(Logged(line)) << line;
    else EXPECT_EQ(log.Take(), "");
  }
}

// LoadData reports success although the object is already back in its pool, so the caller can't
// rely on the result alone before it goes on to make a node.
TEST_F(Registry, OneThatIsRemovedWhileItLoadsLeavesNoNode) {
  struct Fleeting : PlainObj {
    // As somebody may who hears of its data.
    bool LoadData(const MapObject& record) override { return PlainObj::LoadData(record) && MapObjMgrMod::Inst().RemoveMapObj(id); }
  };
  MapKinds::Get(eMapObjType::MapWormTower).objClass = MapObjClass::Of<Fleeting>();
  const int nodes = PlainObj::NodeHelper::NodeCount();
  View(Plain(1));
  Frames();
  EXPECT_EQ(PlainObj::NodeHelper::NodeCount(), nodes);
}

// The second of three records clears the registry in the middle of the reply. The third must then
// not be made, or it would be left over from a map that the player has left.
TEST_F(Registry, AReplyEndsWhereItsDataMakesThePlayerLeave) {
  struct Deadly : PlainObj {
    bool LoadData(const MapObject& record) override {
      if (record.ObjHeader()->SimpleMapObj()->Version() == 2) MapObjMgrMod::Inst().OnExitBigScene();
      return PlainObj::LoadData(record);
    }
  };
  MapKinds::Get(eMapObjType::MapWormTower).objClass = MapObjClass::Of<Deadly>();
  Records records = Plain(3);
  records[1]->ObjHeader()->SimpleMapObj()->Version(2);
  View(records);
  EXPECT_EQ(registry.AllMapObjs().Count(), 0);
  const int32_t next = Ask();
  // The first record was fetched a moment ago, but leaving forgot that too, so it is requested
  // again and the serial stays open.
  Recv(SimpleReply(next, {records[0]}));
  EXPECT_LT(registry.CompleteSerialNum(), next) << "its record is still to come";
}

TEST_F(Registry, RalliesWaitForTheMapAndLeavingItForgetsAll) {
  Hear(MapMainFix::AllianceWarMod_OnSCGetAllRally, "rallies");
  Show(Plain(3));
  const int32_t open = Ask();
  map->UnloadBigScene();
  EXPECT_EQ(registry.AllMapObjs().Count(), 0);
  Recv(SCGetAllRally::New());
  EXPECT_EQ(Heard(), "");
  Enter();
  log.Take();  // it has no cities
  EXPECT_EQ(Heard(), "rallies ");
  // The answer to a request from before the map was left; its serial is no longer known, so it
  // makes nothing.
  Recv(FullReply(open, Plain(1)));
  EXPECT_FALSE(Obj(1));
}

TEST_F(Registry, AMessageThatFailsOnceTheMapIsThereLosesNoOther) {
  map->UnloadBigScene();
  Recv(SCGetAllRally::New());
  Recv(SCSyncRallyInfo::New());
  // The first of the two waiting messages throws in its handler; it is logged, and the second must
  // still be delivered.
  MapMainFix::AllianceWarMod_OnSCGetAllRally += {this, [](const SCGetAllRally*) { throw std::runtime_error("broken"); }};
  Hear(MapMainFix::AllianceWarMod_OnSCSyncRallyInfo, "info");
  Enter();
  EXPECT_EQ(Heard(), "info ");
  EXPECT_TRUE(Logged("broken"));
}

TEST_F(Registry, AnObjectThatCannotShowAnAllianceKeepsItFromNoOther) {
  struct Content : Velkin::BigSceneFx::IEventListener {
    void OnEvent(IObjEventData&) override { throw std::runtime_error("broken"); }
  } broken;
  View(Plain(2));
  Frames();
  Obj(1)->EventHandler().AddEventListener(&broken);
  int heard = 0;
  Obj(2)->RegDataRefreshEvent([&](IObjEventData&) { ++heard; });
  registry.OnJoinAlliance();
  EXPECT_EQ(heard, 1);
  EXPECT_TRUE(Logged("broken"));
  // The listeners refer to locals of this test, while the objects outlive it.
  Obj(1)->EventHandler().Clear();
  Obj(2)->EventHandler().Clear();
}

TEST_F(Registry, BuffsOfOneSkillHurtOnce) {
  Rows(
      R"({"Battle_Skill": [{"id": 1, "SkillType": 1}, {"id": 2, "SkillType": 0}, {"id": 3, "SkillType": 1}, {"id": 4, "SkillType": 2}]})");
  std::vector<Held<PBattleBuff>> buffs;
  // Skill 1 comes twice and hurts once, with 30 + 20 = 50 under the id of its first buff. Skill 2
  // has a type that doesn't hurt, and skill 3 sums to 0, so neither gets a hurt event. Skill 4, of
  // type 2, differs from type 1 in its Frequency.
  for (auto [skill, value] : {std::pair{1, 30}, {2, 7}, {3, 0}, {4, 5}, {1, 20}}) {
    auto& buff = buffs.emplace_back(PBattleBuff::New());
    buff->SkillId(skill);
    buff->Value(value);
    buff->BuffId(int(buffs.size()));
  }
  // The call takes bare pointers, so `buffs` must keep the messages alive until it returns.
  std::vector<PBattleBuff*> list;
  for (const auto& buff : buffs) list.push_back(buff.get());
  PlainObj obj;
  obj.EventHandler().AddEventListener(
      PlayBuffEvent::SEventId(), [&](IObjEventData& e) { heard += Format("{0} ", static_cast<PlayBuffEvent&>(e).Params.at(6)); });
  obj.EventHandler().AddEventListener(PlaySkillHurtEvent::SEventId(), [&](IObjEventData& e) {
    auto& hurt = static_cast<PlaySkillHurtEvent&>(e);
    heard += Format("{0}/{1}/{2}/{3} ", hurt.SkillId, hurt.BuffId, hurt.Hurt, hurt.Frequency);
  });
  registry.OnBattleObjBuff(&obj, list);
  // First the position of each of the five buffs, then the sums, in the order in which their
  // skills first came.
  EXPECT_EQ(Heard(), "0 1 2 3 4 1/1/50/0 4/4/5/1 ");
}

}  // namespace
