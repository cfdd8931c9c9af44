/*
 * Tests the ways in which content reaches a device besides a plain download: zip packages shipped
 * with the application, binary patches, and the server's answer that names the map to use. The
 * package and version tests run a whole GameStart against a local server, while the BsPatch tests
 * call the function directly with whole, cut, damaged and handmade patches.
 */
#include <bzlib.h>

#include "resources/update/BsPatch.h"
#include "resources/update/DecompressHandler.h"
#include "resources/update/LaunchTest.h"
#include "resources/update/ServerInfoHandler.h"
#include "resources/update/Unzip.h"

using namespace SlgGame;
using Velkin::Resources::ResourcesTest;

namespace {

using Files = ResourcesTest::Files;

// The application is packed with the old house, and the constructor then publishes an update to
// it. Each published file is also collected as a "bundles/" entry, so a test can ship the same
// update as a zip.
struct PackagesTest : testing::Test {
  PackagesTest() {
    map = host::PublishContent(files.Write({{"town/house.txt", "new"}, {"raw/song.ogg", "la la"}}), files / "packed",
                               files / "content/android");
    server.ServeFolder("/content/", files / "content");
    server.Serve("/version//alpha/android_1_0_0.txt", ":" + map + ":1_0_0");
    for (auto& file : std::filesystem::directory_iterator(files / "content/android"))
      packed.emplace_back("bundles/" + file.path().filename().string(), host::ReadFile(file.path()));
  }
  // The names go into the JSON as they are, so the caller brings the quotes. That lets a test list
  // a bare 7.
  void List(const std::string& names) { host::WriteFile(files / "packed/PatchZipInfo.json", "{\"value\":[" + names + "]}"); }
  // The callback comes while Run updates the game. False means that it didn't come in time.
  static bool Unpack(GameStart& game) {
    bool done = false;
    DecompressHandler::DecompressPatchZip([&] { done = true; });
    return game.Run([&] { return done; });
  }
  // The result is built in the caller's variable, without a copy, so the manager is cleared once,
  // when that variable ends.
  GameStart Start() { return GameStart(files / "", server.Url()); }

  host::Phone phone;
  ResourcesTest files{{{"town/house.txt", "old"}}};
  host::TestServer server;
  std::string map;
  Files packed;
};

TEST_F(PackagesTest, ShippedPackagesSaveTheDownload) {
  // The two odd entries try names that climb. Of the first just the last part counts, so it lands
  // in the download folder, and the second ends in "..", which names no file.
  packed.push_back({"../../outside.txt", "kept inside"});
  packed.push_back({"folder/..", "no file"});
  Zip(files / "packed/patch_1_" + map + ".zip", packed);
  List("\"patch_1_" + map + ".zip\"");
  {
    GameStart game = Start();
    ASSERT_TRUE(Unpack(game));
    EXPECT_EQ(host::ReadFile(files / "data/BundleDownload/outside.txt"), "kept inside");
    ASSERT_TRUE(game.Launch());
    EXPECT_EQ(game.Text("house.txt") + game.File("song.ogg"), "newla la");
  }
  // The question for the version takes one request, so a count of one leaves none for the bundles.
  EXPECT_EQ(server.Requests().size(), 1u);
  EXPECT_FALSE(std::filesystem::exists(files / "outside.txt"));

  // Once for each version of the application.
  for (bool newer : {false, true, false}) {
    // The file outside.txt marks an unpacking. In the first round it is gone and doesn't come
    // back. The raised number makes the second round a new application: the stored map is dropped,
    // the zip is unpacked again, and the test removes the mark. The third round has the same
    // number as the second, so nothing is unpacked.
    if (newer) GameConfig::ReadSettings("{\"PackageBaseVVer\":" + std::to_string(GameConfig::PackageBaseVVer() + 1) + "}");
    GameStart game = Start();
    EXPECT_EQ(std::filesystem::exists(GameConfig::GetLocalRemoteBundleMapPath()), !newer);
    ASSERT_TRUE(Unpack(game));
    EXPECT_EQ(std::filesystem::remove(files / "data/BundleDownload/outside.txt"), newer);
    ASSERT_TRUE(game.Launch());
    EXPECT_EQ(game.Text("house.txt"), "new");
  }
}

TEST_F(PackagesTest, WhatCannotBeUnpackedIsTriedAgainByTheNextLaunch) {
  Zip(files / "packed/patch_1_" + map + ".zip", packed);
  std::string broken = host::ReadFile(files / "packed/patch_1_" + map + ".zip");
  // One flipped bit damages the archive but leaves its length as it was.
  broken[broken.find("bundles/") + 60] ^= 1;
  host::WriteFile(files / "packed/broken.zip", broken);
  std::string good = "\"patch_1_" + map + ".zip\"";
  // The good package comes first, so its files have to arrive even where the second one fails. The
  // 7 has to be last: it is the case that succeeds, and once success is recorded a later start
  // would not unpack again.
  for (const std::string& second : {"\"broken.zip\"", "\"missing.zip\"", "\"\"", "7"}) {
    SCOPED_TRACE(second);
    List(good + "," + second);
    GameStart game = Start();
    ASSERT_TRUE(Unpack(game));
    EXPECT_TRUE(std::filesystem::exists(files / "data/BundleDownload/song.ogg"));
    bool all = second == "7";  // no name: the list ends before it
    // The map and the mark in the preferences appear together, and only after the whole list was
    // dealt with. Either of them after a failure would keep the next launch from trying again.
    EXPECT_EQ(std::filesystem::exists(GameConfig::GetLocalRemoteBundleMapPath()), all);
    EXPECT_EQ(host::Preferences::GetInt("DECOMPRESS_PATCHES"), all);
  }
}

TEST(BsPatch, MakesTheNewFileOrRefusesABrokenPatch) {
  host::TempFolder folder;
  // The new file has 70,000 old bytes, 5,000 new ones and then the first 40,000 old bytes, 115,000
  // in all. The last part makes the patch step backwards in the old file.
  std::string old = ResourcesTest::Noise(100'000, 1),
              now = old.substr(30'000) + ResourcesTest::Noise(5000, 2) + old.substr(0, 40'000);
  host::WriteFile(folder / "old", old);
  host::WriteFile(folder / "now", now);
  // Needs the bsdiff command on the machine that runs the tests.
  ASSERT_EQ(std::system(("bsdiff " + folder / "old" + " " + folder / "now" + " " + folder / "patch").c_str()), 0);
  std::string patch = host::ReadFile(folder / "patch");
  EXPECT_TRUE(SlgGame::BsPatch(old, patch) == now);
  // The format has no digest of the old file, so a wrong one gives a wrong result without an
  // error. Callers have to check what they patch.
  EXPECT_NO_THROW(SlgGame::BsPatch("another file", patch));
  // Tries each of the first 64 bytes, which cover the 32 of the header, and then every 97th.
  for (size_t at = 0; at < patch.size(); at += at < 64 ? 1 : 97) {
    EXPECT_THROW(SlgGame::BsPatch(old, patch.substr(0, at)), std::runtime_error) << at;
    std::string damaged = patch;
    // In the last byte of a length the top bit is the sign, so this also makes negative lengths.
    damaged[at] ^= char(0x80);
    try {
      // Damage may go unnoticed, but it must not make the result longer than the real one.
      EXPECT_LE(SlgGame::BsPatch(old, damaged).size(), now.size()) << at;
    } catch (const std::runtime_error&) {
    }
  }
}

TEST(BsPatch, ASmallPatchMakesNoGiantAndTakesNoHours) {
  auto number = [](int64_t value) { return std::string(reinterpret_cast<const char*>(&value), sizeof value); };
  auto pack = [](std::string bytes) {
    std::string packed(bytes.size() / 100 + 1000, 0);
    auto size = unsigned(packed.size());
    EXPECT_EQ(BZ2_bzBuffToBuffCompress(packed.data(), &size, bytes.data(), unsigned(bytes.size()), 9, 0, 0), BZ_OK);
    return packed.substr(0, size);
  };
  // Builds a patch by hand: the magic, three lengths, the steps and a block of zeros to add to the
  // old bytes. The extra block is left empty, as no step here uses it.
  auto make = [&](int64_t size, const std::string& steps) {
    const std::string control = pack(steps), zeros = pack(std::string(size, 0));
    return "BSDIFF40" + number(int64_t(control.size())) + number(int64_t(zeros.size())) + number(size) + control + zeros;
  };
  const int64_t size = 66 << 20;
  // A single step writes all 69,206,016 bytes from a block of zeros that packs to very little. The
  // same patch is refused for an empty old file and accepted for one of 1 MiB, so the limit
  // depends on the old size.
  const std::string giant = make(size, number(size) + number(0) + number(0));
  EXPECT_THROW(SlgGame::BsPatch("", giant), std::runtime_error);
  EXPECT_EQ(SlgGame::BsPatch(std::string(1 << 20, 0), giant).size(), size_t(size));

  // A step is three numbers, 24 bytes. With all three zero it writes nothing and moves nowhere.
  // One such step is tolerated, but a thousand of them are refused, although the result would
  // still be 9 bytes.
  const std::string all = number(9) + number(0) + number(0), none(all.size(), 0);
  EXPECT_EQ(SlgGame::BsPatch("", make(9, none + all)).size(), 9u);
  EXPECT_THROW(SlgGame::BsPatch("", make(9, std::string(none.size() * 1000, 0) + all)), std::runtime_error);
}

// The game is declared last because its start needs the folder and the server's address, and so it
// also ends before them.
struct VersionTest : testing::Test {
  // The result, the names of both maps, and what became of the settings.
  std::string Visit(const std::string& answer, bool isStartUpCheck = true) {
    server.Serve("/version//alpha/android_1_0_0.txt", answer);
    auto task = ServerInfoHandler::Inst().CheckUpdate(isStartUpCheck);
    EXPECT_TRUE(game.Run([&] { return task.IsCompleted(); }));
    // For example "1 more.txt map": there is an update, the optional list is more.txt and the
    // bundle map is map. An empty name leaves two spaces together or one at the end.
    return std::to_string(int(task.Result())) + " " + ServerInfoHandler::AdditionalMD5 + " " + ServerInfoHandler::ResUpdateMD5;
  }
  host::Phone phone;
  ResourcesTest files{{{"town/house.txt", "old"}}};
  host::TestServer server;
  GameStart game{files / "", server.Url()};
};

// The rows share one fixture, so their order counts. The fourth clears both names, and the refused
// answers after it have to leave them empty: neither a nor c may show up where two lines claim the
// same version.
TEST_F(VersionTest, TheAnswerNamesWhatBelongsToThisVersion) {
  for (auto [answer, expected] : std::initializer_list<std::pair<const char*, const char*>>{
           {"more:map:1_0_0", "1 more.txt map"},
           {"# comment:x:1_0_0\r\n\r\n:map:1_0_0:ignored\r\nother:other:2_0_0\r\n", "1  map"},
           {"two:fields\nmore::1_0_0\n", "0 more.txt "},
           {"# nothing\n\n", "0  "},
           {"a:b:1_0_0\nc:d:1_0_0", "-2  "},  // and what was known stays
           {"GameConfig:StoreUrl:x\nGameConfig:StoreUrl:y", "-2  "},
           {"x:address:NoticeUrl", "-2  "},
           {"\n<html>Log in to this network:a:b</html>", "-2  "}})
    EXPECT_EQ(Visit(answer), expected) << answer;
}

// At startup a named map gives 1 even if it is the stored one. Later checks give 0 for the same
// name and 1 for another, which also deletes the stored map. The last visit gives 0 with no map
// stored, so the name itself has to survive the reload.
TEST_F(VersionTest, TheStoredMapGoesWhenAnotherIsNamed) {
  std::string stored = GameConfig::GetLocalRemoteBundleMapPath();
  EXPECT_EQ(Visit(":one:1_0_0"), "1  one");
  host::WriteFile(stored, "one");
  EXPECT_EQ(Visit(":one:1_0_0"), "1  one");
  EXPECT_EQ(Visit(":one:1_0_0", false), "0  one");
  EXPECT_TRUE(std::filesystem::exists(stored));
  EXPECT_EQ(Visit(":two:1_0_0", false), "1  two");
  EXPECT_FALSE(std::filesystem::exists(stored));
  host::Preferences::Reload();  // the game was killed
  EXPECT_EQ(Visit(":two:1_0_0", false), "0  two");
}

TEST_F(VersionTest, TheAnswerChangesSettings) {
  std::string download = GameConfig::DOWNLOAD_PATH();
  // The download path can't be set by an answer. Neither "true" nor "80x" counts as a value, so
  // the flag stays off and the port 0. A leading 1 gives each address in the list https, anything
  // else http. The last line doesn't begin with GameConfig alone and is passed over.
  Visit(
      "GameConfig:StoreUrl:store.example\nGameConfig:DOWNLOAD_PATH:/etc\nGameConfig:iOSReview:true\nGameConfig:IOSReviewServerPort:80x\n"
      "1:a.example/x;b.example:NoticeUrl\nmy Notice of GameConfig:StoreUrl:not this");
  EXPECT_EQ(GameConfig::StoreUrl, "store.example");
  EXPECT_EQ(GameConfig::DOWNLOAD_PATH(), download);
  EXPECT_EQ(GameConfig::NoticeUrl, "https://a.example/x;https://b.example");
  EXPECT_TRUE(!GameConfig::IOSReviewEnvironment && GameConfig::IOSReviewServerPort == 0);
  Visit("GameConfig:iOSReview:1\nGameConfig:IOSReviewServerPort:80\n:a.example:NoticeUrl");
  EXPECT_EQ(GameConfig::NoticeUrl, "http://a.example");
  EXPECT_TRUE(GameConfig::IOSReviewEnvironment && GameConfig::IOSReviewServerPort == 80);
  // GameConfig is static and outlives the test, so the review flag is put back.
  Visit("GameConfig:iOSReview:0");
}

}  // namespace
