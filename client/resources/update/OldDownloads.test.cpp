#include "resources/update/OldDownloads.h"

#include "resources/update/LaunchTest.h"

using namespace SlgGame;
using host::Device, host::Reachability;
using Velkin::Resources::ResourcesTest;

namespace {

TEST(OldDownloads, GiveTheirRoomToAnUpdateOnceItBegins) {
  host::Phone phone;
  ResourcesTest files({{"town/house.txt", "old"}});
  files.Pack({{"town/house.txt", ResourcesTest::Noise(1'500'000, 1)}}, "content/android");
  host::TestServer server;
  server.ServeFolder("/content/", files / "content");
  server.Serve("/version//alpha/android_1_0_0.txt", ":bundlemap.map:1_0_0\n");
  const std::string last = files / "data/BundleDownload/last.bundle";
  std::filesystem::create_directories(files / "data/BundleDownload");
  host::WriteFile(last, std::string(1'000'000, ' '));

  Device::FreeDisk(1);
  Device::Current().reachability = Reachability::MobileData;
  GameStart game(files / "", server.Url());
  EXPECT_FALSE(game.Launch());
  EXPECT_EQ(AlertLogic::Inst().Text(), "title_tips: connect_updatetips");
  EXPECT_TRUE(std::filesystem::exists(last)) << "the player may decline";
  AlertLogic::Inst().PressOk();
  EXPECT_TRUE(game.Run([&] { return game.task.IsCompleted(); }));
  EXPECT_FALSE(std::filesystem::exists(last));
  Device::FreeDisk(-1);
  Device::Current().reachability = Reachability::LocalNetwork;
}

}  // namespace
