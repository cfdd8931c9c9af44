/*
 * Gives tests a resource manager that reads from a folder packed on the spot. The files come as
 * names and contents, are written to a source folder and packed from there, and the manager is
 * then cleared, initialized and pointed at the result. Loads move on while Run updates the
 * manager, and the destructor waits for what is still under way.
 */
#include "resources/testing/ResourcesTest.h"

#include <fstream>
#include <random>

#include "engine/core/VlkRoot.h"
#include "host/assets/LoadRequest.h"
#include "host/assets/Pack.h"
#include "host/base/Folders.h"
#include "host/testing/Wait.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/manager/StandardResourceManager.h"

namespace Velkin::Resources {
namespace {

// Has no work of its own; it serves to be waited for.
struct LastLoad : host::LoadRequest {
  using LoadRequest::Begin;
  void Prepare() override {}
  void Build() override {}
};

}  // namespace

ResourcesTest::ResourcesTest(const Files& files) {
  Pack(files, "packed");
  host::Folders::PackagedAssets(folder_ / "packed");
  BeginAnew();
}

ResourcesTest::~ResourcesTest() {
  manager_.ClearAll();
  // What is still under way would miss its folder, and complain in the next test.
  const auto last = std::make_shared<LastLoad>();
  last->Begin(INT_MIN);
  // Waiting in the destructor's body comes before the members, and so `folder_`, are destroyed.
  host::WaitFor([&] { return last->IsDone(); });
}

void ResourcesTest::BeginAnew() {
  manager_.ClearAll();
  manager_.OnInitialize();
  Standard::ResourceManagerExtensions::AddLocalAssetProvider(&manager_, folder_ / "packed", "bundlemap.map.txt", 0).Result();
}

void ResourcesTest::Pack(const Files& files, const std::string& to) const { host::PackFolder(Write(files), folder_ / to); }

std::string ResourcesTest::Write(const Files& files) const {
  std::string from = folder_ / "source";
  // Files of an earlier call would otherwise be packed again with the new ones.
  std::filesystem::remove_all(from);
  for (auto& [name, content] : files) {
    std::filesystem::path path = from + "/" + name;
    // A name may contain folders: "town/note.txt" needs "town" first, as the stream does not
    // create it.
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << content;
  }
  return from;
}

std::string ResourcesTest::Noise(size_t size, int seed) {
  std::string bytes;
  // The generator treats seed 0 like 1, so without the added one these two would give the same
  // bytes. Equal seeds give equal noise.
  std::minstd_rand next(unsigned(seed + 1));
  while (bytes.size() < size) bytes += char(next() >> 8);
  return bytes;
}

bool ResourcesTest::Run(const std::function<bool()>& ready) {
  return host::WaitFor([&] {
    // Updated before the condition is asked, so `ready` sees what this round brought.
    manager_.Update();
    return ready();
  });
}

Standard::StandardResourceManager& ResourcesTest::Manager() {
  auto* manager = Vlk::Root()->GetComponent<Standard::StandardResourceManager>();
  // Added to the root on first use; later calls find the same component.
  return *(manager ? manager : Vlk::Root()->AddComponent<Standard::StandardResourceManager>());
}

}  // namespace Velkin::Resources
