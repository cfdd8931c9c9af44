#include "host/base/Files.h"

#include <thread>

#include "host/testing/TempFolder.h"

namespace {

TEST(Files, AreReadWholeWhileOthersTakeTheirPlace) {
  host::TempFolder folder;
  const std::string path = folder / "settings", none, some(100, 'x');
  host::WriteFile(path, none);
  std::atomic<bool> done = false;
  std::jthread writer([&] {
    for (int i = 0; i < 100; ++i) {
      host::WriteFile(path, some);
      host::WriteFile(path, none);
    }
    done = true;
  });
  while (!done) {
    const std::string read = host::ReadFile(path);
    EXPECT_TRUE(read == none || read == some) << read;
  }
  for (const std::string& wrong : {folder / "nothing", folder / ""}) EXPECT_THROW(host::ReadFile(wrong), std::runtime_error);
}

}  // namespace
