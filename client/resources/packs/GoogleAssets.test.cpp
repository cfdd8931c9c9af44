/*
 * Runs the loading of asset packs and the reading of their content against a fake store. Store
 * stands in for host::AssetPacks, notes what is asked of it, lookups aside, in one log string and
 * answers as its fields tell it, while the fixture sets up the pack list, folders and clock. The
 * first test compares that log through failed removals, sizes and deliveries; the second starts
 * repeatedly with packed content to see what is read and what is copied again.
 */
#include <fstream>

#include "facade/Game.h"
#include "host/assets/TextAsset.h"
#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/device/Preferences.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "platform/LogEventKey.h"
#include "resources/GameConfig.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/packs/GoogleAssetPackUtils.h"
#include "resources/testing/ResourcesTest.h"

using namespace Velkin::Resources;
using namespace Velkin::Resources::Standard;
using host::AssetPack, host::AssetPackError, host::AssetPackStatus;
using SlgGame::GameConfig;

namespace {

// Everything lies behind each other in one file.
struct Store : host::AssetPacks {
  std::string log, path;
  std::map<std::string, Place> files;
  AssetPackError removal = AssetPackError::None;
  // Answers for the coming Size calls, taken from the front. Once it is empty further calls
  // succeed, so two errors mean that the third try goes through.
  std::deque<AssetPackError> sizes;
  std::vector<std::shared_ptr<AssetPack>> deliveries;
  bool atOnce = true;

  void Size(const std::string& pack, Func<void, AssetPackError, int64_t> answer) override {
    log += "size " + pack + " ";
    AssetPackError error = sizes.empty() ? AssetPackError::None : sizes.front();
    if (!sizes.empty()) sizes.pop_front();
    answer(error, 5);
  }
  void Remove(const std::string& pack, Func<void, AssetPackError> answer) override {
    log += "remove " + pack + " ";
    answer(removal);
  }
  std::shared_ptr<AssetPack> Retrieve(const std::string& pack) override {
    log += "get " + pack + " ";
    deliveries.push_back(std::make_shared<AssetPack>());
    if (atOnce) deliveries.back()->status = AssetPackStatus::Available;
    return deliveries.back();
  }
  void ConfirmMobileData(Func<void, bool> answer) override {
    log += "mobile ";
    answer(true);
  }
  std::optional<Place> Find(const std::string& pack, const std::string& file) const override {
    auto found = files.find(pack + "/" + file);
    return found == files.end() ? std::nullopt : std::optional(found->second);
  }
  // Puts filler before the bytes, so that a reader who ignores the offset gets wrong content. In
  // an empty file a first entry of 5 bytes starts at 7 and the next at 19. Adding a name again
  // points it to the new bytes; the old ones stay in the file.
  void Add(const std::string& file, const std::string& bytes) {
    std::ofstream out(path, std::ios::binary | std::ios::app);
    out << "between";
    files[file] = {path, uint64_t(out.tellp()), bytes.size()};
    out << bytes;
  }
};

struct GoogleAssets : testing::Test {
  GoogleAssets() {
    host::Clock::DriveByHand();
    host::Folders::PersistentData(resources / "data");
    host::Preferences::Reload();
    store.path = resources / "store";
    host::AssetPacks::Use(&store);
    GameConfig::SlicesList = {
        {"installTime", "install-time", {"intro.txt"}}, {"second", "fast-follow", {}}, {"third", "on-demand", {}}};
    // With the saved value equal to the current one, Load asks for no removals; the first test
    // sets another value to get them.
    GameConfig::SavedPkgBaseVVer(GameConfig::PackageBaseVVer());
  }
  ~GoogleAssets() override {
    resources->ClearAll();
    // The store is a member of the fixture, so it has to be taken out of use before it is
    // destroyed.
    host::AssetPacks::Use(nullptr);
    GameConfig::SlicesList.clear();
    host::Scene::UnloadAll();
    host::Clock::DriveByItself();
  }
  void Load() {
    GoogleAssetPackUtils::Inst().BeginLoad([&] { store.log += "done"; });
    host::Loop::Run(25);
  }
  ResourcesTest resources{{}};
  Store store;
};

TEST_F(GoogleAssets, PacksComeOneAfterTheOtherWhateverGoesWrongFirst) {
  GameConfig::SavedPkgBaseVVer(-5);
  store.removal = AssetPackError::NetworkError;
  Load();
  EXPECT_EQ(store.log,
            "remove third remove second size installTime get installTime size second get second size third get third done");
  EXPECT_EQ(GameConfig::SavedPkgBaseVVer(), -5);  // the next start tries again to remove them

  GameConfig::SavedPkgBaseVVer(GameConfig::PackageBaseVVer());
  std::string steps;
  Action<Analytics::LogEventKey> trace([&](Analytics::LogEventKey key) { steps += std::to_string(int(key)) + " "; });
  std::swap(SlgGame::Facade::Game::TraceEventLog, trace);
  GameConfig::SlicesList.resize(1);
  store.log.clear();
  store.atOnce = false;
  // Two failures, then an empty queue: the size is asked for three times, and only then is the
  // pack fetched.
  store.sizes = {AssetPackError::NetworkError, AssetPackError::NetworkError};
  Load();
  EXPECT_EQ(store.log, "size installTime ");
  host::Loop::Run(30);  // after a second, and again after two
  EXPECT_EQ(store.log, "size installTime size installTime ");
  host::Loop::Run(70);
  EXPECT_EQ(store.log, "size installTime size installTime size installTime get installTime ");
  store.deliveries.back()->status = AssetPackStatus::Failed;
  host::Loop::Run(40);
  // Three deliveries from the first load, one after the sizes went through and one in place of the
  // failed one make five.
  ASSERT_EQ(store.deliveries.size(), 5u);  // a new delivery
  AssetPack& pack = *store.deliveries.back();
  store.log.clear();
  // Each wait for wifi has to bring its own question about mobile data, hence two of them in the
  // log. The bars part the events by round: 16 and 17 come at 0.8, and 18 once the pack is
  // available.
  for (float progress : {0.3f, 0.8f}) {
    pack.status = AssetPackStatus::WaitingForWifi;
    host::Loop::Run(3);
    pack.status = AssetPackStatus::Retrieving;
    pack.progress = progress;
    host::Loop::Run(2);
    steps += "| ";
  }
  pack.status = AssetPackStatus::Available;
  host::Loop::Run(2);
  EXPECT_EQ(steps, "12 12 12 13 14 15 | 16 17 | 18 ");
  EXPECT_EQ(store.log, "mobile mobile done");

  // Unlike a network error, this one is not tried again: even after a long run the log holds a
  // single size request, with no fetch and no end of loading.
  store.sizes = {AssetPackError::NotOwned};
  bool refused = false;
  GoogleAssetPackUtils::Inst().OnNoAccount += [&] { refused = true; };
  store.log.clear();
  Load();
  host::Loop::Run(100);
  EXPECT_TRUE(refused);
  EXPECT_EQ(store.log, "size installTime ");
  std::swap(SlgGame::Facade::Game::TraceEventLog, trace);
}

TEST_F(GoogleAssets, BundlesAreReadWhereTheyLieAndRawFilesCopiedOnceAVersion) {
  // Plays a start of the game with the given raw text. Bundles go to the second pack, which then
  // lists the name, and the other files to installTime, so both packs are needed to read
  // everything.
  auto start = [&](const std::string& intro) {
    resources->ClearAll();
    resources.Pack({{"town/note.txt", "hello"}, {"raw/intro.txt", intro}}, "packaged");
    host::Folders::PackagedAssets(resources / "packaged");
    for (auto& file : std::filesystem::directory_iterator(resources / "packaged")) {
      std::string name = file.path().filename();
      std::ifstream in(file.path(), std::ios::binary);
      std::string bytes{std::istreambuf_iterator<char>(in), {}};
      if (name.ends_with(".bundle")) {
        GameConfig::SlicesList[1].asset_pack_file_detail = {name};
        store.Add("second/" + name, bytes);
      } else {
        store.Add("installTime/" + name, bytes);
      }
    }
    Load();
    ResourceManagerExtensions::AddLocalGoogleAssetProvider(&*resources, "bundlemap.map.txt", 0).Result();
  };
  auto raw = [&] {
    std::ifstream in(resources->GetRawFilePath("intro.txt"));
    return std::string{std::istreambuf_iterator<char>(in), {}};
  };
  start("one");
  EXPECT_EQ(raw(), "one");
  EXPECT_EQ(resources->GetAssetSync<host::TextAsset>("note.txt")->Bytes(), "hello");
  // An update may bring another of that name.
  std::filesystem::create_directories(GameConfig::DOWNLOAD_PATH());
  const std::string update = GameConfig::DOWNLOAD_PATH() + "/intro.txt";
  host::WriteFile(update, "newer");
  // Marks the copy, so that a later read tells whether it was made again: the same packaged text
  // leaves the mark, a changed one replaces it.
  host::WriteFile(resources->GetRawFilePath("intro.txt"), "copied");
  start("one");
  EXPECT_EQ(raw(), "copied");
  start("two");
  EXPECT_EQ(raw(), "two");
  EXPECT_EQ(host::ReadFile(update), "newer");
  auto note = resources->GetAsset<host::TextAsset>("note.txt");
  ASSERT_TRUE(resources.Run([&] { return note.IsCompleted(); }));
  EXPECT_EQ(note.Result()->Bytes(), "hello");
  EXPECT_EQ(GoogleAssetPackUtils::Inst().GetBytesFromAAB("intro.txt").GetResult(), "two");
  EXPECT_EQ(GoogleAssetPackUtils::Inst().GetBytesFromAAB("castle").GetResult(), "");
}

}  // namespace
