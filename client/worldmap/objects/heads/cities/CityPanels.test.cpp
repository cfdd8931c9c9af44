/*
 * Tests the panels over a famous city, the royal city and its towers by the texts, sprites and
 * visibility that Look reads from them. The fixture owns one MapCity; Become gives it a config
 * row, and Enter puts one of its info components into a stage of the war. A test then draws the
 * panel through Head or a refresh and compares. In the expected strings "-" is a hidden part and
 * "+" one that is merely seen.
 */
#include "config/tables/TableFamousCity_Main.h"
#include "engine/core/TimerMod.h"
#include "facade/Territory.h"
#include "facade/Touch.h"
#include "facade/UI.h"
#include "host/canvas/Slider.h"
#include "host/canvas/Text.h"
#include "ui/widgets/input/EventTriggerListener.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/components/buildings/CityComponents.h"
#include "worldmap/objects/heads/GameSceneUIBase.h"
#include "worldmap/objects/heads/testing/HeadsTest.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {
namespace {

using enum EHeadUIType;
// The fixture puts the player into the first alliance, so the second is the foe.
constexpr int64_t kOurs = 7, kTheirs = 8;

// The times in the config are small enough to work out by hand. CompletelyControlTime 1 makes a
// bar of 60 seconds, ContinuousOccupationTime 3 a hold of three hours, and FightStartTime 1 adds
// an hour to the countdown before the fight.
struct CityPanels : HeadsTest {
  CityPanels()
      : HeadsTest(R"({
      "FamousCity_Param": [{"id": 1, "CompletelyControlTime": 1}], "RoyalCity_Param": [{"id": 1, "ContinuousOccupationTime": 3, "FightStartTime": 1}],
      "Monster_Template": [{"id": 1203, "icon": "ogre.png"}],
      "Lang_English": [{"id": "FamousCity_3DFamousCityName_LockTime", "English": "locked"}, {"id": "FamousCity_Reconnect_Time", "English": "safe"},
        {"id": "FamousCity_3DFamousCityName_GoPlayerGarrison", "English": "garrison"}, {"id": "FamousCity_3DFamousCityName_OccupyCity", "English": "take"},
        {"id": "FamousCity_3DFamousCityName_ComtrolProtection", "English": "{0} guards"}, {"id": "FamousCity_3DFamousCityName_DefTips", "English": "{0} holds"},
        {"id": "FamousCity_3DFamousCityName_OverLimitSettlement", "English": "{0} leads"}, {"id": "FamousCity_3DFamousCityName_DefTips2", "English": "{0}"},
        {"id": "UI_3DInteraction_RoyalCity_State0", "English": "closed"}, {"id": "UI_3DInteraction_RoyalCity_StarTime", "English": "in {0}"},
        {"id": "UI_3DInteraction_RoyalCity_EndTime", "English": "for {0}"}, {"id": "UI_3DInteraction_RoyalCityPylon_NoOccupy", "English": "free"}]})") {
    // One row for each kind of panel: 1 is the famous city, 2 the royal city, 3 a tower in the
    // same area as 2. The boss of row 1 is found under its BossDeployId without the last two
    // digits: 120345 leads to monster 1203 and its ogre.png.
    Rows(R"({"MapPos_FamousCity": [{"id": 7, "CityType": 7}], "FamousCity_Main": [
        {"id": 1, "Name": "Ford", "Level": 2, "BossDeployId": 120345, "NeedPower": 90, "RealCityPos": [100, 100], "CityModel": 900, "BuildingArea": [4, 4], "buildingType": 1},
        {"id": 2, "Name": "Throne", "Areaid": 7, "RealCityPos": [100, 100], "CityModel": 900, "BuildingArea": [4, 4], "buildingType": 2},
        {"id": 3, "Name": "Tower", "Areaid": 7, "RealCityPos": [100, 100], "CityModel": 900, "BuildingArea": [4, 4], "buildingType": 3}]})");
    player.AllianceId = kOurs;
    Template(
        "UI-3DFamousCityName.prefab",
        "e_Protect/e_TxtOccupy e_Protect/e_TxtTime e_LayoutHelp/e_BtnHelp e_Tips/e_Txt_BlackList e_boss_OLD/e_ImgBoss_OLD e_TxtBoss_OLD "
        "e_power/e_TxtPowerTime e_TxtPower e_CommonJindutiao e_Imgpower e_def/e_TxtDef e_def/e_TxtDefTime e_def/e_CommonJindutiaoGreen "
        "e_def/e_CommonJindutiaoRed e_Imgdef BaseInfo ImgBackName e_ImgBackLv/e_TxtLv e_ImgMAX e_TxtName ItemDeclare/e_Img_declare ItemDeclare/e_img_add");
    Template(
        "UI-3DRayolCityName.prefab",
        "e_occupy/e_TxtUnion e_Service/e_TxtService e_CommonJindutiaoGreen/e_TxtPowerTimeGreen e_CommonJindutiaoBlue/e_TxtPowerTimeBlue "
        "e_CommonJindutiaoRed/e_TxtPowerTimeRed e_ImgBackName e_Img e_Lod4Img e_TxtName e_State/e_imgTime e_State/e_TxtOccupy");
    Template("UI-3DRoyalCityPylon.prefab", "e_Content/e_txtTime e_Service/e_TxtService e_StateArea e_ImgNameBg e_TxtName");
  }
  ~CityPanels() override {
    // The panels go before the objects they show. The player's data is shared beyond this fixture,
    // so the alliance is set back to none for the next test.
    set.Free();
    registry.RemoveAllMapObj();
    player.AllianceId = 0;
  }

  void Become(int row) { city.InitData(TableMain::TableFamousCity_Main::Get(row)); }
  // State and stage end at the same moment, and the nick is "AB" even when nobody controls the
  // city. ControlTime is not touched, so a test that depends on it sets it as well.
  static void Enter(CityInfoComponent& war, int state, int stage, int seconds, int64_t controller) {
    war.State(state);
    war.SubState(stage);
    war.StateEndTime(In(seconds));
    war.SubStateEndTime(In(seconds));
    war.ControlId(controller);
    war.ControlNick("AB");
  }
  static void Click(const Widget& panel, const char* id) {
    auto& listener = PartOf<VkGUI::EventTriggerListener>(panel, id);
    // Calls the handler directly, so the place of the button and whatever lies over it do not
    // matter.
    listener.onClick(listener.gameObject());
  }

  MapCity city;
  MapObjFamousCityInfoComponent& famous = *city.GetFamousCityInfoComponent();
  MapObjRoyalCityInfoComponent& royal = *city.GetRoyalCityInfoComponent();
};

TEST_F(CityPanels, AFamousCityShowsItsHolder) {
  Become(1);
  auto look = [&] { return Look(Head(HeadCityCenter, &city), "e_TxtName ImgBackName e_TxtLv e_ImgMAX"); };
  EXPECT_EQ(look(), "Ford|Map_bg_grey.png|2|-");
  // Asked while the city is not open. An id other than the city's would get alliance 0 and leave
  // the board grey.
  Facade::UI::GetOccupyMapCityStyleData = {
      this, [&](int64_t id) { return std::optional(Facade::UI::CityHolder{id == city.id ? kOurs : 0, "US"}); }};
  EXPECT_EQ(look(), "[US]Ford|Map_bg_blue.png|2|-");
  // From here the info component decides, and the holder given by the facade no longer counts. An
  // alliance that gave the city up is named only if it is not the player's own, hence grey first
  // and red after the next change.
  famous.State(1);
  famous.OccupyGiveUpId(kOurs);
  famous.OccupyGiveUpNick("GU");
  EXPECT_EQ(look(), "Ford|Map_bg_grey.png|2|-");
  famous.OccupyGiveUpId(kTheirs);
  EXPECT_EQ(look(), "[GU]Ford|Map_bg_red.png|2|-");
  // A present holder goes before the one who gave up.
  famous.OccupyId(kOurs);
  famous.OccupyNick("US");
  EXPECT_EQ(look(), "[US]Ford|Map_bg_blue.png|2|-");
  // The city stays as it was and only the player changes sides. The event alone has to redraw the
  // panel, from blue to red.
  player.AllianceId = kTheirs;
  Facade::UI::ChangeMyAllianceRefreshCityData();
  EXPECT_EQ(Look(set.Get3DHead(HeadCityCenter), "ImgBackName"), "Map_bg_red.png");
}

TEST_F(CityPanels, WhatLooksLikeATagInAnAlliancesShortNameIsNone) {
  Become(1);
  Enter(famous, 2, 4, 10, kTheirs);
  // A control time still to come brings up the line that names the defender, the second place
  // where a nick is shown.
  famous.ControlTime(In(9));
  famous.ControlNick("<b>");
  famous.OccupyId(kOurs);
  famous.OccupyNick("<i>");
  // The zero-width space behind each "<" breaks up what would otherwise be a tag. The colour tag
  // round the second text is a real one, added by the panel for the foe's side.
  EXPECT_EQ(Look(Head(HeadCityCenter, &city), "e_TxtName e_TxtDef"), "[<\u200Bi>]Ford|<color=#CE1A11><\u200Bb> holds</color>");
}

// Each case shows one block and leaves the others hidden. State 0 counts down to the opening, but
// not when that is 366 days away. In stage 4 the control time decides: once it has passed, the
// player is told to garrison or to take the city, and while it is still to come the defender is
// named. Stage 7 has no block at all.
TEST_F(CityPanels, AFamousCityShowsOneBlockForEachStageOfItsWar) {
  Become(1);
  // Set against the NeedPower of 90, this gives the "30/90" of stage 3.
  famous.CityPower(30);
  // seconds is the time left in both state and stage, control the time until ControlTime, where 0
  // means that it is already reached.
  const struct {
    int state, stage, seconds;
    int64_t controller;
    int control;
    const char* look;
  } cases[] = {{0, 0, 10, 0, 0, "locked|00:00:10|-|-|-|-"},
               {0, 0, 366 * 86400, 0, 0, "-|-|-|-|-|-"},
               {1, 0, 70, 0, 0, "safe|00:01:10|-|-|-|-"},
               {2, 2, 10, 0, 0, "-|-|ogre.png|-|-|-"},
               {2, 3, 10, 0, 0, "-|-|-|30/90|-|-"},
               {2, 4, 10, kOurs, 0, "garrison|+|-|-|-|-"},
               {2, 4, 10, kTheirs, 0, "take|+|-|-|-|-"},
               {2, 4, 10, kTheirs, 9, "-|-|-|-|<color=#CE1A11>AB holds</color>|-"},
               {2, 5, 10, kOurs, 0, "<color=#37EAFF>AB guards</color>|00:00:10|-|-|-|-"},
               {2, 6, 10, kTheirs, 0, "<color=#CE1A11>AB leads</color>|00:00:10|-|-|-|-"},
               {2, 8, 10, 0, 0, "safe|00:00:10|-|-|-|+"},
               {2, 7, 10, 0, 0, "-|-|-|-|-|-"}};
  for (const auto& c : cases) {
    Enter(famous, c.state, c.stage, c.seconds, c.controller);
    famous.ControlTime(In(c.control));
    Widget panel = Head(HeadCityCenter, &city);
    // A frame in which no time passes, so the countdowns still read the full 00:00:10.
    Frames(1, 0);
    EXPECT_EQ(Look(panel, "e_TxtOccupy e_TxtTime e_ImgBoss_OLD e_TxtPowerTime e_TxtDef e_BtnHelp"), c.look)
        << c.state << " " << c.stage;
  }
}

TEST_F(CityPanels, ItsBarTicksUntilItIsFullAndAllEndsEvenWithoutItsObject) {
  Become(1);
  Enter(famous, 2, 4, 100, kOurs);
  famous.ControlTime(In(3));
  int watches = Watches();
  size_t timers = VlkGame::TimerMod::Functions().size();
  Widget panel = Head(HeadCityCenter, &city);
  auto& bar = PartOf<host::Slider>(panel, "e_CommonJindutiaoGreen");
  // Full is 60 and 3 seconds are left, so the bar starts at 57.
  EXPECT_EQ(bar.Value(), 57);
  // Long enough for one tick and no second one.
  Seconds(1.5f);
  EXPECT_EQ(bar.Value(), 58);
  Seconds(2);
  // After 3.5 seconds the bar is full and must have taken its timer away.
  EXPECT_TRUE(bar.Value() == 60 && VlkGame::TimerMod::Functions().size() <= timers);
  famous.ControlTime(In(50));
  // The mask is empty: a city panel is drawn anew whatever has changed.
  set.OnRefresh(0);
  // One frame of 20 seconds leaves 30 of the 50, so the bar must read 30. Adding one for each tick
  // would give about 11, which is why the bar goes by the clock.
  Frames(1, 20);
  Frames(1, 0.01f);
  EXPECT_EQ(bar.Value(), 30) << "after a call, for which the player left the game";

  famous.ControlTime(In(30));
  set.OnRefresh(0);
  // The bar is still running when its object vanishes beneath the panel. Freeing the heads must
  // nevertheless remove the timer, the watches and the listener for the alliance.
  host::DestroyNow(panel->gameObject);
  set.Free();
  EXPECT_TRUE(Watches() == watches && VlkGame::TimerMod::Functions().size() <= timers &&
              !Facade::UI::ChangeMyAllianceRefreshCityData);
}

TEST_F(CityPanels, DeclarationsShowFromAfarAndHelpUntilTheNextTouch) {
  Become(1);
  auto ours = Message::DFamousCityDeclare::New(), theirs = Message::DFamousCityDeclare::New();
  ours->AllianceId(kOurs);
  theirs->AllianceId(kTheirs);
  famous.DeclareList({theirs.get(), ours.get()});
  Enter(famous, 2, 8, 100, 0);
  Widget panel = Head(HeadCityCenter, &city);
  // Far away the panel gives up its blocks for the declarations; the closer zoom below turns this
  // round.
  Zoom(60);
  EXPECT_EQ(Look(panel, "e_Protect e_Img_declare e_img_add"), "-|Map_btn_xuanzhan02.png|+");
  Zoom(30);
  EXPECT_EQ(Look(panel, "e_Protect e_Img_declare"), "+|-");

  std::vector<size_t> shown;
  Facade::Territory::OnViewDeclareAllianceClick += {this, [&](const auto& list, auto*) { shown.push_back(list.size()); }};
  Click(panel, "e_Img_declare");
  // In state 2 the click handed on both declarations; in state 1 it hands on just one.
  famous.State(1);
  Click(panel, "e_Img_declare");
  EXPECT_EQ(shown, (std::vector<size_t>{2, 1}));

  // Hidden by hand first, so that the "+" below can only come from the click on the help button.
  PartOf<host::Text>(panel, "e_Tips").gameObject()->SetActive(false);
  Click(panel, "e_BtnHelp");
  EXPECT_EQ(Look(panel, "e_Tips"), "+");
  // The place of the touch plays no part, so one off the screen closes the tips too.
  Facade::Touch::OnSingleTouchBeginIgnoreUI(-500, -500);
  EXPECT_EQ(Look(panel, "e_Tips"), "-");
}

TEST_F(CityPanels, TheRoyalCityShowsItsWarAndAHolderWhoCanFinish) {
  Become(2);
  // Makes the foreign server readable as "#2" in the cases below.
  Facade::Territory::GetServerName = {this, [](int32_t id) { return Format("#{0}", id); }};
  Facade::Territory::IsCrossServiceRoyalCityActivityOpen = {this, [] { return true; }};
  // The hold needs three hours and began one hour ago, so two are left. With four hours of
  // fighting to go a bar shows 02:00:00; with only one the holder cannot finish, and there is
  // none. The player's own alliance gets the green bar, another one of server 1 the blue bar and
  // an uncoloured name, and one of server 2 the red bar and its server's name.
  const struct {
    int state, stage, seconds;
    int64_t controller;
    int server;
    const char* look;
  } cases[] = {{0, 0, 0, 0, 0, "Map_bg_grey.png|-|closed|-|-|-|-"},
               {1, 0, 5, 0, 0, "Map_bg_grey.png|-|in 01:00:05|-|-|-|-"},
               {2, 2, 4 * 3600, kOurs, 1, "Map_bg_blue.png|-|for 04:00:00|<color=#37EAFF>AB holds</color>|02:00:00|-|-"},
               {2, 2, 3600, kOurs, 1, "Map_bg_blue.png|-|for 01:00:00|<color=#37EAFF>AB holds</color>|-|-|-"},
               {2, 2, 4 * 3600, kTheirs, 1, "Map_bg_blue.png|-|for 04:00:00|AB holds|-|02:00:00|-"},
               {2, 2, 4 * 3600, kTheirs, 2, "Map_bg_red.png|#2|for 04:00:00|<color=#CE1A11>AB holds</color>|-|-|02:00:00"},
               {2, 1, 5, 0, 0, "Map_bg_grey.png|-|in 00:00:05|-|-|-|-"}};
  for (const auto& c : cases) {
    Enter(royal, c.state, c.stage, c.seconds, c.controller);
    royal.ControlAlncServerId(c.server);
    royal.ControlTime(In(-3600));
    EXPECT_EQ(Look(Head(RoyalCityCenter, &city),
                   "e_ImgBackName e_TxtService e_TxtOccupy e_TxtUnion e_TxtPowerTimeGreen e_TxtPowerTimeBlue e_TxtPowerTimeRed"),
              c.look);
  }

  int told = 0;
  Facade::Territory::OnRefreshSCOpenCSKingSystemMainUI += {this, [&] { ++told; }};
  Enter(royal, 2, 2, 100, kOurs);
  // The three hours are full one second from now, well within the 100 seconds of the stage.
  royal.ControlTime(In(1 - 3 * 3600));
  set.OnRefresh(0);
  Seconds(1.5f);
  EXPECT_EQ(told, 0);
  Seconds(3);
  EXPECT_EQ(told, 1);
  // The same hold is drawn again after its end has been told. The bar may show as full, but nobody
  // must be told twice.
  set.OnRefresh(0);
  Seconds(3);
  EXPECT_EQ(told, 1) << "the panel was only drawn anew";
}

// In stage 2 a tower without a holder is called free. In stage 1 the board still takes the
// holder's colour, but the line of text is hidden.
TEST_F(CityPanels, ATowerSaysWhoHoldsItOnlyDuringTheFight) {
  Become(3);
  auto& tower = *city.GetRoyalCityTowerInfoComponent();
  for (auto [stage, controller, look] :
       {std::tuple{2, int64_t(0), "Tower|Map_bg_grey.png|free"}, {1, kOurs, "Tower|Map_bg_blue.png|-"}}) {
    Enter(tower, 2, stage, 10, controller);
    EXPECT_EQ(Look(Head(RoyalCityTowerCenter, &city), "e_TxtName e_ImgNameBg e_txtTime"), look);
  }
}

}  // namespace
}  // namespace SlgGame
