/*
 * Tests the bars and counters over armies, buildings and single heroes by what their nodes end up
 * showing. Templates are made from lists of node paths, and the widgets are shown through the head
 * set or straight through GameSceneUIMod. Look then reads the nodes, with a dash for one that is
 * hidden, and Seconds moves time on so that tweens can finish.
 */
#include "battle/frames/ArmyGroup.h"
#include "facade/Battle.h"
#include "host/base/Format.h"
#include "host/canvas/Slider.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/heads/bars/SubUnitHeads.h"
#include "worldmap/objects/heads/bars/UI3DBattleArmyInfo.h"
#include "worldmap/objects/heads/testing/HeadsTest.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"
#include "worldmap/objects/kinds/building/IMapBattleMarch.h"
#include "worldmap/objects/model/SubUnitInfo.h"

namespace SlgGame {
namespace {

struct Bars : HeadsTest {};
using Report = Facade::BattleReportAOT;

TEST(UI3DBattleArmyInfo, ShortCounts) {
  // Below 1000 the number stands in full; 1500 / 1000 gives 1.5K, and 2'345'678 / 1'000'000 gives
  // 2.3M with one decimal.
  for (auto [count, text] : {std::pair{999, "999"}, {1500, "1.5K"}, {2'345'678, "2.3M"}})
    EXPECT_EQ(UI3DBattleArmyInfo::ShortCount(count), text);
}

TEST_F(Bars, AnArmysBarIsTrailedDoublesInAReportAndHidesUnlessAskedFor) {
  Template(
      "UI-3DBattleArmyHp.prefab",
      "Root/HpInfo/Background_def Root/HpInfo/Background_atk Root/HpInfo/Damage Root/HpProgress/Hp/FillRect/Fill Root/HpProgress/HpBack Root/e_img_Robot/value");
  MapBattleArmy army;
  auto* units = army.GetComponent<MapObjBattleUnitInfoComponent>();
  Widget bar = Head(EHeadUIType::BattleArmyHpInfo, &army);
  auto values = [&] {
    return Format("{0:F1} {1:F1}", PartOf<host::Slider>(bar, "Hp").Value(), PartOf<host::Slider>(bar, "HpBack").Value());
  };
  // Nothing has asked for the bar yet, so both parts are hidden and both sliders stand at 0.
  EXPECT_EQ(Look(bar, "Damage HpProgress") + " " + values(), "-|- 0.0 0.0");

  set.Free();
  Report::GetShowArmyHeadUI = {this, [] { return true; }};
  units->TotalCount(2000);
  units->AliveCount(2000);
  // The result is not needed: the freed widget is used again, so bar still points to the one shown
  // here.
  Head(EHeadUIType::BattleArmyHpInfo, &army);
  units->AliveCount(1000);
  set.OnRefresh(DataRefreshedBitFlag::BattleArmyInfoChanged);
  // From 2000 to 1000 the loss reads 1.0K and Hp drops at once to 1000 / 2000 = 0.5, while HpBack
  // trails at 1.0 until its tween is over.
  EXPECT_EQ(Look(bar, "Damage Fill") + " " + values(), "1.0K|march_battle_red_fill.png 0.5 1.0");
  Seconds(1);
  EXPECT_EQ(values(), "0.5 0.5");

  Report::EnterReportScene(0);
  EXPECT_EQ(PartOf<host::Transform>(bar, "Root").LocalScale().x, 2);
  ArmyGroup live;
  // With an army watched the bar stays at twice its size; with none it returns to 1.
  for (auto [watched, scale] : {std::pair<ArmyGroup*, int>{&live, 2}, {nullptr, 1}}) {
    Facade::HBattle::GetCurrentWatchBattleArmyInfo = {this, [watched] { return watched; }};
    set.OnRefresh(DataRefreshedBitFlag::BattleArmyInfoChanged);
    EXPECT_EQ(PartOf<host::Transform>(bar, "Root").LocalScale().x, scale) << "large for as long as the battle is watched";
  }
  set.Free();
  // These hooks are static, so a handler left behind would still reach a widget that no longer
  // shows.
  EXPECT_FALSE(Report::EnterReportScene || Report::ExitReportScene || Report::RefreshReportBattleArmyHeadUI);
}

TEST_F(Bars, CountersTiltApartWhereBothShow) {
  Template("UI-BuildAtkDefInfo.prefab", "Root/BtnArea/BtnGroup/Atk/e_BtnBg/e_text Root/BtnArea/BtnGroup/Def/e_BtnBg/e_text");
  // Derives from both bases, because the widget holds an ObjectDataBase and finds the counts by a
  // dynamic_cast to IMapBattleMarch.
  struct Keep : ObjectDataBase, IMapBattleMarch {
    eMapObjType ObjType() const override { return eMapObjType::Castle; }
    int32_t AtkCount() const override { return 3; }
    int32_t DefCount() const override { return defenders; }
    bool InBattle() const override { return true; }
    int32_t defenders = 0;
  } keep;
  // 3 attackers against 2 defenders tilt the Atk node by 20 degrees; without defenders their
  // counter hides and Atk stands upright.
  for (auto [defenders, look] : {std::pair{2, "3|2 20"}, {0, "3|- 0"}}) {
    keep.defenders = defenders;
    Widget ui = Head(EHeadUIType::MapBattleBuildInfo, &keep);
    EXPECT_EQ(Format("{0} {1:F0}", Look(ui, "Atk/e_BtnBg/e_text Def/e_BtnBg/e_text"),
                     PartOf<host::Transform>(ui, "Atk").LocalEulerAngles().z),
              look);
  }
}

TEST_F(Bars, AHerosBarAndTagFollowHisEntityUnderIdsOfTheirOwn) {
  Template("Hp.prefab",
           "HeadHP/HpArea/Hp HeadHP/HpArea/HpFill HeadHP/HpArea/MainMp HeadHP/HpArea/HpSelectEffect HeadHP/HpArea/HpDieEffect Die");
  Template("Name.prefab", "Root TxtName LvArea TxtLevel ImgStatus StatusIcon ImgHeroDie");
  SubUnitInfo hero{.Parent = Show(Mine()), .Id = 5, .Hp = 80, .InitHp = 100};
  std::shared_ptr<UI3DSubUnitHeadHp> bar;
  std::shared_ptr<UI3DSubUnitHeadName> tag;
  const host::entities::Entity unit{9, 1};
  GameSceneUIMod::CreateOrRefresh(bar, "Hp.prefab", unit, &hero, false, eUI3DType::Dynamic, kAll);
  GameSceneUIMod::CreateOrRefresh(tag, "Name.prefab", unit, &hero, false, eUI3DType::Dynamic, kAll);
  Arrive();
  // The bar's id is the army's id times 1000 plus the hero's 5; the tag needs another one, since
  // both follow the same entity at the same time.
  EXPECT_TRUE(bar->ECSUpdate && tag->ECSUpdate && bar->EntityId == kMine * 1000 + 5 && tag->EntityId != bar->EntityId);

  auto& life = PartOf<host::Slider>(bar, "Hp");
  hero.Hp = 20;
  bar->OnRefresh(1);
  // A partial refresh tweens, so the slider still stands at 80 / 100 = 0.8 and reaches 20 / 100 =
  // 0.2 only within the following second.
  EXPECT_FLOAT_EQ(life.Value(), 0.8f);
  Seconds(1);
  EXPECT_FLOAT_EQ(life.Value(), 0.2f);
  hero.Hp = 0;
  bar->OnRefresh(1);
  EXPECT_EQ(Look(bar, "Hp MainMp Die"), "-|-|-");
  // Made without the set, so set.Free would not reach them; they also point to hero, which is
  // local to this test.
  GameSceneUIMod::Free(bar);
  GameSceneUIMod::Free(tag);
}

}  // namespace
}  // namespace SlgGame
