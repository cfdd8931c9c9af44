/*
 * Tests the helpers for texts, numbers, files, lists, creation by name and single instances
 * against results that can be worked out by hand. The file tests share a fixture that gives each
 * of them a fresh folder and deletes it afterwards. The small types further down exist only for
 * the reflection and singleton tests. The assertion test changes a flag that the whole process
 * shares, so it has to set it back.
 */
#include "util/SysUtil.h"

#include "host/base/LogLines.h"
#include "host/objects/GameObject.h"
#include "util/FileUtil.h"
#include "util/ReflectionHelper.h"
#include "util/Singletion.h"
#include "util/Tools.h"
#include "util/text/StringUtils.h"

using namespace Utils;
using host::Vec3;
namespace fs = std::filesystem;

namespace {

TEST(SysUtil, TextsNumbersAndDirections) {
  EXPECT_EQ(SysUtil::GetPureStr("  Foo-Bar Baz "), "foo_bar_baz");
  EXPECT_EQ(SysUtil::RmEnterKeyInStr("a\nb\r\n"), "a\nb");
  EXPECT_EQ(SysUtil::SplitString(",a,,b", ","), (std::vector<std::string>{"a", "b"}));
  // Whole-number division: 1000 / 16 is 62 and 1000 / 30 is 33, while 0 ms adds 0 instead of
  // dividing by zero.
  EXPECT_EQ(SysUtil::MilliSecToFps(16) + SysUtil::MilliSecToFps(0) + SysUtil::FpsToMilliSec(30), 62 + 33);
  EXPECT_EQ(SysUtil::SecToMilliSec(1.5f), 1500);
  // The height of 5 is dropped before normalizing: 3 and 4 make a length of 5, hence 0.6 and 0.8.
  EXPECT_EQ(SysUtil::MakeOrientation({3, 5, 4}, {0, 0, 0}), Vec3(0.6f, 0, 0.8f));
  // Straight above the start no ground direction is left, and the result must be zero, not NaN.
  EXPECT_EQ(SysUtil::MakeOrientation({3, 5, 4}, {3, 0, 4}), Vec3(0));
  std::string id = SysUtil::CreateGUID();
  EXPECT_TRUE(id.size() == 32 && id.find_first_not_of("0123456789abcdef") == id.npos && id != SysUtil::CreateGUID());

  Vec3 position(9);
  // Normal (0, 1, 0) with distance -1 is the plane y = 1. The ray falls from y = 4 and meets it
  // right below its start.
  EXPECT_TRUE(SysUtil::RaycastPlane(position, {1, 4, 1}, {0, -2, 0}, {{0, 1, 0}, -1}));
  EXPECT_EQ(position, Vec3(1, 1, 1));
  // Pointing up, the ray leads away from the plane, and the point found before must not survive.
  EXPECT_FALSE(SysUtil::RaycastPlane(position, {1, 4, 1}, {0, 2, 0}, {{0, 1, 0}, -1}));
  EXPECT_EQ(position, Vec3(0));
}

TEST(SysUtil, AssertionsReportWhileDebugIsOn) {
  host::LogLines log;
  SysUtil::Assert(true, "fine");
  SysUtil::Assert(false, "broken");
  SysUtil::isDebug = false;
  SysUtil::Assert(false, "silent");
  SysUtil::isDebug = true;
  // One report only: the condition that held and the one that failed with the flag off leave no
  // trace.
  EXPECT_EQ(log.Take(), "assert failed:\nbroken\n");
}

struct Files : testing::Test {
  // The random id keeps test runs that overlap in time out of each other's folders.
  Files() : root(fs::temp_directory_path() / ("files_test" + SysUtil::CreateGUID())) {}
  ~Files() override { fs::remove_all(root); }
  void Write(const std::string& name, const std::string& text = "x") {
    fs::create_directories((root / name).parent_path());
    std::ofstream(root / name) << text;
  }
  // Lists what lies below a folder as one text. The set sorts the paths, since directory iteration
  // has no fixed order, and folders end in a slash so that empty ones show as such.
  std::string Names(const std::string& folder) {
    std::set<std::string> names;
    for (auto& entry : fs::recursive_directory_iterator(root / folder))
      names.insert(entry.path().lexically_relative(root / folder).string() + (entry.is_directory() ? "/" : ""));
    std::string all;
    for (auto& name : names) all += name + " ";
    return all;
  }
  const fs::path root;
};

TEST_F(Files, CopyWholeTrees) {
  Write("a/one");
  Write("a/b/two.txt");
  // Three bytes long, so the length of 1 checked below proves that copying overwrites.
  Write("to/one", "old");
  fs::create_directories(root / "a/empty");
  FileUtil::copyDirectory(root / "a", root / "to");
  EXPECT_EQ(Names("to"), "b/ b/two.txt empty/ one ");
  EXPECT_EQ(FileUtil::GetFileLength(root / "to/one"), 1);
  FileUtil::copyDirectory(root / "a", root / "a/copy");  // into itself, once
  // The target lies inside its source, so no copy/ may turn up within the copy itself.
  EXPECT_EQ(Names("a/copy"), "b/ b/two.txt empty/ one ");
  FileUtil::CopyFileToSameRelativePath(root / "a/copy", root / "packed", "*.txt", ".zip");
  // Only the matching file comes along, with the folder it needs. The suffix is added to the full
  // name, and empty/ isn't made.
  EXPECT_EQ(Names("packed"), "b/ b/two.txt.zip ");
  // A missing source folder is no error here, unlike a missing file whose length is asked for.
  FileUtil::CopyFileToSameRelativePath(root / "nowhere", root / "packed", "*", "");
  EXPECT_THROW(FileUtil::GetFileLength(root / "nowhere"), fs::filesystem_error);
  StringUtils::copyFile(root / "to", root / "a/empty");
  // This one copies just the files directly in the folder; b/ and empty/ stay behind.
  EXPECT_EQ(Names("a/empty"), "one ");
}

TEST_F(Files, ClearFolders) {
  Write("a/b.png");
  Write("a/config.json");
  Write("a/c/d.png");
  Write("a/old.log");
  Write("a/c/old.log");
  // Puts this file alone past the limit of 3600 seconds; the others were written a moment ago.
  fs::last_write_time(root / "a/old.log", fs::file_time_type::clock::now() - std::chrono::hours(2));
  EXPECT_EQ(FileUtil::ClearFolderOldFiles(root / "a", 3600, "*.log"), 1);
  EXPECT_EQ(FileUtil::ClearFolderOldFiles(root / "nowhere", 3600, "*.log"), 0);
  // Removes b.png but spares config.json, which ClearFolderAll then takes as well. Neither touches
  // the subfolder.
  FileUtil::ClearFolder(root / "a");
  EXPECT_EQ(Names("a"), "c/ c/d.png c/old.log config.json ");
  FileUtil::ClearFolderAll(root / "a");
  EXPECT_EQ(Names("a"), "c/ c/d.png c/old.log ");
  EXPECT_EQ(FileUtil::GetFileRelativePath("/x/res/ui/a.png", "/res/"), "ui/a.png");
  EXPECT_THROW(FileUtil::GetFileRelativePath("/x/ui/a.png", "/res/"), std::out_of_range);
}

TEST(Tools, SearchCountAndCompare) {
  std::vector<int> sorted{1, 3, 7};
  auto compare = [](int a, int b) { return a - b; };
  // 5 is missing and would go between 3 and 7, at 2. 3 is found at 1, 0 would go first, and 9 past
  // the end, at 3.
  for (auto [item, index] : {std::pair{5, 2}, {3, 1}, {0, 0}, {9, 3}})
    EXPECT_EQ(Tools::BinarySearchStopIndex(sorted, item, compare), index) << item;
  EXPECT_EQ(Tools::StatisticRepetition(std::string("xyx")), (std::unordered_map<char, int>{{'x', 2}, {'y', 1}}));
  EXPECT_TRUE(Tools::EqualList(sorted, std::vector<int>{1, 3, 7}));
  EXPECT_LT(Tools::StringArrayCompare({"a", "B"}, {"a", "c"}), 0);
  // Length decides before content: two texts come after one, although a sorts before c.
  EXPECT_GT(Tools::StringArrayCompare({"a", "b"}, {"c"}), 0);
  // Where only the case differs the small letter comes first, the reverse of byte order.
  EXPECT_LT(Tools::StringArrayCompare({"a"}, {"A"}), 0);
  EXPECT_EQ(Tools::GetArrayStr(std::vector<int>{1, 2}), "1     2");
}

struct Shape {
  DESCRIBE_AS("Game.Shape", Shape)
 public:
  virtual ~Shape() = default;
};
struct Circle : Shape {
  DESCRIBE_AS("Game.Circle", Circle, Shape)
};
REGISTER(Circle);

TEST(ReflectionHelper, MakesObjectsByName) {
  std::unique_ptr<Shape> shape(ReflectionHelper::CreateInstance<Shape>("Game.Circle"));
  ASSERT_TRUE(shape);
  EXPECT_EQ(&shape->GetType(), &TypeOf<Circle>());
  EXPECT_EQ(ReflectionHelper::CreateInstance<Shape>("Game.Square"), nullptr);
  // An unknown name gives null, but a known class that isn't of the wanted type throws: a Shape is
  // no Circle.
  EXPECT_THROW(ReflectionHelper::CreateInstance<Circle>("Game.Shape"), std::bad_cast);
  EXPECT_EQ(ReflectionHelper::CreateInstance<Circle>("game", "Game", "Shape"), nullptr);
}

struct Registry : Singletion<Registry> {
  Registry() { ++made; }
  static std::atomic<int> made;
};
std::atomic<int> Registry::made;

TEST(Singletion, IsMadeOnceForAllThreads) {
  std::set<Registry*> seen;
  std::mutex lock;
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i)
    threads.emplace_back([&] {
      // Called before the lock is taken, so that the threads can really race for the first call.
      // Under the lock they would take turns.
      auto* one = &Registry::Inst();
      std::lock_guard hold(lock);
      seen.insert(one);
    });
  for (auto& thread : threads) thread.join();
  EXPECT_TRUE(seen.size() == 1 && Registry::made == 1);
}

}  // namespace
