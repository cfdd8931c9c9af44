/*
 * Drives the launch screen, the alert box and the opening video with the prefabs from the sample
 * assets, and reads the results from the texts and the visible objects below "UI Root". The tests
 * speak to the screens mostly through the hooks in Facade::Game, as the start-up code does. The
 * last three tests need no screens: they check what a restart forgets, which callbacks of the next
 * frame survive it, and that a late video does not start the game twice.
 */
#include <filesystem>
#include <fstream>

#include "app/GameMain.h"
#include "app/RestartMod.h"
#include "app/ZarnApplication.h"
#include "army/data/UnitConfig.h"
#include "army/data/UnitInfo.h"
#include "engine/core/ModuleMgr.h"
#include "engine/core/VlkRoot.h"
#include "engine/core/facade/Common.h"
#include "engine/core/testing/IdleApplication.h"
#include "facade/Assets.h"
#include "facade/Game.h"
#include "game/GameState.h"
#include "game/OpStateMain.h"
#include "game/TimeMod.h"
#include "game/launch/AlertLogic.h"
#include "game/launch/ResSyncLoading.h"
#include "game/launch/VideoBackground.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/assets/Pack.h"
#include "host/base/Folders.h"
#include "host/canvas/Text.h"
#include "host/device/Preferences.h"
#include "host/testing/Media.h"
#include "host/testing/TempFolder.h"
#include "host/testing/Wait.h"
#include "host/video/VideoPlayer.h"
#include "puzzle/level/Events.h"
#include "resources/update/ResSyncLogic.h"
#include "ui/framework/UITest.h"

using namespace SlgGame;
using Facade::Game;

namespace {

// The screens that the game comes with.
class LaunchScreens : public VlkGame::UITest {
 protected:
  // The data folder is set before the preferences are reloaded, so that each test begins with
  // those of its own empty folder. The prefabs, the picture and the font are packed in memory and
  // take the place of the built-in bundle.
  void SetUp() override {
    UITest::SetUp();
    host::Folders::PersistentData(folder / "data");
    host::Preferences::Reload();
    std::vector<host::PackFile> files;
    for (const char* name : {"Launch/LaunchUI/UI-Launch.prefab", "Launch/LaunchUI/UI-VideoBg.prefab",
                             "Launch/AlertUI/UI-Alert.prefab", "Launch/LaunchUI/loading01.png", "panel.png", "Fonts/Main.ttf"}) {
      std::ifstream file(std::string("sample/assets/builtin/") + name, std::ios::binary);
      files.push_back({name, std::string(std::istreambuf_iterator<char>(file), {})});
    }
    host::BuiltIn::Use(host::AssetBundle::OpenMemory(host::PackBundle(files)));
  }
  void TearDown() override {
    UITest::TearDown();
    host::Preferences::Save();  // a save in the background would find no folder, and tell so in the next test
    host::BuiltIn::Use(nullptr);
    host::AssetBundle::UnloadAll();
  }
  // Looks only below "UI Root" and gives null for a path that is not there. Words() does not check
  // for that, so a test must know that the screen is up before it reads a text.
  static GameObject* Find(const std::string& path) {
    GameObject* root = GameObject::Find("UI Root");
    auto* found = root->transform()->Find(path);
    return found ? found->gameObject() : nullptr;
  }
  static std::string Words(const std::string& path) { return Find(path)->GetComponent<host::Text>()->text(); }

  host::TempFolder folder;
};

// Follows the bar from its first value to the end. ShowLaunch starts it at 0.02 and lets it move
// to 0.15 within 8 seconds; real download numbers then take over.
TEST_F(LaunchScreens, TheBarFillsAndTheScreenGoesWhenAllIsDone) {
  const std::string tips = "UI-Launch/Root/LoadingUI/TxtTips", percent = "UI-Launch/Root/LoadingUI/Text/JinduPercent";
  ResSyncLoading::ReadAhead();
  VlkGame::FrameMgr::Inst().ShowUI(false);
  ResSyncLoading::PreloadUI();
  ResSyncLoading loading;
  Game::ShowLaunch("Loading...", 8, 0.15f);
  EXPECT_FLOAT_EQ(Game::GetLaunchProgress(), 0.02f);
  // The three dots of the tip are animated: ten updates add one dot, and after the third they
  // start again with none. That is why the first text has no dots although the tip was given with
  // three.
  for (const char* shown : {"Loading", "Loading.", "Loading..", "Loading...", "Loading"}) {
    EXPECT_EQ(Words(tips), shown);
    for (int i = 0; i < 10; ++i) {
      Run(0);
      loading.Update();
    }
  }
  Run(2.5f);
  EXPECT_NEAR(Game::GetLaunchProgress(), 0.07f, 0.01f);
  // Together with the 2.5 seconds above this is 8.5, more than the 8 asked for, so the bar must
  // have stopped at its target.
  Run(6);
  EXPECT_EQ(Words(percent), "15.0%");
  // 1258291 / 2726298 is 0.4615, shown as 46.2%. Divided by 1048576, the sizes are 1.2 and 2.6.
  loading.SetProgressInfo(1'258'291, 2'726'298);
  EXPECT_EQ(Words(percent), "46.2%[1.2Mb/2.6Mb]");
  EXPECT_NEAR(Game::GetLaunchProgress(), 0.4615f, 0.001f);

  // The request to hide is not enough by itself. The screen stays active until the loading is
  // reported complete as well, and then it also takes its ShowLaunch hook away.
  Game::HideAllResSyncLoading();
  EXPECT_TRUE(loading.IsActive());
  Game::OnResSyncLoadingComplete();
  EXPECT_FALSE(loading.IsActive() || Find("UI-Launch") || Game::ShowLaunch);
}

// Goes through a first start whose screen was hidden by a story, and then a restart on the same
// GameMain. The screen must come back, and must outlive the completion of the content update,
// because the game itself still has to load.
TEST_F(LaunchScreens, ARestartShowsItsScreenUntilTheGameIsThere) {
  ResSyncLoading::PreloadUI();
  auto* main = GameObject::Create("main")->AddComponent<GameMain>();
  main->ResSync(std::make_unique<ResSyncLogic>());
  ResSyncLogic& sync = *main->resSync;
  VlkGame::FrameMgr::Inst().ShowUI(false);  // the opening story plays already
  Game::HideAllResSyncLoading();
  Game::OnResSyncLoadingComplete();
  VlkGame::FrameMgr::Inst().ShowUI(true);
  EXPECT_FALSE(Find("UI-Launch"));

  RestartMod::ShowLaunchScreen();
  Game::ShowLaunch("Restarting...", 0, 1);
  EXPECT_EQ(Words("UI-Launch/Root/LoadingUI/TxtTips"), "Restarting") << "also while the old game goes down";
  sync.Begin();
  sync.ReportDownloadSize(0, 1000);
  // The second number is lower than the first, as when a download begins again. The bar keeps the
  // highest value: 600 of 1000 bytes, 60.0%.
  for (int bytes : {600, 30}) sync.UpdateDownloadProgress(bytes);
  EXPECT_EQ(Words("UI-Launch/Root/LoadingUI/Text/JinduPercent"), "60.0%[600Bytes/1000Bytes]") << "a failed download may go on";
  Game::OnResSyncLoadingComplete();  // of the content
  sync.DoFakeSuccess();
  ASSERT_TRUE(Find("UI-Launch"));
  Game::ShowLaunch("Loading...", 8, 0.15f);
  Game::OnResSyncLoadingComplete();
  // Ten frames bring the first dot, which shows that the new tip is alive while the bar stays at
  // 100%.
  for (int i = 0; i < 10; ++i) Run(0);
  EXPECT_EQ(Words("UI-Launch/Root/LoadingUI/TxtTips"), "Loading.");
  EXPECT_EQ(Words("UI-Launch/Root/LoadingUI/Text/JinduPercent"), "100%");
  log.Take();  // the texts are missing here
}

// A button shows only when it was given something to do. Each callback adds its word to said, so
// the final string tells which ones ran and in what order.
TEST_F(LaunchScreens, AQuestionHasTheButtonsThatDoSomething) {
  const std::string box = "UI-Alert/Root/InterfaceSecondary/", ok = box + "BtnsRoot/BtnOk", cancel = box + "BtnsRoot/BtnCancel";
  std::string said;
  auto says = [&](const char* what) {
    // Adds "open" if the box can still be found while the callback runs. The expected string has
    // none, so the box must be gone before the callback is called, which lets a callback ask the
    // next question.
    return Func<void>([&said, what] { said += what + std::string(Find("UI-Alert") ? " open " : " "); });
  };
  auto& alert = AlertLogic::Inst();
  alert.ShowAlert("Notice", "First", says("old"));
  // Replaces the first question before it was answered. The callback "old" must not run for it,
  // neither now nor later.
  alert.ShowAlert("Notice", "Really?", says("ok"), says("cancel"), {}, "Yes", "No");
  Run(0);
  EXPECT_EQ(Words(box + "TxtTitle") + Words(box + "TxtDes") + Words(ok + "/TxtOk") + Words(cancel + "/TxtCancel"),
            "NoticeReally?YesNo");
  EXPECT_FALSE(Find(box + "BtnClose")->ActiveSelf());
  Tap(Find(ok));
  alert.ShowAlert("Notice", "Again?", {}, says("cancel"), says("close"));
  Run(0);
  EXPECT_FALSE(Find(ok)->ActiveSelf());
  Tap(Find(cancel));
  alert.ShowAlert("Notice", "Again?", {}, {}, says("close"));
  Run(0);
  Tap(Find(box + "BtnClose"));
  EXPECT_EQ(said, "ok cancel close ");
  EXPECT_FALSE(alert.Shown());

  alert.ShowAlert("Notice", "First", says("old"));
  VlkGame::FrameMgr::Inst().ShowUI(false);  // a story begins
  alert.ShowAlert("Notice", "Really?", [] {});
  // Searches the whole scene by name, not only below "UI Root", since the ordinary screens are
  // hidden during the story.
  EXPECT_TRUE(GameObject::Find("UI-Alert")) << "it is asked in the story";
  alert.PressOk();
  VlkGame::FrameMgr::Inst().ShowUI(true);
  // The question left from before the story was replaced by the one asked in it, so showing the
  // screens again must not bring it back.
  EXPECT_FALSE(GameObject::Find("UI-Alert"));
}

// Hears when the start-up may go on.
struct Application : Velkin::IdleApplication {
  // Counts only a call that comes when the video no longer counts as playing. A start that came
  // too early would add nothing, and the wait for ready in the test would fail.
  void OnEngineReady() override { ready += !Game::IsVideoBgPlayed(); }
  int ready = 0;
};

// Each case must end with exactly one start of the engine, whichever way the video goes. Only a
// clip that was really seen sets IsSkipVideo; a torn one leaves it at 0.
TEST_F(LaunchScreens, TheVideoHoldsTheStartUntilItEndsIsSkippedOrFails) {
  std::string clip = folder / "clip.mp4", torn = folder / "torn.mp4";
  host::WriteRedClip(clip, 1);
  std::ofstream(torn) << "no video";
  auto* main = GameObject::Create("main")->AddComponent<GameMain>();
  struct {
    const char* how;
    const std::string& file;
    bool skips;
    int seen;
  } cases[] = {{"ends", clip, false, 1}, {"is skipped", clip, true, 1}, {"fails", torn, false, 0}};
  for (auto& one : cases) {
    SCOPED_TRACE(one.how);
    // Otherwise the IsSkipVideo written by the case before would still be set here.
    host::Preferences::DeleteAll();
    auto owned = std::make_unique<Application>();
    Application& application = *owned;
    // The application must be in place before the video ends, as the start is reported to
    // main->app.
    main->app = std::move(owned);
    ResSyncLoading::PreloadUI();
    ResSyncLoading loading;
    loading.BeginLoad();
    VideoBackground* video = ResSyncLoading::videoBackGround;
    video->_videoplayer->Source(one.file);
    GameObject *words = Find("UI-Launch/Root/LoadingUI"), *skip = Find("UI-VideoBg/Skip"), *picture = Find("UI-VideoBg/Video");

    if (one.skips) {  // it was opened ahead
      video->_videoplayer->gameObject()->SetActive(true);
      video->_videoplayer->Prepare();
      ASSERT_TRUE(host::WaitFor([&] {
        Run(0);
        return video->_videoplayer->IsPrepared();
      }));
    }
    Game::OnVideoBgStateChange(VideoBgStatus::Show);
    EXPECT_TRUE(Game::IsVideoBgPlayed());
    // The torn clip never shows a picture, so there is nothing to wait for in that case.
    if (one.seen) {
      ASSERT_TRUE(host::WaitFor([&] {
        Run(0);
        return picture->ActiveSelf();
      }));
      EXPECT_TRUE(skip->ActiveSelf() && !words->ActiveSelf());
      EXPECT_EQ(application.ready, 0);
    }
    if (one.skips) Tap(skip);
    ASSERT_TRUE(host::WaitFor([&] {
      Run(0);
      return application.ready > 0;
    }));
    EXPECT_EQ(application.ready, 1);
    EXPECT_TRUE(words->ActiveSelf() && !skip->ActiveSelf() && !picture->ActiveSelf());
    EXPECT_EQ(host::Preferences::GetInt("IsSkipVideo"), one.seen);

    // Asking for the video a second time must not play it again.
    Game::OnVideoBgStateChange(VideoBgStatus::Show);  // it is over
    Run(1);
    EXPECT_FALSE(Game::IsVideoBgPlayed() || video->_videoplayer->IsPlaying());
    Game::OnVideoBgStateChange(VideoBgStatus::Remove);
    EXPECT_FALSE(Find("UI-VideoBg"));
    // Only the torn clip may leave messages in the log. Taking them here also empties the log for
    // the next case.
    EXPECT_EQ(log.Take().empty(), bool(one.seen));
  }
}

TEST(RestartMod, ForgetsTheOldContentAndWhereThePlayerWas) {
  using namespace ECS::Zarn;
  using Assets::AOTAssembly::Game::Link::Events;
  UnitInfoTable::AddUnitInfo(std::make_shared<UnitInfo>(UnitInfo{.unitId = 5}));
  UnitConfigCache::GetOrAddUnitConfig(*UnitInfoTable::GetUnitInfo(5));
  Events::AddConfig("first", LinkConfig::PBLevelSetting::New().get());
  // The hook says yes to every name while the question is asked once, and is then removed. After
  // the restart it can't be the source of an answer, so a remembered one would show.
  Facade::Download::AssetExist = [](const std::string&) { return true; };
  EXPECT_TRUE(Events::GetConfig("first") && Facade::Assets::AssetIsExist("Wolf.prefab"));
  Facade::Download::AssetExist = nullptr;
  GameState::HomeState(EHomeState::InHome);
  OpStateMain::CurrentState = eOpState::MoveCity;
  GameState::EnterState(GameState::PreLOADING);
  // This call only queues WaitFrame, which in turn queues Finish. The loop below plays those
  // frames, and clears the queue before it runs each step, because a step may queue the next one
  // while it runs.
  RestartMod::TryInGameRestart();
  while (auto next = std::exchange(VlkGame::Facade::Common::External::NextFrameExecute, nullptr)) next();
  EXPECT_FALSE(UnitInfoTable::GetUnitInfo(5) || UnitConfigCache::GetUnitConfig(5));
  EXPECT_FALSE(Events::GetConfig("first") || Facade::Assets::AssetIsExist("Wolf.prefab"));
  EXPECT_TRUE(GameState::HomeState() == EHomeState::OutHome && OpStateMain::CurrentState == eOpState::None);
  EXPECT_NE(GameState::CurrentState(), GameState::PreLOADING) << "nobody would hear of it at the new start";
}

// The restart sits between two callbacks of the same frame. The one before it runs; the one after
// it belongs to the old game and must be dropped, while the step queued by the restart stays.
TEST(ZarnApplication, WhatWaitsForTheFrameOfARestartEndsWithTheOldGame) {
  auto& next = VlkGame::Facade::Common::External::NextFrameExecute;
  VlkGame::ModuleMgr::Inst().AddModule(&TimeMod::Inst());
  ZarnApplication application;
  application.InitializeEngine();
  std::string ran;
  next = [&] { ran += "before "; };
  next += &RestartMod::TryInGameRestart;
  next += [&] { ran += "after "; };
  application.Update();
  EXPECT_EQ(ran, "before ");
  EXPECT_TRUE(next) << "the new start";
  // Replaces the queued step, so the restart is not carried on here. Quitting must still run what
  // waits for a next frame.
  next = [&] { ran += "at quitting"; };
  application.OnApplicationQuit();
  EXPECT_EQ(ran, "before at quitting");
}

// A module is registered already, as in a running game. Had OnEngineReady gone through the start
// again, it would have added a handler to QuiteGame2Rsync.
TEST(ZarnApplication, AVideoThatEndsWhileTheGamePlaysDoesNotStartItAgain) {
  auto& modules = VlkGame::ModuleMgr::Inst();
  modules.AddModule(&TimeMod::Inst());
  ZarnApplication().OnEngineReady();
  EXPECT_EQ(Game::QuiteGame2Rsync.Count(), 0);
  modules.Dispose();
}

}  // namespace
