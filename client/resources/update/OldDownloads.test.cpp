/*
 * Plays two updates on one device: the first leaves a patched file, the second finds a full disk
 * and a large leftover. The player is asked first, and only his consent may cost the leftover its
 * place, while the patched file is needed by both updates and stays.
 */
#include "resources/update/OldDownloads.h"

#include "resources/update/LaunchTest.h"

using namespace SlgGame;
using host::Device, host::Reachability;
using Velkin::Resources::ResourcesTest;

namespace {

TEST(OldDownloads, GiveTheirRoomToAnUpdateOnceItBegins) {
  host::Phone phone;
  // Seasons differ in the first byte alone, so that the update can be a small patch.
  auto area = [](char season) { return season + ResourcesTest::Noise(20'000, 1); };
  ResourcesTest files({{"raw/north.area", area('1')}});
  host::TestServer server;
  auto publish = [&](const ResourcesTest::Files& news) {
    const std::string map = host::PublishContent(files.Write(news), files / "packed", files / "content/android");
    server.ServeFolder("/content/", files / "content");
    server.Serve("/version//alpha/android_1_0_0.txt", ":" + map + ":1_0_0\n");
  };
  publish({{"raw/north.area", area('2')}});
  std::string patched;
  {
    // This start has to end before the next one begins, since both use the same resource manager
    // and the destructor clears it.
    GameStart game(files / "", server.Url());
    ASSERT_TRUE(game.Launch());
    patched = game.manager.GetRawFilePath("north.area");
  }
  publish({{"raw/north.area", area('2')}, {"town/house.txt", ResourcesTest::Noise(1'500'000, 1)}});
  const std::string last = files / "data/BundleDownload/last.bundle";
  host::WriteFile(last, std::string(1'000'000, ' '));

  Device::FreeDisk(1);
  Device::Current().reachability = Reachability::MobileData;
  GameStart game(files / "", server.Url());
  EXPECT_FALSE(game.Launch());
  EXPECT_EQ(AlertLogic::Inst().Text(), "title_tips: connect_updatetips");
  EXPECT_TRUE(std::filesystem::exists(last)) << "the player may decline";
  AlertLogic::Inst().PressOk();
  EXPECT_FALSE(std::filesystem::exists(last));
  EXPECT_TRUE(std::filesystem::exists(patched)) << "the update has the same patch";
  EXPECT_TRUE(game.Run([&] { return game.task.IsCompleted(); }));
  // The device is shared by the whole process, so later tests would inherit these settings.
  Device::FreeDisk(-1);
  Device::Current().reachability = Reachability::LocalNetwork;
}

}  // namespace
