/*
 * Signs a real shared library with freshly made Ed25519 keys and checks which signatures
 * LoadSignedCode accepts, and in what words it refuses the others. It runs openssl and tools/sign
 * through the shell, so the first must be installed and the second reachable from the working
 * directory. The cases share one memory of used releases and so depend on their order.
 */
#include "app/SignedCode.h"

#include <dlfcn.h>
#include <link.h>

#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/Strings.h"
#include "host/base/Text.h"
#include "host/code/CodeModule.h"
#include "host/testing/TempFolder.h"
#include "resources/GameConfig.h"

using SlgGame::GameConfig;

namespace {

// The loader's link map tells the path at which it found the library, which gives the test real
// loadable code without building any.
std::string SomeLibrary() {
  link_map* about = nullptr;
  dlinfo(dlopen("libdl.so.2", RTLD_NOW), RTLD_DI_LINKMAP, &about);
  return about->l_name;
}

TEST(SignedCode, RunsAsItsMakerSignedItAndNeverOlderThanBefore) {
  host::TempFolder folder;
  host::Folders::PersistentData(folder / "data");
  const std::string key = folder / "key", other = folder / "other", library = SomeLibrary(), code = host::ReadFile(library);
  for (const std::string& file : {key, other})
    ASSERT_EQ(std::system(("openssl genpkey -algorithm ed25519 -out " + file).c_str()), 0);
  auto sign = [&](const std::string& with, const std::string& nameAndVersion, int release) {
    const std::string command =
        host::Format("tools/sign {0} {1} {2} {3} >{4}", with, nameAndVersion, library, release, folder / "sig");
    EXPECT_EQ(std::system(command.c_str()), 0);
    return host::ReadFile(folder / "sig");
  };
  const std::string five = sign(key, "half.so 1_0_0", 5);
  // The fourth line of a signature is the public key, so index 3 makes the key just generated the
  // one that the game accepts.
  GameConfig::CODE_PUBLIC_KEY = host::Split(five, "\n")[3];

  struct Case {
    std::string signature, outcome, packaged, code;
  };
  // The order matters. Release 5 runs and is remembered, so 4 fails; the two altered pieces leave
  // that memory alone, since 5 runs again. Once 6 has run, 5 fails. Release 7 is newer than 6 and
  // fails only against the packaged 8.
  const Case cases[] = {
      {five, "runs"},
      {sign(key, "half.so 1_0_0", 4), "half.so is release 4, but this device has had release 5"},
      {host::ReplaceAll(five, "\n5\n", "\n6\n"), "half.so is not as the game's maker signed it"},
      {five, "half.so is not as the game's maker signed it", "", code + "more"},
      {five, "runs"},
      {sign(key, "half.so 1_0_0", 6), "runs"},
      {five, "half.so is release 5, but this device has had release 6"},
      {sign(key, "half.so 1_0_0", 7),
       "half.so is release 7, but this device has had release 8: the published update is older than the package",
       sign(key, "half.so 1_0_0", 8)},
      {sign(key, "half.so 0_9_0", 9), "half.so for 1_0_0 is signed as half.so for 0_9_0"},
      {sign(key, "Patch/half 1_0_0", 9), "half.so for 1_0_0 is signed as Patch/half for 1_0_0"},
      {sign(other, "half.so 1_0_0", 9), "half.so is signed with another key than that of the setting CODE_PUBLIC_KEY"},
      {"", "half.so is not signed"},
  };
  auto load = [&](const Case& one) -> std::string {
    try {
      SlgGame::LoadSignedCode("half.so", one.code.empty() ? code : one.code, one.signature, one.packaged);
      return "runs";
    } catch (const std::runtime_error& error) {
      return error.what();
    }
  };
  for (const Case& one : cases) EXPECT_EQ(load(one), one.outcome);

  for (const char* bad : {"", "no key"}) {
    GameConfig::CODE_PUBLIC_KEY = bad;
    // By now cases[0] is also an older release, so the expected text shows that the key is checked
    // first.
    EXPECT_EQ(load(cases[0]), "half.so can't be checked: the setting CODE_PUBLIC_KEY holds no Ed25519 key");
  }
}

}  // namespace
