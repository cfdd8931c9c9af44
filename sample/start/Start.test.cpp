#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <mutex>

#include "app/GameMain.h"
#include "app/GameRun.h"
#include "engine/core/VlkRoot.h"
#include "facade/Game.h"
#include "game/GameState.h"
#include "game/launch/AlertLogic.h"
#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Log.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Device.h"
#include "host/device/Screen.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/phone/Phone.h"
#include "host/testing/TempFolder.h"
#include "host/testing/TestServer.h"
#include "host/testing/Wait.h"
#include "host/window/Input.h"
#include "platform/PermissionMgr.h"
#include "resources/GameConfig.h"
#include "resources/manager/StandardResourceManager.h"
#include "sample/server/game/GameServerProcess.h"
#include "ui/framework/Frame.h"
#include "ui/framework/FrameMgr.h"

using namespace SlgGame;
namespace fs = std::filesystem;

namespace {

using Lines = std::vector<std::string>;

Lines Sorted(Lines lines) {
  std::ranges::sort(lines);
  return lines;
}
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
Lines OpenFiles() {
  Lines names;
  std::error_code gone;  // the folder's own
  for (auto& file : fs::directory_iterator("/proc/self/fd")) {
    std::string name = fs::read_symlink(file.path(), gone);
    names.push_back(name.substr(0, name.find(":[")));
  }
  return Sorted(names);
}

// The game starts once a program, so each start has a process of its own. It fails for leaks, too.
template <class Play>
void InItsOwnProcess(Play play) {
  auto failures = [] { return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count(); };
  int before = failures();
  std::fflush(nullptr);
  pid_t child = fork();
  if (child == 0) {
    play();
    std::exit(failures() > before);
  }
  int status = -1;
  waitpid(child, &status, 0);
  EXPECT_EQ(status, 0);
}

// A device with the packaged sample world, its content server, and the phone that the game runs on.
struct Device {
  Device() {
    host::Clock::DriveByHand();
    host::Screen::Resize(1280, 720);
    std::string packaged = host::Folders::PackagedAssets();
    built = fs::path(packaged).parent_path();
    fs::create_directories(folder / "packaged");
    for (auto& file : fs::directory_iterator(packaged))
      fs::create_symlink(file.path(), folder / "packaged" / file.path().filename());
    host::Folders::PackagedAssets(folder / "packaged");
    host::Folders::PersistentData(folder / "data");
    host::Folders::TemporaryCache(folder / "cache");
    fs::current_path(folder / "data");
    server.ServeFolder("/version/", built / "published/version");
    server.ServeFolder("/content/", built / "published/content");
    GameConfig::ReadSettings(host::ReadFile(packaged + "/settings.json"));
    GameConfig::ServerPatchInfoUrl = server.Url("/version/");
    GameConfig::RemoteCatalogUrl = server.Url("/content/");
    GameConfig::INGAME_RESTART = true;
    host::Console::Listen({this, &Device::Hear});
  }
  ~Device() { host::Console::Unlisten({this, &Device::Hear}); }

  template <class Ready>
  bool Until(Ready ready, float frame = 1.0f / 60) {
    return host::WaitFor([&] { return host::Loop::Run(1, frame), ready(); }, 150);
  }
  // However long other threads take, the list of worlds doesn't count down meanwhile.
  template <class Ready>
  bool UntilWithoutTime(Ready ready) {
    return Until(ready, 1e-5f);
  }
  bool UntilToldOf(const std::string& text) {
    return Until([&] {
      std::lock_guard hold(lock_);
      return (AlertLogic::Inst().Text() + console_).find(text) != std::string::npos;
    });
  }
  // Of the sample's hot-update half, as its maker signed it.
  std::string Code(const std::string& suffix) const {
    return host::ReadFile(built / ("hotfix/content/HotFixAssembly.dll" + suffix));
  }
  std::string Log() const { return host::ReadFile(folder / "data/log/important.log"); }

  static host::Transform* Find(const char* screen, const char* path) {
    auto* frame = VlkGame::FrameMgr::Inst().GetFrame(screen);
    return frame && frame->gameObject() ? frame->gameObject()->transform()->Find(path) : nullptr;
  }
  static void Tap(const char* screen, const char* path) {
    auto* rect = Find(screen, path)->rectTransform();
    auto corners = rect->WorldCorners();
    host::Vec2 middle = host::RectTransform::WorldToScreen(rect->Canvas()->EventCamera(), (corners[0] + corners[2]) * 0.5f);
    for (auto phase : {host::TouchPhase::Began, host::TouchPhase::Ended})
      host::Input::SendTouch(0, phase, middle), host::Loop::Run(1);
  }
  static size_t Rows(const char* screen) {
    host::Transform* list = Find(screen, "List/Content");
    return list ? size_t(std::ranges::count_if(list->Children(), [](auto* row) { return row->gameObject()->ActiveInHierarchy(); }))
                : 0;
  }
  bool UntilServers() {  // and the town behind them
    return Until([] { return Rows("UI-ServerList.prefab") > 5; }) &&
           UntilWithoutTime([] { return host::GameObject::Find("/Castle"); });
  }
  bool UntilWorld() {
    return Until([] { return GameState::CurrentState() == GameState::NORMAL && Find("UI-World.prefab", "Top/Back"); });
  }

  fs::path built;
  host::TempFolder folder;
  host::TestServer server;
  host::Phone phone;

  // The console's warnings and errors.
  std::string Troubles() {
    std::lock_guard hold(lock_);
    return troubles_;
  }

 private:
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
  for (auto& [first, second] : {std::pair(ready, agrees), std::pair(agrees, ready)}) {
    SCOPED_TRACE(first.first);
    InItsOwnProcess([&] {
      sample::GameServer server;
      Device device;
      GameConfig::TempURL = "127.0.0.1:" + std::to_string(server.port);
      device.phone.On("Brevon_Init", [](const host::JavaArgs&) { return ""; });
      std::optional<GameRun> game(std::in_place);
      host::Loop::Run(1);
      auto say = [&](auto& what) {
        device.phone.Send(what.first, what.second), device.phone.Send(what.first, what.second);
        device.phone.Settle();
        host::Loop::Run(3);
      };
      say(first);
      EXPECT_THAT(device.Log(), Not(testing::HasSubstr("OnSDKNotificationDialogOver")));
      say(second);
      ASSERT_TRUE(device.UntilServers()) << device.Log();
      EXPECT_TRUE(device.UntilWorld()) << device.Log();
      EXPECT_EQ(GameState::CurrentState(), GameState::NORMAL);
      std::string log = device.Log();
      size_t at = 0;
      for (const char* step : {"OnSDKNotificationDialogOver", "IVlkRoot.Start", "ZarnApplication.OnEngineReady", "开始更新",
                               "更新结束", "[LoadPatch] 结束", "ZarnApplication.LaunchModules End, ModuelCount=44",
                               "GameInitMod Facade.HotFix Initialize Complete", "None -> PreLOADING", "PreLOADING -> LOGIN",
                               "LOGIN -> ENTERING_MAP", "ENTERING_MAP -> NORMAL"}) {
        at = log.find(step, at);
        EXPECT_NE(at, log.npos) << step;
        EXPECT_EQ(log.find(step, std::min(at, log.size() - 1) + 1), log.npos) << step;
      }

      GameMain::Inst()->components = {"Castle", "Army"};
      GameMain::GameQuit();
      EXPECT_TRUE(host::Application::QuitAsked());
      game.reset();
      EXPECT_EQ(host::ReadFile("components.txt"), "new Army();\nnew Castle();\n");
      EXPECT_THAT(device.Log(), testing::EndsWith("\nOnApplicationQuit\n"));
      EXPECT_EQ(Threads(), (Lines{"publisher-sdk", "web"}));  // those end with the program, and the phone's with it
      EXPECT_EQ(device.Troubles(), "");
    });
  }
}

TEST(Start, RestartsInPlaceAndLeavesNothingBehind) {
  InItsOwnProcess([] {
    sample::GameServer server;
    Device device;
    GameConfig::TempURL = "127.0.0.1:" + std::to_string(server.port);
    GameRun game;
    ASSERT_TRUE(device.UntilServers()) << device.Log();
    // Shared meshes and the like are made when the world first needs them, and its server runs on the real clock: any one
    // visit may add some. A leak adds with each.
    std::pair<int, Lines> before, after{-1, {}};  // objects, and open files
    for (int restart = 1; before != after; ++restart) {
      ASSERT_LE(restart, 6) << testing::PrintToString(before) << " became " << testing::PrintToString(after);
      ASSERT_TRUE(device.UntilWorld());
      device.Tap("UI-World.prefab", "Top/Back");
      ASSERT_TRUE(device.UntilServers());
      GameMain::RestartGame();
      GameMain::RestartGame();
      ASSERT_TRUE(device.Until([] { return Device::Rows("UI-ServerList.prefab") == 0; }));
      ASSERT_TRUE(device.UntilServers()) << device.Log();
      // The connection that was left ends on a thread of its own.
      ASSERT_TRUE(device.UntilWithoutTime([] { return Threads() == Lines{"LocalStorage", "publisher-sdk", "web"}; }))
          << testing::PrintToString(Threads());
      host::Loop::Run(10);
      before = std::exchange(after, {host::Object::Count(), OpenFiles()});
    }

    // The hot-update half asks for another update in the middle of the game: nothing of the old content stays.
    ASSERT_TRUE(device.UntilWorld());
    auto& manager = *Velkin::Vlk::Root()->GetComponent<Velkin::Resources::Standard::StandardResourceManager>();
    size_t providers = manager.AssetProviders().size();
    Facade::Game::QuiteGame2Rsync();
    ASSERT_TRUE(device.UntilServers()) << device.Log();
    EXPECT_EQ(manager.AssetProviders().size(), providers);
    EXPECT_EQ(device.Troubles(), "");
  });
}

TEST(Start, TellsWhatIsWrongAndCanBeClosed) {
  auto& alert = AlertLogic::Inst();
  const std::string version = "/version//alpha/android_1_0_0.txt";
  struct Case {
    std::string words;  // in the question to the player, or in the log
    std::function<void(Device&)> trouble;
    std::function<bool(Device&)> then = [](Device&) { return true; };
  };
  const Case cases[] = {
      {"初始化 BrevonSDK", [](Device& device) { device.phone.On("Brevon_Init", [](const host::JavaArgs&) { return ""; }); }},
      {"OnSDKNotificationDialogOver",
       [](Device& device) {
         PermissionMgr::_permissionList = {"android.permission.CAMERA"};
         device.phone.On("requestPermissions",
                         [&](const host::JavaArgs&) { return device.phone.Permit("android.permission.CAMERA", false), ""; });
       },
       [](Device& device) { return device.UntilServers(); }},
      {"No connection.",
       [&](Device& device) {
         host::Device::Current().reachability = host::Reachability::None;
         device.server.Once(version, {.status = 500});
       },
       [&](Device& device) {
         host::Device::Current().reachability = host::Reachability::LocalNetwork;
         alert.PressOk();
         return device.UntilServers();
       }},
      {"The connection is unstable.", [](Device&) { GameConfig::ServerPatchInfoUrl = "http://127.0.0.1:1/"; },
       [&](Device& device) {
         alert.PressOk();
         if (!device.Until([&] { return alert.Shown(); })) return false;
         alert.PressOk();
         if (!device.UntilToldOf("The server can't be reached.")) return false;
         alert.PressOk();
         return host::Application::QuitAsked();
       }},
      {"[VMS] CheckUpdate", [&](Device& device) { device.server.Once(version, {.silent = true}); }},
      {"[ResSync] Download finish", [](Device&) {}},  // closed while the update is unpacked
      {"not enough space", [](Device&) { host::Device::FreeDisk(0); },
       [&](Device&) {
         alert.PressClose();
         return host::Application::QuitAsked();
       }},
      {"[GameInitMod.GameStartUp] Load LocalizationProfile.asset failed!",
       [](Device& device) {
         for (auto& file : fs::directory_iterator(device.folder / "packaged"))
           if (file.path().filename().string().starts_with("profiles")) fs::remove(file.path());
       }},
      {"HotFixAssembly.dll is not signed by the game's maker",
       [](Device&) {
         char& letter = GameConfig::CODE_PUBLIC_KEY[5];
         letter = letter == 'A' ? 'B' : 'A';  // another key, and still Base64
       }},
      {"[LoadPatch] Changed is not signed by the game's maker",
       [](Device& device) {
         std::string patches = device.folder / "data/Patch/", code = device.Code(".bytes");
         fs::create_directories(patches);
         host::WriteFile(patches + "Unsigned.patch.bytes", code);
         code[code.size() / 2] ^= 1;
         host::WriteFile(patches + "Changed.patch.bytes", code);
         host::WriteFile(patches + "Changed.patch.bytes.sig", device.Code(".bytes.sig"));
       },
       [&](Device& device) {
         return device.UntilToldOf("[LoadPatch] Unsigned is not signed by the game's maker") && device.UntilServers();
       }},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.words);
    InItsOwnProcess([&] {
      Device device;
      one.trouble(device);
      GameRun game;
      EXPECT_TRUE(device.UntilToldOf(one.words)) << alert.Text();
      EXPECT_TRUE(one.then(device)) << alert.Text();
    });
  }
}

}  // namespace
