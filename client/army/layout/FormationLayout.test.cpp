/*
 * Runs each layout on small armies and compares the counts, rows, offsets and bounds with fixed
 * values. The fixture keeps one formation and the lists that the layouts fill, so a test calls a
 * layout and then reads `slots`, `rows` or `bounds`. Rows() turns the slots into text with a
 * letter for each model, and Places() gives their offsets as pairs of x and z.
 */
#include "army/layout/FormationLayout.h"

#include "army/components/ArmyUnitInfo.h"
#include "army/data/ArmyFormationData.h"
#include "ecs/EcsTest.h"

using namespace ECS;
using namespace ECS::Zarn;
using enum EFormationPosition;

namespace {

struct Layouts : testing::Test {
  // Models of 1 by 1. Heroes lead; spearmen share their rows with riders, who flank them; archers follow.
  Layouts() {
    BlobArmyFormationLayout layout{std::vector(size_t(Num), BlobArmyFormationPosition{.ModelSize = Vec2(1), .ShowCountRatio = 1})};
    for (auto [position, group, order] : {std::tuple(Near1, 1, 1), {Flank1, 1, 2}, {Far1, 2, 3}}) {
      layout.Positions[size_t(position)].RowMutexId = group;
      layout.Positions[size_t(position)].SortPriority = order;
    }
    // Near1 and Flank1 share group 1 and thus a row, and TwoSide splits the riders around the
    // spearmen: two of each give "rssr".
    layout.Positions[size_t(Flank1)].RowMixType = EFormationRowMix::TwoSide;
    data.Layouts = {layout, layout};
  }

  // A unit's id is a letter.
  static ArmyUnitInfo Kind(char id, EFormationPosition position, int32_t count) {
    return {.Count = count, .UnitId = id, .FormationPosition = position, .ShowCount = count};
  }
  // The infos come by value, since the layout sorts them. A row without models leaves an empty
  // line, seen as "//". The layout must give at least one row, as the text starts with the first.
  std::string Rows(std::vector<ArmyUnitInfo> infos, int32_t columns, bool fighting = false) {
    int32_t total = 0;
    for (const ArmyUnitInfo& info : infos) total += info.ShowCount;
    // At scale 2 a model of 1 by 1 takes up 2 by 2, so neighbours stand 2 apart.
    FormationLayout::CalcFormationLayout(rand, data, data.Layouts[0], infos, rows, slots, bounds, total, 2, columns, fighting);
    std::vector<std::string> lines(rows.size());
    for (const ArmyUnitPosition& slot : slots) lines.at(size_t(slot.IndexInFormation.y)) += char(slot.UnitId);
    std::string text = lines[0];
    for (size_t i = 1; i < lines.size(); ++i) text += "/" + lines[i];
    return text;
  }
  std::vector<Vec2> Places() const {
    std::vector<Vec2> places;
    for (const ArmyUnitPosition& slot : slots) places.emplace_back(slot.Position.x, slot.Position.z);
    return places;
  }

  BlobArmyFormation data{.CountCutRatio = 1,
                         .MaxModelCount = 12,
                         .RallyMaxModelCount = 24,
                         .MinColumnRatio = 1,
                         .MinRadius = 0.5f,
                         .RadiusExpand = 0.25f};
  Xorshift rand{1};
  std::vector<Vec2> rows;
  FormationLayout::Positions slots;
  BoundingSphere bounds;
};

}  // namespace

// 98 spearmen with the hero and the bearer make 100, whose root is 10: 10 spearmen show, and the
// other two bring the total to 12. With 9998 the root is 100, so the cap of 12 applies, or 24 in a
// rally. The hero and the bearer come on top of it, which gives 14 and 26.
TEST_F(Layouts, AnArmyShowsAboutTheRootOfItsCount) {
  struct Case {
    int32_t spearmen;
    bool disableSoldier, rally;
    int32_t shown, total, columns;
  } cases[] = {
      {2, false, false, 1, 3, 2},     {98, false, false, 10, 12, 4}, {9998, false, false, 12, 14, 4},
      {9998, false, true, 24, 26, 5}, {98, true, false, 0, 2, 1},    {0, false, false, 0, 2, 1},
  };
  for (const Case& one : cases) {
    std::vector infos{Kind('s', Near1, one.spearmen), Kind('H', MainHero, 1), Kind('b', StandardBearer, 1)};
    int32_t total, columns;
    EXPECT_TRUE(FormationLayout::CalcArmyUnitsShowCount(data, infos, one.disableSoldier, one.rally, total, columns));
    EXPECT_EQ(std::tuple(infos[0].ShowCount, total, columns), std::tuple(one.shown, one.total, one.columns)) << &one - cases;
  }
}

TEST_F(Layouts, KindsShareOutTheRows) {
  const ArmyUnitInfo hero = Kind('H', MainHero, 1);
  EXPECT_EQ(Rows({Kind('a', Far1, 2), Kind('s', Near1, 3), hero}, 4), "H/sss/aa");
  EXPECT_EQ(Rows({hero, Kind('s', Near1, 2), Kind('r', Flank1, 2)}, 5), "H/rssr");
  EXPECT_EQ(Rows({hero, Kind('s', Near1, 5)}, 6, true), "sssHss");
  // The first kind keeps the first row's extra place; a full row opens the next, even if that stays empty.
  EXPECT_EQ(Rows({Kind('s', Near1, 8), Kind('a', Far1, 2)}, 3), "ssss/ssss//aa");
  // Too few for a row of their own.
  EXPECT_EQ(Rows({hero, Kind('s', Near1, 4), Kind('a', Far1, 1)}, 3), "H/ssss//a");
}

TEST_F(Layouts, RowsAreCentredBehindTheHero) {
  Rows({Kind('s', Near1, 2), Kind('H', MainHero, 1), Kind('a', Far1, 1)}, 3);
  EXPECT_EQ(Places(), (std::vector<Vec2>{{0, 0}, {-1, -2}, {1, -2}, {0, -4}}));
  EXPECT_THAT(bounds.Center, At(0, 0, -2));
  // The places span 2 by 4, so half their diagonal is the root of 20 over 2. RadiusExpand of 0.25
  // at scale 2 adds the 0.5.
  EXPECT_FLOAT_EQ(bounds.Radius, std::sqrt(20.0f) / 2 + 0.5f);

  // An army without models still gets a sphere: MinRadius 0.5 and RadiusExpand 0.25, both times 2,
  // make 1.5.
  Rows({Kind('s', Near1, 0)}, 0);
  EXPECT_TRUE(slots.empty());
  EXPECT_EQ(std::pair(bounds.Center, bounds.Radius), std::pair(Vec3(0), 1.5f));
}

// Units of 1 by 2 at scale 2 stand 2 apart across and 4 along. Four fill a grid of 2 by 2, while
// three stay at the origin, as does the sixth on Dice_5.
TEST_F(Layouts, BattlePatterns) {
  using enum EUnitLayout;
  struct Case {
    EUnitLayout pattern;
    std::vector<Vec2> places;
  } cases[] = {
      {Vertical, {{0, -4}, {0, 0}, {0, 4}}},
      {Horizontal, {{-1, 0}, {1, 0}}},
      {Grid, {{-1, -2}, {-1, 2}, {1, -2}, {1, 2}}},
      {Grid, {{0, 0}, {0, 0}, {0, 0}}},
      {Custom_Nx2, {{-2, -2}, {0, -2}, {2, -2}, {-2, 2}, {0, 2}, {2, 2}}},
      {Custom_Nx2, {{0, 2}, {-1, -2}, {1, -2}}},
      {Dice_5, {{-1, -2}, {1, -2}, {0, 0}, {-1, 2}, {1, 2}, {0, 0}}},
      {EUnitLayout::None, {{0, 0}, {0, 0}}},
  };
  for (const Case& one : cases) {
    ArmyUnitInfo info{
        .UnitLayout = one.pattern, .UnitBattleWidth = 1, .UnitBattleHeight = 2, .totalLayoutCount = int32_t(one.places.size())};
    FormationLayout::CalcFormationLayoutByBattle(rand, {&info, 1}, slots, bounds, 2);
    EXPECT_EQ(Places(), one.places) << &one - cases;
  }
}

// Rows are 2 apart, and UnitMarchHeightOffset of 0.5 staggers the soldiers: the middle spearman is
// at -1.75 and his neighbours at -2.25, each 0.25 off the row's -2.
TEST_F(Layouts, AMarchHasARowForEachKindAndTwoMechasShareTheFirst) {
  std::vector infos{Kind('s', Near1, 3), Kind('a', Far1, 4), Kind('2', Mecha_Second, 1), Kind('1', Mecha_First, 1)};
  for (ArmyUnitInfo& info : infos) {
    info.UnitMarchWidth = 1;
    info.UnitMarchHeight = 2;
    info.UnitMarchHeightOffset = 0.5f;
  }
  FormationLayout::CalcFormationLayoutByMarch(rand, infos, slots, bounds, 7, true);
  EXPECT_EQ(Places(),
            (std::vector<Vec2>{
                {-1, 0}, {1, 0}, {0, -1.75}, {1, -2.25}, {-1, -2.25}, {0.5, -3.75}, {-0.5, -3.75}, {1.5, -4.25}, {-1.5, -4.25}}));
  EXPECT_EQ(std::pair(slots[0].UnitId, slots[0].Position.y), std::pair(int64_t('1'), 7.0f));

  // The march has sorted the infos, so the first is now the single mecha, hence one place. The
  // radius is half of the grid's 5, not of its 3.
  FormationLayout::CalcFormationLayoutByMonster(rand, {&infos[0], 1}, slots, bounds, 3, 5, false);
  EXPECT_EQ(Places(), (std::vector<Vec2>{{0, 0}}));
  EXPECT_EQ(bounds.Radius, 2.5f);
}
