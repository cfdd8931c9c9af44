#include "worldmap/objects/components/MapObjRelationComponent.h"
#include "worldmap/objects/heads/bubbles/GameAnimHead.h"
#include "worldmap/objects/heads/bubbles/IMapDigSite.h"
#include "worldmap/objects/heads/testing/HeadsTest.h"

namespace SlgGame {
namespace {

struct Site : ObjectDataBase, IMapDigSite {
  eMapObjType ObjType() const override { return eMapObjType::Bounty; }
  int64_t ProBar() const override { return left; }
  int64_t left = 0;
};

struct Bubbles : HeadsTest {
  Bubbles() : HeadsTest(R"({"Common_Params": [{"id": 1, "ParameterName": "Mercenary_Dig_boxtime", "ParameterValue": "4"}]})") {}
  Site site;
};

TEST_F(Bubbles, GatheringTakesTheColourOfTheRelation) {
  Template("UI-3DHeadCollectionStatus.prefab", "ImgBack ImgIcon ImgBackDi");
  auto& relation = site.AddComponent<MapObjRelationComponent>()->RelationType;
  relation = eRelationType::My;
  Widget bubble = Head(EHeadUIType::CollectionState, &site);
  relation = eRelationType::Ally;
  set.OnRefresh(DataRefreshedBitFlag::LevelChanged);
  EXPECT_EQ(Look(bubble, "ImgBack"), "main_zhuangtai_bg_1.png");
  set.OnRefresh(DataRefreshedBitFlag::RelationChanged);
  EXPECT_EQ(Look(bubble, "ImgBack"), "main_zhuangtai_bg_3.png");
  Zoom(60);
  EXPECT_EQ(Look(bubble, "ImgBack ImgIcon ImgBackDi"), "-|-|-");
}

TEST_F(Bubbles, ADigFillsItsBarInHalfTheTimeOfOpeningIfThatIsLeft) {
  Template("UI-3DCaveAward.prefab", "Imgback ImgPro HeroProgress BtnDialog");
  for (auto [left, filled] : {std::pair{30, 0.5f}, {2, 0.0f}}) {
    site.left = left;
    Widget bubble = Head(EHeadUIType::CaveBubble, &site);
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
  control->PrefabName("Dust.prefab"), control->OnShow({});
  FinishLoads();
  EXPECT_TRUE(head && head == target->transform()->Find("Dust") && loaded == 2);
  control->Dispose();
  Frames();
  EXPECT_EQ(target->transform()->ChildCount(), 0);
}

}  // namespace
}  // namespace SlgGame
