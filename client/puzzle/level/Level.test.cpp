/*
 * Plays small drawn boards through Events and Level, and compares the picture, the returned values
 * and the error lines with what is expected. A test picks a mode, starts a board, makes its calls
 * and lets frames pass before it looks. Each look at the reports expects just the lines that came
 * since the last one.
 */
#include <unistd.h>

#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/testing/TempFolder.h"
#include "puzzle/PuzzleTest.h"
#include "puzzle/level/LinkOperRecord.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

struct Levels : PuzzleTest {
  Levels() {
    // Row 1 belongs to AttackBrokenChip, row 2 to ClearColorChip and row 4 to CommonEffect. Row 3
    // has a type that does nothing, and is taken all the same.
    Rows(R"({"Link_SkillEffect": [{"id":1,"effectType":18}, {"id":2,"effectType":19}, {"id":3,"effectType":0},
                                  {"id":4,"effectType":22,"param1":5,"param2":1,"totalFrame":9,"destroyFrame":5}]})");
  }
};

TEST_F(Levels, AChainIsOneColourAndOneFreeKick) {
  // The top row is written first, but y counts from the bottom: {0, 2} is the first "r", {2, 2}
  // the "5" and {0, 0} the "r" of the last row.
  const Picture board = {"rr53", "gb*S", "r o#"};
  // A refused chain gives no colour, but keeps what was counted on the way. Red and green give 2;
  // red and an empty cell give 1; a red with two bonus chips gives 1 and the second bonus.
  struct {
    Chain chain;
    int32_t count;
    EBonusType bonus;
    std::string error;
  } cases[] = {
      {{{0, 2}}, 0, BonusNone, "SetSelectedPos Count 1 Error!"},
      {{{0, 2}, {0, 1}}, 2, BonusNone, "SetSelectedPosError info 【red】【green】"},
      {{{0, 0}, {1, 0}}, 1, BonusNone, "SetSelectedPosError info 【red】【Empty Chip"},
      {{{1, 2}, {2, 2}, {3, 2}}, 1, FreeKickX3, "SetSelectedPosError info 【red】【】【】"},
      {{{1, 2}, {2, 1}}, 1, BonusNone, "SetSelectedPosError info 【red】【】"},
      {{{3, 1}, {2, 0}}, 0, BonusNone, "SetSelectedPosError info 【】【】"},
  };
  Mode(ERuntimeMode::Client);
  Start(board);
  for (auto& refused : cases) {
    EXPECT_FALSE(Select(refused.chain));
    EXPECT_TRUE(color == ColorNone && count == refused.count && bonus == refused.bonus) << refused.error;
    EXPECT_EQ(Reports(), "[Client] " + refused.error + "\n");
    EXPECT_EQ(Rest(), 1) << "nothing is left selected";
  }
  const Chain good = {{2, 2}, {1, 2}};
  // Goes to the board directly, so no booster was selected for it. The refused chains before it
  // left none behind either.
  EXPECT_FALSE(Board().SetSelectedPos(good, color, count, bonus));
  EXPECT_EQ(Reports(), "[Client] Not Set SelectedBooster  Error!\n");
  // The chain begins with the bonus chip, and its colour comes from the red one after it. Only the
  // red one is counted.
  EXPECT_TRUE(Events::GetLevelSelectPosInfo(level.get(), good, color, count, bonus) && color == ColorRed && count == 1 &&
              bonus == FreeKickX5);
  Frames(50);
  EXPECT_EQ(Look(), board);
}

TEST_F(Levels, AMoveThatWasTakenSurvivesWhatComesBeforeItsFrame) {
  Mode(ERuntimeMode::Client);
  Start({"rrgg"});
  EXPECT_TRUE(Events::CommonEffect(level.get(), 3, nullptr)) << "no order comes of it, so it holds nothing up";
  EXPECT_TRUE(Select({{0, 0}, {1, 0}}));
  // Asking about another chain is allowed while the first one waits, and must not replace it.
  EXPECT_TRUE(Events::GetLevelSelectPosInfo(level.get(), Chain{{2, 0}, {3, 0}}, color, count, bonus) && color == ColorGreen);
  EXPECT_FALSE(Select({{2, 0}, {3, 0}}));
  EXPECT_FALSE(Events::ClearColorChip(level.get(), 9, 2, color, count, nullptr));
  Frames(1);
  EXPECT_FALSE(Events::AttackBrokenChip(level.get(), 9, 1, count, nullptr));
  // The first two come before the frame, while the state is still Wait. The third comes after it,
  // when the first chain is being carried out.
  EXPECT_EQ(Reports(),
            "[Client] SetSelectedPos State Error Wait\n[Client] ClearColorChip State Error Wait\n"
            "[Client] AttackBrokenChip State Error ExecuteBooster\n");
  Rest();
  // Only the reds were played and refilled. The greens of the refused chain still stand.
  EXPECT_EQ(Look(), Picture{"ppgg"});
}

TEST_F(Levels, AnEffectNeedsItsRowAndItsOwnCall) {
  Start({"rrgg"});
  // Row 9 doesn't exist, and the other three belong to other calls. Were one of them taken, ||
  // would skip the rest and fewer than four lines would follow.
  EXPECT_FALSE(Events::CommonEffect(level.get(), 9, nullptr) || Events::CommonEffect(level.get(), 2, nullptr) ||
               Events::AttackBrokenChip(level.get(), 1, 4, count, nullptr) ||
               Events::ClearColorChip(level.get(), 1, 1, color, count, nullptr));
  EXPECT_EQ(std::ranges::count(Reports(), '\n'), 4);
  // The refusal comes before Select, so no booster is left on the board.
  EXPECT_TRUE(!Board().SelectedBooster && errors.empty());
}

TEST_F(Levels, OneThatCannotBeBuiltIsNamedAndDoesNotStart) {
  // Each entry spoils a fresh setting in one place, so the message can only come from that fault.
  std::pair<void (*)(PBLevelSetting&), const char*> cases[] = {
      {[](PBLevelSetting& file) { file.ChessBoard(nullptr); }, "it has no board"},
      {[](PBLevelSetting& file) { file.ChessboardSetting(nullptr); }, "it has no setting for the refill"},
      {[](PBLevelSetting& file) { file.ChessBoard()->CellsList()[0]->Pos(nullptr); }, "a cell has no position"},
      {[](PBLevelSetting& file) { file.ChessBoard()->OffsetX(1); }, "the cell [0,0] lies outside the board"},
      {[](PBLevelSetting& file) { file.ChessBoard()->Height(-1); }, "its board is 2 by -1"},
      {[](PBLevelSetting& file) { file.ChessBoard()->Width(1 << 30); }, "its board is 1073741824 by 1"},
      {[](PBLevelSetting& file) { file.ChessboardSetting()->QueueLengthIndex(1 << 30); }, "its pool has 1073741824 chips"},
      {[](PBLevelSetting& file) { file.ChessboardSetting()->ChipWeightsList()[0]->ChipId(77); }, "the chip 77 has no row"},
  };
  for (auto [spoil, fault] : cases) {
    Held<PBLevelSetting> setting = Setting({"rr"});
    spoil(*setting);
    Start(setting);
    EXPECT_FALSE(level);
    EXPECT_EQ(Reports(), Format("[Server] Level test can't be built: {0}\n", fault));
  }

  Held<PBLevelSetting> first = Setting({"r"});
  Events::AddConfig("one", first.get());
  // The second setting under a name is ignored, and one without a name isn't kept.
  Events::AddConfig("one", Setting({"g"}).get());
  Events::AddConfig(std::nullopt, first.get());
  EXPECT_TRUE(Events::GetConfig("one") == first.get() && !Events::GetConfig(std::nullopt));
}

TEST_F(Levels, EndingOneStopsItsListenersAndAllThatItScheduled) {
  // Signed on twice over: with the level as a listener, and with the board among its NeedClears.
  // `heard` shows the order in which the two reach it.
  struct Listener : LevelListener, INeedClear {
    explicit Listener(Level* level) : LevelListener(level) {}
    void Pause() override { heard += "pause "; }
    void Stop() override { heard += "stop "; }
    void Clear() override { heard += "clear "; }
    std::string heard;
  };
  Mode(ERuntimeMode::Client);
  Start({"rrgg"});
  auto listener = std::make_shared<Listener>(level.get());
  // Its destructor must sign it off, or the Pause below would call a destroyed object.
  std::make_unique<Listener>(level.get()).reset();
  // Its constructor has added it already, yet "pause" must be heard once.
  level->Add(listener.get());
  Board().NeedClears.push_back(listener);
  level->Pause();
  // Joined after the start, so the chips of the first board aren't heard.
  CellLogicDelegate::Inst().OnCellChipSpawn += {&ear, [&](auto...) { listener->heard += "spawn "; }};
  Events::CommonEffect(level.get(), 4, nullptr);
  // In the middle of the effect: the two chips are gone and no new ones have come.
  Frames(3);
  ASSERT_EQ(Look(), Picture{"__gg"});
  level->Clear();
  Frames(20);
  level->Dispose();
  level->Clear();
  level->Dispose();
  // No "spawn" in the 20 frames after Clear, so the refill was called off. The repeated calls add
  // nothing.
  EXPECT_EQ(listener->heard, "pause clear stop ");
  EXPECT_FALSE(Select({{2, 0}, {3, 0}}));

  // From inside its own callback.
  Start({"rrgg"});
  // `level` still holds the level here, so only its parts are taken away, while one of them is
  // calling.
  Events::CommonEffect(level.get(), 4, [&] {
    level->Clear();
    level->Dispose();
  });
  Frames(50);
  EXPECT_FALSE(level->ChessBoard());
}

TEST_F(Levels, TheNextOneMayTakeItsPlaceInTheMiddleOfAMove) {
  bool replaced;
  CellLogicDelegate::Inst().OnCellChipDestroy += {&ear, [&](auto...) {
                                                    // Only the first destroyed chip starts a new level;
                                                    // later ones would start another each time.
                                                    if (std::exchange(replaced, true)) return;
                                                    // Drops the old level inside its own callback. The
                                                    // move has to return through it without touching the
                                                    // new one.
                                                    level = Events::StartLevel(Setting({"bbb"}).get(), 1, bonuses);
                                                  }};
  for (ERuntimeMode mode : {ERuntimeMode::Server, ERuntimeMode::Client}) {
    Mode(mode);
    Start({"rrgg"});
    replaced = false;
    Select({{0, 0}, {1, 0}});
    Frames(50);
    // The new level waits for a move, and its three chips are untouched by what was left of the
    // old one.
    EXPECT_TRUE(replaced && level->FsmControl->IsWaitState());
    EXPECT_EQ(Look(), Picture{"bbb"});
  }
}

TEST_F(Levels, TheRecordIsOnDiskWholeOnceTheLevelIsDisposed) {
  host::TempFolder folder;
  host::Folders::PersistentData(folder / "data");
  // In milliseconds; it is 2023-11-14 22:13:20 in UTC, which gives the file name below.
  host::Clock::DriveByHand(1'700'000'000'000);
  const std::string path = folder / "data/LinkOperRecord/LinkOperRecord-20231114-221320-server.txt";
  Start({"rr5", "s #"});
  level->linkOperRecord = std::make_shared<LinkOperRecord>("7", "1");
  level->Log("before");
  level->LogChessBoard();
  level->Dispose();
  // The level has let go of its record, so this goes nowhere.
  level->Log("after");
  // Read at once, which works because Dispose waits for the writer. The board text ends its last
  // row itself and the record adds a line end of its own, hence the empty line.
  EXPECT_EQ(
      host::ReadFile(path),
      "levelId = 7, randSeed = 1\nbefore\n[ColorChip-ColorRed][ColorChip-ColorRed][Bonus,FreeKickX5]\n[Broken-2/3][Empty][Block]\n\n");

  // A folder in its place keeps the file from being opened, so the name with the process id is
  // used. With that one blocked as well, the constructor throws.
  std::filesystem::remove(path);
  std::filesystem::create_directory(path);
  std::string fallback = LinkOperRecord("7", "1").Path();
  EXPECT_EQ(fallback, path + "-" + std::to_string(getpid()));
  std::filesystem::remove(fallback);
  std::filesystem::create_directory(fallback);
  EXPECT_THROW(LinkOperRecord("7", "1"), std::runtime_error);
}

}  // namespace
}  // namespace Assets::AOTAssembly::Game::Link
