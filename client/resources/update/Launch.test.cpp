/*
 * Plays whole launches of the game against a test server, with packaged content, updates and
 * optional content. The fixture packs the old files as the application's own, publishes the newer
 * ones and serves them together with the answer of the version service. GameStart is one start of
 * the game on the data folder, which stays between starts until a test removes it. The tests
 * disturb the server's replies, the kind of network, the free space, the files on the device or
 * the life of the process. Most then compare what is loaded by name with what was published.
 */
#include <signal.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include "facade/ZDebug.h"
#include "host/base/Md5.h"
#include "host/base/Strings.h"
#include "resources/ProgressInfo.h"
#include "resources/download/DownLoaderInfoConfig.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/packs/GoogleAssetPackUtils.h"
#include "resources/update/LaunchTest.h"
#include "resources/update/ServerInfoHandler.h"

extern char** environ;

using namespace SlgGame;
using Analytics::LogEventKey;
using host::Device, host::Reachability;
using Velkin::Resources::ResourcesTest;

namespace {

// Leaves nearly all bytes as they were, so that a patch is worth making. Of 60'000 bytes seven are
// altered, at 1000, 10'000 and so on up to 55'000, and four are pushed in at 5000, which gives
// 60'004. The input needs at least 5000 bytes, or insert throws.
std::string Changed(std::string bytes) {
  for (size_t i = 1000; i < bytes.size(); i += 9000) bytes[i] ^= 5;
  return bytes.insert(5000, "more");
}

struct LaunchTest : testing::Test {
  LaunchTest() {
    // Gives the name of the published bundle map, which lies in the content folder as that name
    // with .txt behind it.
    map = host::PublishContent(files.Write(news), files / "packed", files / "content/android");
    server.ServeFolder("/content/", files / "content");
    // Nothing before the colon means no optional content.
    Answer(":" + map);
  }
  ~LaunchTest() override {
    // These are static and outlive the test. The callbacks refer to local variables of a test that
    // has ended, and a changed disk or network would disturb the next one.
    Facade::Game::TraceEventLog = nullptr;
    Facade::Game::OnAdditionalContentDownloaded = nullptr;
    Device::FreeDisk(-1);
    Device::Current().reachability = Reachability::LocalNetwork;
    AlertLogic::Inst().PressCancel();  // closes what a test left open
  }

  // What the version service says of this version: its optional content, and its bundle map.
  void Answer(const std::string& names) { server.Serve("/version//alpha/android_1_0_0.txt", names + ":1_0_0\n"); }
  GameStart Start() { return GameStart(files / "", server.Url()); }
  void ExpectNews(GameStart& game) { ExpectContent(game, news); }
  void ExpectContent(GameStart& game, const ResourcesTest::Files& expected) {
    for (auto& [name, content] : expected) {
      // Content is asked for without its folder: town/house.txt is loaded as house.txt. What lies
      // under raw is read as a file, the rest as text.
      std::string plain = name.substr(name.find('/') + 1);
      EXPECT_TRUE((name.starts_with("raw/") ? game.File(plain) : game.Text(plain)) == content) << name;
    }
  }
  // Requests for the version file are left out, so that the number shows whether content was
  // fetched again.
  size_t Downloads() const { return server.Requests().size() - server.Requests("/version//alpha/android_1_0_0.txt").size(); }

  static constexpr auto Noise = ResourcesTest::Noise;
  // The order of these members matters: news is made from old, by the index of its entries, and
  // files packs old while it is constructed.
  const ResourcesTest::Files old{
      {"town/house.txt", Noise(60'000, 1)}, {"base/stone.txt", "stone"}, {"raw/intro.mp4", Noise(90'000, 2)}};
  const ResourcesTest::Files news{{"town/house.txt", Changed(old[0].second)},
                                  {"base/stone.txt", "stone"},
                                  {"more/tower.txt", "tower"},
                                  {"raw/intro.mp4", Changed(old[2].second)},
                                  {"raw/song.ogg", Noise(70'000, 3)}};
  host::Phone phone;
  ResourcesTest files{old};
  host::TestServer server;
  std::string map;
};

// Three starts on the same data folder: the first downloads and patches, the second repairs a
// damaged file without downloading, and the third goes back to what the package has.
TEST_F(LaunchTest, AnUpdateIsDownloadedOnceAndPatchesWhatThePackageHas) {
  std::vector<LogEventKey> steps;
  Facade::Game::TraceEventLog = Func<void, LogEventKey>([&](LogEventKey key) { steps.push_back(key); });
  {
    GameStart game = Start();
    // The packaged house is loaded and let go before the launch, so that the check after it also
    // shows that the old one isn't served from memory.
    EXPECT_TRUE(game.Text("house.txt") == old[0].second);
    game.manager.ReleaseAsset("house.txt");
    game.manager.ForceGC();
    ASSERT_TRUE(game.Launch());
    ExpectNews(game);
    EXPECT_GT(game.manager.CachedSize(), 60'000) << "the patched house is in memory too";
  }
  using enum LogEventKey;
  // Compared as a whole: a step that is missing, repeated or out of order fails the test.
  EXPECT_EQ(steps, (std::vector{vmsAccessStart, vmsAccessBack, vmsAccessComplete, patchPartStart,
                                vmsLoadLastRemoteBundlemapTextStart, overallCheckStart, patchDownload, patchDownloadStart,
                                patchDownload25Percent, patchDownload50Percent, patchDownload75Percent, patchDownload100Percent,
                                patchDownloadComplete, BSDiffStart, BSDiffEnd, patchPartComplete}));

  size_t downloads = Downloads();
  for (auto& file : std::filesystem::directory_iterator(files / "data/BundleDownload")) {
    // Picks the patched video. Its digest ends in .md5 and stays as it was, so after the flipped
    // bit the two no longer fit, and the launch has to make the file again from the patch on the
    // device.
    if (file.path().extension() != ".mp4_patch") continue;
    std::string made = host::ReadFile(file.path());
    made[500] ^= 1;
    host::WriteFile(file.path(), made);
  }
  {
    GameStart game = Start();
    ASSERT_TRUE(game.Launch());
    ExpectNews(game);
  }
  EXPECT_EQ(Downloads(), downloads);

  // The update is withdrawn.
  Answer(":");
  GameStart game = Start();
  ASSERT_TRUE(game.Launch());
  EXPECT_TRUE(game.Text("house.txt") == old[0].second);
  EXPECT_TRUE(game.additional->Completed() && !game.additional->HaveDownInfo());
}

TEST_F(LaunchTest, ThePlayerIsAskedAndTheLaunchGoesOn) {
  auto& alert = AlertLogic::Inst();
  std::string content = "/content/android//";
  // After so many failures the server gives its usual answer again, so that the retry can succeed.
  auto fail = [&](const std::string& path, int times) {
    for (int i = 0; i < times; ++i) server.Once(path, {.status = 500});
  };
  // Where the file of a patched house will be written.
  std::string inTheWay = files / "data/BundleDownload/";
  // A made file is named by the MD5 of the patch followed by that of the packaged file, hence the
  // patch folder first. The last case puts a folder in this place: the write then fails although
  // there is space, and the player must get the question about a full disk.
  for (auto [folder, name] : {std::pair("content/android", "town_patch"), {"packed", "town"}})
    for (auto& file : std::filesystem::directory_iterator(files / folder))
      if (file.path().filename().string().starts_with(name)) inTheWay += host::Md5Text(host::ReadFile(file.path()));
  inTheWay += ".new";
  // Each case has the question that must appear, the trouble that is made before the launch, and
  // what the player does about it.
  const std::tuple<std::string, std::function<void()>, std::function<void()>> cases[] = {
      {"connect_connection_exception", [] { Facade::ZDebug::TestvmsAccessDealError = 1; }, [&] { alert.PressOk(); }},
      {"connect_diskunenough",
       [] {
         Facade::ZDebug::TestvmsAccessDealError = 1;
         Device::FreeDisk(0);
       },
       [&] {
         Device::FreeDisk(-1);
         alert.PressOk();
       }},
      {"connect_servermap_exception", [&] { fail(content + map + ".txt", 4); }, [&] { alert.PressOk(); }},
      {"connect_servermap_exception",
       [&] {
         for (int i = 0; i < 4; ++i) server.Once(content + map + ".txt", {.body = "old:old.bundle:5::0:0\n"});
       },
       [&] { alert.PressOk(); }},
      {"tips_download_error", [&] { fail(content + "song.ogg", 3); }, [&] { alert.PressOk(); }},
      {"tips_quit_error",
       [&] {
         // The version service names a map whose content is none. The answer below names the right
         // one before the button is pressed, as the retry would otherwise meet the same page.
         server.Serve(content + "page.txt", "no map");
         Answer(":page");
       },
       [&] {
         Answer(":" + map);
         alert.PressOk();
       }},
      {"connect_updatetips", [] { Device::Current().reachability = Reachability::MobileData; }, [&] { alert.PressOk(); }},
      {"connect_diskunenough", [] { Device::FreeDisk(0); },
       [&] {
         Device::FreeDisk(1);
         alert.PressCancel();
       }},
      {"connect_diskunenough", [&] { std::filesystem::create_directories(inTheWay); },
       [&] {
         std::filesystem::remove(inTheWay);
         alert.PressCancel();
       }},
  };
  for (auto& [question, trouble, answer] : cases) {
    SCOPED_TRACE(question);
    // Without the downloads of the case before, this one has to fetch everything and so meets its
    // trouble.
    std::filesystem::remove_all(files / "data");
    GameStart game = Start();
    trouble();
    ASSERT_FALSE(game.Launch());
    EXPECT_EQ(alert.Text(), "title_tips: " + question);
    answer();
    // A second question ends the wait too; ExpectNews then fails at once instead of after the time
    // has run out.
    ASSERT_TRUE(game.Run([&] { return game.task.IsCompleted() || alert.Shown(); }));
    ExpectNews(game);
    // The network and the disk are put right for the next case, whatever this one changed.
    Device::FreeDisk(-1);
    Device::Current().reachability = Reachability::LocalNetwork;
  }
}

TEST_F(LaunchTest, AWrongBundleMapIsForgottenByTheNextLaunch) {
  const std::string right = host::ReadFile(files / "content/android/" + map + ".txt"), page = "/content/android//newest.txt";
  server.Serve(page, right);
  // Only the first request gets this map, which names gone.ogg in place of the song. The first
  // launch fails on it, and the second succeeds only if it asks for the map again instead of using
  // the one it got before.
  server.Once(page, {.body = host::ReplaceAll(right, ":song.ogg:", ":gone.ogg:")});
  Answer(":newest");
  for (bool good : {false, true}) {
    GameStart game = Start();
    ASSERT_EQ(game.Launch(), good);
    if (good) ExpectNews(game);
    else AlertLogic::Inst().PressClose();
  }
}

TEST_F(LaunchTest, ARetryBringsWhatTheServersHaveByThen) {
  // The house is again as packaged.
  const ResourcesTest::Files newer{old[0], {"base/stone.txt", "new stone"}, {"raw/intro.mp4", "intro"}, {"raw/drum.ogg", "drum"}};
  // Published into a folder of its own, so that the test can switch the server from one release to
  // the other in a single step.
  const std::string newMap = host::PublishContent(files.Write(newer), files / "packed", files / "newer/android");
  // The first launch fails once at a content file and once at the bundle map itself.
  for (const std::string& missing : {std::string("song.ogg"), map + ".txt"}) {
    SCOPED_TRACE(missing);
    std::filesystem::remove_all(files / "data");
    server.ServeFolder("/content/", files / "content");
    Answer(":" + map);
    for (int i = 0; i < 4; ++i) server.Once("/content/android//" + missing, {.status = 404});
    GameStart game = Start();
    ASSERT_FALSE(game.Launch());

    // The release changes while the question is open, so the retry must ask the version service
    // again and can't go on with the map it had.
    server.ServeFolder("/content/", files / "newer");
    Answer(":" + newMap);
    AlertLogic::Inst().PressOk();
    ASSERT_TRUE(game.Run([&] { return game.task.IsCompleted() || AlertLogic::Inst().Shown(); }) && game.task.IsCompleted());
    ExpectContent(game, newer);
    // The tower was only in the release that has been replaced.
    EXPECT_FALSE(game.manager.HasAsset("tower.txt"));
  }
}

TEST_F(LaunchTest, NothingIsLeftOfEarlierUpdates) {
  auto update = [&](const ResourcesTest::Files& content) {
    map = host::PublishContent(files.Write(content), files / "packed", files / "content/android");
    // The dragon takes the content of the first file, so the optional bundle changes with each
    // update as well.
    files.Pack({{"extra/dragon.txt", content[0].second}}, "content/android/1_0_0");
    Answer("bundlemap.map:" + map);
    GameStart game = Start();
    EXPECT_TRUE(game.Launch() && game.Run([&] { return game.additional->ConfigGetOver; }));
    game.additional->BeginDownload(nullptr, false);
    EXPECT_TRUE(game.Run([&] { return game.additional->Completed(); }));
    std::set<std::string> there;
    for (auto& file : std::filesystem::directory_iterator(files / "data/BundleDownload")) there.insert(file.path().filename());
    return there;
  };
  update(news);
  const ResourcesTest::Files newest{{"town/house.txt", "house"}, {"base/stone.txt", Noise(100, 8)}, {"raw/intro.mp4", "intro"}};
  auto there = update(newest);
  // The same update on an empty device shows which files belong to it. One left over from the
  // first update, or one too few, makes the sets differ.
  std::filesystem::remove_all(files / "data");
  EXPECT_EQ(there, update(newest));
}

TEST_F(LaunchTest, AnUpdateThatIsBrokenOffOrWithdrawnStaysOnTheDevice) {
  files.Pack({{"extra/dragon.txt", "dragon"}}, "content/android/1_0_0");
  auto there = [&] { return std::ranges::distance(std::filesystem::directory_iterator(files / "data/BundleDownload")); };
  ASSERT_TRUE(Start().Launch());
  const auto before = there();
  {
    GameStart game = Start();
    game.task = game.sync->CheckUpdate();
    // Waits until a second provider stands beside the packaged one, so that the update is broken
    // off after it has really begun.
    ASSERT_TRUE(game.Run([&] { return game.manager.AssetProviders().size() > 1; }));
    game.sync->Destroy();
    EXPECT_TRUE(game.Run([&] { return game.task.IsCompleted(); }));
    EXPECT_EQ(there(), before);
  }

  // The optional list is still named, but no bundle map follows the colon: the update is
  // withdrawn.
  Answer("bundlemap.map:");
  GameStart game = Start();
  ASSERT_TRUE(game.Launch() && game.Run([&] { return game.additional->ConfigGetOver; }));
  // It comes again while the game runs, which then asks for its optional content once more.
  Answer("bundlemap.map:" + map);
  // The running game only checks the version here and doesn't launch again; the files of the
  // update must outlast that.
  auto check = ServerInfoHandler::Inst().CheckUpdate(false);
  ASSERT_TRUE(game.Run([&] { return check.IsCompleted(); }));
  game.additional->InitAdditionalInfo(ServerInfoHandler::AdditionalMD5);
  ASSERT_TRUE(game.Run([&] { return game.additional->ConfigGetOver; }));
  EXPECT_EQ(there(), before) << "its bundle map is gone, the list has come";
}

TEST_F(LaunchTest, OptionalContentStaysWhileTheServiceDoesNotNameIt) {
  files.Pack({{"extra/dragon.txt", "dragon"}}, "content/android/1_0_0");
  for (const char* list : {"bundlemap.map", "", "bundlemap.map"}) {
    Answer(list + (":" + map));
    GameStart game = Start();
    ASSERT_TRUE(game.Launch());
    EXPECT_EQ(game.additional->HaveDownInfo(), *list != 0);
    // With an empty name no list will come, so there is nothing to wait for.
    ASSERT_TRUE(game.Run([&] { return game.additional->ConfigGetOver || !*list; }));
    game.additional->BeginDownload(nullptr, false);
    EXPECT_TRUE(game.Run([&] { return game.additional->Completed(); }));
  }
  size_t bundles = 0;
  // This is how the path of the optional bundle begins. One request in three starts means that the
  // second start, which knew nothing of the bundle, left it on the device for the third.
  for (auto& request : server.Requests()) bundles += request.path.find("1_0_0/ext") != std::string::npos;
  EXPECT_EQ(bundles, 1u);
}

// The game asks for its list again while it downloads, and the dragon in that has changed.
TEST_F(LaunchTest, ANewerListOfOptionalContentTakesThePlaceOfTheLast) {
  auto publish = [&](const ResourcesTest::Files& content) { files.Pack(content, "content/android/1_0_0"); };
  publish({{"extra/dragon.txt", Noise(300'000, 4)}, {"extra2/egg.txt", "egg"}});
  Answer("bundlemap.map:" + map);
  GameStart game = Start();
  auto& content = *game.additional;
  auto isKnown = [&] { return content.ConfigGetOver; };
  ASSERT_TRUE(game.Launch() && game.Run(isKnown));
  content.BeginDownload(nullptr, false);
  // One frame, so that the download is under way when the newer list comes.
  game.manager.Update();
  const ResourcesTest::Files newer{{"extra/dragon.txt", Noise(200'000, 5)}, {"extra3/griffin.txt", Noise(400'000, 6)}};
  publish(newer);
  content.InitAdditionalInfo("bundlemap.map.txt");
  ASSERT_TRUE(game.Run(isKnown));
  // The new list stops the old download, and nothing begins until the game asks again. The egg was
  // only in the former list.
  EXPECT_FALSE(content.Completed() || content.IsDownloading() || game.manager.HasAsset("egg.txt"));
  content.BeginDownload(nullptr, false);
  ASSERT_TRUE(game.Run([&] { return content.Completed(); }));
  ExpectContent(game, newer);

  // The next release has none.
  Answer(":" + map);
  game.Begin();
  ASSERT_TRUE(game.Launch());
  EXPECT_TRUE(content.Completed());
  EXPECT_FALSE(content.ConfigGetOver || content.IsDownloading() || content.TotalSize());
}

TEST_F(LaunchTest, AssetPacksOfTheStoreShowOnTheLaunchScreen) {
  GameStart game = Start();
  auto& packs = Velkin::Resources::Standard::GoogleAssetPackUtils::Inst();
  packs.OnRetrieving("on-demand");
  EXPECT_EQ(game.sync->ShowTips(ResSyncLogic::ResSyncTips::DOWNLOADINGFF), "");
  EXPECT_EQ(game.sync->ShowTips(ResSyncLogic::ResSyncTips::CHECKING), "launch_checking_updates...");
  packs.OnNoAccount();
  EXPECT_EQ(AlertLogic::Inst().Text(), "title_tips: tips_google_account_unlogin");
}

TEST_F(LaunchTest, ADownloadStopsWhenItWouldCostMoney) {
  server.ServeFolder("/content/", files / "content", 200'000);
  GameStart game = Start();
  game.task = game.sync->CheckUpdate();
  // Waits for the request for the song, so that the network changes in the middle of a download.
  ASSERT_TRUE(game.Run([&] { return server.Requests("/content/android//song.ogg").size() == 1; }));
  Device::Current().reachability = Reachability::MobileData;
  ASSERT_TRUE(game.Run([] { return AlertLogic::Inst().Shown(); }));
  AlertLogic::Inst().PressOk();
  ASSERT_TRUE(game.Run([&] { return game.task.IsCompleted(); }));
  ExpectNews(game);
}

// A lost network often fails the download first, and comes back as another one.
TEST_F(LaunchTest, TheNetworkChangesWhileThePlayerIsAskedSomethingElse) {
  for (int i = 0; i < 3; ++i) server.Once("/content/android//song.ogg", {.status = 500});
  GameStart game = Start();
  ASSERT_FALSE(game.Launch());
  Device::Current().reachability = Reachability::MobileData;
  // Notices the mobile network while the other question is open, which must stay; the second one
  // appears only after the first is answered.
  game.sync->Update();
  EXPECT_EQ(AlertLogic::Inst().Text(), "title_tips: tips_download_error");
  AlertLogic::Inst().PressOk();
  game.sync->Update();
  EXPECT_EQ(AlertLogic::Inst().Text(), "title_tips: connect_updatetips");
  // The game may check the version by itself in the meantime. Neither that nor the twenty frames
  // may start the download: the song still has its three failed requests and no fourth.
  auto check = ServerInfoHandler::Inst().CheckUpdate(false);
  ASSERT_TRUE(game.Run([&] { return check.IsCompleted(); }));
  for (int i = 0; i < 20; ++i) game.manager.Update();
  EXPECT_EQ(server.Requests("/content/android//song.ogg").size(), 3u) << "it costs money while the player is asked";
  AlertLogic::Inst().PressOk();
  ASSERT_TRUE(game.Run([&] { return game.task.IsCompleted(); }));
  ExpectNews(game);
}

TEST_F(LaunchTest, ADownloadThatFailsWhileThePlayerIsAskedAboutMobileDataDoesNotAnswerForHim) {
  ResourcesTest::Files content = old;
  // The song is all that is new, so the whole update is this one download.
  content.push_back(news.back());
  Answer(":" + host::PublishContent(files.Write(content), files / "packed", files / "content/android"));
  // Two attempts fail at once. The third gets no reply, so that the test can let it fail later,
  // while the question about mobile data is open.
  for (int attempt : {1, 2, 3}) server.Once("/content/android//song.ogg", {.status = 500, .silent = attempt == 3});
  GameStart game = Start();
  game.task = game.sync->CheckUpdate();
  ASSERT_TRUE(game.Run([&] { return server.Requests("/content/android//song.ogg").size() == 3; }));
  Device::Current().reachability = Reachability::MobileData;
  game.sync->Update();
  EXPECT_EQ(AlertLogic::Inst().Text(), "title_tips: connect_updatetips");
  int32_t& patience = Velkin::Resources::Standard::DownLoaderInfoConfig::DownMinSizeCheckTime;
  // With -1 the silent request has waited too long already, and the last attempt fails now. The
  // usual value is put back below, as it is static and holds for later tests too.
  const int32_t usual = std::exchange(patience, -1);
  ASSERT_TRUE(game.Run([&] { return AlertLogic::Inst().Text() == "title_tips: tips_download_error"; }));
  patience = usual;
  // The error has taken the place of the first question, which the player hasn't answered. It must
  // therefore come back, and each of the two needs a press of its own.
  for (const char* question : {"title_tips: tips_download_error", "title_tips: connect_updatetips"}) {
    ASSERT_TRUE(game.Run([&] { return AlertLogic::Inst().Text() == question; })) << question;
    AlertLogic::Inst().PressOk();
  }
  ASSERT_TRUE(game.Run([&] { return game.task.IsCompleted(); }));
  ExpectContent(game, content);
}

// The other process of the next test: a start that ends in the middle of whatever it does. It can't write files beyond a
// size: it is killed by that, or the disk is full.
TEST(KilledLaunch, DISABLED_Start) {
  // The order comes in one variable, with its parts split at spaces, so the folder's path must
  // have none.
  std::istringstream words(getenv("KILLED_LAUNCH"));
  std::string folder, server;
  int milliseconds;
  bool full;
  rlim_t largest;
  words >> folder >> server >> milliseconds >> largest >> full;
  rlimit size{largest, largest}, core{0, 0};
  // A write beyond the limit raises SIGXFSZ, which kills the process by default. Where the signal
  // is ignored the write fails with an error instead, as on a full disk.
  setrlimit(RLIMIT_FSIZE, &size);
  // No core dump is wanted from a process that is killed on purpose.
  setrlimit(RLIMIT_CORE, &core);
  signal(SIGXFSZ, full ? SIG_IGN : SIG_DFL);
  host::Phone phone;
  GameStart game(folder, server);
  auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
  game.task = game.sync->CheckUpdate();
  game.Run([&] { return std::chrono::steady_clock::now() > end; });
  // Ends the process without running destructors, so neither the game nor the phone can tidy up.
  raise(SIGKILL);
}

TEST_F(LaunchTest, HoweverAnUpdateEndsTheNextStartRepairsIt) {
  server.ServeFolder("/content/", files / "content", 300'000);
  struct Harm {
    int milliseconds, largestFile;
    bool full = false;
  };
  constexpr int kAny = 1 << 30, kLong = 50'000;
  // With kLong the size limit has to end the process; with a short time the clock does, in three
  // cases around the moments of the download and in others after writes have failed. The new files
  // have about 60'000, 70'000 and 90'000 bytes, so limits such as 65'000 and 80'000 stop different
  // ones.
  const Harm harms[] = {{0, kAny},        {60, kAny},          {120, kAny},         {180, kAny},         {240, kAny},
                        {kLong, 300},     {kLong, 8000},       {kLong, 65'000},     {kLong, 80'000},     {kLong, 40'000},
                        {400, 300, true}, {400, 65'000, true}, {400, 80'000, true}, {400, 40'000, true}, {400, kAny}};
  int step = 0;
  for (auto [milliseconds, largestFile, full] : harms) {
    SCOPED_TRACE(std::to_string(milliseconds) + " ms, " + std::to_string(largestFile) + " bytes, " + std::to_string(full));
    std::string order =
        "KILLED_LAUNCH=" + files / "" + Format(" {0} {1} {2} {3}", server.Url(), milliseconds, largestFile, int(full));
    // The order goes first, then the environment of this process, and a null ends the list. The
    // text must live until the process is spawned, as only pointers to it are passed.
    std::vector<char*> variables{order.data()};
    for (char** variable = environ; *variable; ++variable) variables.push_back(*variable);
    variables.push_back(nullptr);
    // The other process is this same program, found by /proc/self/exe. Its test is disabled, so
    // that an ordinary run leaves it out, and the last flag lets it run here.
    const char* words[] = {"resources_test", "--gtest_filter=KilledLaunch.*", "--gtest_also_run_disabled_tests", nullptr};
    pid_t process;
    int status = 0;
    ASSERT_EQ(posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, const_cast<char**>(words), variables.data()), 0);
    waitpid(process, &status, 0);
    // An exit of its own accord, or by another signal, means that the harm wasn't done as planned.
    EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == (milliseconds == kLong ? SIGXFSZ : SIGKILL)) << status;

    // What it left may be harmed too, or be all that the next start gets before it ends as well.
    std::vector<std::string> there;
    std::error_code none;
    // The process may have ended before it made this folder; the error code then leaves the list
    // empty instead of throwing.
    for (auto& file : std::filesystem::directory_iterator(files / "data/BundleDownload", none)) there.push_back(file.path());
    std::ranges::sort(there);
    // Every third step sets one file to 100 bytes, chosen by the step: with eight files step 3
    // takes there[3] and step 9 takes there[1]. The sorting makes the choice independent of the
    // order in the folder.
    if (++step % 3 == 0 && !there.empty()) std::filesystem::resize_file(there[size_t(step) % there.size()], 100);
    // After an odd step the next process starts on what this one left, so the launch that follows
    // has two broken starts to repair.
    if (step % 2) continue;
    GameStart game = Start();
    ASSERT_TRUE(game.Launch());
    ExpectNews(game);
    game.manager.ClearAll();
    std::filesystem::remove_all(files / "data");
  }
}

TEST_F(LaunchTest, OptionalContentComesWhenItIsWanted) {
  files.Pack({{"extra/dragon.txt", "dragon"}, {"extra2/egg.txt", "egg"}}, "content/android/1_0_0");
  // Renamed to show that the list is found by the name the version service gives.
  std::filesystem::rename(files / "content/android/1_0_0/bundlemap.map.txt", files / "content/android/1_0_0/list.txt");
  Answer("list:" + map);
  std::string heard;
  Facade::Game::OnAdditionalContentDownloaded = Func<void>([&] { heard += "complete"; });
  GameStart game = Start();
  game.additional->OnReadyToDownload = [&](bool fits) { heard += fits ? "ready " : "no room "; };
  ASSERT_TRUE(game.Launch());
  ASSERT_TRUE(game.Run([&] { return !heard.empty(); }));
  EXPECT_TRUE(game.additional->HaveDownInfo() && game.additional->ConfigGetOver && !game.additional->Completed());

  // Loading an asset is enough to fetch its bundle, even though BeginDownload hasn't been called.
  auto dragon = game.manager.GetAsset<host::TextAsset>("dragon.txt");
  ASSERT_TRUE(game.Run([&] { return dragon.IsCompleted(); }));
  EXPECT_EQ(dragon.Result()->Bytes(), "dragon");
  game.additional->BeginDownload(nullptr, false);
  ASSERT_TRUE(game.Run([&] { return game.additional->Completed(); }));
  EXPECT_EQ(game.Text("egg.txt"), "egg");
  EXPECT_EQ(game.additional->DownloadedSize(), game.additional->TotalSize());
  // Each callback was heard once, and the one about free space came first.
  EXPECT_EQ(heard, "ready complete");

  // After a restart it is known again what is missing, and nothing is under way.
  std::filesystem::remove_all(files / "data");
  std::filesystem::create_directories(files / "data");
  game.Begin();
  ASSERT_TRUE(game.Launch() && game.Run([&] { return game.additional->ConfigGetOver; }));
  EXPECT_FALSE(game.additional->IsDownloading() || game.additional->Completed());
  EXPECT_EQ(game.additional->DownloadedSize(), 0);
  // A sound that is needed at once comes while the player holds back the rest.
  game.additional->Pause(true);
  const std::vector<std::string> needed{"extra"};
  game.additional->BeginDownload(&needed, true);
  // Equal numbers mean that nothing of the named bundle is missing.
  auto hasAll = [&](const char* bundle) {
    Velkin::Resources::ProgressInfo progress;
    progress.RequestedBundles = {bundle};
    game.manager.UpdateBundleDownloadProgress(progress);
    return progress.CurrentBytesAll == progress.TotalBytesAll;
  };
  ASSERT_TRUE(game.Run([&] { return hasAll("extra"); }));
  // Some more frames in which the paused rest could begin; the second bundle must be neither under
  // way nor there.
  for (int i = 0; i < 5; ++i) game.manager.Update();
  EXPECT_FALSE(game.manager.BundleIsInDownLoad("extra2"));
  EXPECT_FALSE(hasAll("extra2"));
}

}  // namespace
