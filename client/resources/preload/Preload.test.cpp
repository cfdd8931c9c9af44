/*
 * Drives preload packs through their life with a clock moved by hand: loading, progress, timeout,
 * release, and steps that change their own pack. Most of the first group goes through the one
 * PreLoadMod and a small packed asset folder, and collects the callbacks as words in a string. The
 * screen tests update a pack directly, without PreLoadMod, and look at what the UI shows. In both,
 * a pack's first update starts it, and its synchronous steps do not run before the second.
 */
#include "facade/Assets.h"
#include "game/GameState.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/preload/PreLoadMod.h"
#include "resources/preload/PreloadPack.h"
#include "resources/testing/ResourcesTest.h"
#include "ui/framework/UITest.h"

using namespace SlgGame;
using namespace SlgGame::Preload;
using Velkin::Resources::ResourcesTest;

namespace {

struct PreloadTest : testing::Test {
  PreloadTest() { host::Clock::DriveByHand(); }
  ~PreloadTest() override {
    // The module outlives the test. Packs left in it would reach the next one with callbacks that
    // point to this fixture, and the body runs while `resources` still exists for their release.
    mod.Dispose();
    host::Clock::DriveByItself();
  }
  std::shared_ptr<PreloadPack> Add(const std::string& name) {
    auto pack = std::make_shared<PreloadPack>(name);
    pack->OnComplete = [this] { heard += "complete "; };
    pack->OnTimeout = [this] { heard += "late "; };
    pack->OnProgress = [this](float progress) { heard += Format("{0:F2} ", progress); };
    mod.AddPack(pack);
    return pack;
  }
  void Pass(float seconds) {
    constexpr float kFrame = 0.25f;
    // Runs at least once, so Pass(0) is one frame in which no time goes by. Pass(1) makes four
    // frames of a quarter second.
    do {
      host::Clock::Advance(std::min(seconds, kFrame));
      host::Clock::NextFrame();
      mod.Update();
    } while ((seconds -= kFrame) > 0);
  }
  bool Loads() { return resources->CachedBundleCount() > 0; }

  ResourcesTest resources{
      {{"town/note.txt", "text"},
       {"town/House.prefab", "{}"},
       {"ui/Preload.asset", R"({"SlgGame.UIPreloadConfig": {"UIPreloadResMap": [{"uiPrefabName": "House.prefab"}]}})"}}};
  PreLoadMod& mod = PreLoadMod::Inst();
  std::string heard;
};

TEST_F(PreloadTest, APackKeepsWhatItLoadedForAWhile) {
  auto pack = Add("town");
  int steps = 0;
  pack->AddItem(std::make_shared<PreloadAsset>("note.txt"));
  pack->AddItem(std::make_shared<PreloadInstantiateAsset>("House.prefab"));
  for (int i = 0; i < 2; ++i) pack->AddItem(std::make_shared<PreloadCustomAction>([&] { ++steps; }));
  Pass(0);
  EXPECT_EQ(steps, 0);
  Pass(0);
  // Both actions have run and neither asset has arrived, as the resource manager was not updated
  // yet: 2 of 4 items.
  EXPECT_EQ(heard, "0.50 ");
  ASSERT_TRUE(resources.Run([&] {
    mod.Update();
    return heard.ends_with("complete ");
  }));
  EXPECT_TRUE(steps == 2 && pack->GetProgress() == 1);
  // Release needs more than LifeTime, so after exactly 300 seconds the pack is still there. The
  // first frame of the next second, at 300.25, ends it.
  Pass(300);
  resources->ForceGC();
  EXPECT_TRUE(Loads() && mod.GetPack("town"));
  Pass(1);
  resources->ForceGC();
  EXPECT_TRUE(!Loads() && !mod.GetPack("town"));
}

TEST_F(PreloadTest, WhatComesTooLateIsNotKept) {
  auto pack = Add("town");
  pack->MaxTime = 5;
  pack->AddItem(std::make_shared<PreloadAsset>("nowhere.txt"));
  pack->AddItem(std::make_shared<PreloadAsset>("note.txt"));
  Pass(0);
  pack->Pause();
  Pass(4);
  pack->Resume();
  // Paused time counts: 4 seconds and five frames of 0.25 make 5.25, which is over 5. Were the
  // pause left out, 2 seconds would not be late.
  Pass(2);
  EXPECT_EQ(heard, "late ");
  // The items still wait, so Release has nothing to give back for them. Taking them out of the
  // pack destroys them, and what arrives later finds no taker.
  mod.RemovePack("town");
  resources.Run([&] { return resources->LoaderBusyInfo() == std::array{0, 0, 0}; });
  resources->ForceGC();
  EXPECT_FALSE(Loads());
}

TEST_F(PreloadTest, SlowStepsAreSpreadOverFrames) {
  auto pack = Add("steps");
  int steps = 0;
  for (int i = 0; i < 5; ++i)
    pack->AddItem(std::make_shared<PreloadCustomAction>([&] {
      ++steps;
      // Two steps use 32 of the 30 milliseconds a frame allows, so a third has to wait. The five
      // steps are done after 2, 4 and 5.
      host::Clock::Advance(0.016);
    }));
  Pass(0);
  Pass(0);
  EXPECT_LE(steps, 2);
  Pass(0);
  Pass(0);
  Pass(0);
  Pass(0);
  EXPECT_TRUE(steps == 5 && heard.ends_with("complete "));
}

TEST_F(PreloadTest, AStepMayAddToItsPackOrEndIt) {
  auto pack = Add("steps");
  std::string steps;
  pack->AddItem(std::make_shared<PreloadCustomAction>([&] {
    steps += "a";
    pack->AddItem(std::make_shared<PreloadCustomAction>([&] {
      steps += "b";
      // The first step's additions are visited in the same frame. Removing the pack here empties
      // its list, so the loop ends before "c".
      mod.RemovePack("steps");
    }));
    pack->AddItem(std::make_shared<PreloadCustomAction>([&] { steps += "c"; }));
  }));
  Pass(0);
  Pass(0);
  Pass(0);
  EXPECT_EQ(steps, "ab");
}

TEST_F(PreloadTest, ScreensComeFromAConfiguration) {
  // These hooks refer to the fixture, so they are set back to null before the test ends.
  Facade::Assets::GetAssetSync = [&](const std::string& name) { return resources->GetAssetSync(name); };
  Facade::Assets::ReleaseAsset = Func<void, const std::string&>([&](const std::string& name) { resources->ReleaseAsset(name); });
  std::vector<std::string> screens;
  auto first = mod.PreloadUIByConfig("Preload.asset", true, screens);
  EXPECT_EQ(screens, std::vector<std::string>{"House.prefab"});
  EXPECT_FALSE(mod.PreloadUIByConfig("note.txt", true, screens));
  EXPECT_EQ(mod.GetPack("preloadui"), first);
  // `first` still holds the old pack, so the new one cannot have the same address by chance.
  EXPECT_NE(mod.PreloadUIByConfig("Preload.asset", true, screens), first);
  Facade::Assets::GetAssetSync = nullptr;
  Facade::Assets::ReleaseAsset = nullptr;

  GameState::EnterState(GameState::RESSYNC);
  mod.Enable(true);
  EXPECT_FALSE(mod.Enable());
  GameState::EnterState(GameState::NONE);
  mod.Enable(true);
  EXPECT_TRUE(mod.Enable());
}

class TestScreen : public VlkGame::UILogicBase {};
REGISTER_UI("UI-Shop.prefab", TestScreen);

using PreloadScreenTest = VlkGame::UITest;

TEST_F(PreloadScreenTest, AScreenIsOpenedAndClosedBehindTheScenes) {
  frames.SetDelayDestroyTime("UI-Shop.prefab", 1);
  Template("UI-Shop.prefab", 100);
  PreloadPack pack;
  pack.AddItem(std::make_shared<PreloadUIInitAndShow>("UI-Shop.prefab", std::any(), false));
  pack.Update();
  // The step counts as soon as it is begun, so the pack is complete here while the screen is still
  // open out of sight. The third update closes it.
  pack.Update();
  EXPECT_TRUE(frames.IsUILoaded("UI-Shop.prefab"));
  EXPECT_FALSE(UI::IsVisible("UI-Shop.prefab"));
  pack.Update();
  Run(2);
  EXPECT_FALSE(frames.GetFrame("UI-Shop.prefab"));  // like any other that is closed
  frames.ClearDelayDestroyTime();
}

TEST_F(PreloadScreenTest, AScreenThatThePlayerHasOpenedStaysOpen) {
  Template("UI-Shop.prefab", 100);
  // The player may come before the preload opens the screen, or between its opening and the update
  // that would close it.
  for (bool before : {true, false}) {
    if (before) UI::ShowUI("UI-Shop.prefab");
    PreloadPack pack;
    pack.AddItem(std::make_shared<PreloadUIInitAndShow>("UI-Shop.prefab", std::any(), false));
    pack.Update();
    pack.Update();
    if (!before) UI::ShowUI("UI-Shop.prefab");
    pack.Update();
    EXPECT_TRUE(UI::IsVisible("UI-Shop.prefab")) << before;
    frames.HideAllFrames(true, {});
  }
}

}  // namespace
