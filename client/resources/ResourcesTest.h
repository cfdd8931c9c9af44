#pragma once
// For tests of what is loaded by name: the engine's resource manager, with real bundles.
//
//   ResourcesTest resources({{"ui/Hud.prefab", "{}"}, {"ui/icon.png", png}, {"raw/intro.mp4", bytes}});    BUNDLE/ASSET
//   resources->GetAsset<GameObject>("Hud.prefab", ...);
//   resources.Run([&] { return hud; });
#include <fstream>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/VlkRoot.h"
#include "host/assets/Pack.h"
#include "host/base/Folders.h"
#include "host/testing/TempFolder.h"
#include "host/testing/Wait.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/manager/StandardResourceManager.h"

namespace Velkin::Resources {

class ResourcesTest {
 public:
  using Files = std::vector<std::pair<std::string, std::string>>;

  explicit ResourcesTest(const Files& files) {
    Pack(files, "packed");
    host::Folders::PackagedAssets(folder_ / "packed");
    BeginAnew();
  }
  // As after a restart of the game.
  void BeginAnew() {
    manager_.ClearAll();
    manager_.OnInitialize();
    Standard::ResourceManagerExtensions::AddLocalAssetProvider(&manager_, folder_ / "packed", "bundlemap.map.txt", 0).Result();
  }
  ~ResourcesTest() { manager_.ClearAll(); }

  // Makes bundles of the files, with their map, in another folder of this test.
  void Pack(const Files& files, const std::string& to) const { host::PackFolder(Write(files), folder_ / to); }
  // Gives the folder.
  std::string Write(const Files& files) const {
    std::string from = folder_ / "source";
    std::filesystem::remove_all(from);
    for (auto& [name, content] : files) {
      std::filesystem::path path = from + "/" + name;
      std::filesystem::create_directories(path.parent_path());
      std::ofstream(path, std::ios::binary) << content;
    }
    return from;
  }
  // Content that doesn't look the same anywhere.
  static std::string Noise(size_t size, int seed) {
    std::string bytes;
    std::minstd_rand next(unsigned(seed + 1));
    while (bytes.size() < size) bytes += char(next() >> 8);
    return bytes;
  }

  // Frame after frame until it is `ready`, a few seconds at most.
  template <class Ready>
  bool Run(Ready ready) {
    return host::WaitFor([&] {
      manager_.Update();
      return ready();
    });
  }

  Standard::StandardResourceManager* operator->() { return &manager_; }
  Standard::StandardResourceManager& operator*() { return manager_; }
  std::string operator/(const std::string& file) const { return folder_ / file; }

  static Standard::StandardResourceManager& Manager() {
    auto* manager = Vlk::Root()->GetComponent<Standard::StandardResourceManager>();
    return *(manager ? manager : Vlk::Root()->AddComponent<Standard::StandardResourceManager>());
  }

 private:
  host::TempFolder folder_;
  Standard::StandardResourceManager& manager_ = Manager();
};

}  // namespace Velkin::Resources
