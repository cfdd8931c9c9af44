#pragma once
// For tests of the launch: an application with its packaged content, the servers that have a newer one, and as many starts
// of the game as wanted, each with what the last one left on the device.
#include <zip.h>

#include "facade/Game.h"
#include "game/launch/AlertLogic.h"
#include "host/assets/TextAsset.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/device/Device.h"
#include "host/device/Preferences.h"
#include "host/phone/Phone.h"
#include "host/testing/TestServer.h"
#include "host/testing/Wait.h"
#include "net/http/HttpUtil.h"
#include "platform/LogEventKey.h"
#include "resources/GameConfig.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/testing/ResourcesTest.h"
#include "resources/update/AdditionalResourceLogic.h"
#include "resources/update/ResSyncLogic.h"
#include "tools/publish/Publish.h"

namespace SlgGame {

inline void Zip(const std::string& path, const Velkin::Resources::ResourcesTest::Files& files) {
  zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  for (auto& [name, content] : files)
    zip_file_add(archive, name.c_str(), zip_source_buffer(archive, content.data(), content.size(), 0), ZIP_FL_ENC_UTF_8);
  ASSERT_EQ(zip_close(archive), 0);
}

// One start, on the device that lies in `folder`: its packaged content in packed/, its data in data/.
class GameStart {
 public:
  GameStart(const std::string& folder, const std::string& server) : folder_(folder) {
    std::filesystem::create_directories(folder + "/data");
    host::Folders::PersistentData(folder + "/data");
    host::Folders::PackagedAssets(folder + "/packed");
    host::Preferences::Reload();
    host::Device::Current().applicationVersion = "1.0.0";
    GameConfig::ParseSlicesConfig("");
    GameConfig::ServerPatchInfoUrl = server + "/version/";
    GameConfig::RemoteCatalogUrl = server + "/content/";
    HttpUtil::Inst().LastIndex = -1;
    sync.emplace();
    additional.emplace();
    sync->SetLocalBundleInfo(folder + "/packed", "bundlemap.map.txt");
    Begin();
  }
  ~GameStart() { manager.ClearAll(); }

  // At the start, and at a restart within the process.
  void Begin() {
    manager.ClearAll();
    Velkin::Resources::Standard::ResourceManagerExtensions::AddLocalAssetProvider(&manager, folder_ + "/packed",
                                                                                  "bundlemap.map.txt", 0)
        .GetResult();
    sync->Begin();
  }
  // Brings the content up to date. False where the player is asked something first.
  bool Launch() {
    task = sync->CheckUpdate();
    return Run([&] { return task.IsCompleted() || AlertLogic::Inst().Shown(); }) && task.IsCompleted();
  }
  template <class Ready>
  bool Run(Ready ready) {
    return host::WaitFor(
        [&] {
          manager.Update();
          sync->Update();
          return ready();
        },
        60);
  }
  std::string Text(const std::string& asset) {
    auto* text = manager.GetAssetSync<host::TextAsset>(asset);
    return text ? std::string(text->Bytes()) : "none";
  }
  std::string File(const std::string& name) { return host::ReadFile(manager.GetRawFilePath(name)); }

  Velkin::Resources::Standard::StandardResourceManager& manager = Velkin::Resources::ResourcesTest::Manager();
  std::optional<ResSyncLogic> sync;
  std::optional<AdditionalResourceLogic> additional;
  STTask<> task;

 private:
  const std::string folder_;
};

}  // namespace SlgGame
