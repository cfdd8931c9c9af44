/*
 * Starts the whole game against a sample device and checks the way from launch to the world, a
 * restart with new code, and the troubles a player can meet. Each start runs in a forked child,
 * whose exit status carries its failures back to the test. In there a Device comes first, since it
 * sets the folders, addresses and servers that the game reads as it starts; then a GameRun is
 * made, and the Until methods drive frames until the screen, the alert or the console shows what
 * is awaited.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <mutex>

#include "app/GameMain.h"
#include "app/GameRun.h"
#include "game/GameState.h"
#include "game/launch/AlertLogic.h"
#include "host/assets/Pack.h"
#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/device/Device.h"
#include "host/device/Screen.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/phone/Phone.h"
#include "host/testing/TempFolder.h"
#include "host/testing/TestServer.h"
#include "platform/PermissionMgr.h"
#include "resources/GameConfig.h"
#include "resources/TheResources.h"
#include "resources/update/AdditionalResourceLogic.h"
#include "sample/server/game/GameServerProcess.h"
#include "sample/tour/frame/Backstage.h"
#include "scene/acts/EntityActDataExtensions.h"
#include "ui/framework/Frame.h"
#include "ui/framework/FrameMgr.h"

using namespace SlgGame;
namespace fs = std::filesystem;

namespace {

using Lines = std::vector<std::string>;

// It takes a copy, so the caller's lines keep their order. Threads needs it because a directory is
// listed in no fixed order.
Lines Sorted(Lines lines) {
  std::ranges::sort(lines);
  return lines;
}
// Reading stops at the first white space, which drops the line end of a comm file. A file that
// can't be opened gives an empty word.
std::string Word(const fs::path& file) {
  std::string word;
  std::ifstream(file) >> word;
  return word;
}
// Those of the game have names; the main thread and the servers' have the program's.
Lines Threads() {
  Lines names;
  for (auto& thread : fs::directory_iterator("/proc/self/task")) names.push_back(Word(thread.path() / "comm"));
  std::erase(names, Word("/proc/self/comm"));
  // The pools have as many threads as the load has called for.
  std::erase_if(names, [](auto& name) { return name == "assets" || name == "jobs"; });
  return Sorted(names);
}

// The game starts once a program, so each start has a process of its own. It fails for leaks, too.
template <class Play>
void InItsOwnProcess(Play play) {
  // The child inherits the count at the fork, so comparing with the count before shows the
  // failures of its own play only.
  auto failures = [] { return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count(); };
  int before = failures();
  // Text still in the buffers would be copied by the fork and written twice.
  std::fflush(nullptr);
  pid_t child = fork();
  if (child == 0) {
    play();
    // A failed ASSERT leaves only play, so this line is still reached and turns the failure into
    // status 1.
    std::exit(failures() > before);
  }
  // The -1 stays if waitpid fails, and a child killed by a signal has a status other than 0 too,
  // so neither passes for a success.
  int status = -1;
  waitpid(child, &status, 0);
  EXPECT_EQ(status, 0);
}

// A device with the packaged sample world, its content server, and the phone that the game runs on.
struct Device {
  // All of this has to happen before a GameRun is made. The folders are set first, because the
  // settings, the log and the servers depend on them.
  Device() {
    host::Clock::DriveByHand();
    host::Screen::Resize(1280, 720);
    std::string packaged = host::Folders::PackagedAssets();
    built = fs::path(packaged).parent_path();
    fs::create_directories(folder / "packaged");
    // The packaged files are linked one by one into a folder of the test's own, so a case can take
    // one away without touching the built ones.
    for (auto& file : fs::directory_iterator(packaged))
      fs::create_symlink(file.path(), folder / "packaged" / file.path().filename());
    host::Folders::PackagedAssets(folder / "packaged");
    host::Folders::PersistentData(folder / "data");
    host::Folders::TemporaryCache(folder / "cache");
    // Files with relative names land here, such as the components.txt that is read after quitting.
    fs::current_path(folder / "data");
    server.ServeFolder("/version/", built / "published/version");
    server.ServeFolder("/content/", built / "published/content");
    // The settings are read before the two addresses are set, or they could put their own in place
    // of the test server's.
    GameConfig::ReadSettings(host::ReadFile(packaged + "/settings.json"));
    GameConfig::ServerPatchInfoUrl = server.Url("/version/");
    GameConfig::RemoteCatalogUrl = server.Url("/content/");
    host::Console::Listen({this, &Device::Hear});
  }
  // This runs before the members are destroyed, so Hear is not called once the lock and the
  // strings are gone. The pair must be the same as in Listen.
  ~Device() { host::Console::Unlisten({this, &Device::Hear}); }

  void StartGameServer() {
    // A process gets its environment when it starts, so the time has to be set before the game
    // server is made.
    setenv("SERVER_TIME", std::to_string(host::Clock::UtcMilliseconds()).c_str(), true);
    const sample::GameServer game;
    // The local object ends with this function, so the backstage is given the process and its
    // hold.
    backstage.AddServer(game.process, game.hold);
    GameConfig::TempURL = "127.0.0.1:" + std::to_string(game.port);
  }

  // As on the tour, all other threads and the servers finish before each frame, so no load of the machine makes a wait run out.
  template <class Ready>
  bool Until(Ready ready) {
    // The patience is counted in frames of game time and not on a real clock: 120 at 0.1 each
    // makes about 1200 frames.
    constexpr float kFrame = 0.1f, kPatience = 120;
    for (float waited = 0; waited < kPatience; waited += kFrame) {
      backstage.CatchUp(host::Clock::UtcMilliseconds());
      host::Loop::Run(1, kFrame);
      // The question comes after the frame, so at least one frame runs even if the answer is
      // already yes.
      if (ready()) return true;
    }
    return false;
  }
  // The console is kept from the Device's start, so a text that was told long ago counts as well.
  // The lock is the one that Hear takes when it adds lines.
  bool UntilToldOf(const std::string& text) {
    return Until([&] {
      std::lock_guard hold(lock_);
      return (AlertLogic::Inst().Text() + console_).find(text) != std::string::npos;
    });
  }
  // The sample's hot-update half, and its maker's word for it.
  std::string Half() const { return built / "hotfix/content/HotFixAssembly.dll.bytes"; }
  // The tool writes to its standard output, which the shell puts into one file that every call
  // overwrites; so the content is returned and not the path. The root is two folders above the
  // built one.
  std::string Sign(const std::string& name, const std::string& file, int64_t release) const {
    const std::string root = built.parent_path().parent_path(), signature = folder / "signature";
    const std::string command = host::Format("{0}/tools/sign {1}/hotfix/code.pem {2} 1_0_0 {3} {4} >{5}", root, built.string(),
                                             name, file, release, signature);
    EXPECT_EQ(std::system(command.c_str()), 0);
    return host::ReadFile(signature);
  }
  // The servers' newest content is then that half alone.
  std::string PublishHalf(int64_t release) {
    // The half and its signature must both lie in the update folder before it is packed, and the
    // version text, which names the half, is served last. The returned signature lets a test
    // recognise this very release on the device.
    const std::string signature = Sign("HotFixAssembly.dll", Half(), release);
    fs::create_directories(folder / "update/half");
    fs::create_symlink(Half(), folder / "update/half/HotFixAssembly.dll.bytes");
    host::WriteFile(folder / "update/half/HotFixAssembly.dll.bytes.sig", signature);
    host::PackFolder(folder / "update", folder / "content/android", "half.txt");
    server.ServeFolder("/content/", folder / "content");
    server.Serve("/version//alpha/android_1_0_0.txt", ":half:1_0_0\n");
    return signature;
  }
  std::string Log() const { return host::ReadFile(folder / "data/log/important.log"); }

  // Null means that the screen is not there, has no object yet, or lacks the path, so it can be
  // asked in any frame while waiting.
  static host::Transform* Find(const char* screen, const char* path) {
    auto* frame = VlkGame::FrameMgr::Inst().GetFrame(screen);
    return frame && frame->gameObject() ? frame->gameObject()->transform()->Find(path) : nullptr;
  }
  // Rows that are hidden, by themselves or by a parent, don't count, and a missing list has 0.
  static size_t Rows(const char* screen) {
    host::Transform* list = Find(screen, "List/Content");
    return list ? size_t(std::ranges::count_if(list->Children(), [](auto* row) { return row->gameObject()->ActiveInHierarchy(); }))
                : 0;
  }
  bool UntilServers() {  // and the town behind them
    return Until([] { return Rows("UI-ServerList.prefab") > 5 && host::GameObject::Find("/Castle"); });
  }
  bool UntilWorld() {
    // The state alone is not enough: the world's screen must have its button as well.
    return Until([] { return GameState::CurrentState() == GameState::NORMAL && Find("UI-World.prefab", "Top/Back"); });
  }

  fs::path built;
  // Members are destroyed in reverse order, so the folder outlives the server, the phone and the
  // backstage that are declared after it.
  host::TempFolder folder;
  host::TestServer server;
  host::Phone phone;
  sample::Backstage backstage;

  // The console's warnings and errors.
  std::string Troubles() {
    std::lock_guard hold(lock_);
    return troubles_;
  }

 private:
  // Everything goes to console_, where UntilToldOf looks, while troubles_ gets only what is not a
  // plain log line, so that a test can ask for none at all.
  void Hear(const std::string& line, const std::string&, host::LogType type) {
    std::lock_guard hold(lock_);
    console_ += line + "\n";
    // Marketing events are in red so that testers see them.
    if (type != host::LogType::Log && !line.starts_with("sdklog---")) troubles_ += line + "\n";
  }
  std::mutex lock_;
  std::string console_, troubles_;
};

TEST(Start, LeadsToTheWorldOnceTheSdkIsReadyAndThePlayerAgrees) {
  const std::pair<std::string, std::string> ready{"Callback_Brevon_Init", R"({"success":"1"})"},
      agrees{"Callback_Brevon_Channel_Spreads", R"({"id":"ShowPrivacyProtocol","result":"1"})"};
  // Both orders are played. With the SDK ready first, the test goes all the way to the world and
  // through quitting; the other order stops at the server list.
  for (auto& [first, second] : {std::pair(ready, agrees), std::pair(agrees, ready)}) {
    SCOPED_TRACE(first.first);
    InItsOwnProcess([&] {
      Device device;
      device.StartGameServer();
      // The phone now answers the call without sending its callback, so the game hears that the
      // SDK is ready only when say tells it.
      device.phone.On("Brevon_Init", [](const host::JavaArgs&) { return ""; });
      // The optional lets the test destroy the game in the middle and look at what remains.
      std::optional<GameRun> game(std::in_place);
      host::Loop::Run(1);
      auto say = [&](auto& what) {
        // Each message is sent twice, and the log must still hold each step once: a repeated
        // callback must not start anything again.
        device.phone.Send(what.first, what.second);
        device.phone.Send(what.first, what.second);
        device.phone.Settle();
        host::Loop::Run(3);
      };
      say(first);
      // One of the two messages alone must not lead on.
      EXPECT_THAT(device.Log(), Not(testing::HasSubstr("OnSDKNotificationDialogOver")));
      say(second);
      ASSERT_TRUE(device.UntilServers()) << device.Log();
      if (second == ready) return;  // from here on the order makes no difference
      EXPECT_TRUE(device.UntilWorld()) << device.Log();
      EXPECT_EQ(GameState::CurrentState(), GameState::NORMAL);
      std::string log = device.Log();
      size_t at = 0;
      for (const char* step : {"OnSDKNotificationDialogOver", "IVlkRoot.Start", "ZarnApplication.OnEngineReady", "开始更新",
                               "更新结束", "[LoadPatch] 结束", "ZarnApplication.LaunchModules End, ModuelCount=44",
                               "GameInitMod Facade.HotFix Initialize Complete", "None -> PreLOADING", "PreLOADING -> LOADING",
                               "LOADING -> LOGIN", "LOGIN -> ENTERING_MAP", "ENTERING_MAP -> NORMAL"}) {
        // The search goes on from the step before, so the steps must come in this order.
        at = log.find(step, at);
        EXPECT_NE(at, log.npos) << step;
        // The same step must not follow again. For a missing step at is npos, and adding 1 would
        // wrap to 0 and search the whole log; the min makes the search begin at its end instead.
        EXPECT_EQ(log.find(step, std::min(at, log.size() - 1) + 1), log.npos) << step;
      }

      // The names are given out of order on purpose: the file has Army before Castle.
      GameMain::Inst()->components = {"Castle", "Army"};
      GameMain::GameQuit();
      EXPECT_TRUE(host::Application::QuitAsked());
      // The log's last line and the remaining threads can only be checked once the game is
      // destroyed.
      game.reset();
      EXPECT_EQ(host::ReadFile("components.txt"), "new Army();\nnew Castle();\n");
      EXPECT_THAT(device.Log(), testing::EndsWith("\nOnApplicationQuit\n"));
      EXPECT_EQ(Threads(), (Lines{"publisher-sdk", "web", "web-files"}));  // those end with the program, and the phone's with it
      EXPECT_EQ(device.Troubles(), "");
    });
  }
}

TEST(Start, ARestartRunsTheHalfThatItsUpdateBrings) {
  InItsOwnProcess([] {
    Device device;
    GameRun game;
    ASSERT_TRUE(device.UntilServers()) << device.Log();
    // The time in milliseconds serves as the release number, far above the 7 that a later case
    // publishes to have it refused as old.
    const std::string signature = device.PublishHalf(host::Clock::UtcMilliseconds());
    GameMain::RestartGame();
    // The packaged half has a signature of its own, so finding the published one here tells the
    // two apart.
    const std::string ran = device.folder / "data/code/HotFixAssembly.dll.sig";
    EXPECT_TRUE(device.Until([&] { return host::ReadFile(ran) == signature; })) << device.Troubles();
    EXPECT_TRUE(device.UntilServers()) << device.Log();
    EXPECT_EQ(device.Troubles(), "");
  });
}

TEST(Start, TellsWhatIsWrongAndCanBeClosed) {
  auto& alert = AlertLogic::Inst();
  const std::string version = "/version//alpha/android_1_0_0.txt";
  // Each case sets up its trouble before the game starts, waits for its words, and then runs its
  // last step. Without one, the game is closed right where the words appear, which tests closing
  // at that moment.
  struct Case {
    std::string words;  // in the question to the player, or in the log
    std::function<void(Device&)> trouble;
    std::function<bool(Device&)> then = [](Device&) { return true; };
  };
  // The player is told, and OK must then ask the program to quit.
  auto isTold = [&](Device& device) {
    if (!device.UntilToldOf("Loading failed. Please start again.")) return false;
    alert.PressOk();
    return host::Application::QuitAsked();
  };
  const Case cases[] = {
      {"初始化 BrevonSDK", [](Device& device) { device.phone.On("Brevon_Init", [](const host::JavaArgs&) { return ""; }); }},
      {"OnSDKNotificationDialogOver",
       [](Device& device) {
         PermissionMgr::_permissionList = {"android.permission.CAMERA"};
         device.phone.On("requestPermissions", [&](const host::JavaArgs&) {
           // The player refuses the permission, and the start has to reach the servers
           // nevertheless.
           device.phone.Permit("android.permission.CAMERA", false);
           return "";
         });
       },
       [](Device& device) { return device.UntilServers(); }},
      {"No connection.",
       [&](Device& device) {
         host::Device::Current().reachability = host::Reachability::None;
         device.server.Once(version, {.status = 500});
       },
       [&](Device& device) {
         // The network is back before OK is pressed, so the new attempt can succeed.
         host::Device::Current().reachability = host::Reachability::LocalNetwork;
         alert.PressOk();
         return device.UntilServers();
       }},
      {"The connection is unstable.", [](Device&) { GameConfig::ServerPatchInfoUrl = "http://127.0.0.1:1/"; },
       [&](Device& device) {
         alert.PressOk();
         if (!device.Until([&] { return alert.Shown(); })) return false;
         // The first OK leads to another question, the second to the message that the server can't
         // be reached, and only the third quits.
         alert.PressOk();
         if (!device.UntilToldOf("The server can't be reached.")) return false;
         alert.PressOk();
         return host::Application::QuitAsked();
       }},
      {"[VMS] CheckUpdate", [&](Device& device) { device.server.Once(version, {.silent = true}); }},
      {"[ResSync] Download finish", [](Device&) {}},  // closed while the update is unpacked
      {"None -> PreLOADING", [](Device&) {},
       [](Device& device) {
         if (!device.UntilServers()) return false;
         auto preload = [](Func<void> then) {
           Velkin::Entities::Act::EntityActDataExtensions::PreloadAct(Velkin::Resources::TheResources(), std::move(then),
                                                                      "ActUltimate.asset");
         };
         // The second load begins when the first is done. The lambda is copied into the callback
         // because this function has returned by then.
         preload([preload] { preload({}); });
         return true;  // closed while that is on its way
       }},
      {"OnGetWebRes failed, res : winter",
       [](Device& device) {
         // The list is asked for four times in a row, the rest three times.
         for (auto& file : fs::directory_iterator(device.built / "published/content/android/1_0_0")) {
           const std::string name = file.path().filename();
           // Each turn sets up one failing answer, so the file's tries are used up one by one.
           for (int i = name.ends_with(".txt") ? 4 : 3; i; --i)
             device.server.Once("/content/android/1_0_0/" + name, {.status = 500});
         }
       },
       [](Device& device) { return device.Until([] { return AdditionalResourceLogic::Instance->Completed(); }); }},
      {"not enough space", [](Device&) { host::Device::FreeDisk(0); },
       [&](Device&) {
         // Closing the question, and not only its OK, has to quit.
         alert.PressClose();
         return host::Application::QuitAsked();
       }},
      {"[GameInitMod.GameStartUp] Load LocalizationProfile.asset failed!",
       [](Device& device) {
         // What is removed is the link in the test's folder; the built file stays.
         for (auto& file : fs::directory_iterator(device.folder / "packaged"))
           if (file.path().filename().string().starts_with("profiles")) fs::remove(file.path());
       }},
      {"hybridConfig.txt is signed with another key",
       [](Device&) {
         char& letter = GameConfig::CODE_PUBLIC_KEY[5];
         // The choice makes sure that the letter changes, even if it was an A already. The key is
         // spoilt in this child process only.
         letter = letter == 'A' ? 'B' : 'A';
       },
       isTold},
      {"HotFixAssembly.dll is release 7, but this device has had release",  // the servers bring an old one
       [](Device& device) { device.PublishHalf(7); }, isTold},
      {"[LoadPatch] Patch/Half for 1_0_0 is signed as HotFixAssembly.dll for 1_0_0",
       [](Device& device) {
         const std::string patches = device.folder / "data/Patch/";
         fs::create_directories(patches);
         // Half gets a signature that was made for another name, and Unsigned gets none. Both must
         // be refused, and the start must still reach the servers.
         for (const char* name : {"Half", "Unsigned"}) fs::create_symlink(device.Half(), patches + name + ".patch.bytes");
         fs::create_symlink(device.Half() + ".sig", patches + "Half.patch.bytes.sig");
       },
       [&](Device& device) { return device.UntilToldOf("[LoadPatch] Patch/Unsigned is not signed") && device.UntilServers(); }},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.words);
    InItsOwnProcess([&] {
      // The device is declared before the game and so destroyed after it: server and phone are
      // still there while the game closes.
      Device device;
      one.trouble(device);
      GameRun game;
      EXPECT_TRUE(device.UntilToldOf(one.words)) << alert.Text();
      EXPECT_TRUE(one.then(device)) << alert.Text();
    });
  }
}

}  // namespace
