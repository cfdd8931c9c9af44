/*
 * Checks which messages come through for a given set of switches, and in what form: plain and
 * formatted lines, tagged lines, records in a file, watches and printed details. Every test runs
 * on LogTest, which turns the switches off and drives the clock by hand before the test, then
 * undoes both. A test turns on what it needs and reads the text back from `lines`.
 */
#include "engine/core/D.h"

#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/base/LogLines.h"
#include "host/objects/Fields.h"

using VlkGame::D;

namespace {

struct LogTest : testing::Test {
  LogTest() {
    Off();
    // The 60 shifts 13:04:05 UTC to 14:04:05, and the last three digits are the 123 that ends each
    // expected time.
    host::Clock::DriveByHand(1'715'000'645'123, 60);  // 6 May 2024, 14:04:05 local
  }
  ~LogTest() override {
    Off();
    D::ClearTag();
    host::Clock::DriveByItself();
  }
  static void Off() {
    // As the tests use them, the first switch belongs to the file and the others to Log, Warn and
    // Error.
    D::InitLogCallback(false, false, false, false);
    D::AppendTime = false;
  }
  host::LogLines lines;
};

TEST_F(LogTest, LevelsFormatsAndTime) {
  D::Error("too early");
  D::InitLogCallback(false, false, true, true);
  D::Log("off");
  EXPECT_EQ(lines.Take(), "");
  D::Warn(5, "ignored");
  EXPECT_EQ(lines.Take(), "5\n");
  D::Error("{0} failed");
  EXPECT_EQ(lines.Take(), "{0} failed\n");
  // Nothing is given for {7}, so the whole text stays raw, even the {0} that has a value.
  D::Error("{0} of {7}", 1);
  EXPECT_EQ(lines.Take(), "{0} of {7}\n");
  D::AppendTime = true;
  D::Error("{0} failed", "Load");
  EXPECT_EQ(lines.Take(), "Load failed (2024/05/06 14:04:05 123)\n");
}

TEST_F(LogTest, TaggedLinesNeedOneOpenTag) {
  D::InitLogCallback(false, true, true, true);
  D::SetTag("ui", false);
  // "net" is never set, so the line depends on "ui" alone.
  D::LogWithTag("net|ui", "hello");
  EXPECT_EQ(lines.Take(), "");
  D::SetTag("ui", true);
  D::LogWithTag("net|ui", "hello {0}", 1);
  EXPECT_EQ(lines.Take(), "[net|ui] hello 1\n");
  EXPECT_EQ(D::CombineTag({"net", "ui"}) + D::CombineTag({}), "net|ui");
}

TEST_F(LogTest, TheFileHoldsWholeRecordsOfEveryThread) {
  auto folder = std::filesystem::temp_directory_path() / ("log_test" + std::to_string(getpid()));
  host::Folders::PersistentData(folder);
  D::InitLogCallback(true, false, false, true);
  D::InitLogCallback(true, false, false, true);  // again: still one record a line
  // These warnings go straight to the console, so the file gets them although the warning switch
  // is off.
  auto write = [](const char* text) {
    for (int i = 0; i < 50; ++i) host::Console::Write(host::LogType::Warning, text, "stack");
  };
  std::thread other(write, "from afar");
  write("from here");
  other.join();

  std::ifstream file(folder / "log/log_2024_5_6.log");
  int records = 0;
  // A record is two lines, text and stack. Threads that wrote into each other would break the
  // pairs.
  for (std::string line, stack; std::getline(file, line) && std::getline(file, stack); ++records) {
    EXPECT_EQ(stack, "stack");
    EXPECT_TRUE(line == "2024/05/06 14:04:05 123 [Warning ]from here" || line == "2024/05/06 14:04:05 123 [Warning ]from afar")
        << line;
  }
  // Two threads with 50 records each; a callback registered twice would give 200.
  EXPECT_EQ(records, 100);
  std::filesystem::remove_all(folder);
}

TEST_F(LogTest, WatchesAndDetails) {
  D::InitLogCallback(false, false, false, true);
  D::BeginWatch("first");
  D::BeginWatch("second");
  // Beginning the second watch reports the first, which is still open.
  EXPECT_EQ(lines.Take(), "[D.BeginWatch] watch first not end!\n");
  D::EndWatch();
  D::BeginWatch("third");
  D::EndWatch();
  EXPECT_EQ(lines.Take(), "");

  struct Hero {
    void Fields(host::FieldList& f) {
      f("name", name);
      f("levels", levels);
    }
    std::string name = "Ann";
    std::vector<int> levels{1, 2};
  };
  EXPECT_EQ(D::PrintDetailInfo(Hero()), "name=Ann levels=1 2 ");
  EXPECT_EQ(D::PrintDetailInfo(std::vector<float>{1, 2.5f}), "1 2.5 ");
  EXPECT_EQ(D::PrintDetailInfo("text"), "text");
}

}  // namespace
