/*
 * Tests the plates over castles and monsters, and the icon for far views, by what a user would
 * see. Each test puts an object on the map, asks for its head, changes data, zoom, scene or hooks,
 * and compares the text that Look gives for named parts, where "-" stands for a part that does not
 * show. The fixture supplies config rows and the castle plate's template, and other tests add the
 * templates they need. Several tests free a head and ask for one again, to catch what a reused
 * plate carries over.
 */
#include "facade/BigScene.h"
#include "facade/Castle.h"
#include "facade/Common.h"
#include "facade/MapObjects.h"
#include "facade/Territory.h"
#include "game/GameState.h"
#include "game/Profiles.h"
#include "host/base/Format.h"
#include "host/base/Text.h"
#include "host/canvas/TextTags.h"
#include "ui/widgets/loading/LazyLoadImage.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/heads/icons/UILODCommonIcon.h"
#include "worldmap/objects/heads/testing/HeadsTest.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"
#include "worldmap/scene/Scene.h"

namespace SlgGame {
namespace {

using enum EHeadUIType;
using Bit = DataRefreshedBitFlag;

// The rows are made to differ where it matters. Monster 55 has pictures, an icon size and a life
// bar; 56 has none of these, so anything of the kind seen on its plate is left over. The dress
// "gold" may be covered by the enemy boards.
struct Plates : HeadsTest {
  Plates()
      : HeadsTest(R"({
      "DressUp": [{"id": "gold", "showResource": "gold.png", "icon2": "coin.png", "CanBeCovered": 1}],
      "RoyalCity_Param": [{"id": 1, "TargetLevelDif": 5}],
      "Monster_Template": [{"id": 55, "Type": 5, "ModelSize": [2, 4], "LangMonsterName": "king", "IsShowLv": true, "LvTexture": "lv.png",
                            "LvColor": "ffffff", "LodIconSize": "40#30", "smallAsset": "far.png", "NameTexture": "board.png"},
                           {"id": 56, "Type": 5, "ModelSize": [2, 4], "IsShowLv": true}],
      "Monster_Deploy": [{"id": 5501, "LifebarType": 1, "monsterSolider": {"8001": 10}, "monsterSoliderDisplay": {"8001": 1}},
                         {"id": 5601, "monsterSolider": {"8001": 10}, "monsterSoliderDisplay": {"8001": 1}}]})") {
    // Needed before a castle's plate is shown: without default profiles OnShow sets up no watch,
    // and zooming would not hide the name.
    ZoomProfiles::Default = Make<ZoomProfiles>();
    // These paths must match those bound in UI3DBuildingName::OnInit.
    Template(
        "UI-3DBuildingName.prefab",
        "Root/Controlsize/ImgBackName/ImgMiddle Root/Controlsize/ImgBackName/TxtName Root/Controlsize/ImageLevel/ImgBackLevel/TxtLevel "
        "Root/Controlsize/ImageService/ImgbgService/TxtService Root/e_ImgTime/ImgBackTime/e_TxtTime "
        "Root/e_IronBloodRank/e_bgNO123/e_iconplace Root/e_IronBloodRank/e_bgNO123/e_TxtPlace Root/e_IronBloodRank/e_bgNormal/e_TxtPlace "
        "Root/e_CrossServiceRC/e_Intruder/e_TxtIntruder Root/e_CrossServiceRC/e_ExpeditionaryForce/e_TxtExpeditionaryForce "
        "Root/e_CrossServiceRC_Traget/bg/e_img Root/e_CrossServiceRC_Traget/bg/e_traget");
  }
  Widget PlateOf(MapCastle* castle) {
    Widget plate = Head(BuildingName, castle);
    Frames();
    return plate;
  }
};

TEST_F(Plates, ACastlesBoardsGoByItsServerAndItsDress) {
  Facade::Common::FromIdGetServerName = {this, [](int32_t id) { return Format("#{0}", id); }};
  auto* castle = ShowAs<MapCastle>(Castle());
  // Server 1 is home here, so 2 is foreign. "gold" shows its own boards at home, but abroad it
  // gives way to the red ones because it can be covered. An id without a row falls back to the
  // plain boards.
  const std::tuple<int, const char*, const char*> cases[] = {{1, "", "Map_bg_mingzi.png|Map_bg_lv02.png|-"},
                                                             {2, "", "Map_bg_mingzi_red.png|Map_bg_lv_red.png|#2"},
                                                             {1, "gold", "gold.png|coin.png|-"},
                                                             {2, "gold", "Map_bg_mingzi_red.png|Map_bg_lv_red.png|#2"},
                                                             {1, "unknown", "Map_bg_mingzi.png|Map_bg_lv02.png|-"}};
  for (auto [server, dress, look] : cases) {
    castle->GetPlayerInfo()->PlayerServerId(server);
    castle->GetPlayerInfo()->NameBoardId(dress);
    EXPECT_EQ(Look(PlateOf(castle), "Controlsize ImgBackLevel TxtService"), look);
  }
}

TEST_F(Plates, WhatLooksLikeATagInAPlayersNameIsNone) {
  auto* castle = ShowAs<MapCastle>(Castle());
  // Mixes a whole opening tag, a lone "<" and a closing tag without a partner, three ways a name
  // could upset the parsing.
  castle->GetPlayerInfo()->PlayerName("<size=90>I <3 tags</color>");
  std::vector<host::TextTag> tags;
  EXPECT_TRUE(host::FindTextTags(host::ToUtf16(Look(PlateOf(castle), "TxtName")), true, tags)) << "or none would count";
  EXPECT_LE(tags.size(), 2u) << "those of its colour";
}

TEST_F(Plates, RanksAndBadgesShowOnlyFromNearAndTheWatchEndsWithThePlate) {
  auto* castle = ShowAs<MapCastle>(Castle());
  // Counted before the first plate is shown, to be compared after the last one is freed.
  int watches = Watches();
  // A distance of 70 is beyond the limit for names and 30 is within it. Zooming out before the
  // plate exists tests its first showing, with no change of distance to hide it later.
  Zoom(70);
  EXPECT_EQ(Look(Head(BuildingName, castle), "Controlsize"), "-") << "nor does the first one on a map flash up";
  set.Free();
  Zoom(30);
  castle->GetPlayerInfo()->MapType = MapCastle::kIronBloodMap;
  // Rank 0 has no place and shows the text for none, rank 3 is the last with a medal, and 4 is the
  // first with a plain number. The board not in use must be hidden each time.
  for (auto [rank, look] : {std::pair{0, "-|-|rank_ui_none"}, {3, "list_icon_3.png|No.3|-"}, {4, "-|-|No.4"}}) {
    castle->IronBloodRank(rank);
    EXPECT_EQ(Look(PlateOf(castle), "e_iconplace e_bgNO123/e_TxtPlace e_bgNormal/e_TxtPlace"), look);
  }
  // The castle is still on the iron-blood map, where being an enemy and not the server picks the
  // red boards.
  Facade::IronBlood::GetPlayerType = [](MapCastle*) { return eRelationType::Enemy; };
  castle->RefreshRelation();
  set.OnRefresh(Bit::RelationChanged);
  Facade::IronBlood::GetPlayerType = nullptr;
  EXPECT_EQ(Look(set.Get3DHead(BuildingName), "TxtName ImgBackLevel"), "<color=#FF4A37>Ada</color>|Map_bg_lv_red.png");

  // With the event open in a normal scene, a castle from server 2 is an intruder to a player at
  // home. It is not the player's own and its level is within the allowed gap of 5, so the target
  // mark stays hidden.
  Facade::Territory::IsCrossServiceRoyalCityActivityOpen = {this, [] { return true; }};
  GameState::SceneState(ESceneState::Noraml);
  castle->GetPlayerInfo()->PlayerServerId(2);
  Widget plate = PlateOf(castle);
  EXPECT_EQ(Look(plate, "e_TxtIntruder e_ExpeditionaryForce e_traget TxtLevel"), "UI_3DBuildingName_Intruder|-|-|1");
  EXPECT_THAT(Look(plate, "TxtName"), testing::HasSubstr("Ada"));
  Zoom(70);
  EXPECT_EQ(Look(plate, "Controlsize e_IronBloodRank e_CrossServiceRC"), "-|-|-");
  Zoom(30);

  // Off that map the foreign server decides the name's colour again. Going out and back also
  // checks that the name returns with its colour.
  castle->GetPlayerInfo()->MapType = 0;
  plate->OnRefresh(kAll);
  for (float distance : {30, 70, 30}) {
    Zoom(distance);
    EXPECT_EQ(Look(plate, "TxtName"), distance > 60 ? "-" : "<color=#f51010>Ada</color>") << "it stands on another server";
  }
  set.Free();
  EXPECT_EQ(Watches(), watches);
}

TEST_F(Plates, ABountysTimeRunsOutAndTheNameSwitchLeavesIt) {
  auto* castle = ShowAs<MapCastle>(Castle());
  castle->IsBountyObj = true;
  castle->BountyExpireTime = In(2);
  Widget plate = PlateOf(castle);
  Facade::Castle::DisableCastlebuildingName = true;
  // This bit alone takes the short way through OnRefresh, which switches the name and leaves the
  // time as it is.
  set.OnRefresh(Bit::TreasureStateChange);
  Facade::Castle::DisableCastlebuildingName = false;
  EXPECT_EQ(Look(plate, "ImgBackName e_ImgTime"), "-|+");
  // With a second bit the full refresh runs. It hides the time first, so the bounty has to bring
  // it back.
  set.OnRefresh(Bit::TreasureStateChange | Bit::LevelChanged);
  EXPECT_EQ(Look(plate, "ImgBackName e_ImgTime"), "+|+");
  // Half a second past the 2 given above, so the countdown's end callback must have hidden the
  // time.
  Seconds(2.5f);
  EXPECT_EQ(Look(plate, "e_ImgTime"), "-");
}

TEST_F(Plates, ABossHasNameAndLifeFromNearAndAnIconFromAfar) {
  Template(
      "UI-3DMonsterName.prefab",
      "Root/Imgmark/e_ImgNameBg/TxtName Root/Imgmark/Text Root/Imgmark/ImgBossBg Root/LodIcon Root/HpProgress/Hp Root/HpProgress/value");
  auto record = Monster(55);
  // 1 of 3 alive gives the 33% expected below, cut and not rounded.
  record->Monster()->ShowHP(Message::DMonsterHP::New());
  record->Monster()->ShowHP()->AliveNum(1);
  record->Monster()->ShowHP()->TotalNum(3);
  Widget plate = Head(MonsterName, Show(record));
  Frames();
  const char* parts = "Imgmark Text e_ImgNameBg TxtName ImgBossBg value LodIcon";
  EXPECT_EQ(Look(plate, parts), "lv.png|1|board.png|king|+|33%|-");
  EXPECT_EQ(PartOf<host::RectTransform>(plate, "Text").SizeDelta(), host::Vec2(40, 30));
  Zoom(60);
  // A full refresh while far must not bring back the name board or the life bar that the zoom has
  // hidden.
  set.OnRefresh(kAll);
  EXPECT_EQ(Look(plate, parts), "lv.png|1|-|-|+|-|far.png");
  GameState::SceneState(ESceneState::BloodBattle);
  // The scene changed without a change of distance, so the view goes near and far again to apply
  // the blood battle's rule. The refresh after it must keep the image hidden.
  Zoom(30);
  Zoom(60);
  set.OnRefresh(kAll);
  EXPECT_EQ(Look(plate, "Imgmark LodIcon"), "-|-");
  GameState::SceneState(ESceneState::Noraml);

  set.Free();
  Zoom(30);
  // Asserts that the same widget is handed out again; otherwise the checks for leftovers would
  // prove nothing.
  ASSERT_EQ(Head(MonsterName, Show(Monster(56, kMonster + 1))), plate);
  EXPECT_EQ(Look(plate, "Imgmark e_ImgNameBg TxtName"), "+|+|+") << "nothing of the king's";
  EXPECT_FALSE(PartOf<VkGUI::LazyLoadImage>(plate, "Imgmark").Enabled()) << "a white plane";

  set.Free();
  // A mine is no monster, so the plate must log its error and get through without one.
  Head(MonsterName, Show(Mine()));
  EXPECT_TRUE(Logged("MapResMine  [UI3DHeadMonsterName.OnShow] Param is not a valid MapMonster!!"));
}

TEST_F(Plates, ACastlesStatesShowAsIconsAndACountDown) {
  Template("UI-3DIronBlood_Buff.prefab", "e_BuffContent/Template/e_iconBuff");
  Template("UI-3DTimes.prefab", "TimeArea/e_txt_time");
  Rows(R"({"Lang_English": [{"id": "IB_ProtectTime", "English": "Safe {0}"}]})");
  auto record = Castle();
  auto* castle = ShowAs<MapCastle>(record);
  EXPECT_EQ(Look(Head(IronBloodStateTime, castle), "TimeArea"), "-");
  record->Castle()->BitState(1 << Message::CastleSt_Protect);
  record->Castle()->BitStateEndTimeList({Message::DIntLongPair::New()});
  auto& shield = *record->Castle()->BitStateEndTimeList()[0];
  shield.Left(Message::CastleSt_Protect);
  // The earliest end there can be. Taking the current time from it would overflow a signed 64-bit
  // number, and the clock must still read zero.
  shield.Right(INT64_MIN);
  Change(record);
  EXPECT_EQ(Look(Head(IronBloodStateTime, castle), "e_txt_time"), "Safe 00:00:00");
  // Two states at once give two icons, and the joined names below fix their order as well.
  record->Castle()->BitState(1 << Message::CastleSt_Nuclear | 1 << Message::CastleSt_Hacker);
  Change(record);
  std::string icons;
  for (auto* image : Head(IronBloodBuff, castle)->gameObject->GetComponentsInChildren<VkGUI::LazyLoadImage>())
    icons += image->SpriteName();
  EXPECT_EQ(icons, "map_icon_bomb.pngmap_icon_hacker.png");
}

TEST_F(Plates, AnIconShrinksBeyondItsOwnLevelAtEachQuality) {
  Template("UI-LODCommonIcon.prefab", "BG/Info ImgIcon");
  ObjectDataBase* mine = Show(Mine());
  MapMainUIProxyShared::HotFixImpUICom.erase(LodCommonIconStatic);
  Widget ui = set.ShowOrRefreshHeadUI(LodCommonIconStatic, target, mine, true);
  auto& icon = static_cast<UILODCommonIcon&>(*ui);
  icon.SetDataInfo("old.png", "older.png", 5);
  set.Free();
  Arrive();  // its owner has gone before its template came

  ASSERT_EQ(Head(LodCommonIconStatic, mine), ui);
  auto look = [&] { return Format("{0} {1}", Look(ui, "ImgIcon BG"), PartOf<host::RectTransform>(ui, "ImgIcon").SizeDelta().x); };
  icon.SetDataInfo("big.png", "mini.png", 2);
  icon.SetSize(64, 64, 20, 20);
  EXPECT_EQ(look(), "big.png|- 64");
  Zoom(60);
  EXPECT_EQ(look(), "mini.png|- 20");
  // Without a small picture the icon keeps the big one at its full size, even from afar.
  icon.SetDataInfo("plain.png", "", 0);
  EXPECT_EQ(look(), "plain.png|- 64");

  icon.SetDataInfo("big.png", "mini.png", 4);
  Zoom(90);
  // The zoom stays at 90 while the scene's own distance changes, so the icon must follow the
  // notice of a new quality. At 20 level 4 still shows the big picture, at 5 the small one, and
  // going back to 20 must undo it.
  for (float end : {20.0f, 5.0f, 20.0f}) {
    Velkin::BigSceneFx::Scene::Lod3Distance = end;
    Velkin::BigSceneFx::Facade::Common::OnSceneQualityRefreshd();
    Frames(2);
    EXPECT_EQ(look(), end > 10 ? "big.png|- 64" : "mini.png|- 20");
  }
}

}  // namespace
}  // namespace SlgGame
