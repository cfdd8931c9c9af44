/*
 * Tests the alliance plates and the banner on small templates made from lists of node paths. Look
 * joins what the named nodes show with a bar: their text, a plus for a visible node without text,
 * a minus for a hidden one. The tests change components or rows, refresh or show the plate again,
 * and compare that string.
 */
#include "facade/Localize.h"
#include "game/MapObjRule.h"
#include "ui/widgets/loading/LazyLoadImage.h"
#include "worldmap/objects/cities/banner/AllianceFlagData.h"
#include "worldmap/objects/components/buildings/MapObjAllianceBuildingInfoComponent.h"
#include "worldmap/objects/components/buildings/MapObjAllianceTrapComponent.h"
#include "worldmap/objects/components/owner/MapObjAllianceInfoComponent.h"
#include "worldmap/objects/heads/icons/UIAllianceFlagComponent.h"
#include "worldmap/objects/heads/testing/HeadsTest.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {
namespace {

// Its type lets the small name plate show the building mark. The trap test uses it too, as the
// trap plate asks only for the component and not for the type.
struct Building : ObjectDataBase {
  eMapObjType ObjType() const override { return eMapObjType::AllianceFlag; }
};

struct AlliancePlates : HeadsTest {
  // The trap test sets this, and it must not carry over into another test.
  ~AlliancePlates() override { player.AllianceId = 0; }
  Building building;
};

TEST_F(AlliancePlates, AFlagShowsItsTagItsBannerAndThatItIsBuilt) {
  Template("UI-3DAllianceSmallName.prefab",
           "Root/Controlsize/ImgBackName/TxtName BuildIcon Root/Controlsize/ImgBackName/ItemAllianceItem/ImgLogPattern "
           "Root/Controlsize/ImgBackName/ItemAllianceItem/ImgLogFrame Root/Controlsize/ImgBackName/ItemAllianceItem/ImgLogIcon");
  auto* alliance = building.AddComponent<MapObjAllianceInfoComponent>();
  auto* works = building.AddComponent<MapObjAllianceBuildingInfoComponent>();
  alliance->AllianceNick("OAK");
  Widget plate = Head(EHeadUIType::AllianceSmallName, &building);
  // The tag is there without an alliance id, but the banner is hidden because the id is still 0.
  EXPECT_EQ(Look(plate, "TxtName ItemAllianceItem BuildIcon"), "[OAK]|-|-");
  alliance->AllianceId(3);
  works->AlncBuildState(Message::BUILD_STATE_BUILD);
  // Both bits are needed: the first redraws tag and banner, the second the mark.
  set.OnRefresh(DataRefreshedBitFlag::AllianceChanged | DataRefreshedBitFlag::StateChanged);
  EXPECT_EQ(Look(plate, "TxtName ItemAllianceItem BuildIcon"), "[OAK]|+|+");
  alliance->AllianceId(0);
  works->AlncBuildState(Message::BUILD_STATE_FAIL);
  set.OnRefresh(DataRefreshedBitFlag::AllianceChanged | DataRefreshedBitFlag::StateChanged);
  EXPECT_EQ(Look(plate, "TxtName ItemAllianceItem BuildIcon"), "[OAK]|-|-") << "given up";
}

TEST_F(AlliancePlates, ABannersEmblemBringsItsOwnEffect) {
  Rows(R"({"Alliance_Flag": [{"id": 1, "UnionFlagLevel": 2, "Res1": "lion", "EffectName": "Smoke.prefab"},
                             {"id": 2, "UnionFlagLevel": 2, "Res1": "owl"},
                             {"id": 3, "UnionFlagLevel": 2, "Res1": "bear", "EffectName": "Fog.prefab"}]})");
  Template("Flag", "ImgLogPattern ImgLogFrame ImgLogIcon EffectShape FlagEffectNode");
  GameObject* node = GameObject::CreateWith<host::RectTransform>("Flag");
  templates["Flag"](*node);
  auto banner = VlkGame::GameUIComponent::Make<UIAllianceFlagComponent>(node, nullptr, nullptr);
  banner->SetData(AllianceFlagData(), false, true);
  // The order matters: one effect replaces another, an emblem without an effect must clear the one
  // before, and the first must then come back from nothing.
  for (auto [emblem, effect] : {std::pair{"lion", "Smoke"}, {"bear", "Fog"}, {"owl", ""}, {"lion", "Smoke"}}) {
    banner->UpdateIcon(emblem);
    FinishLoads();
    Frames(2);
    std::string shown;
    for (host::Transform* child : node->transform()->Find("EffectShape")->Children())
      if (child->gameObject()->ActiveInHierarchy()) shown += child->Name();
    // Cuts an instance's name at its first bracket. Without one, find returns npos and the whole
    // name is compared, which is empty when no child is visible.
    EXPECT_EQ(shown.substr(0, shown.find('(')), effect) << emblem;
  }
  // This time the shape effect is not asked for, so the one left by the last emblem has to go, and
  // the empty flag data clears its sprite as well.
  banner->SetData(AllianceFlagData());
  EXPECT_FALSE(node->transform()->Find("EffectShape")->gameObject()->ActiveInHierarchy()) << "of the banner before";
  EXPECT_EQ(node->transform()->Find("ImgLogIcon")->GetComponent<VkGUI::LazyLoadImage>()->SpriteName(), "");
  // The node was made by hand and not through Head, so the test removes it itself.
  host::DestroyNow(node);
}

TEST_F(AlliancePlates, OnlyItsAllianceSeesATrapsState) {
  Template(
      "UI-3DAllianceTrap.prefab",
      "Root/Imgmark/e_ImgNameBg/TxtName Root/LodIcon e_Content/e_StateArea/e_txtState e_Content/e_StateArea/e_txtTime e_NameArea/e_txtName e_txtPos");
  // Only this text has a row. The text of an empty trap therefore appears as its key in the first
  // case below.
  Rows(R"({"Lang_English": [{"id": "Alliance_Boss_UI_99", "English": "flees {0}"}]})");
  auto& trap = *building.AddComponent<MapObjAllianceTrapComponent>();
  trap.allianceNick = "OAK";
  player.AllianceId = 3;
  // Owner, state, seconds left and the look expected. The player is in alliance 3. 61 seconds of
  // fighting read 00:01:01; a rest that ended 5 seconds ago leaves the time visible but blank,
  // hence the plus. State 3 is unknown and hides both fields, and so does a trap of alliance 4,
  // though it is fighting.
  const std::tuple<int, int, int, const char*> cases[] = {{3, 1, 0, "[OAK]|Alliance_Boss_UI_31|-"},
                                                          {3, 2, 61, "[OAK]|-|flees 00:01:01"},
                                                          {3, 4, -5, "[OAK]|-|+"},
                                                          {3, 3, 0, "[OAK]|-|-"},
                                                          {4, 2, 61, "[OAK]|-|-"}};
  for (auto [owner, state, seconds, look] : cases) {
    trap.AllianceId = owner;
    trap.State = state;
    trap.StateEndTime = In(seconds);
    EXPECT_EQ(Look(Head(EHeadUIType::AllianceTrap, &building), "TxtName e_txtState e_txtTime"), look);
  }
  // Changed without a call to OnRefresh, so the new tag can only appear through the redraw that
  // the language change causes.
  trap.allianceNick = "ELM";
  Facade::Localize::OnLangChanged();
  EXPECT_EQ(Look(set.Get3DHead(EHeadUIType::AllianceTrap), "TxtName"), "[ELM]") << "a new language draws it anew";
  Zoom(60);
  // From this far the name and the content are hidden and the icon alone is left, the reverse of
  // the near view.
  EXPECT_EQ(Look(set.Get3DHead(EHeadUIType::AllianceTrap), "TxtName e_Content LodIcon"), "-|-|+");
}

}  // namespace
}  // namespace SlgGame
