/*
 * Checks which icon stands for a mine, a castle or an alliance flag when the map is zoomed out.
 * The fixture supplies the parameter rows and the widget's template; each test shows its objects,
 * changes some of them and reads the image's name from the widget. A change counts only after
 * Change and Settle, so each new expectation follows that pair.
 */
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/heads/testing/HeadsTest.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/AllianceRecords.h"

namespace SlgGame {
namespace {

struct Icons : HeadsTest {
  Icons()
      : HeadsTest(R"({"Common_Params": [
          {"id": 8101, "ParameterName": "Lod_wanjiazhubao", "ParameterValue": "own.png#leader.png#ally.png#other.png#enemy.png"},
          {"id": 8102, "ParameterName": "Lod_wanjiazhubao2", "ParameterValue": "own.png#leader.png#ally.png#other.png#enemy.png"},
          {"id": 8103, "ParameterName": "CastleLodIconSize", "ParameterValue": "40#40"}]})",
                  AllianceRecords::Files()) {
    // Names the image node that IconOf reads.
    Template("UI-LODCommonIcon.prefab", "BG/Info ImgIcon");
    MapMainUIProxyShared::HotFixImpUICom.erase(EHeadUIType::LodCommonIconStatic);
  }
  // Lets what is pending arrive before it looks. A missing widget gives "none", so the test fails
  // with a readable mismatch.
  std::string IconOf(int64_t id) {
    Arrive();
    Widget ui = ContentOf(registry.GetMapObj(id)).BaseResProxy->UIProxy->Get3DHead(EHeadUIType::LodCommonIconStatic);
    return ui ? Look(ui, "ImgIcon") : "none";
  }
};

// The file names in the rows tell whose castle it is, so a wrong choice shows up in the failure by
// name.
TEST_F(Icons, AMinesComesFromItsRowAndACastlesTellsWhoseItIs) {
  player.AllianceId = 7;
  // Makes the castle kCastle + 1 the leader's; kCastle + 2 shares alliance 7 without leading it.
  player.AllianceMasterId = kCastle + 1;
  auto leader = Castle(kCastle + 1, 2), ally = Castle(kCastle + 2, 4), stranger = Castle();
  leader->Castle()->AllianceId(7);
  ally->Castle()->AllianceId(7);
  Zoom(50);
  Show({Mine(), Castle(kPlayer, -4), leader, ally, stranger});
  for (auto [id, icon] : {std::pair<int64_t, const char*>{kMine, "mine.png"},
                          {kPlayer, "own.png"},
                          {kCastle + 1, "leader.png"},
                          {kCastle + 2, "ally.png"},
                          {kCastle, "other.png"}})
    EXPECT_EQ(IconOf(id), icon);

  // The same castle changes sides while shown: once in alliance 7 it turns from other.png to
  // ally.png.
  stranger->Castle()->AllianceId(7);
  Change(stranger);
  Settle();
  EXPECT_EQ(IconOf(kCastle), "ally.png");
  // It is still in alliance 7, so this shows that the server counts before the alliance.
  stranger->Castle()->PlayerServerId(2);
  Change(stranger);
  Settle();
  EXPECT_EQ(IconOf(kCastle), "map_icon_maincity_05.png") << "from another server";
}

TEST_F(Icons, AFlagStaysSmallFromAfarWhenItsBannerChanges) {
  Rows(AllianceRecords::kRows);
  // The rows form a chain: building 41 has model 702, whose LodUI_id 102 offers both flag.png and
  // small.png at the same level.
  Rows(
      R"({"LodUIControl": [{"id": 102, "IconRes": "flag.png", "IconResSize": [32, 32], "showViewlod": 2, "IconRes2": "small.png", "showViewlod2": 2}],
           "Model_Map": [{"id": 702, "ResName": "Post.prefab", "ModelScale": 1, "ModelSize": [2, 3], "LodUI_id": 102}],
           "Alliance_Build": [{"id": 41, "BuildingType": 2, "TerritoryRange": [5, 6]}], "Alliance_Build_Show": [{"id": 41, "ModelId": 702}]})");
  auto flag = AllianceRecords::Building(41);
  Zoom(50);
  Show(flag);
  // Both banners go to the same flag in turn, so the second pass also covers a change on an icon
  // already shown. The banner is printed to tell which pass failed.
  for (const char* banner : {"", "1#1#0000FF"}) {
    flag->AllianceBuilding()->AlncSimple()->Banner(banner);
    Change(flag);
    Settle();
    EXPECT_EQ(IconOf(AllianceRecords::kBuilding), "small.png") << banner;
  }
}

}  // namespace
}  // namespace SlgGame
