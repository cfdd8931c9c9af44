/*
 * Plays moves, booster effects and reshuffles on small boards drawn as text, and compares the
 * board, the events heard and the error reports with what is expected. Several tests run in both
 * server and client mode: the board must come out the same, but the effects call End only on the
 * client. The fixture counts effect ids and End calls in `effects` and `ended`, and some tests
 * borrow `ended` for other counts. The last two tests feed type maps made by hand to the resolver.
 */
#include "puzzle/PuzzleTest.h"
#include "puzzle/moves/MatchExecuter.h"
#include "puzzle/moves/MatchHelper.h"
#include "puzzle/moves/MatchNodes.h"
#include "puzzle/moves/Reshuffle.h"
#include "puzzle/states/GameStates.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

constexpr ERuntimeMode kModes[] = {ERuntimeMode::Server, ERuntimeMode::Client};

struct Moves : PuzzleTest {
  // Adds the row, and gives its id.
  int32_t Effect(eBoosterType type, const std::string& columns = "") {
    // `columns` is pasted in right after the 6 of totalFrame, so it must be empty or start with a
    // comma.
    Rows(Format(R"({{"Link_SkillEffect": [{{"id":{0},"effectType":{1},"totalFrame":6{2}}}]}})", ++effects, type, columns));
    return effects;
  }
  Func<void> End() {
    return [this] { ++ended; };
  }
  int32_t effects = 0, ended = 0;
};

TEST_F(Moves, ChainsClearCrackAndLeaveBonuses) {
  // Pictures list the rows from the top, while y counts from the bottom: the chain of the first
  // case lies in `rrb`, and g and b fall into its place. In these results `p` shows where new
  // chips came in. In the last case the chain sets off the `*` at (4, 1), which clears x 2 to 6 in
  // its own row and x 3 to 5 in the row below.
  struct {
    Picture before;
    Chain chain;
    Picture after;
  } cases[] = {
      {{"gbo", "rrb"}, {{0, 0}, {1, 0}}, {"ppo", "gbb"}},
      {{"rSr", "srb"}, {{0, 1}, {1, 0}, {2, 1}}, {"ppp", "ppb"}},              // each chip beside a stone hits it
      {{"gbog", "rrrr"}, {{0, 0}, {1, 0}, {2, 0}, {3, 0}}, {"pppg", "gbo3"}},  // the bonus lies where the chain ended
      {{"rr5r", "gbog"}, {{0, 1}, {1, 1}, {2, 1}, {3, 1}}, {"pppp", "gbog"}},  // a bonus earns no bonus
      {{"rrgr", "ggbb"}, {{0, 1}, {3, 1}, {0, 1}}, {"prgp", "ggbb"}},          // nobody asks for neighbours
      {{"rrrr*bgo", "gbogbgog"}, {{3, 1}, {2, 1}, {1, 1}, {0, 1}}, {"3ppppppo", "gbopppog"}},
  };
  for (ERuntimeMode mode : kModes)
    for (auto& [before, chain, after] : cases) {
      Mode(mode);
      Start(before);
      Play(chain);
      EXPECT_EQ(Look(), after) << before[0];
      // A claim left behind would hide its cell from later chains, as GetNeighborDesCells skips
      // claimed cells.
      EXPECT_TRUE(std::ranges::none_of(Board().Cells(), [](Cell* cell) { return cell->HasFlag(eCellFlag::MatchDirty); }));
    }
  EXPECT_EQ(Reports(), "");
}

TEST_F(Moves, TheClientTakesItsFrames) {
  Mode(ERuntimeMode::Client);
  Start({"rrrr", "ggbb"});
  std::string heard;
  int begin = 0;
  // Frames are counted from `begin`, which `played` sets anew before each chain.
  auto note = [&](const std::string& what) { heard += Format("{0} {1}, ", what, FrameSchedule::Inst().FrameCount() - begin); };
  LevelLogicDelegate::Inst().OnStateWillChange += {&ear, [&](eGameStateType, eGameStateType next) { note(NameText(next)); }};
  // Each chain has one cell in column 0, so `gone` is noted once and not for every chip.
  CellLogicDelegate::Inst().OnCellChipDestroy += {&ear, [&](Cell* cell, auto...) { cell->Pos.X() == 0 ? note("gone") : void(); }};
  BonusLogicDelegate::Inst().OnBonusWillSpawnByMatch += {&ear, [&](auto...) { note("will"); }};
  auto played = [&](const Chain& chain) {
    begin = FrameSchedule::Inst().FrameCount();
    heard.clear();
    Play(chain);
    return heard;
  };
  // The level's first move loses a frame to the root.
  EXPECT_EQ(played({{0, 1}, {1, 1}, {2, 1}, {3, 1}}),
            "ExecuteBooster 1, will 3, gone 13, CheckFalling 28, CheckObstacles 37, Wait 38, ");
  // From `gone` on, both chains keep the same pace: 15 frames to CheckFalling, 9 to CheckObstacles
  // and 1 to Wait. The bonus costs the 10 frames between `will` and `gone` above.
  EXPECT_EQ(played({{0, 1}, {1, 1}}), "ExecuteBooster 1, gone 2, CheckFalling 17, CheckObstacles 26, Wait 27, ");
}

TEST_F(Moves, StepsLeaveWhenTheyAreThrough) {
  struct Step : BaseExecuteMatchNode {
    explicit Step(int ticks) : ticks(ticks) {}
    // Finishes at the tick whose number was given to the constructor.
    void OnTick() override { Finish(--ticks <= 0); }
    int ticks;
  };
  Start({"rS", "rg"});
  MatchExecuter& executer = *level->MatchExecuter();
  auto slow = std::make_shared<Step>(3), quick = std::make_shared<Step>(1);
  executer.AddChlid(slow);
  executer.AddChlid(quick);
  for (int tick = 0; tick < 3; ++tick) executer.Tick();
  // After three ticks the step that needs one has been detached, while the one that needs three
  // still has its parent.
  EXPECT_TRUE(quick->NoParent() && !slow->NoParent());
  // Step does not override the immediate run, so `slow` is still unfinished afterwards, and the
  // executer reports this instead of dropping it. The two ticks below then see it out.
  executer.OnExecuteImmediately();
  EXPECT_EQ(Reports(), "OnExecuteImmediately Error ! Not Finish!\n");
  executer.Tick();
  executer.Tick();
  EXPECT_TRUE(executer.IsEmpty());

  At(1, 0).SetFlag(Cell::FlagSource::Kite, eCellFlag::MatchDirty);
  // Asked with true, the row gives null for the claimed cell (1, 0) and for the place beyond the
  // board; asked with false, the column below does return that claimed cell.
  EXPECT_EQ(executer.GetHLineCells({0, 0}, 3, true), (CellList{&At(0, 0), nullptr, nullptr}));
  EXPECT_EQ(executer.GetVLineCells({1, 1}, 0, false), (CellList{&At(1, 0), nullptr}));
}

TEST_F(Moves, TheBonusGoesByTheLongestUnlockedRowAndItsOdds) {
  Start({"rr"});
  ExecuteBoosterState state(&Board(), nullptr);
  // The next draw gives that number.
  auto drawing = [&](uint32_t wanted) {
    // Tries seeds from 1 upwards until the first draw below 100 is the wanted one, then gives that
    // seed to the level.
    uint32_t seed = 1;
    while (MtRandom(seed).nextInt(100) != wanted) ++seed;
    level->Random()->Generator().setSeed(seed);
  };
  EXPECT_EQ(state.GetBonusType(20, bonuses), FreeKickX9);
  EXPECT_EQ(state.GetBonusType(20, {{FreeKickX3}}), FreeKickX3);
  // A chain too short for a bonus must not use up a draw, or all later random results would shift.
  MtRandom before = level->Random()->Generator();
  EXPECT_EQ(state.GetBonusType(3, bonuses), BonusNone);
  EXPECT_TRUE(level->Random()->Generator() == before);

  Rows(R"({"KPSpecialBollBorn": [{"id":7,"bornTpye":1,"bornValue":0.29}, {"id":8,"bornTpye":1,"bornValue":0.53}]})");
  SlgGame::TableMain::TableUtil::TableManager::Clear();
  // These draws pin the edges: at length 5 the limit lies between 50 and 51, at 7 a draw of 29
  // still spawns with 0.29, and at 8 a draw of 53 no longer does with 0.53. Code that treats the
  // edge alike in both rows fails here.
  for (auto [length, draw, spawns] : {std::tuple(5, 50u, true), {5, 51, false}, {7, 29, true}, {8, 53, false}}) {
    drawing(draw);
    EXPECT_EQ(state.GetBonusType(length, bonuses) != BonusNone, spawns) << length << " " << draw;
  }
}

TEST_F(Moves, StonesAreHitFromTheTopAndTheRarestColourIsCleared) {
  std::string damages;
  CellLogicDelegate::Inst().OnChipDamage += {&ear, [&](Cell*, ICellChip*, int32_t grade, ICellDestroyParam* param) {
                                               damages += Format("{0} {1}, ", grade, param->IsDesotryDamage());
                                             }};
  int32_t hammer = Effect(AttackBrokenChip), harvest = Effect(ClearColorChip);
  for (ERuntimeMode mode : kModes) {
    Mode(mode);
    // Two damages are heard: grade 3 destroys the `s` at the top, and grade 2 turns the left `S`
    // into `s`. The `S` on the right is not touched.
    Start({"gggs", "SrbS", "rbbr"});
    EXPECT_TRUE(Events::AttackBrokenChip(level.get(), 3, hammer, count, End()) && count == 3);
    Rest();
    EXPECT_EQ(Look(), (Picture{"gggp", "srbS", "rbbr"}));
    EXPECT_EQ(std::exchange(damages, ""), "3 True, 2 False, ");

    // `r` and `b` tie at three chips against six `g`. Red is taken, and only two of its three
    // chips go, both in the left column, where the `g` above falls to the bottom.
    Start({"gggg", "rrbb", "rbgg"});
    EXPECT_TRUE(Events::ClearColorChip(level.get(), 2, harvest, color, count, End()) && color == ColorRed && count == 2);
    Rest();
    EXPECT_EQ(Look(), (Picture{"pggg", "prbb", "gbgg"}));
    Start({"S#"});
    EXPECT_TRUE(Events::ClearColorChip(level.get(), 2, harvest, color, count, End()) && count == 0);
    Rest();
    EXPECT_EQ(Look(), Picture{"S#"}) << "what has no colour stays";
    // The server runs first and leaves `ended` at 0; the client then adds one for each of the
    // three effects, even for the one that found nothing to clear.
    EXPECT_EQ(ended, mode == ERuntimeMode::Client ? 3 : 0);
  }
}

TEST_F(Moves, CommonEffects) {
  const Picture before = {"rgrgb", "gbS3b", "rgrgb"};
  // `runsOut` says that the client calls End once, `faulty` that the effect's row is reported.
  // Both are false where a sound row has nothing to change, such as colour 5 turned into 5. In the
  // first case the cross at (3, 1) clears column 3 and the `b` at (4, 1), whose place the `b`
  // above takes, while the `S` stays.
  struct {
    int32_t id;
    Picture after;
    bool runsOut, faulty;
  } cases[] = {
      {Effect(CrossRay, R"(,"selectPos":[3,1],"param1":2)"), {"rgrpp", "gbSpb", "rgrpb"}, true},
      {Effect(ReplaceChipToBroken, R"(,"param1":12,"param2":99,"param3":1)"), {"sssss", "ssSss", "sssss"}, true},
      {Effect(ReplaceChipToBroken, R"(,"param1":12,"param2":2,"selectPos":[0,0])"), before, true},
      {Effect(ReplaceChipColor, R"(,"param1":5,"param2":3,"destroyFrame":50)"), {"ogogb", "gbS3b", "ogogb"}, true},
      {Effect(ReplaceChipColor, R"(,"param1":2,"destroyFrame":2)"), {"rprpb", "pbS3b", "rprpb"}, true},
      {Effect(ReplaceChipColor, R"(,"param1":5,"param2":5)"), before, false},
      {Effect(ReplaceChipColor, R"(,"param1":6)"), before, false},
      {Effect(CreateRandomBonusChip, R"(,"bollType":16,"minAndMax":[50,60])"), {"55555", "55S35", "55555"}, true},
      {Effect(CrossRay, R"(,"selectPos":[3])"), before, false, true},
      {Effect(ReplaceChipToBroken, R"(,"param1":77,"param2":1)"), before, false, true},
      {Effect(ReplaceChipColor, R"(,"param1":77)"), before, false, true},
      {Effect(CreateRandomBonusChip, R"(,"bollType":16,"minAndMax":[1])"), before, false, true},
      {Effect(CreateRandomBonusChip, R"(,"bollType":6,"minAndMax":[1,2])"), before, false, true},
  };
  // As the effect has left it: some of these boards have no move.
  Picture left;
  // Keeps only the first look after each clear, since a board without a move is shuffled later and
  // would no longer show the effect's own result.
  LevelLogicDelegate::Inst().OnCheckObstaclesEnter += {&ear, [&] { level&& left.empty() ? void(left = Look()) : void(); }};
  for (ERuntimeMode mode : kModes)
    for (auto& [id, after, runsOut, faulty] : cases) {
      SCOPED_TRACE(id);
      Mode(mode);
      Start(before);
      ended = 0;
      // The handler stays bound through all cases, so Start may already have filled the picture.
      left.clear();
      EXPECT_TRUE(Events::CommonEffect(level.get(), id, End()));
      Rest();
      // Longer than the largest destroyFrame above, 50, so a late step has had its time.
      Frames(60);
      EXPECT_EQ(left, after);
      // A replacement must take the old chip away and not lie on top of it.
      EXPECT_TRUE(std::ranges::all_of(Board().Cells(), [](Cell* cell) { return cell->Chips().size() == 1; }));
      EXPECT_EQ(ended, runsOut && mode == ERuntimeMode::Client);
      EXPECT_EQ(Reports().find("Link_SkillEffect") != std::string::npos, faulty);
    }
}

TEST_F(Moves, AStoneAlsoTakesThePlaceOfAChipThatCannotFall) {
  Start({"rr"});
  // The colour chip goes first, so that the ice is what the effect finds in the cell.
  At(0, 0).RemoveChip(CtColor);
  At(0, 0).AddChip(NewChip(kIce));
  Events::CommonEffect(level.get(), Effect(ReplaceChipToBroken, R"(,"param1":12,"param2":2)"), nullptr);
  EXPECT_EQ(Look(), Picture{"SS"});
}

TEST_F(Moves, ABoardWithoutAMoveIsShuffledButNotForEver) {
  LevelLogicDelegate::Inst().OnReshuffle += {&ear, [&](const CellList& cells) {
                                               ++ended;
                                               count = int(cells.size());
                                             }};
  for (ERuntimeMode mode : kModes) {
    Mode(mode);
    ended = 0;
    Start({"rgb#", "bor "});
    // Only the six chips are handed to the event; the `#` and the blank are not among them.
    EXPECT_TRUE(ended == 1 && count == 6 && !Board().NeedReshuffle());
    level->FsmControl->ForceReshuffle = true;
    Events::CommonEffect(level.get(), Effect(BoosterShuffle), nullptr);
    Rest();
    // The 2 includes the shuffle from Start, so ForceReshuffle and the booster together add just
    // one.
    EXPECT_EQ(std::exchange(ended, 0), 2);

    // Chips that never match, or never meet.
    for (const Picture& hopeless : {Picture{"rg"}, Picture{"r#r"}, Picture{"SS"}}) {
      Start(hopeless);
      EXPECT_EQ(ended, 0) << hopeless[0];
      EXPECT_THAT(Reports(), testing::MatchesRegex(".{9}Level test has no move after 0 reshuffles\n"));
    }
    // These could meet, but nothing moves them.
    auto pin = [](Level* made) {
      for (Cell* cell : made->ChessBoard()->Cells()) cell->SetFlag(Cell::FlagSource::Other, eCellFlag::BlockSwap);
    };
    // Bound before Start, so that the swaps are blocked by the time the new level looks for a
    // move; taken off again below, or the boards of the next mode would be pinned as well.
    LevelLogicDelegate::Inst().OnLevelSetup += {&ear, pin};
    Start({"rgr"});
    LevelLogicDelegate::Inst().OnLevelSetup -= {&ear, pin};
    EXPECT_EQ(ended, 100);
    EXPECT_THAT(Reports(), testing::MatchesRegex(".{9}Level test has no move after 100 reshuffles\n"));
  }
}

TEST_F(Moves, TheSettlementCountsDownEverFaster) {
  Start({"rr"});
  GameStateMachine& machine = *level->FsmControl->GameStateMachine();
  EXPECT_THROW(machine.Enter(eGameStateType::Settlement), std::out_of_range);
  // The level's own machine has no such state, as the throw above shows, so the state is built by
  // hand.
  SettlementState state(&Board(), &machine);
  state.SetFinish();
  std::vector<int> pauses;
  while (pauses.size() < 9) {
    state.Update();
    // Reads the pause that Update has just set and puts 1 in its place, so that the next Update
    // need not wait it out. The pauses shrink by 2 down to a floor of 5.
    pauses.push_back(std::exchange(state.settlementFrame, 1));
  }
  EXPECT_EQ(pauses, (std::vector{19, 17, 15, 13, 11, 9, 7, 5, 5}));
}

TEST_F(Moves, TheHelperFindsLinesAndWhatTheyEarn) {
  struct {
    Picture rows;
    EBonusType earns;
    size_t cells;
  } cases[] = {{{"rrrr", "rgbo"}, BonusVrocket, 4},
               {{"r", "r", "r", "r"}, BonusHrocket, 4},
               {{"rrrrr"}, BonusRainbow, 5},
               {{"rgb", "rbo", "rrr"}, BonusBomb, 5},
               {{"rrr"}, BonusNone, 3},
               {{"rr", "rr"}, BonusNone, 0}};
  for (auto& [rows, earns, cells] : cases) {
    Start(rows);
    std::vector<std::shared_ptr<MatchResult>> found;
    ASSERT_EQ(Board().GetGlobalMatchList(found), cells > 0);
    // With `cells` at 0 nothing more is checked, as the call must already have found no match.
    EXPECT_TRUE(!cells || (found.size() == 1 && found[0]->BonusType == earns && found[0]->CellPoss.size() == cells)) << rows[0];
  }

  Start({"gbrog", "rrgrb"});
  MatchHelper& helper = *level->MatchHelper();
  // The `r` from above fills the gap in `rrgrb` and makes four. The cells start with the swapped
  // one, then run to the right, then to the left, and the bonus is due where the chip landed.
  auto swap = helper.GetMatchResult(&At(2, 1), &At(2, 0));
  ASSERT_TRUE(swap);
  EXPECT_EQ(swap->CellPoss, (Chain{{2, 0}, {3, 0}, {1, 0}, {0, 0}}));
  EXPECT_TRUE(swap->Color == ColorRed && swap->GenerateBonusPos == Position(2, 0));
  EXPECT_FALSE(helper.CheckHasSwapMatch(&At(1, 0), &At(2, 0)));
  // One `r` to the left and none to the right give 10. Were the trial swaps above not undone, (2,
  // 0) would still hold an `r` and the right side would count.
  EXPECT_EQ(helper.GetLeftMatchCount({1, 0}) * 10 + helper.GetRightMatchCount({1, 0}), 10);
}

// Rows of types, from the bottom.
struct Puzzle {
  explicit Puzzle(const std::vector<std::string>& rows) : map(int(rows[0].size()), int(rows.size())) {
    for (int y = 0; y < map.Height(); ++y)
      for (int x = 0; x < map.Width(); ++x)
        if ((map[{x, y}] = rows[size_t(y)][size_t(x)] - '0'))
          grids.push_back(&chips.emplace_back(x, y, map[{x, y}], true, true, true));
  }
  // Tells whether the list and the map still describe the same board after the exchanges.
  bool Agrees() const { return Reshuffle::ListToMap(grids, map.Width(), map.Height()) == map; }
  Reshuffle::Map map;
  // A deque, because `grids` points into it and emplace_back leaves the addresses of its elements
  // alone.
  std::deque<MatchGrid> chips;
  Reshuffle::Grids grids;
};

TEST(Reshuffle, TellsWhyItCannotWork) {
  for (auto& [rows, code] : std::vector<std::pair<std::vector<std::string>, int>>{
           {{"1"}, 2}, {{"101"}, 4}, {{"1212"}, 5}, {{"10101"}, 7}, {{"12121"}, 1}}) {
    Puzzle puzzle(rows);
    EXPECT_EQ(Reshuffle::CanShuffle(puzzle.grids, puzzle.map), code) << rows[0];
    if (code != 1) EXPECT_EQ(Reshuffle().CheckAndReshuffle(puzzle.grids, puzzle.map), -1);
    // For 1212 the resolver tries exchanges and takes them back; these must leave no chip marked
    // as dirty.
    EXPECT_TRUE(std::ranges::none_of(puzzle.grids, &MatchGrid::isDirty));
  }
}

TEST_F(Moves, TheResolverLeavesASwapAndNoLine) {
  for (uint32_t seed = 1; seed <= 20; ++seed) {
    Start(Setting({"rr"}), seed);
    Reshuffle& resolver = *level->Reshuffle();
    Puzzle stuck({"1234", "3456", "1278", "9861"}), lined({"1112", "2345", "3452"});
    ASSERT_TRUE(Reshuffle::IsStalemate(stuck.grids, stuck.map) && Reshuffle::HasDirectMatch(lined.grids, lined.map));
    EXPECT_EQ(resolver.CheckAndReshuffle(stuck.grids, stuck.map), 1);
    EXPECT_EQ(resolver.CheckAndDeStalemate(lined.grids, lined.map), 1);
    // Both puzzles are playable by now, so the checks below must return 0 without a draw.
    MtRandom before = level->Random()->Generator();
    for (Puzzle* puzzle : {&stuck, &lined})
      EXPECT_TRUE(resolver.CheckAndDeStalemate(puzzle->grids, puzzle->map) == 0 && puzzle->Agrees()) << seed;
    EXPECT_TRUE(level->Random()->Generator() == before);
  }

  Puzzle square({"112", "113"}), far({"1231451"});
  EXPECT_FALSE(Reshuffle::HasDirectMatch(square.grids, square.map));
  // HasDirectMatch knows only lines, but DeMatch breaks squares too: the 1 at (1, 1) and the 3 at
  // (2, 1) change places.
  Reshuffle::DeMatch(square.grids, square.map, {});
  EXPECT_EQ(square.map, Puzzle({"112", "131"}).map);
  EXPECT_TRUE(Reshuffle::DeStalemateP2P(far.grids, far.map) && Reshuffle::HasSwapMatch(far.grids, far.map) && far.Agrees());
}

}  // namespace
}  // namespace Assets::AOTAssembly::Game::Link
