// However often a game was updated, it shows the same as one that was installed today.
#include "host/base/LogLines.h"
#include "host/draw/Material.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "resources/update/LaunchTest.h"
#include "util/D2Test.h"

using namespace SlgGame;
using Velkin::Resources::ResourcesTest;

namespace {

struct ReleaseTest : testing::Test {
  using Files = ResourcesTest::Files;

  // The store brings an application.
  void Install(const Files& content) {
    files.Pack(content, "packed");
    GameConfig::ReadSettings("{\"PackageBaseVVer\": " + std::to_string(GameConfig::PackageBaseVVer() + 1) + "}");
  }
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
  auto wall = [](int queue) { return R"({"shader": "unlit", "queue": )" + std::to_string(queue) + "}"; };
  const Files::value_type house{"houses/House.prefab", R"({"components": {"MeshRenderer": {"materials": ["Wall.mat"]}}})"},
      rock{"stones/rock.txt", "rock"}, moved{"walls/Wall.mat", wall(2002)};
  Install({house, rock, {"stones/Wall.mat", wall(2001)}});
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
  GameStart game = Update({{"town/house.txt", "new house"}});
  ASSERT_TRUE(game.Launch());
  EXPECT_FALSE(game.manager.HasAsset("festival.txt"));
  auto festival = game.manager.GetAsset("festival.txt");
  ASSERT_TRUE(game.Run([&] { return festival.IsCompleted(); }));
  EXPECT_FALSE(festival.Result());
  EXPECT_EQ(game.Text("house.txt"), "new house");
  EXPECT_EQ(game.Text("stone.txt"), "stone") << "a bundle that the update doesn't replace";
}

TEST_F(ReleaseTest, WhatAnUpdateForAnotherPackageWouldSpoilStaysAsItIs) {
  auto content = [](const char* version) {
    const std::string text = version + ResourcesTest::Noise(20'000, 1);
    return Files{{"town/house.txt", text}, {"raw/north.area", text}};
  };
  Install(content("1"));
  Update(content("2"));
  const Files other = content("a bug is mended");
  Install(other);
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
    auto areas = [&](char season) {
      return Files{{"raw/north.area", season + ResourcesTest::Noise(20'000, north)},
                   {"raw/south.area", season + ResourcesTest::Noise(20'000, 2)}};
    };
    Install(areas('1'));
    GameStart game = Update(areas('2'));
    ASSERT_TRUE(game.Launch());
    for (auto& [name, content] : areas('2')) EXPECT_TRUE(game.File(name.substr(4)) == content) << name << north;
  }
}

}  // namespace
