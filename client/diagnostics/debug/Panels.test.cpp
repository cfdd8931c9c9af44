/*
 * Checks debug panels, the thread log and the listing of a GM batch. The Panels fixture gives its
 * tests a temporary folder, which stands in for the kernel's files and the persistent data folder.
 * The panel tests build the nodes that a panel looks up, let time run and read the text back.
 */
#include "diagnostics/debug/AudioTester.h"
#include "diagnostics/debug/DebugMod.h"
#include "diagnostics/debug/MainThreadWatchdog.h"
#include "diagnostics/debug/PowerPanel.h"
#include "diagnostics/debug/PreEditGMBatch.h"
#include "diagnostics/debug/UIDebugFPSLogic.h"
#include "facade/ZDebug.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/device/Device.h"
#include "host/testing/TempFolder.h"
#include "ui/framework/UITest.h"

using namespace SlgGame;
using testing::HasSubstr;

namespace {

struct Panels : VlkGame::UITest {
  void Kernel(const std::string& path, const std::string& line) {
    std::filesystem::create_directories(std::filesystem::path(folder / path).parent_path());
    host::WriteFile(folder / path, line + "\n");
  }
  void Battery(const std::string& name, int value) { Kernel("class/power_supply/battery/" + name, ToText(value)); }
  host::TempFolder folder;
};

TEST_F(Panels, TheOverlayShowsWhatIsKnownAndOpensTheGmScreen) {
  Template(DebugMod::UIDebugPrefab, 10);
  GameObject* overlay = Template(DebugMod::UIFPSPrefab, 20);
  // Names and nesting must match what OnInit looks up, "Text" and "GMTool:BtnTxtGM"; if one were
  // missing, OnInit would return early and leave the overlay unfinished.
  Node(overlay, "Text", {100, 100}, {-200, 0})->AddComponent<host::Text>();
  Node(Panel(overlay, "GMTool"), "BtnTxtGM")->AddComponent<host::Text>();
  SlgGame::Facade::ZDebug::IsDebug = true;
  auto* debug = GameObject::Create("debug")->AddComponent<DebugMod>();
  debug->DelayMS = 12;
  debug->ClientDelayMS = 34;
  UIDebugFPSLogic::GetDebugDownloadInfo = [] { return std::string("3 left"); };
  debug->ShowFPS(true);
  // Runs for half a second before reading, more than the 0.3 seconds between two refreshes, so the
  // text reflects the settings made just before.
  auto text = [&](const char* node) {
    Run(0.5f);
    return GameObject::Find(node)->GetComponent<host::Text>()->text();
  };
  Run(0.5f);

  EXPECT_THAT(text("Text"), testing::StartsWith(" GPU: "));
  EXPECT_EQ(text("BtnTxtGM"), "GM Ping: 12  34\nFPS: 0 \nRT:1.00 SR:1.00");
  debug->FullDebugShow(false);
  EXPECT_EQ(text("Text"), "\r\n DownInfo: 3 left");
  UIDebugFPSLogic::HideText = true;
  EXPECT_EQ(text("Text") + text("BtnTxtGM"), "");
  UIDebugFPSLogic::HideText = false;
  UIDebugFPSLogic::GetDebugDownloadInfo = nullptr;
  Tap(GameObject::Find("GMTool"));
  Run(0.5f);
  EXPECT_TRUE(UI::IsVisible(DebugMod::UIDebugPrefab));
}

TEST_F(Panels, PowerIsReadFromTheKernelsFiles) {
  // Both sides of the 10,000 limit: 9999 stays as it is, while 10,000 and -250,000 are divided by
  // 1000, since the size is compared without its sign.
  for (auto [read, milliamperes] : {std::pair{9999, 9999}, {10'000, 10}, {-250'000, -250}}) {
    Power::Root(folder / ".");
    Battery("current_now", read);
    EXPECT_EQ(Power::electricity(), milliamperes);
  }
  Battery("charge_counter", 2'000'000);
  Battery("voltage_now", 3'500'000);
  for (auto [percent, capacity] : {std::pair{0, 0}, {50, 4000}}) {
    // Capacity is kept after its first reading, so without a new Root the second round would still
    // see the 0 of the first. At 50 percent, 2,000,000 becomes 2000 mAh, and 2000 / 0.5 gives
    // 4000.
    Power::Root(folder / ".");
    Battery("capacity", percent);
    EXPECT_EQ(Power::capacity(), capacity);
  }
  EXPECT_EQ(Power::voltage(), 3.5f);
  host::Device::Current().processorCount = 4;
  // Processor 0 has text that isn't a number and stays 0, 1,800,000 becomes 1800, and the missing
  // file of processor 2 ends the loop, so the 900,000 of processor 3 isn't read.
  for (auto [cpu, text] : {std::pair{0, "?"}, {1, "1800000"}, {3, "900000"}})
    Kernel(Format("devices/system/cpu/cpu{0}/cpufreq/scaling_cur_freq", cpu), text);
  EXPECT_THAT(Power::frequencys(), testing::ElementsAre(0, 1800, 0, 0));
}

TEST_F(Panels, ThePowerPanelAveragesItsSamples) {
  Power::Root(folder / ".");
  Kernel("class/thermal/thermal_zone9/type", "cpu");
  Kernel("class/thermal/thermal_zone9/temp", "41500");
  EXPECT_FALSE(PowerPanel::IsShow());
  auto* panel = Node(frames.GetRoot(), PowerPanel::UI_NAME)->AddComponent<PowerPanel>();
  panel->battery = panel->gameObject()->AddComponent<host::Text>();
  panel->Enabled(false);
  PowerPanel::Show();
  // Frames of 0.25 seconds first pass the one-second limit at 1.25, so each round yields one
  // sample. It takes twelve, because the averages start once eleven earlier readings are held.
  for (int sample = 1; sample <= 12; ++sample) {
    Battery("current_now", sample);
    Run(1.25f, 0.25f);
  }
  EXPECT_THAT(panel->battery->text(), testing::StartsWith("帧率4\n"));
  EXPECT_THAT(panel->battery->text(), HasSubstr("实时电流12毫安\n电流5秒平均9毫安\n电流10秒平均6.5毫安\n"
                                                "电流10秒最大<color=orange>6.5</color>毫安\nCPU温度cpu:41.5°\nGPU温度不支持°\n"));
  EXPECT_TRUE(PowerPanel::IsShow());
  PowerPanel::Hide();
  EXPECT_FALSE(PowerPanel::IsShow());
}

TEST_F(Panels, TheSoundPanelActsOnTheHandleThatItHolds) {
  // Still claims to be valid and playing after Stop, so it is the panel's doing, not the handle's,
  // that the last two taps add no call.
  struct Sound : Velkin::Criware::IAudioPlaybackHandle {
    void Pause(bool pause) override { calls += pause ? "pause " : "resume "; }
    void Stop() override { calls += "stop "; }
    bool IsValid() const override { return true; }
    Velkin::Criware::IVlkAudioSource* Source() const override { return nullptr; }
    Velkin::Criware::eAudioStatus GetAudioStatus() const override { return Velkin::Criware::eAudioStatus::Playing; }
    std::string calls;
  };
  auto sound = std::make_shared<Sound>();
  GameObject::Create("tester")->AddComponent<AudioTester>()->handle = sound;
  for (float row : {3.5f, 4.5f, 2.5f, 2.5f, 3.5f}) {
    Vec2 at(50, 600 - row * AudioTester::kRowHeight);
    host::Input::SendMouseMove(at);
    Run(0.1f);
    Tap(at);
    Run(0.1f);
  }
  EXPECT_EQ(sound->calls, "pause resume stop ");
}

TEST_F(Panels, TheWatchdogsLogTakesWholeLinesFromAnyThread) {
  host::Folders::PersistentData(folder / "data");
  GameObject::Create("watchdog")->AddComponent<MainThreadWatchdog>();
  Run(0);
  {
    // Both threads write the same text, so the expected file doesn't depend on their order. The
    // end of the block joins them before the file is read.
    auto write = [] { MainThreadWatchdog::LogToFile("net", "stuck", "here"); };
    std::jthread one(write), other(write);
  }
  std::string line = "11/14/2023 22:13:20 [net ]stuck ---- here\n";
  EXPECT_EQ(host::ReadFile(folder / "data/Plog/Tlog_2023_11_14.log"), "\xEF\xBB\xBF" + line + line);
}

TEST(PreEditGMBatch, ListsItsCommands) {
  auto* batch = new PreEditGMBatch;
  batch->name = "B";
  batch->comment = "C";
  batch->hotkey = "H";
  batch->cmdList = {{"K", {{"a", "1"}, {"b", "2"}}}};
  EXPECT_EQ(batch->ToString(), "cmd:B\r\ncomment:C\r\nhotkey:H\r\ncmd:K a=1, b=2,\r\n");
  host::DestroyNow(batch);
}

}  // namespace
