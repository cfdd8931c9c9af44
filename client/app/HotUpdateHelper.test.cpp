/*
 * Builds a small bundle of code files, a list of the names to run and their signatures, and checks
 * when HotUpdateHelper::InitHotUpdate accepts it. A fresh Ed25519 key and tools/sign make the
 * signatures; runs() packs, registers and starts one combination. The expectations build on each
 * other: they share one data folder, and a release accepted earlier decides what is refused later.
 */
#include "app/HotUpdateHelper.h"

#include <dlfcn.h>
#include <link.h>

#include "host/assets/Pack.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/Text.h"
#include "resources/GameConfig.h"
#include "resources/bundles/BaseAssetProvider.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/testing/ResourcesTest.h"

using namespace Velkin::Resources;
using GameHotUpdate::HotUpdateHelper;

namespace {

// Whoever takes over the web servers, but not the key, has all that was ever signed.
TEST(HotUpdateHelper, RunsWhatTheNewestListNamesAndNothingElse) {
  ResourcesTest resources({});
  host::Folders::PersistentData(resources / "data");
  const std::string key = resources / "key", list = resources / "list";
  ASSERT_EQ(std::system(("openssl genpkey -algorithm ed25519 -out " + key).c_str()), 0);
  auto sign = [&](const std::string& name, const std::string& file, int release) {
    const std::string signature = resources / "signature";
    EXPECT_EQ(std::system(host::Format("tools/sign {0} {1} 1_0_0 {2} {3} >{4}", key, name, file, release, signature).c_str()), 0);
    return host::ReadFile(signature);
  };
  // A real shared library has to serve as the code, so the loader is asked for the path of libdl,
  // and its bytes go under all three names.
  link_map* library = nullptr;
  dlinfo(dlopen("libdl.so.2", RTLD_NOW), RTLD_DI_LINKMAP, &library);
  std::vector<host::PackFile> code;
  for (const char* name : {"Half.dll", "Dropped.dll", "Patch/Fix"}) {
    code.push_back({std::string(name) + ".bytes", host::ReadFile(library->l_name)});
    code.push_back({std::string(name) + ".bytes.sig", sign(name, library->l_name, 5)});
  }
  // The fourth line of a signature file is the public key in Base64; code[1] is the signature of
  // Half.dll.
  SlgGame::GameConfig::CODE_PUBLIC_KEY = host::Split(code[1].content, "\n")[3];

  auto listOf = [](const std::string& names) { return "MetadataForAOTAssemblies\r\nHotFixAssemblies\r\n" + names; };
  auto signList = [&](const std::string& names, int release) {
    host::WriteFile(list, listOf(names));
    return sign("hybridConfig.txt", list, release);
  };
  struct Served : Standard::BaseAssetProvider {
    using BaseAssetProvider::BaseAssetProvider, BaseAssetProvider::RegiestBundleMap;
  };
  auto runs = [&](const std::string& names, const std::string& signature) {
    auto files = code;
    files.push_back({"hybridConfig.txt", listOf(names)});
    files.push_back({"hybridConfig.txt.sig", signature});
    host::WriteFile(resources / "half.bundle", host::PackBundle(files));
    Standard::VlkBundleMapItem bundle{.Name = "half", .FinalName = "half.bundle"};
    for (auto& file : files) bundle.Assets.push_back(file.name);
    // The provider of the run before has to go first, or its half.bundle could still answer.
    resources->ClearAll();
    auto served = std::make_shared<Served>(resources / "", 0);
    served->RegiestBundleMap({bundle});
    resources->RegisterAssetProvider(served);
    return HotUpdateHelper::InitHotUpdate();
  };

  const std::string older = signList("Half.dll\r\nDropped.dll", 5), newest = signList("Half.dll", 6);
  EXPECT_TRUE(runs("Half.dll", newest));
  EXPECT_FALSE(runs("Half.dll\r\nDropped.dll", newest)) << "the library runs again";
  EXPECT_FALSE(runs("Half.dll\r\nPatch/Fix", newest)) << "the withdrawn patch runs again";
  EXPECT_FALSE(runs("Half.dll", ""));
  // This list and its signature belong together, but release 5 comes after release 6 was accepted
  // by the first run.
  EXPECT_FALSE(runs("Half.dll\r\nDropped.dll", older));
  EXPECT_FALSE(runs("Patch/Fix", signList("Patch/Fix", 7))) << "a patch is no library";
  // Release 8 is above what was signed before, so the names that failed with release 5 run now.
  EXPECT_TRUE(runs("Half.dll\r\nDropped.dll", signList("Half.dll\r\nDropped.dll", 8)));
}

}  // namespace
