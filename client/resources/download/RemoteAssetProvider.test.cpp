/*
 * Runs the resource manager and its remote provider against a local test server. The fixture packs
 * an older set of files as the packaged content and a newer one for the server to serve. Handler
 * stands in for the player: it writes a word into `log` for what it is told, so that a test can
 * compare the whole course of an update as one string. Tests make the server fail with `Once`,
 * wait with `resources.Run` until a condition holds, and then look at the files, the assets or the
 * requests that the server got.
 */
#include "resources/download/RemoteAssetProvider.h"

#include <random>

#include "engine/core/facade/Common.h"
#include "host/assets/TextAsset.h"
#include "host/testing/TestServer.h"
#include "host/web/WebRequest.h"
#include "resources/ProgressInfo.h"
#include "resources/download/DownLoaderInfoConfig.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/testing/ResourcesTest.h"

using namespace Velkin::Resources;
using namespace Velkin::Resources::Standard;
using host::TestServer, host::TextAsset;

namespace {

// A file that isn't there reads as an empty string, so a comparison with its expected bytes fails.
std::string Read(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

constexpr auto Noise = ResourcesTest::Noise;

// With `asks` false it begins the whole download as soon as it is asked. With `asks` true it only
// keeps `begin` and `stop`, and the test decides when to call them.
struct Handler : IRemoteSynchronizationHandler {
  std::string log, map;
  Begin begin;
  Func<void> stop, retry;
  bool asks = false;
  int errors = 0;

  void ReportDownloadSize(int64_t, int64_t total) override { log += total ? "size " : "nothing "; }
  void ShowUpdateConfirmation(int64_t, Begin doBegin, Pause, Func<void> doStop) override {
    log += "ask ";
    begin = doBegin;
    stop = doStop;
    if (!asks) begin(nullptr, false);
  }
  void UpdateDownloadProgress(int64_t) override {}
  void OnGotRemoteBundleMapInfo(const std::string& content) override { map = content; }
  void OnNetworkError(NetErrorType type, const std::string& names, const std::string&, Func<void> retryCb) override {
    // Only DownBundleInfo adds the names, as in `error5:file2 `; other types give just the number,
    // as in `error3 `.
    log += "error" + std::to_string(int(type)) + (type == NetErrorType::DownBundleInfo ? ":" + names + " " : " ");
    // Keeping the callback keeps the question open. The next error overwrites it, which gives up a
    // bundle whose callback was held only here.
    retry = retryCb;
    ++errors;
  }
  void OnBeginDownload() override { log += "begin "; }
  void OnDownloadCompleted() override { log += "done"; }
};

struct RemoteTest : testing::Test {
  RemoteTest() {
    // The sizes are 3000, 23000, 43000, 63000 and 83000 bytes. The files follow the three entries
    // that `news` starts with, so file0 is news[3] and file4 is news[7].
    for (int i = 0; i < 5; ++i) news.emplace_back("raw/file" + std::to_string(i), Noise(3000 + size_t(i) * 20'000, i));
    resources.Pack(news, "server");
    server.ServeFolder("/content", resources / "server");
  }
  // The body runs before the members are destroyed, so the manager lets go of its content while
  // the server still exists.
  ~RemoteTest() override { resources->ClearAll(); }

  RemoteAssetProviderConfig Config() {
    RemoteAssetProviderConfig config;
    config.Priority = 3;
    config.LocalPath = resources / "packed";
    config.LocalBundlemapFileName = "bundlemap.map.txt";
    config.DownloadPath = resources / "download";
    // Both addresses lead to the same pages, so an answer set up with `Once` meets whichever
    // request comes first.
    config.RemoteURL = config.RemoteBackURL = server.Url("/content");
    config.RemoteBundlemapName = "bundlemap.map.txt";
    return config;
  }
  std::shared_ptr<RemoteAssetProvider> Start(Handler& handler, RemoteAssetProviderConfig config) {
    auto provider = ResourceManagerExtensions::AddRemoteAssetProvider(&*resources, std::move(config)).Result();
    ResourceManagerExtensions::SynchronizeRemoteAssets(provider, &handler, false);
    return std::static_pointer_cast<RemoteAssetProvider>(provider);
  }
  // Nothing has come with the program, and the update waits for the player's answer.
  std::shared_ptr<RemoteAssetProvider> StartAsking(Handler& handler) {
    auto config = Config();
    config.NoLocal = handler.asks = true;
    auto provider = Start(handler, config);
    EXPECT_TRUE(resources.Run([&] { return !handler.log.empty(); }));
    return provider;
  }
  bool Done(Handler& handler) {
    // An error ends the wait as well, so that a failed update is seen at once and not only when
    // the wait runs out.
    return resources.Run([&] { return handler.log.ends_with("done") || handler.errors > 0; }) && handler.errors == 0;
  }

  // The packaged town knows a house; the server has a newer one, and files that come with nothing.
  ResourcesTest resources{{{"town/house.txt", "old"}, {"base/stone.txt", "stone"}}};
  // The town differs from the packaged one, the base is the same, and the tower is new.
  ResourcesTest::Files news{{"town/house.txt", "new"}, {"base/stone.txt", "stone"}, {"more/tower.txt", "tower"}};
  TestServer server;
};

TEST_F(RemoteTest, WhatChangedIsDownloadedOnceAndGoesBeforeThePackagedContent) {
  Handler handler;
  auto asset = [&](const std::string& name) { return resources->GetAssetSync<TextAsset>(name)->Bytes(); };
  EXPECT_EQ(asset("house.txt"), "old");
  // The old town must be closed before the update, or the later request could get the asset that
  // is still loaded.
  resources->ReleaseAsset("house.txt");
  resources->ForceGC();
  handler.asks = true;
  // The same question must turn true later, so this early answer may not be kept for good.
  VlkGame::Facade::Common::External::AssetExist("tower.txt");  // before anybody knows of it
  Start(handler, Config());
  ASSERT_TRUE(resources.Run([&] { return !handler.log.empty(); }));
  EXPECT_EQ(handler.log, "size ask ");

  // Stone is the same in the package and on the server, so only the tower has bytes to wait for.
  ProgressInfo progress({"tower.txt", "stone.txt"});
  resources->UpdateAssetDownloadProgress(progress);
  EXPECT_EQ(progress.Progress(), 0);
  EXPECT_GT(progress.TotalBytesAll, 0);
  EXPECT_FALSE(VlkGame::Facade::Common::External::AssetExist("tower.txt"));
  EXPECT_FALSE(resources->GetAssetSync("tower.txt"));

  std::vector<std::string> tower{"more"};
  handler.begin(&tower, true);
  EXPECT_TRUE(resources->BundleIsInDownLoad("more"));
  // The town has changed but wasn't asked for, and the base needs no download at all.
  EXPECT_FALSE(resources->BundleIsInDownLoad("town") || resources->BundleIsInDownLoad("base"));
  ASSERT_TRUE(resources.Run([&] { return VlkGame::Facade::Common::External::AssetExist("tower.txt"); }));
  resources->UpdateAssetDownloadProgress(progress);
  EXPECT_EQ(progress.ProgressStr(), "100.00%");
  // There is no `done` yet, because the town and the raw files are still missing.
  EXPECT_EQ(handler.log, "size ask begin ");

  handler.begin(nullptr, false);
  ASSERT_TRUE(Done(handler));
  // House comes from the server, tower is new there, and stone still comes out of the package.
  EXPECT_EQ(asset("house.txt") + asset("tower.txt") + asset("stone.txt"), "newtowerstone");
  EXPECT_EQ(Read(resources->GetRawFilePath("file4")), news[7].second);
  EXPECT_EQ(handler.map, Read(resources / "server/bundlemap.map.txt"));

  // The next start finds everything, even without the server.
  size_t asked = server.Requests().size();
  auto config = Config();
  // With the map's text at hand and all files in place, the second start has nothing to ask the
  // server for; the count of requests proves it.
  config.LastRemoteBundleMap = handler.map;
  resources->ClearAll();
  Handler again;
  Start(again, config);
  ASSERT_TRUE(Done(again));
  EXPECT_EQ(again.log, "nothing done");
  EXPECT_EQ(server.Requests().size(), asked);
}

// Both have a town and a base.
TEST_F(RemoteTest, OptionalContentStandsBesideTheGamesOwn) {
  // Garden has seed.txt as a child, so the optional town needs the optional base, not the base of
  // the game.
  resources.Pack({{"town/Garden.prefab", R"({"children": [{"name": "seed.txt"}]})"}, {"base/seed.txt", "seed"}}, "server");
  Handler handler;
  auto config = Config();
  config.ProviderType = EProviderType::Additional;
  config.NoLocal = handler.asks = true;
  Start(handler, config);
  ASSERT_TRUE(resources.Run([&] { return !handler.log.empty(); }));
  EXPECT_TRUE(resources->GetAssetSync("house.txt"));
  EXPECT_TRUE(resources->LoadAssetBundleSync("town")) << "the open one";
  const std::vector<std::string> town{"town"};
  handler.begin(&town, true);
  ASSERT_TRUE(resources.Run([] { return VlkGame::Facade::Common::External::AssetExist("seed.txt"); }));
  auto garden = resources->GetAsset("Garden.prefab");
  ASSERT_TRUE(resources.Run([&] { return garden.IsCompleted(); }));
  EXPECT_TRUE(garden.Result() && resources->GetAssetSync("stone.txt"));
  // Two towns and two bases are open at once. Were they told apart by name only, there would be
  // two bundles.
  EXPECT_EQ(resources->CachedBundleCount(), 4);
  for (auto name : {"house.txt", "stone.txt", "Garden.prefab"}) resources->ReleaseAsset(name);
  resources->ForceGC();
  EXPECT_EQ(resources->CachedBundleCount(), 0);
}

// However an update was interrupted, the next start ends with what the map says.
TEST_F(RemoteTest, AnUpdateThatWasStoppedAnywhereIsCompletedByTheNext) {
  // Each round runs an update that breaks off, does some harm to what it left, and then expects a
  // normal update to repair everything. The 24 steps run once without and once with the resuming
  // of half-done files.
  std::string folder = resources / "download";
  auto change = [&](const std::string& file, auto edit) {
    std::string bytes = Read(folder + "/" + file);
    edit(bytes);
    std::ofstream(folder + "/" + file, std::ios::binary) << bytes;
  };
  // The changed byte leaves the length as it was, so only the MD5 gives it away; half a file, a
  // longer one and a missing one show by length. The last two spoil the known map text instead of
  // a file.
  const std::function<void(RemoteAssetProviderConfig&)> harms[] = {
      [&](auto&) { change("file1", [](std::string& bytes) { bytes[5000] ^= 1; }); },
      [&](auto&) { change("file2", [](std::string& bytes) { bytes.resize(bytes.size() / 2); }); },
      [&](auto&) { change("file3", [](std::string& bytes) { bytes += "more"; }); },
      [&](auto&) { std::filesystem::remove(folder + "/file0"); },
      [&](auto& config) { config.LastRemoteBundleMap = "torn"; },
      [&](auto& config) { config.LastRemoteBundleMap = "../../evil:../../evil:3::1:0"; },
  };
  for (bool resume : {false, true}) {
    for (int step = 0; step < 24; ++step) {
      SCOPED_TRACE(step);
      // The folder is emptied at steps 0, 8 and 16; the steps between them go on with what the
      // earlier ones left.
      if (step % 8 == 0) std::filesystem::remove_all(folder);
      auto config = Config();
      config.FileTransferResume = resume;
      {
        // Connections break after more and more bytes, then the process ends.
        auto broken = config;
        broken.RemoteURL = server.Url("/broken");
        server.Serve("/broken/bundlemap.map.txt", Read(resources / "server/bundlemap.map.txt"));
        for (int file = 0; file < 5; ++file)
          server.Serve("/broken/file" + std::to_string(file),
                       {.body = news[size_t(file) + 3].second, .cutAfter = size_t(step * 3500 + file)});
        Handler handler;
        Start(handler, broken);
        int frames = 0;
        // The number of frames grows with the step too, so the end falls at different points of
        // the update.
        resources.Run([&] { return ++frames > step * 4 || handler.log.ends_with("done"); });
        resources->ClearAll();
      }
      // The harms edit files that must exist; file3 serves as the sign that the update got that
      // far. The six harms take turns by the step.
      if (std::filesystem::exists(folder + "/file3")) harms[size_t(step) % std::size(harms)](config);
      Handler handler;
      Start(handler, config);
      ASSERT_TRUE(Done(handler)) << handler.log;
      // Cutting off the four characters of `raw/` leaves the name that the file has in the
      // download folder.
      for (size_t file = 3; file < news.size(); ++file)
        EXPECT_TRUE(Read(folder + "/" + news[file].first.substr(4)) == news[file].second);
      resources->ClearAll();
    }
  }
}

TEST_F(RemoteTest, FailuresAreToldWhenAllFilesHaveEndedAndCanBeTriedAgain) {
  // As many bad answers as there are attempts, so file1 and file2 use up all of theirs and are
  // told as failed.
  for (int i = 0; i < DownLoaderInfoConfig::ReTryMaxCount; ++i) {
    server.Once("/content/file1", {.status = 404});
    // The right file2 has 43000 bytes as well but was made with seed 2, so only its MD5 shows that
    // this one is wrong.
    server.Once("/content/file2", {.body = Noise(43'000, 9)});  // as long as the right one
  }
  // Only one answer is this slow. The attempt is given up, the next one gets the right file, and
  // file3 never shows up among the errors.
  server.Once("/content/file3", {.body = std::string(1'000'000, 'x'), .speed = 1000});  // would never end
  // Enough refusals for the main and the back address, by name and by what GetRealIp gives, so
  // that the first error is about the map.
  for (int i = 0; i < 4; ++i) server.Once("/content/bundlemap.map.txt", {.status = 503});
  Handler handler;
  auto config = Config();
  std::string asked;
  config.GetRealIp = [&](const std::string& url) {
    asked += "ip ";
    return url;
  };
  auto provider = Start(handler, config);
  ASSERT_TRUE(resources.Run([&] { return handler.errors == 1; }));
  EXPECT_EQ(asked, "ip ip ");
  handler.retry();
  ASSERT_TRUE(resources.Run([&] { return handler.errors == 2; }));
  // The two files may end in either order, but both must be named in one message.
  EXPECT_TRUE(handler.log == "error3 size ask begin error5:file1, file2 " ||
              handler.log == "error3 size ask begin error5:file2, file1 ")
      << handler.log;
  // file4 is complete by the time the failure is told: two bad files don't stop the others.
  EXPECT_EQ(Read(resources / "download/file4"), news[7].second);
  // The bytes with the wrong MD5 may not stay, or the next attempt would go on from them.
  EXPECT_FALSE(std::filesystem::exists(resources / "download/file2"));
  handler.retry();
  ASSERT_TRUE(resources.Run([&] { return handler.log.ends_with("done"); }));
  // The first and the last `begin` are the same one: trying again doesn't announce the download a
  // second time.
  EXPECT_EQ(handler.log.find("begin"), handler.log.rfind("begin"));
  EXPECT_EQ(Read(resources / "download/file2"), news[5].second);
}

// The certificate is checked against the name in RemoteURL, although the connection goes to the
// address that GetRealIp gives.
TEST_F(RemoteTest, AServerFoundByNumberHasToProveItsName) {
  TestServer secure("localhost");
  secure.ServeFolder("/content", resources / "server");
  host::WebRequest::CertificateAuthority(secure.CertificateFile());
  auto config = Config();
  config.RemoteURL = "https://localhost:" + std::to_string(secure.Port()) + "/content";
  config.RemoteBackURL = "";
  config.GetRealIp = [&](const std::string&) { return secure.Url("/content"); };
  // True for the first call only: the request by name fails, and the one by number has to bring
  // the map.
  config.CheckServerMapError = [first = true]() mutable { return std::exchange(first, false); };
  Handler handler;
  Start(handler, config);
  EXPECT_TRUE(resources.Run([&] { return handler.errors || handler.log.ends_with("done"); }));
  EXPECT_EQ(handler.log, "size ask begin done");
  // The authority is set for the class and not for one request, so it would stay in force for the
  // tests that follow.
  host::WebRequest::CertificateAuthority("");
}

TEST_F(RemoteTest, AMapThatNamesOtherPlacesIsRefusedAsAWhole) {
  // It lies beside the download folder, just where `../precious` leads, and its four bytes match
  // the size in that entry.
  std::ofstream(resources / "precious") << "mine";
  // The entries leave the folder, give an absolute path, have a negative size, name one bundle
  // twice, give one file two sizes, or are no map entry at all.
  for (auto entry : {"a:../precious:4::1:0", "a:/etc/passwd:4::1:0", "a:x:-4::1:0", "a:x:4::1:0\na:y:4::1:0",
                     "a:x:4::1:0\nb:x:5::1:0", "", "<html>"}) {
    // The good line in front must not save the map: one bad entry refuses it all, before any
    // download begins.
    server.Once("/content/bundlemap.map.txt", {.body = std::string("good:file0:3000::1:0\n") + entry});
    Handler handler;
    Start(handler, Config());
    ASSERT_TRUE(resources.Run([&] { return handler.errors || !handler.log.empty(); })) << entry;
    // The map did arrive, so the error is 1 and not 3. Where `entry` adds nothing, the good line
    // alone makes a map that is accepted.
    EXPECT_EQ(handler.log, *entry ? "error1 " : "size ask begin ") << entry;
    resources->ClearAll();
  }
  EXPECT_EQ(Read(resources / "precious"), "mine");
}

// Tower, house and stone are asked for in this order. After two updates their bundles `base` and
// `town` are on the way, while `more`, the first wish, still waits.
TEST_F(RemoteTest, WantedBundlesComeTwoAtATimeTheLastWishFirst) {
  Handler handler;
  auto provider = StartAsking(handler);
  resources->CustomMaxLoadCount(1);
  std::vector<STTask<Ref<TextAsset>>> texts;
  for (auto name : {"tower.txt", "house.txt", "stone.txt"})
    texts.push_back(resources->GetAsset<TextAsset>(name, LoadPriority::MostPrior));
  resources->Update();
  resources->Update();
  EXPECT_FALSE(provider->IsAssetbundleInDowning("more"));
  EXPECT_TRUE(provider->IsAssetbundleInDowning("town") && provider->IsAssetbundleInDowning("base"));
  ASSERT_TRUE(resources.Run([&] { return std::ranges::all_of(texts, [](auto& text) { return text.IsCompleted(); }); }));
  resources->CustomMaxLoadCount(0);

  // They aren't missing any more, whatever becomes of the server's.
  handler.begin(nullptr, false);
  ASSERT_TRUE(Done(handler));
  for (auto name : {"more", "town", "base"}) {
    std::string file = resources->GetBundleFinalName(name, EProviderType::Remote);
    // One request for each file: the full download that began later left out what the wishes had
    // brought. The name must hold a slash, since substr would throw without one.
    EXPECT_EQ(server.Requests("/content" + file.substr(file.rfind('/'))).size(), 1u) << name;
  }
}

TEST_F(RemoteTest, ABundleThatIsWantedIsDownloadedFirst) {
  Handler handler;
  auto provider = StartAsking(handler);
  auto tower = resources->GetAsset<TextAsset>("tower.txt");
  // The player hasn't agreed to the update yet; a bundle that the game wants doesn't wait for
  // that.
  ASSERT_TRUE(resources.Run([&] { return tower.IsCompleted(); }));
  EXPECT_EQ(tower.Result()->Bytes(), "tower");

  // The player decides what becomes of one that can't be had; when nobody asks him, it fails.
  std::string file = resources->GetBundleFinalName("town", EProviderType::Remote);
  std::string page = "/content" + file.substr(file.rfind('/'));
  // Enough failures for two full rounds of attempts: the first wish and its retry both end in an
  // error, and a later wish succeeds.
  for (int i = 0; i < 2 * DownLoaderInfoConfig::ReTryMaxCount; ++i) server.Once(page, {.status = 500});
  auto house = resources->GetAsset<TextAsset>("house.txt");
  ASSERT_TRUE(resources.Run([&] { return handler.errors == 1; }));
  // While the question is open the load is neither done nor failed.
  EXPECT_FALSE(house.IsCompleted());
  handler.retry();
  handler.begin(nullptr, false);
  provider->Pause(true);
  ASSERT_TRUE(resources.Run([&] { return handler.errors == 2; }));
  // This drops the last copy of the callback, which counts as giving up, so the load ends without
  // an asset.
  handler.retry = nullptr;
  ASSERT_TRUE(resources.Run([&] { return house.IsCompleted(); }));
  EXPECT_FALSE(house.Result());
  house = resources->GetAsset<TextAsset>("house.txt");
  ASSERT_TRUE(resources.Run([&] { return house.IsCompleted(); }));
  EXPECT_EQ(house.Result()->Bytes(), "new");
  // Giving up ends only the hold that came with the question. The pause set above is still in
  // force, so file1 was never asked for.
  EXPECT_TRUE(server.Requests("/content/file1").empty());  // the rest still waits
}

TEST_F(RemoteTest, TheRestGoesOnOnceAllThatCannotBeHadIsGivenUp) {
  // Handler keeps one callback, and the second error would drop the first and so give up its
  // bundle. Here both questions have to stay open together.
  struct Collecting : Handler {
    std::vector<Func<void>> retries;
    void OnNetworkError(NetErrorType, const std::string&, const std::string&, Func<void> retryCb) override {
      retries.push_back(retryCb);
    }
  } handler;
  auto provider = StartAsking(handler);
  for (auto [bundle, asset] : {std::pair{"town", "house.txt"}, {"base", "stone.txt"}}) {
    std::string file = resources->GetBundleFinalName(bundle, EProviderType::Remote);
    for (int i = 0; i < DownLoaderInfoConfig::ReTryMaxCount; ++i)
      server.Once("/content" + file.substr(file.rfind('/')), {.status = 500});
    resources->GetAsset(asset);
  }
  ASSERT_TRUE(resources.Run([&] { return handler.retries.size() == 2; }));
  // The count of open questions falls from 2 to 1 to 0, and only the last step lets other
  // downloads go on.
  for (auto& retry : handler.retries) retry = nullptr;
  std::vector<std::string> rest{"file1"};
  handler.begin(&rest, true);
  provider->TryLeaveScene();  // it isn't urgent any more
  // file1 has lost its priority, so it can come only if the hold is really over.
  EXPECT_TRUE(resources.Run([&] { return !resources->BundleIsInDownLoad("file1"); }));
}

TEST_F(RemoteTest, BegunAnewWhileFilesComeItEndsWithTheNewestOnes) {
  Handler handler;
  auto provider = Start(handler, Config());
  ASSERT_TRUE(resources.Run([&] { return handler.log.ends_with("begin "); }));
  resources->Update();
  // The sizes stay the same and only the seeds change, file0 from 0 to 53. Files of the first
  // round have the right length for the new map, and only the MD5 tells them apart.
  for (size_t i = 3; i < news.size(); ++i) news[i].second = Noise(news[i].second.size(), int(i) + 50);
  resources.Pack(news, "newer");
  server.ServeFolder("/content", resources / "newer");
  // The first round is still running. Its remaining results must not end the second one early or
  // leave old bytes behind.
  provider->SynchronizeResource(&handler, true);
  ASSERT_TRUE(Done(handler)) << handler.log;
  for (size_t i = 3; i < news.size(); ++i)
    EXPECT_TRUE(Read(resources / ("download/" + news[i].first.substr(4))) == news[i].second) << news[i].first;
}

TEST_F(RemoteTest, ItDoesNotMatterForWhomAFileComes) {
  Handler handler;
  auto provider = StartAsking(handler);
  auto ends = [&](const std::string& name) { return resources.Run([&] { return !resources->BundleIsInDownLoad(name); }); };
  auto fail = [&](const std::string& page) {
    // Uses up all attempts of one download, so that the next one for the same page succeeds.
    for (int i = 0; i < DownLoaderInfoConfig::ReTryMaxCount; ++i) server.Once(page, {.status = 500});
  };

  // One that failed for somebody comes with others. When he tries again, it is there.
  std::string file = resources->GetBundleFinalName("more", EProviderType::Remote), page = "/content" + file.substr(file.rfind('/'));
  fail(page);
  auto tower = resources->GetAsset<TextAsset>("tower.txt");
  ASSERT_TRUE(resources.Run([&] { return handler.errors == 1; }));
  std::vector<std::string> some{"more"};
  handler.begin(&some, false);
  ASSERT_TRUE(ends("more"));
  size_t asked = server.Requests(page).size();
  handler.retry();
  ASSERT_TRUE(resources.Run([&] { return tower.IsCompleted(); }));
  EXPECT_TRUE(tower.Result());
  // The retry found the file that the update had brought, so the server got no further request for
  // it.
  EXPECT_EQ(server.Requests(page).size(), asked);

  // What failed first and came later isn't told as missing.
  fail("/content/file1");
  fail("/content/file2");
  // The town is in neither list, so it is still missing after these downloads and keeps the update
  // from being done.
  std::vector<std::string> first{"file1"}, rest{"file0", "file2", "file3", "file4", "base"};
  provider->Pause(true);
  handler.begin(&first, true);
  handler.begin(&rest, false);
  provider->Pause(true);
  // This first download of file1 uses up its bad answers and fails; the second one below brings
  // the file.
  ASSERT_TRUE(ends("file1"));
  handler.begin(&first, true);
  ASSERT_TRUE(ends("file1"));
  provider->Pause(false);
  ASSERT_TRUE(resources.Run([&] { return handler.errors == 2; }));
  // Only file2 is named: file1 had failed too, but it came before the round ended.
  EXPECT_TRUE(handler.log.ends_with("error5:file2 ")) << handler.log;
  handler.retry();
  ASSERT_TRUE(ends("file2"));

  // The last one comes for somebody who wants it, and nothing is missing any more.
  resources->GetAsset("house.txt");
  // The town was the last missing file. FetchBundle takes it off the list and ends the round, so
  // `done` comes without another call of `begin`.
  EXPECT_TRUE(resources.Run([&] { return handler.log.ends_with("done"); })) << handler.log;
}

}  // namespace
