#include "worldmap/objects/heads/testing/HeadsTest.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"

namespace SlgGame {
namespace {

struct Icons : HeadsTest {
  Icons()
      : HeadsTest(R"({"Common_Params": [
          {"id": 8101, "ParameterName": "Lod_wanjiazhubao", "ParameterValue": "own.png#leader.png#ally.png#other.png#enemy.png"},
          {"id": 8102, "ParameterName": "Lod_wanjiazhubao2", "ParameterValue": "own.png#leader.png#ally.png#other.png#enemy.png"},
          {"id": 8103, "ParameterName": "CastleLodIconSize", "ParameterValue": "40#40"}]})") {
    Template("UI-LODCommonIcon.prefab", "BG/Info ImgIcon");
    MapMainUIProxyShared::HotFixImpUICom.erase(EHeadUIType::LodCommonIconStatic);
  }
  std::string IconOf(int64_t id) {
    Arrive();
    Widget ui = ContentOf(registry.GetMapObj(id)).BaseResProxy->UIProxy->Get3DHead(EHeadUIType::LodCommonIconStatic);
    return ui ? Look(ui, "ImgIcon") : "none";
  }
};

TEST_F(Icons, AMinesComesFromItsRowAndACastlesTellsWhoseItIs) {
  player.AllianceId = 7, player.AllianceMasterId = kCastle + 1;
  auto leader = Castle(kCastle + 1, 2), ally = Castle(kCastle + 2, 4), stranger = Castle();
  leader->Castle()->AllianceId(7), ally->Castle()->AllianceId(7);
  Zoom(50), Show({Mine(), Castle(kPlayer, -4), leader, ally, stranger});
  for (auto [id, icon] : {std::pair<int64_t, const char*>{kMine, "mine.png"},
                          {kPlayer, "own.png"},
                          {kCastle + 1, "leader.png"},
                          {kCastle + 2, "ally.png"},
                          {kCastle, "other.png"}})
    EXPECT_EQ(IconOf(id), icon);

  stranger->Castle()->AllianceId(7);
  Change(stranger), Settle();
  EXPECT_EQ(IconOf(kCastle), "ally.png");
  stranger->Castle()->PlayerServerId(2);
  Change(stranger), Settle();
  EXPECT_EQ(IconOf(kCastle), "map_icon_maincity_05.png") << "from another server";
}

}  // namespace
}  // namespace SlgGame
