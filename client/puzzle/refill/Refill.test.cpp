/*
 * Tests how a board gets new chips: which chip is drawn for an empty cell, and along which path it
 * falls there. A test starts a level from a small picture, then draws letters from the level's
 * queue or from a drop table, plays a link, or lists falls. Heights count from the bottom row, so
 * [0,0] is the lower left cell. Expected draws come from a second LevelRandom in the same state as
 * the level's own, which makes the order of random calls part of what is tested.
 */
#include "puzzle/PuzzleTest.h"
#include "puzzle/refill/BirthQueue.h"
#include "puzzle/refill/BirthSetting.h"
#include "puzzle/refill/CustomBirth.h"
#include "puzzle/states/GameStates.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

struct Refill : PuzzleTest {
  // The letters become weights: "bggg" gives blue 1 part of 4.
  static Held<PBBirthPattern> Pattern(EChipType type, uint32_t id, std::string_view chips) {
    Held<PBBirthPattern> pattern = PBBirthPattern::New();
    pattern->PatternType(type);
    pattern->PatternId(id);
    pattern->ChipsList(Weights(chips));
    return pattern;
  }
  // A dash where there was none.
  std::string Draw(int times, const PBCellPos* pos = nullptr, std::vector<uint32_t> without = {}) {
    std::string letters;
    // Ids start at 1, hence the id - 1, and the id is read only after a draw that succeeded.
    for (uint32_t id, grade; times-- > 0;)
      letters += level->BirthQueue->NextChipId(pos, without, id, grade) ? kLetters[id - 1] : '-';
    return letters;
  }
  static std::string Draw(DropTable& table, int times, std::vector<uint32_t> without = {}) {
    std::string letters;
    for (uint32_t id; times-- > 0;) letters += table.NextChipId(id, without) ? kLetters[id - 1] : '-';
    return letters;
  }

  // Empties the cells with a y, and tells the falls that follow: cells, length, delay.
  std::string Falls(const Picture& rows) {
    Start(rows);
    // Just the chips go; the cells stay and have to be filled again.
    for (Cell* cell : Board().GetCellByColor(ColorYellow)) cell->RemoveChip(CtColor);
    CustomBirth& birth = *level->CustomBirth;
    CheckFallingState state(&Board(), nullptr);
    CustomBirth::Chains chains;
    CustomBirth::Numbers lengths, delays;
    birth.EmptyStatus();
    // Drops are planned before births, and both append to the same three lists, so index i means
    // one fall in each of them.
    birth.PreDrop(chains, lengths, delays, state.GetCurChessBoardArray());
    birth.PreBirth(chains, lengths, delays, state.GetCurChessBoardArray());
    std::string text;
    for (size_t i = 0; i < chains.size(); ++i) {
      for (Cell* cell : chains[i]) text += cell->Pos.ToString();
      text += Format(" {0} {1}; ", lengths[i], delays[i]);
    }
    return text;
  }
};

TEST_F(Refill, ThePoolHoldsTheLevelsProportionsAndFillsColumnByColumn) {
  Start(Setting({"rr..", "rr.."}, "rrrbbbgg"), 9);
  LevelRandom byHand(9);
  // Weights 3, 3 and 2 of 8 make 4.5, 4.5 and 3, which become 4 + 4 + 3 = 11 chips.
  std::string pool = "rrrrbbbbggg";  // 4.5 goes to the even number
  byHand.ShuffleArray(pool);
  // Column 2 takes pool[0] at the bottom and pool[1] above it, then column 3 takes the next two.
  EXPECT_EQ(Look(), (Picture{{'r', 'r', pool[1], pool[3]}, {'r', 'r', pool[0], pool[2]}}));
  EXPECT_EQ(Draw(7), pool.substr(4));
  // The used up pool is shuffled again from its last order, not from the sorted one.
  EXPECT_EQ(Draw(11), byHand.ShuffleArray(pool));
  // A pool has three greens, so the fourth must come from a fresh one.
  EXPECT_EQ(Draw(4, nullptr, {1, 5}), "gggg");
  EXPECT_EQ(Draw(1, nullptr, {1, 2, 5}), "-");

  Start({"rr"}, std::string(30, 'r') + "b");
  EXPECT_EQ(Draw(1, nullptr, {5}), "-") << "blue is too rare for the pool";
}

TEST_F(Refill, RareColoursComeFirst) {
  Held<PBLevelSetting> setting = Setting({"rrrrrg"}, "rgb");
  setting->ChessboardSetting()->RatioOffsetDown(0.2f);
  Start(setting);
  // Red has five of the six cells but a third of the weights. The dots leave places 1 and 4 open.
  EXPECT_THAT(Draw(6), testing::MatchesRegex(".gb.gb"));
}

TEST_F(Refill, PresetChipsComeBeforeThePool) {
  Held<PBCell> patterned = NewCell(3, 10, '?');
  patterned->CellLayerList()[0]->BirthPatternId(3);
  auto drawn = [&](std::vector<Held<PBCell>> cells) {
    Held<PBLevelSetting> setting = Setting({"rr?"});
    setting->DropTableList({Pattern(CtBirthPoint, 0, "y"), Pattern(CtInitRandom, 2, "o")});
    setting->ChessBoard()->BirthCellsList(cells);
    Start(setting);
    return Look()[0] + " " + Draw(5, cells[0]->Pos());
  };
  // The chips come by rising height, 8, 8, 9, 10, and the two at height 8 in their list order.
  EXPECT_EQ(drawn({NewCell(3, 9, 'b'), NewCell(3, 8, 'g'), NewCell(3, 8, 'r'), patterned, NewCell(2, 0, 'y')}), "rry grbop");
  // Here b and g keep their list order, and the r behind the '3' doesn't come.
  EXPECT_EQ(drawn({NewCell(3, 9, 'b'), NewCell(3, 8, 'g'), NewCell(3, 7, '3'), NewCell(3, 6, 'r')}), "rry bgppp");
}

TEST_F(Refill, AnEmptyPoolIsToldOnceAndLeavesTheCellsEmpty) {
  Start({"..", "rr"}, "");
  EXPECT_EQ(Look(), (Picture{"__", "rr"}));
  EXPECT_EQ(Reports(), "[Server] Level test has no chips to refill with\n");
}

TEST_F(Refill, ACellThatGetsNoChipHoldsUpNobodyAboveIt) {
  Held<PBLevelSetting> setting = Setting({"rr", "sg"});
  setting->ChessBoard()->BirthCellsList({NewCell(0, 2, '?')});  // from a table that isn't there
  Mode(ERuntimeMode::Client);
  Start(setting);
  // The link also clears the s. The first birth, meant for the bottom cell, brings nothing, and
  // the next still lands above.
  Play({{0, 1}, {1, 1}});
  EXPECT_EQ(Look(), (Picture{"pp", "_g"}));
}

TEST_F(Refill, DropTablesLoopOrWeigh) {
  Start({"rr"});
  Held<PBBirthPattern> inTurn = Pattern(CtBirthPointLoop, 0, "bgo"), weighed = Pattern(CtBirthPointWeight, 0, "bggg");
  auto loop = DropTableFactory::CreateDropTable(level.get(), inTurn.get()),
       weights = DropTableFactory::CreateDropTable(level.get(), weighed.get());
  EXPECT_EQ(Draw(*loop, 1), "-");
  loop->Setup();
  weights->Setup();
  // The loop pays no heed to the excluded blue.
  EXPECT_EQ(Draw(*loop, 4, {1}), "bgob");
  loop->disuseChip(2);
  EXPECT_EQ(Draw(*loop, 3), "bob");

  auto expected = [&](uint32_t blue, uint32_t all) {
    std::string letters;
    // Works on a copy of the level's random, so looking ahead doesn't advance it.
    for (LevelRandom byHand = *level->Random(); letters.size() < 20;) letters += byHand.NextInt(all) < blue ? 'b' : 'g';
    return letters;
  };
  // Worked out in a statement of its own, because the draw advances the random and the macro's
  // arguments have no fixed order.
  std::string next = expected(1, 4);
  EXPECT_EQ(Draw(*weights, 20), next);
  // Blue's weight goes from 1 to 3 beside green's 3, hence 3 of 6.
  weights->Enhance({{1, 3.0f}});
  next = expected(3, 6);
  EXPECT_EQ(Draw(*weights, 20), next);
  EXPECT_EQ(Draw(*weights, 5, {2}) + Draw(*weights, 1, {1, 2}), "bbbbb-");
}

TEST_F(Refill, ChipsDropSlideAndAreBorn) {
  // A straight step counts 2000, and each further fall starts 5 later. Births queue above the
  // column: the second starts at height 6 and lands at 4, again two steps.
  EXPECT_EQ(Falls({"r", "r", "g", "y", "y"}),
            "[0,2][0,1][0,0] 4000 0; [0,3][0,2][0,1] 4000 5; [0,4][0,3][0,2] 4000 10; [0,4][0,3] 4000 15; [0,4] 4000 20; ");
  // A slide of a drop counts 2000 times the root of 2, so 2828.
  EXPECT_EQ(Falls({"r#g", "ryb"}), "[2,1][1,0] 2828 0; [2,1] 2000 5; ") << "from the right first";
  EXPECT_EQ(Falls({"r#y", "ryy"}), "[2,1][1,0] 4000 0; [2,1][2,0] 6000 5; [2,1] 6000 10; ") << "a free column waits for births";
  // Green first drops straight, and then slides on: one fall.
  EXPECT_EQ(Falls({"g#rr", "y###", "y###", "#y##"}),
            "[0,3][0,2][0,1][1,0] 6828 0; [0,3][0,2][0,1] 6000 5; [0,3][0,2] 6000 10; [0,3] 6000 15; ");
  // The hole isn't in the chain but counts in the length: from height 3 to 0 is 6000.
  EXPECT_EQ(Falls({"y#rr", " ###", "y###"}), "[0,2][0,0] 6000 0; [0,2] 4000 5; ") << "births pass a hole";
  EXPECT_EQ(Falls({" #rr", "y###"}), "") << "but don't come out of one";
}

TEST_F(Refill, NoSearchRunsAway) {
  // A sealed hollow of 40 by 40 cells. Trying every way up from every cell would multiply the
  // paths with each row.
  Picture cave(41, std::string(40, 'y'));
  cave[0] = std::string(40, '#');
  cave.insert(cave.begin(), std::string(40, 'r'));
  EXPECT_EQ(Falls(cave), "");

  Start({"b##g", "#rrg"});
  At(0, 1).RemoveChip(CtColor);
  At(0, 1).AddChip(NewChip(kAnchor));
  // The anchor is the one upper neighbour of (1,0) that isn't wall, and it doesn't slide, so the
  // cell stays empty and the play must still end.
  Play({{1, 0}, {2, 0}});
  EXPECT_EQ(Look(), (Picture{"+##p", "#_gg"}));
}

}  // namespace
}  // namespace Assets::AOTAssembly::Game::Link
