/*
 * Pins down the puzzle's groundwork: random draws, grid geometry, gravity, small helpers, pools,
 * the frame scheduler and the chip catalogue. Plain tests call the helpers directly, while those
 * that need config or frames build on PuzzleTest. The scheduler tests note the frame number of
 * each run, so they check the exact frame and order. Several expected values depend on the draws
 * or frames that came before them, so steps can't be moved about within a test.
 */
#include "host/base/Clock.h"
#include "puzzle/PuzzleTest.h"
#include "puzzle/basics/Util.h"
#include "puzzle/geometry/GravityHelper.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

using Priority = eFrameActionPriority;
using Numbers = std::vector<int>;

// 3499211612 and 3992670690 are the first words of MT19937 for the seeds 5489 and 12345. Without
// its top bit the second is 1845187042, which leaves 42 when divided by 100.
TEST(LevelRandom, DrawsWhatTheServersDraw) {
  EXPECT_EQ(MtRandom(5489).nextInt(0), 3499211612u & 0x7FFFFFFF);
  EXPECT_EQ(MtRandom(12345).nextInt(100), 42u);
  EXPECT_EQ(MtRandom(5489).next(8), 3499211612u & 255);
  // The bit count is taken modulo 32, so 32 asks for no bits and gives 0.
  EXPECT_EQ(MtRandom(5489).next(32), 0u);
  EXPECT_EQ(MtRandom(5489).nextDouble(), (3499211612u & 0xFFFFFF) / 16777216.0);
  int32_t whole = 3992670690u & 0x7FFFFFFF;
  // An empty range asks nextInt for 0 and gets all 31 bits. With 5 and 2 the difference wraps to
  // 4294967293, more than any 31-bit value, so the remainder changes nothing.
  EXPECT_EQ(LevelRandom(12345).NextInt(3, 3), 3 + whole);
  EXPECT_EQ(LevelRandom(12345).NextInt(5, 2), 5 + whole);

  LevelRandom random(12345), byHand(12345);
  Numbers one{1}, five{0, 1, 2, 3, 4}, expected = five;
  // A single element takes no draw; one draw here would shift all that follow and break the
  // comparison with byHand.
  random.ShuffleArray(one);
  random.ShuffleArray(five);
  // Three passes of four swaps make the 12 draws. The last element never leads a swap, hence the
  // 4, but it can be drawn as partner, hence the 5.
  for (size_t draw = 0; draw < 12; ++draw) std::swap(expected[draw % 4], expected[byHand.NextInt(5)]);
  EXPECT_EQ(five, expected);
  // Equal results could come from different numbers of draws; equal generators show that the
  // counts agree as well.
  EXPECT_TRUE(random.Generator() == byHand.Generator());

  host::Clock::DriveByHand(1'700'000'000'321);
  // With seed 0 the generator runs on the clock's milliseconds, 321 here, while Seed() still tells
  // the 0 that was given.
  EXPECT_EQ(LevelRandom(0).Generator().getSeed(), 321u);
  EXPECT_EQ(LevelRandom(0).Seed(), 0u);
}

TEST(Geometry, RectanglesAndVectors) {
  // A negative width reaches back from the origin: x runs from -3 to -1, and 0 is outside.
  RectInt backwards(0, 0, -3, 2);
  EXPECT_TRUE(backwards.Contains({-3, 0}) && !backwards.Contains({0, 0}));
  EXPECT_TRUE(backwards.Overlaps({-1, 1, 5, 5}) && !backwards.Overlaps({0, 0, 5, 5}));
  backwards.SetMinMax({1, 1}, {9, 3});
  // From x 1 to 9 and y 1 to 3, the bounds leave x 2 to 5 and y 1 to 3, thus a size of 3 by 2.
  backwards.ClampToBounds({2, 0, 3, 9});
  EXPECT_EQ(backwards, RectInt(2, 1, 3, 2));
  auto walked = [](RectInt rect) {
    std::string text;
    for (auto walk = rect.allPositionsWithin(); walk.MoveNext();) text += Format("{0}{1} ", walk.Current().x, walk.Current().y);
    return text;
  };
  // x moves fastest, and an area without width yields nothing.
  EXPECT_EQ(walked({1, 1, 2, 2}), "11 21 12 22 ");
  EXPECT_EQ(walked({1, 1, 0, 2}), "");
  // Division cuts towards zero, and division by 0 gives the zero vector instead of a crash.
  EXPECT_EQ((Vector2Int{7, -7} / 2), (Vector2Int{3, -3}));
  EXPECT_EQ((Vector2Int{7, -7} / 0), Vector2Int::zero);
  EXPECT_THROW(Vector2Int::one[2], std::out_of_range);
  EXPECT_EQ((int2{3, 3} - SideTopLeft), (int2{4, 2}));
  EXPECT_TRUE(Position(0, 1).IsUpLeftNeighborOf({1, 0}) && !Position(0, 1).IsDirectNeighbors({1, 0}));
  EXPECT_EQ(Distance::Between({0, 0}, {1, 1}), 2828u);
}

TEST(Geometry, GravityLeadsOnAndNeverBack) {
  // Each row is the one before it under a quarter turn, which takes (x, y) to (-y, x). Left and
  // right are thus those of a viewer when chips fall to the bottom, and turn along with the flow.
  struct {
    ESide side;
    Position straight, left, right;
    ESide back, notLeft, notRight;
  } cases[] = {{SideBottom, {0, -1}, {-1, -1}, {1, -1}, SideTop, SideRight, SideLeft},
               {SideRight, {1, 0}, {1, -1}, {1, 1}, SideLeft, SideTop, SideBottom},
               {SideTop, {0, 1}, {1, 1}, {-1, 1}, SideBottom, SideLeft, SideRight},
               {SideLeft, {-1, 0}, {-1, 1}, {-1, -1}, SideRight, SideBottom, SideTop}};
  Position next;
  for (auto [side, straight, left, right, back, notLeft, notRight] : cases) {
    EXPECT_TRUE(GravityHelper::GetStraightFlowNext({}, side, next) && next == straight);
    EXPECT_TRUE(GravityHelper::GetDiagonalFlowNextLeft({}, side, next) && next == left);
    EXPECT_TRUE(GravityHelper::GetDiagonalFlowNextRight({}, side, next) && next == right);
    for (ESide other : Util::StraightSides) {
      // Straight flow is refused only into a cell that flows straight back; a diagonal one also
      // refuses the side that would lead the chip back across its path.
      EXPECT_EQ(GravityHelper::IsStraightFlowEnabled(side, other), other != back);
      EXPECT_EQ(GravityHelper::IsDiagonalFlowNextLeftEnabled(side, other), other != back && other != notLeft);
      EXPECT_EQ(GravityHelper::IsDiagonalFlowNextRightEnabled(side, other), other != back && other != notRight);
    }
  }
  EXPECT_FALSE(GravityHelper::GetStraightFlowNext({3, 3}, SideTopLeft, next) ||
               GravityHelper::IsStraightFlowEnabled(SideNone, SideTop));
}

TEST(Util, NumbersSidesAndTexts) {
  // Roots are rounded down: 15 gives 3, and the largest 32-bit value gives 65535 without overflow.
  for (auto [value, root] : {std::pair(0u, 0u), {15, 3}, {16, 4}, {UINT32_MAX, 65535}}) EXPECT_EQ(Util::SqrtInt(value), root);
  // Steps are eighths of a turn, clockwise: from left, three steps pass top left and top and end
  // at top right.
  EXPECT_EQ(Util::RotateSide(SideTop, -1), SideTopLeft);
  EXPECT_EQ(Util::RotateSide(SideLeft, 3), SideTopRight);
  EXPECT_EQ(Util::Repeat(-1, 8), 7);
  EXPECT_EQ(Util::Int(2.5) + Util::Int(" 40 "), 42);
  EXPECT_THROW(Util::Int("4x"), std::invalid_argument);
  EXPECT_EQ(Util::Size2String(1572864), "1.50MB");
  EXPECT_EQ(Util::TransPos(*PBCellPos::New())->X(), 2);
  std::vector first(Util::BombSmallExplodeRange.begin(), Util::BombSmallExplodeRange.begin() + 3);
  EXPECT_EQ(Util::GetListObjectString(&first), "0:[0,2]\n1:[-1,1]\n2:[0,1]\n");
}

TEST(PoolUtils, GivesBackWhatItGotOnce) {
  using Handle = FrameTickList::ActionHandle;
  auto handle = Handle::Get([] {}, 3, 2, 1);
  Handle::Return(handle);
  // The second return must not put the handle into the pool again, or two later callers would
  // share it.
  Handle::Return(handle);
  EXPECT_EQ(PoolUtils<Handle>::Count(), 1);
  EXPECT_EQ(PoolUtils<Handle>::AcquireCount(), 0);
  // Return also clears the action, so that a pooled handle doesn't keep alive what its action
  // captured.
  EXPECT_FALSE(handle->Action || handle->UseDelay);
  EXPECT_EQ(PoolUtils<>::Get<Handle>(), handle);
  EXPECT_EQ(PoolUtilsTypes::list, std::vector<std::type_index>{typeid(Handle)});

  auto list = PoolUtils<>::GetList<int>();
  list->push_back(1);
  PoolUtils<>::ReturnList(list);
  EXPECT_TRUE(PoolUtils<>::GetList<int>() == list && list->empty());
}

struct Schedule : PuzzleTest {
  Func<void> Note() {
    return [this] { ran.push_back(FrameSchedule::Inst().FrameCount()); };
  }
  Numbers ran;
};

TEST_F(Schedule, RunsAtItsCadence) {
  struct {
    int delay, times, delta;
    Numbers frames;
  } cases[] = {{0, 3, -1, {1, 2, 3}}, {0, 0, 2, {3, 6, 9}}, {8, 0, 0, {8, 9}}, {2, 0, 2, {2, 5, 8}}, {2, 2, 2, {2, 5}}};
  // Without a delay the first run also waits out the skipped frames: delta 2 gives 3, 6, 9. With a
  // delay it comes as soon as the delay ends: delay 2 and delta 2 give 2, 5, 8.
  for (auto& [delay, times, delta, frames] : cases) {
    FrameSchedule::Inst(nullptr);
    ran.clear();
    FrameSchedule::Inst().RegisterDelayAction(Priority::Other, Note(), delay, times, delta);
    Frames(9);
    EXPECT_EQ(ran, frames);
  }
}

TEST_F(Schedule, ActionsMayAddAndCancelOthersAndDropTheScheduler) {
  FrameSchedule& schedule = FrameSchedule::Inst();
  // An action added from an earlier list, or from the same one, still runs in frame 1. UI is
  // ticked after Other, so what it adds waits for frame 2.
  for (Priority from : {Priority::CellTickFrame, Priority::Other, Priority::UI})
    schedule.RegisterAction(from, [&] { schedule.RegisterDelayAction(Priority::Other, Note(), 1, -1); }, 1, -1);
  Frames(2);
  EXPECT_EQ(std::exchange(ran, {}), (Numbers{1, 1, 2}));

  FrameQueue queue = FrameQueue::DelayQueue();
  // Two frames have passed, so the summed delays 10, 10 and 15 fall on frames 12, 12 and 17.
  // Remove runs at 18 and cancels the last note, due later in that same frame.
  queue.Append(Note(), 10, Priority::Other).Append(Note(), 0, Priority::Other).Append(Note(), 5, Priority::Other);
  queue.Append([&] { queue.Remove(); }, 1, Priority::Other).Append(Note(), 0, Priority::Other);
  Frames(20);
  EXPECT_EQ(ran, (Numbers{12, 12, 17}));

  // The scheduler is dropped in the middle of its own tick; the reference `schedule` must not be
  // used after this.
  schedule.RegisterAction(Priority::Other, [] { FrameSchedule::Inst(nullptr); }, -1);
  Frames(1);
  EXPECT_EQ(FrameSchedule::Inst().FrameCount(), 0);
}

TEST_F(PuzzleTest, TheCatalogueKnowsChipsAndReportsKnowTheirSide) {
  LevelConf conf;
  EXPECT_EQ(conf.GetChipByType(CtBonus)->id, 7);
  EXPECT_EQ(conf.GetChipData(ColorRed)->id, 5);
  EXPECT_TRUE(conf.GetChipData(BonusBomb)->Properties->MatchDamage && !conf.GetChipData(kRecycle)->Properties);
  EXPECT_EQ(conf.GetChipColor(7), ColorNone);
  EXPECT_EQ(conf.GetChipIDFromColor(ColorPink), 0u);
  conf._switchBlueAndRed = true;
  EXPECT_EQ(conf.GetSkinColor(ColorRed) + conf.GetSkinColor(ColorPurple), "bluepurple");
  // Makes sure the shared catalogue is already loaded, so that finding chip 20 later proves a
  // fresh read.
  LevelConf::GetInstance();
  Rows(R"({"Link_Chip": [{"id":20}]})");
  SlgGame::TableMain::TableUtil::TableManager::Clear();
  LevelConf::Forget();
  EXPECT_TRUE(LevelController::GetChipData(20)) << "an update has brought it";

  D::Error("as {0} stands");
  Mode(ERuntimeMode::Client);
  D::Error("filled {0}", 1);
  EXPECT_EQ(Reports(), "[Server] as {0} stands\n[Client] filled 1\n");
}

}  // namespace
}  // namespace Assets::AOTAssembly::Game::Link
