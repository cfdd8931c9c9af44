/*
 * Passes the host's frame callbacks on to the engine's root and its application events on to the
 * facade's hooks. Awake makes the object reachable through Inst and subscribes to the events. Each
 * Update first stores the clock and language values that other threads read, then runs the root,
 * the resource sync and the input hooks. Exceptions in the frame passes and in the steps of
 * quitting are caught and logged, so one failure doesn't end the loop or the shutdown.
 */
#include "app/GameMain.h"

#include <atomic>
#include <fstream>

#include "app/RestartMod.h"
#include "engine/core/D.h"
#include "engine/core/VlkRoot.h"
#include "facade/Game.h"
#include "facade/UI.h"
#include "game/GameQuit.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "host/base/InvokeEach.h"
#include "host/device/Preferences.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/window/Input.h"
#include "platform/AnalyticsUtils.h"
#include "platform/PushUtils.h"
#include "platform/SDKUtils.h"
#include "resources/GameConfig.h"
#include "resources/ReadFile.h"
#include "resources/update/AdditionalResourceLogic.h"
#include "resources/update/ResSyncLogic.h"
#include "util/CommonUtil.h"
#include "util/D2.h"

using host::Clock;
using VlkGame::D;

namespace SlgGame {
namespace {

Ref<GameMain> gameMain;
// Copies for other threads, written by the main thread in Update. Each is atomic by itself, but
// two reads may fall on either side of a new frame.
std::atomic<int> frameCount{0};
std::atomic<double> realTime{0}, gameTime{0};
std::atomic<host::SystemLanguage> systemLanguage{host::SystemLanguage::Unknown};

// Runs one step and logs whatever it throws, under the given name. The rest of that step is lost,
// but the caller goes on.
template <class Step>
void Guard(std::string_view name, Step step) {
  try {
    step();
  } catch (...) {
    D::Error(std::string(name) + host::ExceptionText());
  }
}

}  // namespace

GameMain::GameMain() = default;
GameMain::~GameMain() = default;
GameMain* GameMain::Inst() { return gameMain; }

void GameMain::Awake() {
  gameMain = this;
  host::Application::FocusChanged() += {this, &GameMain::OnApplicationFocus};
  host::Application::PauseChanged() += {this, &GameMain::OnApplicationPause};
  host::Application::LowMemory() += {this, &GameMain::OnLowMemory};
  host::Application::Quitting() += {this, &GameMain::OnApplicationQuit};
  host::Scene::ActiveChanged() += {this, &GameMain::OnActiveSceneChanged};
}

// Only the two sync objects go here; the application object stays until the component itself is
// destroyed.
void GameMain::OnDestroy() {
  resSync.reset();
  additionalSync.reset();
}

void GameMain::App(std::unique_ptr<Velkin::IApplication> value) { app = std::move(value); }
void GameMain::ResSync(std::unique_ptr<ResSyncLogic> value) { resSync = std::move(value); }
void GameMain::AdditionalSync(std::unique_ptr<AdditionalResourceLogic> value) { additionalSync = std::move(value); }
int GameMain::FPS() const { return app ? app->LastFPS() : 0; }
// The main thread asks the clock directly; other threads get the copy, which is 0 until the first
// Update.
int GameMain::SafeFrameCount() { return CommonUtil::IsRunInMainThread() ? Clock::FrameCount() : frameCount.load(); }
float GameMain::SafeRealTimeSinceStartup() {
  return Clock::Coarse(CommonUtil::IsRunInMainThread() ? Clock::RealTimeNow() : realTime.load());
}
float GameMain::SafeTime() { return Clock::Coarse(CommonUtil::IsRunInMainThread() ? Clock::Time() : gameTime.load()); }
// Other threads get Unknown until the first Update has run.
host::SystemLanguage GameMain::SafeSystemLanguage() {
  return CommonUtil::IsRunInMainThread() ? host::Device::Current().language : systemLanguage.load();
}

void GameMain::Update() {
  // The copies come before the guarded part, so they stay current even in a frame where the root
  // throws.
  frameCount = Clock::FrameCount();
  realTime = Clock::RealTime();
  gameTime = Clock::Time();
  systemLanguage = host::Device::Current().language;
  host::Preferences::SaveNowAndThen();
  // All of this shares one guard: if the root throws, the resource sync and the input of that
  // frame are left out.
  Guard("IVlkRoot Update", [&] {
    if (root) root->Update();
    if (resSync) resSync->Update();
    int touches = host::Input::TouchCount();
    // Only a change in the number of fingers is told. Going from 0 to 2 calls OnTouched(true)
    // once, and from 2 to 1 calls OnTouched(false). If one finger replaces another between two
    // frames, nothing is called.
    if (touches != lastTouchCount_) {
      bool more = touches > lastTouchCount_;
      // Stored before the hook runs, so a hook that throws isn't called again for the same change.
      lastTouchCount_ = touches;
      Facade::Game::OnTouched(more);
    }
    if (host::Input::KeyUp(host::Key::Back)) {
      host::Console::Write(host::LogType::Log, "Input KeyCode.Escape");
      Facade::Game::OnAndroidKeyEscape();
    }
  });
}

void GameMain::LateUpdate() {
  Guard("IVlkRoot LateUpdate", [&] {
    if (root) root->LateUpdate();
    using host::Screen;
    // The fields start at -1, which no real screen size matches, so the first pass reports the
    // screen. After that the hook runs only when the size or orientation differs from the last
    // report.
    if (Screen::Width() == screenWidth_ && Screen::Height() == screenHeight_ && Screen::Orientation() == orientation_) return;
    screenWidth_ = Screen::Width();
    screenHeight_ = Screen::Height();
    orientation_ = Screen::Orientation();
    Facade::UI::OnScrrenInfoChange(screenWidth_, screenHeight_, orientation_);
  });
}

void GameMain::FixedUpdate() {
  Guard("IVlkRoot FixedUpdate", [&] {
    if (root) root->FixedUpdate();
  });
}

void GameMain::OnApplicationFocus(bool focus) {
  if (!focus) host::InvokeEach(Facade::Game::OnApplicationFocusLost);
  D2::LogImportant(host::Format("OnApplicationFocus focues={0}", focus));
}

void GameMain::OnApplicationPause(bool pause) {
  // Set before the hooks, so that they already see the new value.
  ApplicationPaused = pause;
  if (pause) {
    Facade::Game::TraceEventLog(Analytics::LogEventKey::appBackgroundExecute);
    host::InvokeEach(Facade::Game::OnApplicationPause);
  } else {
    host::InvokeEach(Facade::Game::OnApplicationResume);
  }
  D2::LogImportant(host::Format("OnApplicationPause pause={0}", pause));
}

void GameMain::OnActiveSceneChanged(host::Scene* before, host::Scene* now) {
  host::InvokeEach(Facade::Game::OnActiveSceneChanged, before, now);
  D2::LogImportant("OnActiveSceneChanged oldScene=" + (before ? before->Name() : "") + " newSceneName=" + (now ? now->Name() : ""));
}

void GameMain::OnLowMemory() {
  host::InvokeEach(Facade::Game::OnLowMem);
  D2::LogImportant("OnLowMemory");
}

void GameMain::OnApplicationQuit() {
  // Whatever fails, the rest still ends in order.
  auto step = [](auto run) { Guard("OnApplicationQuit Error!\n", run); };
  step([] { ZarnThird::PushUtils::Dispose(); });
  // The state changes while the application and the root still exist; both are ended in the steps
  // below.
  step([] { GameState::EnterState(GameState::QUIT); });
  step([&] { WriteComponents(); });
  step([&] {
    if (app) app->OnApplicationQuit();
  });
  step([&] {
    if (root) root->OnDestroy();
  });
  step([] { Analytics::AnalyticsUtils::Dispose(); });
  // The log is closed right after its last entry, once the root and the analytics have ended, so
  // that their steps can still write to it.
  step([] {
    D2::LogImportant("OnApplicationQuit");
    D2::CloseImportantLog();
  });
  step([] { ZarnThird::SDKUtils::CloseEventLog(); });
}

void GameMain::WriteComponents() const {
  // With no names gathered, no file is made and an older one stays as it is.
  if (components.empty()) return;
  std::ofstream file("components.txt");
  for (const std::string& name : components) file << "new " << name << "();\n";
  // A stream that failed to open or write throws nothing by itself. The flush shows either
  // failure, and the guard in OnApplicationQuit logs the exception.
  if (!file.flush()) throw std::runtime_error("components.txt can't be written");
}

STTask<std::string> GameMain::GetBytes(std::string url) {
  std::string bytes = co_await Velkin::Resources::ReadBytes(url);
  // This only adds to the log, as errors so that the lines stand out; the bytes are returned
  // unchanged, even when empty.
  if (GameConfig::FORCE_OPEN_DEBUG && Velkin::Resources::IsReadByWeb(url)) {
    if (bytes.empty()) D::Error("GetBytes filelength: req.downloadHandler.data == 0   " + url);
    else D::Error("GetBytes filelength: {0}  {1}", bytes.size(), url);
  }
  co_return bytes;
}
STTask<std::string> GameMain::GetText(std::string url) { return Velkin::Resources::ReadText(std::move(url)); }

void GameMain::GameQuit() { SlgGame::GameQuit(); }

void GameMain::RestartGame() {
  // A second call during a restart does nothing.
  if (GameState::CurrentState() == GameState::RESTART) return;
  if (GameState::CurrentState() == GameState::LOGIN) {
    GameState::EnterState(GameState::RESTART);
    return;
  }
  // In any state but LOGIN the state machine isn't used: the refusal is logged and a native
  // restart is tried.
  D::Error("不支持在" + GameState::CurrentStateName() + "状态下调用重启函数！");
  RestartMod::TryNativeRestart();
}

}  // namespace SlgGame
