// However often a game was updated, it shows the same as one that was installed today.
#include "host/base/LogLines.h"
#include "host/base/Strings.h"
#include "host/draw/Material.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "resources/update/LaunchTest.h"
#include "util/D2Test.h"

using namespace SlgGame;
namespace fs = std::filesystem;
using Velkin::Resources::ResourcesTest;

namespace {

// Install and Update work on one device folder, whose data stays from start to start as on a real
// phone. Updates are published against whatever was installed last.
struct ReleaseTest : testing::Test {
  using Files = ResourcesTest::Files;

  // The store brings an application.
  void Install(const Files& content) {
    files.Pack(content, "packed");
    // A number higher by one is what tells the next start that the application is new, even though
    // its version stays 1.0.0.
    GameConfig::ReadSettings("{\"PackageBaseVVer\": " + std::to_string(GameConfig::PackageBaseVVer() + 1) + "}");
  }
  // Publishes the update and starts the game, but doesn't launch it. Until the caller calls
  // Launch, the device has downloaded nothing.
  GameStart Update(const Files& content) {
    const std::string map = host::PublishContent(files.Write(content), files / "packed", files / "content/android");
    server.ServeFolder("/content/", files / "content");
    server.Serve("/version//alpha/android_1_0_0.txt", ":" + map + ":1_0_0\n");
    return GameStart(files / "", server.Url());
  }

  host::Phone phone;
  ResourcesTest files{{}};
  host::TestServer server;
};

// Its own bundle stays as it was packaged.
TEST_F(ReleaseTest, AHouseShowsItsNewestWall) {
  // The queue number tells the walls apart: 2001 is the packaged one, 2002 the updated one.
  auto wall = [](int queue) { return R"({"shader": "unlit", "queue": )" + std::to_string(queue) + "}"; };
  const Files::value_type house{"houses/House.prefab", R"({"components": {"MeshRenderer": {"materials": ["Wall.mat"]}}})"},
      rock{"stones/rock.txt", "rock"}, moved{"walls/Wall.mat", wall(2002)};
  Install({house, rock, {"stones/Wall.mat", wall(2001)}});
  // The wall moves from the stones to the walls while the house, which names it, stays the same.
  // The first update still has the stones, without a wall. The second has no stones at all, so the
  // packaged ones with the old wall must not step in.
  for (const Files& update : {Files{house, rock, moved}, Files{house, moved}}) {
    GameStart game = Update(update);
    ASSERT_TRUE(game.Launch());
    auto* shown = dynamic_cast<host::GameObject*>(game.manager.InstantiateSync("House.prefab"));
    ASSERT_TRUE(shown);
    const auto materials = shown->GetComponent<host::MeshRenderer>()->SharedMaterials();
    ASSERT_TRUE(materials.size() == 1 && materials[0]);
    EXPECT_EQ(materials[0]->RenderQueue(), 2002);
  }
}

TEST_F(ReleaseTest, WhoAsksForWhatIsGoneBringsNothingOldBack) {
  Install({{"town/house.txt", "old house"}, {"town/festival.txt", "festival"}, {"base/stone.txt", "stone"}});
  // The update has a town without the festival and says nothing of the base.
  GameStart game = Update({{"town/house.txt", "new house"}});
  ASSERT_TRUE(game.Launch());
  EXPECT_FALSE(game.manager.HasAsset("festival.txt"));
  // Asking for a missing asset has to end with null. The house is read only after this, because
  // the request could have loaded the packaged town over the new one.
  auto festival = game.manager.GetAsset("festival.txt");
  ASSERT_TRUE(game.Run([&] { return festival.IsCompleted(); }));
  EXPECT_FALSE(festival.Result());
  EXPECT_EQ(game.Text("house.txt"), "new house");
  EXPECT_EQ(game.Text("stone.txt"), "stone") << "a bundle that the update doesn't replace";
}

TEST_F(ReleaseTest, WhatAnUpdateForAnotherPackageWouldSpoilStaysAsItIs) {
  // The two files have the same text, one in a bundle and one raw, so both ways of patching are
  // tried.
  auto content = [](const char* version) {
    const std::string text = version + ResourcesTest::Noise(20'000, 1);
    return Files{{"town/house.txt", text}, {"raw/north.area", text}};
  };
  Install(content("1"));
  // Only publishes: the start is dropped at once without a launch. The patches on the server now
  // lead from "1" to "2".
  Update(content("2"));
  const Files other = content("a bug is mended");
  Install(other);
  // Started directly, since Update would publish again, this time against the package just
  // installed. The patches don't fit that package, so both files have to stay as packaged.
  GameStart game(files / "", server.Url());
  ImportantLog important;
  host::LogLines log;
  ASSERT_TRUE(game.Launch());
  EXPECT_TRUE(game.Text("house.txt") == other[0].second && game.File("north.area") == other[1].second);
  const std::string said = log.Take();
  for (auto name : {"town", "north.area"})
    EXPECT_THAT(said, testing::HasSubstr(std::string(name) + "_patch: The update was made for another package"));
}

// The areas of a map are of one length, and a new season changes the same byte in each of them.
TEST_F(ReleaseTest, EqualPatchesMakeEachFileFromItsOwnOldOne) {
  for (int north : {1, 3}) {  // the next application has another north, and the same update follows
    // North and south differ in their noise, but both change the first byte from 1 to 2, so their
    // patches are equal. A result looked up by the patch alone would give one area the content of
    // the other, or in the second round the north of the application before.
    auto areas = [&](char season) {
      return Files{{"raw/north.area", season + ResourcesTest::Noise(20'000, north)},
                   {"raw/south.area", season + ResourcesTest::Noise(20'000, 2)}};
    };
    Install(areas('1'));
    GameStart game = Update(areas('2'));
    ASSERT_TRUE(game.Launch());
    // Raw files are asked for without the "raw/" in front, which is 4 characters.
    for (auto& [name, content] : areas('2')) EXPECT_TRUE(game.File(name.substr(4)) == content) << name << north;
  }
}

// What tools/publish puts on a server, by way of a network that keeps each file for ever.
struct PublishedTest : testing::Test {
  // Versions come straight from what was published, but content comes from the copy that Publish
  // keeps.
  PublishedTest() {
    server.ServeFolder("/version//", files / "published/version");
    server.ServeFolder("/content/", files / "kept");
  }

  // `port` is as packaged, but for updates.
  static ResourcesTest::Files Content(int release, int port = 0) {
    // Releases differ in the leading digit, which leaves room for a small patch. The quay replaces
    // that digit with the port, so releases have to stay below 10.
    const std::string text = std::to_string(release) + ResourcesTest::Noise(20'000, 1);
    return {{"town/house.txt", text},           {"port/quay.txt", std::to_string(port) + text.substr(1)},
            {"base/stone.txt", "stone"},        {"raw/season.dat", text + "s"},
            {"raw/music/song.dat", text + "m"}, {"raw/old/drum.dat", "drum"},
            {"old mill/wheel.txt", text + "w"}};
  }
  void Publish(const std::string& device, const std::string& version, const ResourcesTest::Files& content) {
    host::Publish(files / device + "/packed", files.Write(content), files / "optional", files / "published/", version);
    // A file that is already there isn't replaced, as in a cache that doesn't ask again. If a
    // release used an old name for new content, players would get the old content.
    fs::copy(files / "published/content", files / "kept", fs::copy_options::recursive | fs::copy_options::skip_existing);
  }
  void ExpectNewest(const std::string& device, const std::string& version, const ResourcesTest::Files& newest) {
    GameStart game(files / device, server.Url());
    // Has to come after the start, which sets 1.0.0, and before the launch, which asks for the
    // version. So "1_1_0" becomes "1.1.0".
    host::Device::Current().applicationVersion = host::ReplaceAll(version, "_", ".");
    ASSERT_TRUE(game.Launch());
    for (auto& [name, content] : newest) {
      // Cuts the first folder only: "raw/music/song.dat" is asked for as "music/song.dat".
      const std::string asset = name.substr(name.find('/') + 1);
      EXPECT_TRUE((name.starts_with("raw/") ? game.File(asset) : game.Text(asset)) == content) << name;
    }
  }

  host::Phone phone;
  ResourcesTest files{{}};
  host::TestServer server;
};

TEST_F(PublishedTest, APlayerOfAnyPackageGetsTheNewestReleaseOfHisVersion) {
  struct Step {
    std::string device, version;
    int package, update;  // the release that is in them; none is packed for 0
  };
  std::map<std::string, std::string> devices;
  std::map<std::string, ResourcesTest::Files> newest;
  for (const Step& step : {Step{"first", "1_0_0", 1, 1},
                           {"first", "1_0_0", 0, 2},
                           {"made anew", "1_0_0", 3, 3},
                           {"made anew", "1_0_0", 0, 4},
                           {"next", "1_1_0", 5, 5},
                           {"next", "1_1_0", 0, 6},
                           {"made anew", "1_0_0", 0, 7},
                           {"first", "1_0_0", 0, 4}}) {  // taken back
    // A step with package 0 updates the application that the device already has.
    if (step.package) files.Pack(Content(step.package), step.device + "/packed");
    devices[step.device] = step.version;
    // Kept by version, not by device. After release 4 is published from the package "made anew",
    // the device "first" has to show it too, though its own package holds release 1.
    newest[step.version] = Content(step.update, step.update);
    Publish(step.device, step.version, newest[step.version]);
    // Two files called house.txt in different folders are refused. The visits below then show that
    // the refusal left the published release whole.
    EXPECT_THROW(Publish(step.device, step.version, {{"town/house.txt", "one"}, {"port/house.txt", "two"}}), std::runtime_error);
    for (auto& [device, version] : devices) {
      SCOPED_TRACE(Format("{0} after release {1}", device, step.update));
      ExpectNewest(device, version, newest[version]);
    }
  }
  for (auto& [device, version] : devices) {
    // Without its data a device has to reach the newest release from its package alone, in one go.
    fs::remove_all(files / device + "/data");
    ExpectNewest(device, version, newest[version]);
  }
}

TEST_F(PublishedTest, AFileStaysForAMonthAfterItsLastRelease) {
  // A set is sorted, which the comparison with includes below relies on.
  auto there = [&] {
    std::set<std::string> names;
    for (auto& file : fs::recursive_directory_iterator(files / "published/content")) names.insert(file.path());
    return names;
  };
  // Makes all that is published 31 days old instead of waiting.
  auto wait = [&] {
    for (auto& file : fs::recursive_directory_iterator(files / "published/content"))
      fs::last_write_time(file, fs::file_time_type::clock::now() - std::chrono::days(31));
  };
  files.Pack(Content(1), "device/packed");
  Publish("device", "1_0_0", Content(2));
  Publish("device", "1_1_0", Content(3));
  const auto before = there();
  wait();
  // Release 2 was current until the first of these, so its month begins only now, however old its
  // files are. The second publishes once more to show that they are still kept.
  for (int release : {4, 5}) Publish("device", "1_0_0", Content(release));
  EXPECT_TRUE(std::ranges::includes(there(), before));
  wait();
  // Now the month is over for releases 2 and 4. Release 3 is just as old but still the current one
  // of 1_1_0, so it has to stay.
  Publish("device", "1_0_0", Content(5));
  const auto left = there();
  fs::remove_all(files / "published");
  // Publishes the two current releases into an empty folder. The same names as before show that
  // nothing was left over and nothing was lost.
  for (auto [version, release] : {std::pair("1_0_0", 5), {"1_1_0", 3}}) Publish("device", version, Content(release));
  EXPECT_EQ(left, there());
}

}  // namespace
