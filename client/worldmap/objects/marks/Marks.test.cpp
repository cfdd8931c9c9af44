/*
 * Plays the server's part and checks what the client makes of the marks it is sent: objects on the
 * map, entries in the store, the red point and the muster request. Marker builds one mark, Tell
 * wraps a list of them in a message with an operation and a side, and Recv hands that over; the
 * tests then read MapAssistData, MapAssistMod and the object manager. A bookmark is found on the
 * map by its plain id and an alliance's mark by its GenID, so the two may share a MarkerId.
 */
#include "engine/core/ClearMode.h"
#include "facade/Localize.h"
#include "facade/MapAssist.h"
#include "facade/World.h"
#include "messages/game/alliance.h"
#include "messages/game/features.h"
#include "resources/manager/StandardResourceManager.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/client/DynamicClientObjectMgrMod.h"
#include "worldmap/objects/kinds/client/MapAssistMark.h"
#include "worldmap/objects/marks/MapAssistData.h"
#include "worldmap/objects/marks/MapAssistMod.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/testing/ObjectsTest.h"

using namespace SlgGame;
using namespace SlgGame::Message;
using enum MapAssistData::Operation;

namespace {

class Marks : public ObjectsTest {
 protected:
  // Row 1 is a bookmark's kind with a text, row 2 an alliance's kind with an effect, for which an
  // empty prefab is provided.
  Marks()
      : ObjectsTest({{"marks/Beacon.prefab", "{}"}},
                    R"({"Map_Mark": [{"id": 1, "MarkType": 1, "LangName": "here"},
                                     {"id": 2, "MarkType": 2, "isAlncTerritory": true, "Effect": "Beacon.prefab"}]})") {}

  // Stands `east` units along x from kStart: with 4 it is at x 504. It has row 1 until a test sets
  // another, even when it is sent as an alliance's.
  static Held<MapMarkerMsg> Marker(int64_t id, float east = 0, int32_t server = 1, const char* mapConf = "1") {
    auto marker = MapMarkerMsg::New();
    marker->MarkerId(id);
    marker->CfgId(1);
    marker->ServerId(server);
    marker->MapConfId(mapConf);
    marker->Pos(MapUtils::ClientPosToMsgMapPos(kStart + host::Vec3(east, 0, 0)));
    return marker;
  }
  // The list must not be empty, as its first mark gives the message its MarkerId. The message
  // names server 1 and map 1 even when its marks name others.
  void Tell(int32_t operation, bool alliance, const std::vector<Held<MapMarkerMsg>>& markers) {
    auto message = SCMapMarker::New();
    message->OptType(operation);
    message->Alliance(alliance);
    message->MarkersList(markers);
    message->MarkerId(markers[0]->MarkerId());
    message->ServerId(1);
    message->MapConfId("1");
    Recv(message);
  }
  static MapAssistMark* OnMap(int64_t id) { return DynamicClientObjectMgrMod::Inst().MarkMgr()->GetObject(id); }
  static bool Draws(MapAssistMark* mark) {
    return mark->IsLoadedAndVisible() && static_cast<MapAssistMarkContent*>(mark->baseContent)->ViewFSM->CurrentState();
  }

  MapAssistData& store = MapAssistData::Inst();
  MapAssistMod& mod = MapAssistMod::Inst();
};

TEST_F(Marks, ALoadedBookmarkIsOneObjectThroughEditAndDelete) {
  Hear(MapMainFix::ShowTips, "tip");
  Tell(All, false, {Marker(5), Marker(6, 9, 1, "elsewhere")});
  Tell(All, true, {Marker(5)});
  EXPECT_EQ(store.GetBookMarkCount(), 1);
  MapAssistMark *bookmark = OnMap(5), *alliances = OnMap(MapAssistData::GenID(5, 1, "1"));
  // The letters are the marks drawn, bookmark first: none at 1.5, only the alliance's at 30, both
  // at 200.
  for (auto [distance, expected] : {std::pair{1.5f, "--"}, {30.f, "-A"}, {200.f, "BA"}}) {
    Zoom(distance);
    EXPECT_EQ(std::string({Draws(bookmark) ? 'B' : '-', Draws(alliances) ? 'A' : '-'}), expected);
  }

  Tell(MapAssistData::Update, false, {Marker(5, 3)});
  // Adding an id that is there already moves the same object: `bookmark` is read again below, at
  // 500 + 4 = 504.
  Tell(Add, false, {Marker(5, 4)});
  Tell(MapAssistData::Update, false, {Marker(7)});
  EXPECT_EQ(module.LayerMapAssisitMark->ContentCount(), 3);
  EXPECT_NEAR(static_cast<MapAssistMarkContent*>(bookmark->baseContent)->MainGO()->transform()->Position().x, 504, 0.01f);
  EXPECT_EQ(store.PosBookMarkDic().size(), 2u);
  Tell(Delete, false, {Marker(5)});
  // The repeated delete finds no mark, and still only one tip is heard over the whole test.
  Tell(Delete, false, {Marker(5)});
  EXPECT_TRUE(!OnMap(5) && alliances->node);
  EXPECT_EQ(Heard(), "tip(2344) ");
}

TEST_F(Marks, AnAlliancesHasTheEffectOfItsRow) {
  auto marker = Marker(5);
  // Waits until the three loader counts are 0, then looks the mark up anew. An effect that is
  // missing and one that is switched off both count as not shown.
  auto effect = [&] {
    Until([&] { return resources->LoaderBusyInfo() == std::array<int, 3>{}; });
    const auto& mark = *OnMap(MapAssistData::GenID(5, 1, "1"));
    auto* shown = static_cast<MapAssistMarkContent*>(mark.baseContent)->MainGO()->transform()->Find("Beacon(Clone)");
    return shown && shown->gameObject()->ActiveInHierarchy();
  };
  marker->CfgId(2);
  for (int list = 0; list < 2; ++list) {
    Tell(All, true, {marker});
    Settle();
  }
  EXPECT_TRUE(effect()) << "the second list came while the effect was loading";
  for (int32_t row : {1, 2}) {
    marker->CfgId(row);
    Tell(MapAssistData::Update, true, {marker});
    EXPECT_EQ(effect(), row == 2);
  }
}

TEST_F(Marks, OfTwoOnOneSpotTheLaterIsFoundAndThenTheOther) {
  Tell(Add, false, {Marker(1, 0.2f)});
  Tell(Add, false, {Marker(2, 0.9f)});
  // 500.2 and 500.9 lie in the same whole unit and so share the key 500 << 16 | 500 = 32768500.
  EXPECT_EQ(store.PosBookMarkDic().at(500 << 16 | 500)->MarkerId, 2);
  Tell(Delete, false, {Marker(2)});
  EXPECT_EQ(store.PosBookMarkDic().at(500 << 16 | 500)->MarkerId, 1);
}

TEST_F(Marks, OneThatIsAddedAsAllAreDeletedGoesWithThem) {
  Tell(All, true, {Marker(5)});
  Facade::MapAssist::OnAlncMarkDeleteAll += {this, [this, late = Marker(6)]() mutable {
                                               // The exchange empties `late`, so mark 6 is added in
                                               // the midst of the first deletion and not again.
                                               if (auto marker = std::exchange(late, nullptr)) Tell(Add, true, {marker});
                                             }};
  Tell(All, true, {Marker(5)});
  EXPECT_TRUE(OnMap(MapAssistData::GenID(5, 1, "1")));
  EXPECT_FALSE(OnMap(MapAssistData::GenID(6, 1, "1")));
}

TEST_F(Marks, ATextThatComesWithTheKindFollowsTheLanguage) {
  auto plain = Marker(1), named = Marker(2);
  plain->DefaultContent(true);
  Tell(All, false, {plain, named});
  // Both texts are overwritten, so that a later "here" must have been looked up again from row 1.
  for (int64_t id : {1, 2}) store.GetMarkInfoByMarkID(id, eMapMarkType::BookMark)->Content = "Lager";
  Facade::Localize::OnLangChanged();
  EXPECT_EQ(store.GetMarkInfoByMarkID(1, eMapMarkType::BookMark)->Content, "here");
  EXPECT_EQ(store.GetMarkInfoByMarkID(2, eMapMarkType::BookMark)->Content, "Lager");
}

TEST_F(Marks, TheRedPointTellsOnlyItsChanges) {
  Hear(Facade::MapAssist::OnAlncMarkRedPointChanged, "red");
  Tell(All, true, {Marker(1)});
  EXPECT_FALSE(mod.AlncMarkRedPoint());
  Tell(Add, true, {Marker(2)});
  Tell(MapAssistData::Update, true, {Marker(1)});
  // The add and the update together raise one event, and the clear that follows raises none.
  EXPECT_EQ(Heard(), "red ");
  mod.ClearAlncMarkRedPoint();
  EXPECT_EQ(Heard(), "red ");
  EXPECT_FALSE(mod.AlncMarkRedPoint());
  Tell(Add, true, {Marker(3)});
  mod.ReqInitData();
  EXPECT_EQ(Heard(), "red red ") << "nobody could put it out later";
}

TEST_F(Marks, CrossingOverShowsThatServersMarksAlsoAfterAClear) {
  module.Clear(ClearMode::ForReconnect);
  Tell(All, true, {Marker(1), Marker(1, 0, 12)});
  const int64_t abroad = MapAssistData::GenID(1, 12, "1");
  EXPECT_TRUE(OnMap(abroad)->ForceInVisible());
  // Server 12 is the watched one only while the event runs. What is checked after the reset shows
  // that the choice made then is kept.
  player.WatchServerID(12);
  Facade::CrossServer::OnCrossServerOrSceneStateChg(12, "1", 0);
  player.WatchServerID(-1);
  EXPECT_FALSE(OnMap(abroad)->ForceInVisible());
  ASSERT_EQ(store.GetAlncMarkCount(), 1);
  EXPECT_EQ(store.CanShowAlncMarkInfos()[0]->OnlyId, abroad);
  Tell(Add, true, {Marker(2, 0, 13)});
  EXPECT_TRUE(OnMap(MapAssistData::GenID(2, 13, "1"))->ForceInVisible()) << "a new one, too";
}

TEST_F(Marks, TheAllianceMustersAtItsTerritorysMark) {
  EXPECT_EQ(mod.BookMarkCfgIdList(), std::vector{1});
  EXPECT_EQ(mod.GetAlncMarkCfgIdList(eMarkPopupShowType::Common), std::vector{2});
  EXPECT_TRUE(mod.GetAlncMarkCfgIdList(eMarkPopupShowType::Alnc1v1).empty());
  Tell(All, true, {Marker(5)});
  // Mark 5 has row 1, which is no territory, so there is nowhere to muster.
  EXPECT_TRUE(!mod.ReqMusterAlncMember() && Logged("Get Alnc MapMarkInfo Error"));
  auto territory = Marker(6, 3);
  territory->CfgId(2);
  Tell(All, true, {Marker(5), territory});
  EXPECT_TRUE(mod.ReqMusterAlncMember());
  const auto asked = Sent<CSMusterAlncMember>();
  ASSERT_EQ(asked.size(), 1u);
  EXPECT_EQ(asked[0]->Marker()->Pos()->X(), 50'300);
  // Both replies carry the time 77, but only code 100200 gets it stored. The other comes first,
  // while the stored time is still 0.
  for (auto [code, time] : {std::pair{2344, 0}, {100'200, 77}}) {
    auto reply = SCMusterAlncMember::New();
    reply->Code(code);
    reply->LastMusterTime(77);
    Recv(reply);
    EXPECT_EQ(store.LastUseTime, time);
  }
}

}  // namespace
