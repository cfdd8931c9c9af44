/*
 * Tests cells and the board on small pictures, in which the last row is y = 0. The fixture listens
 * to the hub and writes down what is destroyed or loses a grade, so a test can compare the course
 * of a blow as text. Other tests read the flags, states and chips directly, and move time on with
 * Frames.
 */
#include "puzzle/PuzzleTest.h"
#include "puzzle/basics/Match3Config.h"
#include "puzzle/board/AStar.h"
#include "puzzle/board/CellStates.h"
#include "puzzle/board/GameUtil.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

using enum eCellFlag;
using Source = Cell::FlagSource;
using Destroy = eCellDestroyType;

struct Cells : PuzzleTest {
  Cells() {
    CellLogicDelegate& hub = CellLogicDelegate::Inst();
    hub.OnCellChipDestroy += {&ear, [this](Cell*, ICellChip* chip, ICellDestroyParam* param) {
                                heard += Format("{0} {1}, ", chip->ChipId(), NameText(param->DestroyType()));
                              }};
    hub.OnCellChipMinusGrade +=
        {&ear, [this](Cell*, ICellChip* chip, ICellDestroyParam*) { heard += Format("grade {0}, ", chip->Grade()); }};
  }
  // Takes the blow by value because a cascade rewrites its type, and the tests use one blow
  // several times. The log is emptied on return, so each expectation sees its own blow alone.
  std::string Hit(Cell& cell, CellDestroyParam param) {
    score = cell.Destroy(param);
    return std::exchange(heard, "");
  }
  // Replaces the first chip; others in the cell stay.
  void Put(Cell& cell, uint32_t id) {
    cell.RemoveChip(cell.FirstChip());
    cell.AddChip(NewChip(id));
  }

  std::string heard;
  int32_t score = 0;
};

TEST_F(Cells, GroupsAndFlagsFollowTheChips) {
  Start({"rr"});
  Cell& cell = At(0, 0);
  ChipPtr ice = NewChip(kIce), moreIce = NewChip(kIce), cover = NewChip(kCover);
  ICellChip* red = cell.FirstChip();
  EXPECT_TRUE(cell.HasReshulffleChips() && cell.CouldBeSwapSource() && GameUtil::IsSwapMatch(level.get(), {0, 0}, {1, 0}));
  for (const ChipPtr& chip : {ice, moreIce, cover}) cell.AddChip(chip);
  // The order is that of the destroy priority, not of adding: the cover came last and is hit
  // first. The two of equal priority keep the order in which they were added.
  EXPECT_EQ(cell.DestroyableChips(), (ChipList{cover.get(), ice.get(), moreIce.get(), red}));
  EXPECT_FALSE(cell.HasSwapChips() || cell.HasReshulffleChips() || GameUtil::IsSwapMatchState(&cell));
  // The ice already lies in the first cell, so the second neither takes it nor can remove it.
  At(1, 0).AddChip(ice);
  At(1, 0).RemoveChip(ice.get());
  EXPECT_EQ(ice->Cell(), &cell);

  cell.RemoveChip(kIce);
  // The second ice still blocks the swap, while the hammer's flag went with the first.
  EXPECT_TRUE(cell.HasFlag(BlockSwap) && !cell.HasFlag(BlockHammer) && ice->LastCell() == &cell);
  cell.RemoveChip(kIce);
  EXPECT_EQ(cell.CouldSwapChips(), ChipList{red});

  cover->AdditionalCells({&At(1, 0)});
  At(1, 0).AddOccupiedChip(cover);
  EXPECT_EQ(At(1, 0).FirstDestroyableChip(), cover.get());
  // Removing the cover from its own cell also takes it out of the cell that it merely covers,
  // where the red chip is left.
  cell.RemoveChip(CtBlock);
  EXPECT_EQ(At(1, 0).Chips().size(), 1u);

  cell.SetFlag(Source::Kite, NoMatch);
  cell.SetFlag(Source::BombNode, NoMatch | Area);
  // Flags are kept for each source, so what Kite gives up doesn't touch what BombNode has set.
  cell.RemoveFlag(Source::Kite, NoMatch | Area);
  EXPECT_EQ(cell.GetFlagSources(NoMatch), "BombNode| ");
  // DestroyProtect is ignored when set alone, but taken when it comes together with another flag.
  cell.SetFlag(Source::Kite, DestroyProtect);
  EXPECT_FALSE(cell.HasFlag(DestroyProtect));
  cell.SetFlag(Source::Kite, DestroyProtect | Area);
  EXPECT_EQ(Hit(cell, CellDestroyParam(Destroy::Other)), "");
  cell.LockMatchBy(&cell);
  EXPECT_FALSE(Cell::IsMatch(*level, {0, 0}, {1, 0}) || Board().IsChessboardStable());
}

TEST_F(Cells, SetupChipsReadsEveryLayer) {
  Start({"rr"});
  Held<PBCell> data = NewCell(0, 0, '?'), bare = NewCell(0, 0, '.');
  Held<PBCellLayer> marker = PBCellLayer::New(), ice = PBCellLayer::New();
  marker->ChipId(kNoBoosters);
  ice->ChipId(kIce);
  ice->BlockGrade(2);
  data->CellLayerList()[0]->BirthPatternId(4);
  // Three kinds of layer: a pattern that gives the birth key, a marker that becomes a flag, and
  // ice that becomes a chip. The bare cell has neither chip nor pattern and so is left to the drop
  // points.
  data->CellLayerList({Held(data->CellLayerList()[0]), marker, ice});
  Cell cell(data.get(), &Board(), {}), empty(bare.get(), &Board(), {});
  for (Cell* one : {&cell, &empty}) {
    one->Setup();
    one->SetupChips();
  }
  EXPECT_EQ(cell.BirthPatternKey.ToString(), "[4,CtInitRandom]");
  EXPECT_TRUE(cell.HasFlag(HasInitRandomChip) && cell.HasFlag(NoBoosters) && cell.FirstChip()->Grade() == 2);
  EXPECT_TRUE(empty.HasFlag(InitFromDropPoint) && !cell.HasFlag(InitFromDropPoint));
}

TEST_F(Cells, ABlowGoesDownTheLayersUntilOneStopsIt) {
  Start({"rrrr"});
  for (int x : {0, 1}) At(x, 0).AddChip(NewChip(kIce));
  At(2, 0).AddChip(NewChip(kCover));
  At(3, 0).AddChip(NewChip(kRecycle));
  Match3Config::Instance().DestroyChipScores = {{5, 10}, {kIce, 3}};
  // The ice stops nothing, so the blow goes on to the red chip as a cascade, and the score is 3 +
  // 10.
  EXPECT_EQ(Hit(At(0, 0), CellDestroyParam(Destroy::Other)), "14 Other, 5 MatchingCascade, ");
  EXPECT_EQ(score, 13);
  // The config is shared by the whole process, so the scores are taken out again.
  Match3Config::Instance().DestroyChipScores = {};
  // An end layer of 0 stops the blow after the ice. The cover in the next line stops it without
  // one, and the chip after that passes it on in spite of one, its type unchanged.
  EXPECT_EQ(Hit(At(1, 0), CellDestroyParam(Destroy::Other, 0, {}, 0)), "14 Other, ");
  EXPECT_EQ(Hit(At(2, 0), CellDestroyParam(Destroy::Other)), "15 Other, ");
  EXPECT_EQ(Hit(At(3, 0), CellDestroyParam(Destroy::Other, 0, {}, 0)), "16 Other, 5 Other, ");
  EXPECT_EQ(Look(), Picture{"_rr_"});
}

TEST_F(Cells, ABlowSpreadsToTheNeighboursThatSufferFromItsKind) {
  // A match reaches the ice, a bomb the tinder, and the third kind no neighbour. What the
  // neighbour suffers is reported as a cascade, whatever the first blow was.
  for (auto [type, expected] : {std::pair(Destroy::Matching, "5 Matching, 14 MatchingCascade, "),
                                {Destroy::DestroyByBomb, "5 DestroyByBomb, 17 MatchingCascade, "},
                                {Destroy::Other, "5 Other, "}}) {
    Start({"rrr"});
    Put(At(0, 0), kIce);
    Put(At(2, 0), kTinder);
    EXPECT_EQ(Hit(At(1, 0), CellDestroyParam(type)), expected);
  }
}

TEST_F(Cells, HitAndFreshChipsAreSafeForAWhile) {
  Start({"rrr"});
  CellDestroyParam blow(Destroy::Other, 0, {}, 0), unsparing = blow;
  unsparing.ChipDestroyProtect(false);
  At(0, 0).AddChip(NewChip(kIce, 2));
  for (int x : {1, 2}) {
    At(x, 0).RemoveChip(CtColor);
    At(x, 0).SpawnChip(LevelController::GetChipData(FreeKickX3), 1, ColorRed);
  }
  EXPECT_EQ(Hit(At(0, 0), blow), "grade 1, ");
  // Both the hit ice and the fresh bonus are still protected after 34 frames, and open to a blow
  // after 35. A blow with the protection switched off needn't wait.
  Frames(34);
  EXPECT_EQ(Hit(At(0, 0), blow) + Hit(At(1, 0), blow), "");
  EXPECT_EQ(Hit(At(2, 0), unsparing), "7 Other, ");
  Frames(1);
  EXPECT_EQ(Hit(At(0, 0), blow), "grade 0, ");
  EXPECT_EQ(Hit(At(1, 0), blow), "7 Other, ");
  EXPECT_EQ(Hit(At(0, 0), unsparing), "14 Other, ");
  EXPECT_THROW(static_cast<ChipBase*>(At(0, 0).FirstChip())->Color(ColorBlue), std::logic_error);

  // Grade 0 stands for the full three hits here, and any other grade for as many hits as its
  // number. The ice above differs: from grade 2 it goes to 1, to 0, and is destroyed by the third
  // blow.
  for (auto [grade, hits] : {std::pair(0, 3), {3, 3}, {2, 2}, {1, 1}}) {
    At(1, 0).AddChip(NewChip(IdOf('S'), grade));
    for (count = 0; At(1, 0).FirstChip(); ++count) At(1, 0).Destroy(unsparing);
    EXPECT_EQ(count, hits);
  }
}

TEST_F(Cells, BlocksAndWallsCutOffWhatLiesBelow) {
  Start({"rr", "SS", "gg", "bb"});
  auto cutOff = [&] {
    return std::ranges::count_if(Board().Cells(), [](Cell* cell) { return cell->HasFlag(UnReachableDirectly); });
  };
  // The two stones cut off the four cells in the rows below them.
  EXPECT_EQ(cutOff(), 4);
  EXPECT_EQ(At(0, 2).State(), eCellState::Pause);
  // A wall under the left stone, and one that closes the corner.
  At(0, 2).SetFlag(Source::Other, DownWall);
  At(1, 1).SetFlag(Source::Other, UpWall);
  // The stone is gone, but the walls now bar both the straight way and the slanting one, so the
  // count stays at 4.
  Put(At(0, 2), 1);
  EXPECT_EQ(cutOff(), 4);
  At(0, 2).OnWallDestroyed(NewChip(IdOf('#')).get(), 2);
  EXPECT_EQ(cutOff(), 0);

  std::unordered_set<const Cell*> visited;
  // The bottom cell counts as blocked until gravity has been traced from the top. The set is
  // emptied before it is asked again, so that cells seen the first time don't count.
  EXPECT_TRUE(Cell::IsAllPreCellBlock(&At(0, 0), visited));
  std::unordered_set<Cell*> reached;
  Board().InitializeCellGravityReachable(&At(0, 3), reached);
  EXPECT_EQ(reached.size(), 7u);
  EXPECT_FALSE(Cell::IsAllPreCellBlock(&At(0, 0), visited = {}));

  // The wall between two cells is the lower one's.
  auto wall = At(0, 0).wallUp = std::make_shared<ChipWall>(LevelController::GetChipData(kCover), 0);
  wall->Cell(&At(0, 0));
  CellDestroyParam blow(Destroy::Other);
  // The horizontal mask leaves this wall alone; the bottom mask finds it through the cell below.
  At(0, 1).DestoryWalls(eWallMask::Hor, blow);
  EXPECT_FALSE(wall->Destroyed());
  At(0, 1).DestoryWalls(eWallMask::Bottom, blow);
  EXPECT_TRUE(wall->Destroyed());
}

TEST_F(Cells, PathChipsCloseTheirRingAtAGap) {
  Start({"rrrr"});
  std::vector<ChipPathBase*> chips;
  // Index 3 is missing, so the ring closes from 2 back to 0, and the chip with index 4 stays
  // outside it.
  for (int index : {0, 1, 2, 4}) {
    Held<PBGroupInfo> group = PBGroupInfo::New();
    group->Index(index);
    auto chip = std::make_shared<ChipPathBase>(LevelController::GetChipData(kIce), 0, *group);
    At(int(chips.size()), 0).AddChip(chip);
    chips.push_back(chip.get());
  }
  Board().FallingInit();
  EXPECT_TRUE(std::equal(chips.begin(), chips.begin() + 3, chips[0]->Path.begin(), chips[0]->Path.end()));
  EXPECT_TRUE(chips[2]->Next == chips[0] && chips[0]->Prev == chips[2] && chips[1]->Head == chips[0] && !chips[3]->Head);
  // The path is set up already, so a second attempt reports false.
  EXPECT_FALSE(chips[0]->SetupChipPath(level.get()));

  // The cell held the chip, so the plain pointer in the list mustn't be followed after this.
  At(1, 0).RemoveChip(chips[1]);
  EXPECT_TRUE(!chips[0]->Path[1] && !chips[0]->Next && !chips[2]->Prev) << "it is gone";
}

TEST_F(Cells, AFallHangsAndThenDropsAndWaitsForTheCellBelow) {
  Mode(ERuntimeMode::Client);
  Start({"r", "r"});
  Cell &upper = At(0, 1), &lower = At(0, 0);
  int begin = FrameSchedule::Inst().FrameCount();
  CellLogicDelegate::Inst().OnCellChipDrop +=
      {&ear, [&](auto&, auto&, int32_t frame, auto...) { heard += Format("drop {0}, ", frame - begin); }};
  CellLogicDelegate::Inst().OnCellChipDropEnd +=
      {&ear, [&](auto, auto&, int32_t frame) { heard += Format("end {0}", frame - begin); }};
  auto fall = std::make_shared<CellStateInFillingParam>();
  fall->DelayFallingFrame = 3;
  fall->Length = 2000;
  upper.EnterState(eCellState::InFilling, fall);
  lower.EnterState(eCellState::Lock);
  // A request to wait doesn't break off a fall: the cell is still filling when the loop below
  // begins.
  upper.EnterState(eCellState::Wait);
  std::vector<int> distances;
  while (upper.State() == eCellState::InFilling) {
    Frames(1);
    distances.push_back(upper.FallingChips().FallingDist);
  }
  // Three frames of delay, then four steps of 100 and four of 400, which make 2000. The first step
  // comes in frame 4, hence the drop reported there.
  EXPECT_EQ(distances, (std::vector{0, 0, 0, 100, 200, 300, 400, 800, 1200, 1600, 2000}));
  // The locked cell below holds the end back: 11 frames of falling and 5 of waiting pass, and the
  // end comes in frame 17, once that cell is filled.
  Frames(5);
  EXPECT_EQ(upper.State(), eCellState::InFillEnd);
  lower.EnterState(eCellState::Filled);
  Frames(1);
  EXPECT_EQ(heard, "drop 4, end 17");
}

TEST_F(Cells, StatesThatOnlyTheGameEnters) {
  Mode(ERuntimeMode::Client);
  Start({"rrr"});
  auto spawn = [&](int x, int delay) {
    auto param = std::make_shared<CellStateSpawnBonusParam>();
    param->BonusType = FreeKickX5;
    param->delayFrameCount = delay;
    At(x, 0).EnterState(eCellState::SpawnBonus, param);
  };
  At(0, 0).RemoveChip(CtColor);
  At(1, 0).RemoveChip(CtColor);
  spawn(0, 0);
  spawn(1, 2);
  // This cell still has its red chip, so no bonus replaces it when the delay is over.
  spawn(2, 1);
  Frames(1);
  EXPECT_EQ(Look(), Picture{"5_r"});
  // While a cell waits for its bonus, the rainbow can't select it.
  EXPECT_TRUE(At(1, 0).HasFlag(BlockRainbowSelect));
  Frames(1);
  EXPECT_EQ(Look(), Picture{"55r"});
  EXPECT_TRUE(Board().IsChessboardStable() && !At(1, 0).HasFlag(BlockRainbowSelect));

  auto swap = std::make_shared<CellStateSwapParam>();
  swap->TickFrame = [&] { ++count; };
  At(0, 0).EnterState(eCellState::Swap, swap);
  // A parameter of another state's type is passed here on purpose: the cell must cope with it.
  At(1, 0).EnterState(eCellState::Swap, std::make_shared<CellStatePauseParam>());
  EXPECT_TRUE(Board().IsChessboardStable()) << "until the next frame";
  At(2, 0).AddChip(NewChip(IdOf('#')));
  Frames(2);
  EXPECT_TRUE(count == 2 && At(2, 0).State() == eCellState::Pause && !Board().IsChessboardStable());
  At(2, 0).RemoveChip(Link_Block);
  Frames(1);
  EXPECT_EQ(At(2, 0).State(), eCellState::Filled);
}

TEST_F(Cells, TheBoardAnswersQuestions) {
  // The data is shifted two columns to the right, and the offset takes that back, so the cells are
  // still asked for from 0.
  Held<PBLevelSetting> setting = Setting({"rr#", "gb ", "rSo"});
  setting->ChessBoard()->OffsetX(2);
  for (PBCell* cell : setting->ChessBoard()->CellsList()) cell->Pos()->X(cell->Pos()->X() + 2);
  Start(setting);
  EXPECT_EQ(Board().GetCellByColor(ColorRed), (CellList{&At(0, 0), &At(0, 2), &At(1, 2)}));
  // The gap in the column is kept as null, so that the index remains the row.
  EXPECT_EQ(GameUtil::GetCellsByColumNum(level.get(), 2), (CellList{&At(2, 0), nullptr, &At(2, 2)}));
  At(0, 0).SetFlag(Source::Other, NoBoosters);
  // Nine are asked for and five found: the flagged cell, the stone, the block and the gap drop
  // out.
  EXPECT_THAT(Board().GetFrontBoosterVaildCells(9),
              testing::UnorderedElementsAre(&At(0, 2), &At(1, 2), &At(0, 1), &At(1, 1), &At(2, 0)));

  int32_t cost;
  // Two slanting steps of 14. The search in the other direction finds nothing, because the links
  // lead downwards.
  EXPECT_EQ(AStar::LookforPath(nullptr, &At(0, 2), &At(2, 0), cost), (CellList{&At(1, 1), &At(2, 0)}));
  EXPECT_EQ(cost, 28);
  EXPECT_TRUE(AStar::LookforPath(nullptr, &At(0, 1), &At(0, 2), cost).empty() && cost == INT32_MAX);

  EXPECT_FALSE(Board().NeedReshuffle());
  Board().ActiveRect({0, 0, 3, 2});
  // In the two lower rows no neighbours share a colour, while the top row had two reds. A cell
  // outside the rectangle is still found when the check is switched off.
  EXPECT_TRUE(Board().NeedReshuffle() && !Board().GetCell(0, 2) && Board().GetCell(0, 2, false));
  // A bonus chip is a move in itself, so no reshuffle is needed.
  Put(At(2, 0), IdOf('*'));
  EXPECT_FALSE(Board().NeedReshuffle());
}

}  // namespace
}  // namespace Assets::AOTAssembly::Game::Link
