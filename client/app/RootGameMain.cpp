/*
 * Brings the game from the first scene to the running application. Start prepares the screens,
 * logs, texts and debug tools, then BaseInit registers for the SDK's events and starts the SDK.
 * From there each step calls the next: consent and SDK success, permissions, the check for asset
 * packs, and at last AppStart, which creates the ZarnApplication. GameMain, added to the same
 * object, holds what these steps create.
 */
#include "app/RootGameMain.h"

#include <filesystem>

#include "app/GameMain.h"
#include "app/ZarnApplication.h"
#include "app/crashes/CrashUtil.h"
#include "diagnostics/debug/DebugMod.h"
#include "engine/core/D.h"
#include "facade/Game.h"
#include "facade/ZDebug.h"
#include "game/launch/ResSyncLoading.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/base/Text.h"
#include "host/device/Preferences.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "localization/LocalizationMod.h"
#include "platform/AnalyticsUtils.h"
#include "platform/Facade.h"
#include "platform/PermissionMgr.h"
#include "platform/PushUtils.h"
#include "platform/SDKUtils.h"
#include "platform/SDKUtilsFacade.h"
#include "resources/GameConfig.h"
#include "resources/packs/GoogleAssetPackUtils.h"
#include "resources/update/AdditionalResourceLogic.h"
#include "resources/update/ResSyncLogic.h"
#include "ui/framework/FrameMgr.h"
#include "util/CommonUtil.h"
#include "util/D2.h"
#include "util/threads/Thread.h"

using Analytics::LogEventKey;
using host::Preferences;

namespace SlgGame {

REGISTER(RootGameMain);

namespace {

Ref<RootGameMain> rootMain;

void Trace(LogEventKey key) { Facade::Game::TraceEventLog(key); }

#ifdef NDEBUG
constexpr bool kDevelopmentBuild = false;
#else
constexpr bool kDevelopmentBuild = true;
#endif

}  // namespace

RootGameMain* RootGameMain::Inst() { return rootMain; }

// GameMain comes first because the debug tools and BaseInit store their objects in it. The logs
// must be set up before the question for IsDebug, which SetUpLogs answers.
void RootGameMain::Start() {
  aotGameMain = gameObject()->AddComponent<GameMain>();
  rootMain = this;
  CommonUtil::EngineMainThread = Utils::Thread::CurrentThreadID();
  D2::LaunchStartTime = host::Clock::Coarse(host::Clock::RealTime());
  host::Scene::DontDestroyOnLoad(gameObject());
  SetUpScreens();
  SetUpLogs();
  LocalizationMod::Inst().InitializeOnLaunch();
  if (Facade::ZDebug::IsDebug) {
    gameObject()->AddComponent<DebugMod>();
    SetUpDebugTools();
  }
  BaseInit();
}

// Without the player's root of screens there is nothing to show the launch on, so it comes first.
void RootGameMain::SetUpScreens() {
  if (host::Transform* found = transform()->Find("UI Root")) {
    host::GameObject* root = found->gameObject();
    root->SetActive(true);
    // Taken out of this object, the root stands by itself in the scene before the FrameMgr gets
    // it.
    found->Parent(nullptr);
    VlkGame::FrameMgr::Inst().ResetUIRootForScreen(root);
  }
  ResSyncLoading::PreloadUI();
}

// A build for development is in debug mode by itself; any other becomes so if force_debug.txt lies
// in the data folder. The file push_close.txt turns the push messages off in the same way.
void RootGameMain::SetUpLogs() {
  std::filesystem::path folder = host::Folders::PersistentData();
  bool debug = kDevelopmentBuild;
  if (std::filesystem::exists(folder / "force_debug.txt")) debug = GameConfig::FORCE_OPEN_DEBUG = true;
  if (std::filesystem::exists(folder / "push_close.txt")) GameConfig::PUSH_CLOSE = true;
  Facade::ZDebug::IsDebug = debug;

  // The second argument is the value for a key that was never stored. In debug mode with empty
  // preferences, the file and the warnings are on and the plain log is off; outside debug mode all
  // three are off, whatever is stored.
  auto wants = [&](const char* key, int none) { return debug && Preferences::GetInt(key, none) == 1; };
  VlkGame::D::InitLogCallback(wants("Debug_EnableLogFile", 1), wants("Debug_EnableLogLog", 0), wants("Debug_EnableLogWarn", 1),
                              true);
  D2::InitImportantLog();
  D2::Enable = debug || Preferences::GetInt("Debug_D2LogEnable", 1) == 1;
  if (!debug) host::Console::Filter(host::LogType::Error);
  if (ProfilerUtils::EnableProfilerMobile()) {
    ProfilerUtils::BeginRecord();
    D2::LogImportant("MobileProfiler auto Enabled!");
  }
}

// A package may come without them.
void RootGameMain::SetUpDebugTools() {
  // Gives null if the built-in bundle or the prefab is missing, so callers must check before they
  // use the tool.
  auto make = [](const std::string& path) -> host::GameObject* {
    host::AssetBundle* builtIn = host::BuiltIn::Bundle();
    if (!builtIn || !builtIn->Contains(path + ".prefab")) return nullptr;
    host::GameObject* tool = host::GameObject::Instantiate(host::BuiltIn::Load<host::GameObject>(path));
    host::Scene::DontDestroyOnLoad(tool);
    return tool;
  };
  D2::LogImportant("初始化 Debug 工具节点 start");
  if (!aotGameMain->IngameConsole) aotGameMain->IngameConsole = make("Debug/IngameConsole");
  if (!aotGameMain->InspectorRoot) {
    aotGameMain->InspectorRoot = make("Debug/InspectorRoot");
    // The inspector is there from the start but stays hidden until something switches it on.
    if (aotGameMain->InspectorRoot) aotGameMain->InspectorRoot->SetActive(false);
  }
  D2::LogImportant("初始化 Debug 工具节点 End");
}

// The handlers are registered and the flags cleared before InitSDK, since the SDK may answer
// during that call. A flag cleared afterwards would lose the answer.
void RootGameMain::BaseInit() {
  RegSDKAction();
  aotGameMain->ResSync(std::make_unique<ResSyncLogic>());
  aotGameMain->AdditionalSync(std::make_unique<AdditionalResourceLogic>());
  acceptPrivacyProtocol = initSdkSucc = false;
  ZarnThird::SDKUtils::Inst().InitSDK(false);
}

void RootGameMain::RegSDKAction() {
  // Removing the handler first keeps a second call of RegSDKAction from registering it twice.
  auto once = [](auto& event, auto handler) {
    event -= handler;
    event += handler;
  };
  once(BrevonSDK::Facade::EventInitSuccess, Func<void, const std::string&>(this, &RootGameMain::SDKInitSuccess));
  once(ZarnThird::SDKUtilsFacade::AcceptPrivacyProtocol, Func<void>(this, &RootGameMain::OnAcceptPrivacyProtocol));
}

// If the consent comes last, this repeats the call that SDKInitSuccess broke off. If it comes
// first, only the flag is set and the SDK's own event carries on. A second consent does nothing.
void RootGameMain::OnAcceptPrivacyProtocol() {
  if (std::exchange(acceptPrivacyProtocol, true)) return;
  if (initSdkSucc) SDKInitSuccess("");
}

void RootGameMain::SDKInitSuccess(const std::string&) {
  initSdkSucc = true;
  Analytics::AnalyticsUtils::Init();
  // The order of the two conditions matters: haveDoSdkInitLogic is set only once the consent is
  // there. The other way round, an SDK that is ready before the consent would use up the flag, and
  // the start would never go on.
  if (!acceptPrivacyProtocol || std::exchange(haveDoSdkInitLogic, true)) return;
  ZarnThird::SDKUtils::Inst().SDKSendEventLog(ZarnThird::SDKUtils::AD_POINT_OPEN);
  CrashUtil::Inst().Init();
  CheckPermission();
}

void RootGameMain::CheckPermission() {
  Trace(LogEventKey::permissionCheckModuleStart);
  OnSDKNotificationDialogOver("");
}

// Reached directly from CheckPermission with an empty result, so the start does not wait for a
// dialog here. The next step follows from the callback of the permission check.
void RootGameMain::OnSDKNotificationDialogOver(const std::string& result) {
  Preferences::SetInt(GameConfig::NOTICE_TIPS_FLAG, 1);
  ZarnThird::SDKUtilsFacade::OnSDKNotificationDialogOver -= {this, &RootGameMain::OnSDKNotificationDialogOver};
  D2::LogImportant("[GameMain] OnSDKNotificationDialogOver : " + result);
  ZarnThird::PushUtils::Init();
  Trace(LogEventKey::permissionMgrStartCheck);
  PermissionMgr::StartCheckPermission({this, [this] {
                                         Trace(LogEventKey::permissionCheckModuleComplete);
                                         CheckAAB();
                                       }});
}

// Reads the configuration of the slices and decides whether asset packs must be loaded before the
// application. Failing to read or to parse it does not stop the start: either one sets forcePacks,
// so the packs are loaded even if IsAAB says no.
STTask<> RootGameMain::CheckAAB() {
  Trace(LogEventKey::assetSlicesLoadStart);
  std::string path = host::Folders::PackagedAssets() + "/" + std::string(GameConfig::SLICESCONFIG), slices;
  bool forcePacks = false;
  try {
    slices = co_await GameMain::GetText(path);
  } catch (const std::exception&) {
    forcePacks = true;
    D2::LogImportant("[GameMain] CheckAAB GetText slicesFilePath failed : " + path);
    Trace(LogEventKey::assetSlicesLoadFail);
  }
  try {
    GameConfig::ParseSlicesConfig(slices);
  } catch (const std::exception&) {
    forcePacks = true;
    Trace(LogEventKey::assetSlicesLoadFail_1);
  }
  Trace(LogEventKey::assetSlicesLoadComplete);
  // Both ways end in the same function: called by the pack loader when it has finished, or at once
  // when there are no packs.
  auto start = Func<void>(this, [this] { AppStart(); });
  if (GameConfig::IsAAB() || forcePacks) Velkin::Resources::Standard::GoogleAssetPackUtils::Inst().BeginLoad(start);
  else start();
}

STTask<> RootGameMain::AppStart() {
  std::string suffix;
  if (Facade::ZDebug::IsDebug) {
    try {
      std::string text = co_await GameMain::GetText(host::Folders::PackagedAssets() + "/version.txt");
      auto lines = host::Split(text, "\n");
      // A short file is allowed, as missing lines become empty. A text of two lines, "beta" and
      // "a1", gives the suffix "beta", the git version "a1" and no svn version.
      auto line = [&](size_t i) { return i < lines.size() ? std::string(host::Trim(lines[i])) : ""; };
      suffix = line(0);
      GameConfig::CLIENT_GITVERSION = line(1);
      GameConfig::CLIENT_SVNVERSION = line(2);
    } catch (const std::exception&) {
      // A build without that file has no suffix.
    }
  }
  // Comes after the file was read, because the suffix goes into the version, and also runs when
  // there was none to read.
  GameConfig::RefreshClientVersion(suffix);
  Trace(LogEventKey::vlkActivatingStart);
  // GameMain owns the application before it starts. What Start returns becomes the root, where a
  // restart later looks for the resource manager.
  aotGameMain->App(std::make_unique<ZarnApplication>());
  aotGameMain->Root(aotGameMain->App()->Start());
  Trace(LogEventKey::vlkActivatingComplete);
}

}  // namespace SlgGame
