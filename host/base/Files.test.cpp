/*
 * Tests that a reader never meets a half-written file, and that the data folder is closed to other
 * users and refused when it is theirs. The second test changes the folder for the whole process,
 * and its latter part runs only where the user may change owners.
 */
#include "host/base/Files.h"

#include <unistd.h>

#include <thread>

#include "host/base/Folders.h"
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
    // The two contents differ in length, so an emptied or partly written file of the longer one
    // would show unless it were complete.
    const std::string read = host::ReadFile(path);
    EXPECT_TRUE(read == none || read == some) << read;
  }
  // A missing file, and the folder itself, which is not a regular file.
  for (const std::string& wrong : {folder / "nothing", folder / ""}) EXPECT_THROW(host::ReadFile(wrong), std::runtime_error);
}

TEST(Folders, AreOfTheirUserAlone) {
  namespace fs = std::filesystem;
  host::TempFolder folder;
  const std::string own = folder / "own", foreign = folder / "foreign", link = folder / "link";
  fs::create_directory(own);
  fs::permissions(own, fs::perms::all);
  host::Folders::PersistentData(own + "/");
  EXPECT_EQ(fs::status(own).permissions(), fs::perms::owner_all);

  fs::create_directory(foreign);
  fs::create_directory_symlink(own, link);
  constexpr uid_t kOther = 12345;
  if (chown(foreign.c_str(), kOther, kOther) != 0) GTEST_SKIP() << "only root can make another user's folder";
  // Changes the owner of the link itself; its target still belongs to this user.
  ASSERT_EQ(lchown(link.c_str(), kOther, kOther), 0);
  // With a slash at the end lstat would follow the link and see only the permitted target, so that
  // form is tried too.
  for (const std::string& path : {foreign, link, link + "/"})
    EXPECT_THROW(host::Folders::PersistentData(path), std::runtime_error) << path;
  // Ownership is checked before the path is stored, so a refused one leaves the earlier folder in
  // place.
  EXPECT_EQ(host::Folders::PersistentData(), own + "/");
}

}  // namespace
