/*
 * Tests the colour of the gathering bubble, the bar of the dig bubble and the loading of
 * GameAnimHead. The fixture sets Mercenary_Dig_boxtime to 4 and owns the two map objects, and each
 * bubble test registers a template with the parts it needs.
 */
#include "game/TimeMod.h"
#include "host/canvas/Slider.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/heads/bubbles/GameAnimHead.h"
#include "worldmap/objects/heads/testing/HeadsTest.h"
#include "worldmap/objects/kinds/bounty/MapBounty.h"

namespace SlgGame {
namespace {

struct Site : ObjectDataBase {
  eMapObjType ObjType() const override { return eMapObjType::ResMine; }
};

struct Dig : MapBounty {
  // Stored as a point in server time, so the seconds left shrink as the clock runs.
  void EndsIn(int seconds) { _ProBar = uint32_t(TimeMod::Inst().GetServerTime() + seconds); }
};

struct Bubbles : HeadsTest {
  Bubbles() : HeadsTest(R"({"Common_Params": [{"id": 1, "ParameterName": "Mercenary_Dig_boxtime", "ParameterValue": "4"}]})") {}
  Site site;
  Dig dig;
};

TEST_F(Bubbles, GatheringTakesTheColourOfTheRelation) {
  Template("UI-3DHeadCollectionStatus.prefab", "ImgBack ImgIcon ImgBackDi");
  auto& relation = site.AddComponent<MapObjRelationComponent>()->RelationType;
  relation = eRelationType::My;
  Widget bubble = Head(EHeadUIType::CollectionState, &site);
  relation = eRelationType::Ally;
  // The relation has changed by now, but a refresh that does not name it must leave the old
  // colour.
  set.OnRefresh(DataRefreshedBitFlag::LevelChanged);
  EXPECT_EQ(Look(bubble, "ImgBack"), "main_zhuangtai_bg_1.png");
  set.OnRefresh(DataRefreshedBitFlag::RelationChanged);
  EXPECT_EQ(Look(bubble, "ImgBack"), "main_zhuangtai_bg_3.png");
  Zoom(60);
  EXPECT_EQ(Look(bubble, "ImgBack ImgIcon ImgBackDi"), "-|-|-");
}

TEST_F(Bubbles, ADigFillsItsBarInHalfTheTimeOfOpeningIfThatIsLeft) {
  Template("UI-3DCaveAward.prefab", "Imgback ImgPro HeroProgress BtnDialog");
  // Half of 4 is 2 seconds. With 30 left the bar takes those 2 seconds, so it is half full after
  // one; with 2 left the time is not above the half, and it stays empty.
  for (auto [left, filled] : {std::pair{30, 0.5f}, {2, 0.0f}}) {
    dig.EndsIn(left);
    Widget bubble = Head(EHeadUIType::CaveBubble, &dig);
    Seconds(1);
    EXPECT_NEAR(PartOf<host::Slider>(bubble, "HeroProgress").Value(), filled, 0.1);
  }
}

TEST_F(Bubbles, AHeadLoadsOnceForItsName) {
  auto control = VlkGame::GameUIComponent::Make<GameAnimHead>(target, nullptr, nullptr);
  int loaded = 0;
  control->OnLoadEndCallBack = [&] { ++loaded; };
  control->PrefabName("Dust.prefab");
  Until([&] { return loaded == 1; });
  host::Transform* head = target->transform()->Find("Dust");
  control->PrefabName("Dust.prefab");
  // The same name calls back without loading, which makes two calls, and OnShow finds the head in
  // place. A second load would replace the Transform and raise the count.
  control->OnShow({});
  FinishLoads();
  EXPECT_TRUE(head && head == target->transform()->Find("Dust") && loaded == 2);
  control->Dispose();
  Frames();
  EXPECT_EQ(target->transform()->ChildCount(), 0);
}

}  // namespace
}  // namespace SlgGame
