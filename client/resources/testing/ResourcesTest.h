#pragma once
// For tests of what is loaded by name: the engine's resource manager, with real bundles.
//
//   ResourcesTest resources({{"ui/Hud.prefab", "{}"}, {"ui/icon.png", png}, {"raw/intro.mp4", bytes}});    BUNDLE/ASSET
//   resources->GetAsset<GameObject>("Hud.prefab", ...);
//   resources.Run([&] { return hud; });
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "host/testing/TempFolder.h"

namespace Velkin::Resources {

namespace Standard {
class StandardResourceManager;
}

class ResourcesTest {
 public:
  using Files = std::vector<std::pair<std::string, std::string>>;

  explicit ResourcesTest(const Files& files);
  ~ResourcesTest();
  // As after a restart of the game.
  void BeginAnew();

  // Makes bundles of the files, with their map, in another folder of this test.
  void Pack(const Files& files, const std::string& to) const;
  // Gives the folder.
  std::string Write(const Files& files) const;
  // Content that doesn't look the same anywhere.
  static std::string Noise(size_t size, int seed);

  // Frame after frame until it is `ready`; false after a minute.
  bool Run(const std::function<bool()>& ready);

  Standard::StandardResourceManager* operator->() { return &manager_; }
  Standard::StandardResourceManager& operator*() { return manager_; }
  std::string operator/(const std::string& file) const { return folder_ / file; }

  static Standard::StandardResourceManager& Manager();

 private:
  host::TempFolder folder_;
  Standard::StandardResourceManager& manager_ = Manager();
};

}  // namespace Velkin::Resources
