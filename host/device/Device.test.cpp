/*
 * Tests the preferences, the machine's properties and the filter for addresses. Each test gets a
 * new temporary folder as the place of persistent data, removed afterwards. Preferences and Device
 * keep static state, however, so the tests call Reload to read from the folder and undo what they
 * set on Device.
 */
#include "host/device/Device.h"

#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/device/Preferences.h"
#include "host/objects/Loop.h"
#include "host/testing/Wait.h"

using namespace host;

namespace {

class Devices : public testing::Test {
 protected:
  void SetUp() override {
    // An array, not a pointer to a literal, since mkdtemp writes the real name over the X's.
    char name[] = "/tmp/device-XXXXXX";
    folder = mkdtemp(name);
    Folders::PersistentData(folder);
  }
  void TearDown() override { std::filesystem::remove_all(folder); }
  std::string folder;
};

TEST_F(Devices, PreferencesOutliveTheGameOnceSaved) {
  EXPECT_EQ(Preferences::GetInt("count", 7), 7);
  Preferences::SetInt("count", -3);
  Preferences::SetFloat("speed", 2);
  Preferences::SetString("name", "城堡 \"x\"\n");
  Preferences::SetInt("gone", 1);
  Preferences::DeleteKey("gone");
  Preferences::Save();
  Preferences::SetInt("count", 9);  // never saved
  // Drops what is only in memory: count goes from 9 back to the saved -3.
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetInt("count"), -3);
  EXPECT_EQ(Preferences::GetFloat("speed"), 2);
  // Stored as a float, so asking for an int gives the default.
  EXPECT_EQ(Preferences::GetInt("speed", 5), 5);
  EXPECT_EQ(Preferences::GetString("name"), "城堡 \"x\"\n");
  EXPECT_FALSE(Preferences::HasKey("gone"));

  // The game crashes a moment after a change.
  Preferences::SetInt("crash", 1);
  Preferences::SaveNowAndThen();
  Preferences::SetInt("asked", 1);
  Preferences::SaveSoon();
  // SaveSoon only asks for a save. SaveNowAndThen is called again and again until the key shows up
  // in the file.
  EXPECT_TRUE(WaitFor([&] {
    Preferences::SaveNowAndThen();
    return ReadFile(folder + "/preferences.json").find("asked") != std::string::npos;
  }));
  Preferences::Reload();
  EXPECT_TRUE(Preferences::HasKey("crash"));

  Preferences::SetInt("late", 1);
  // Quitting and going into the background both save. Coming back doesn't, so "back" is lost in
  // the Reload.
  Application::Quitting()();
  Preferences::SetInt("away", 1);
  Application::PauseChanged()(true);
  Preferences::SetInt("back", 1);
  Application::PauseChanged()(false);
  Preferences::Reload();
  EXPECT_TRUE(Preferences::HasKey("late") && Preferences::HasKey("away") && !Preferences::HasKey("back"));
  Preferences::DeleteAll();
  EXPECT_FALSE(Preferences::HasKey("late"));
}

TEST_F(Devices, TornPreferencesStartAnewAndAreKept) {
  // Lacks its closing brace, like a file whose writing was cut short.
  std::ofstream(folder + "/preferences.json") << "{\"count\": 1";
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetInt("count", 4), 4);
  // The unreadable file is kept under another name, and saving works again afterwards.
  EXPECT_TRUE(std::filesystem::exists(folder + "/preferences.broken.json"));
  Preferences::SetInt("count", 5);
  Preferences::Save();
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetInt("count"), 5);
}

TEST_F(Devices, KnowsTheMachine) {
  Device& device = Device::Current();
  EXPECT_EQ(device.uniqueId.size(), 32u);
  EXPECT_GT(device.systemMemory, 0);
  EXPECT_GT(Device::FreeDisk(), 0);
  Device::FreeDisk(12);
  EXPECT_EQ(Device::FreeDisk(), 12);
  // Back to the real measurement for whichever test comes next.
  Device::FreeDisk(-1);
}

TEST_F(Devices, OpensNothingButPagesAndStores) {
  std::string opened;
  Device::UrlOpener() = {[&](const std::string& url) {
    opened += url + " ";
    return true;
  }};
  for (const char* url : {"https://a", "file:///etc/passwd", "--help", "/bin/sh", "", "smb://a", "ssh://a", "vscode://a",
                          "javascript:https://a", "HTTP://a", "market://a"})
    Device::OpenUrl(url);
  // The lambda refers to the local `opened` and must not outlive it.
  Device::UrlOpener() = nullptr;
  EXPECT_EQ(opened, "https://a HTTP://a market://a ");
}

}  // namespace
