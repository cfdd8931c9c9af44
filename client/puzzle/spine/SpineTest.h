/*
 * Sets a stage in its constructor and clears it in its destructor: a generated figure goes into
 * the test's resources, the clock is taken over, and the timer and both managers start. A test
 * then moves time only by Frame, or by Wait, which repeats it.
 */
#pragma once
// For tests with skeletons: real bundles, the two managers, and frames as the game runs them.
#include <gtest/gtest.h>

#include "engine/core/TimerMod.h"
#include "engine/core/facade/Common.h"
#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "host/draw/Picture.h"
#include "host/objects/Loop.h"
#include "puzzle/spine/SpineManager.h"
#include "puzzle/spine/SpineResMgr.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/testing/ResourcesTest.h"

namespace Chess::Common {

class SpineStage {
 public:
  using Files = Velkin::Resources::ResourcesTest::Files;

  // Beside the files there is "figure.asset", with these skins and animations; "idle" takes no time and moves the figure to kAtRest,
  // the others take 0.2 s.
  static constexpr float kAtRest = 7;
  // The figure is added to the files before `resources` is built from them, so it is there when
  // the managers start.
  SpineStage(Files files, const std::vector<std::string>& skins, const std::vector<std::string>& animations)
      : resources(WithFigure(std::move(files), skins, animations)) {
    host::Clock::DriveByHand();
    host::Clock::FixedDeltaTime(kFrameSeconds);
    VlkGame::D::InitLogCallback(false, false, false, true);
    VlkGame::TimerMod::Inst().Start();
    Utility::SpineResMgr::Create();
    SpineManager::Create();
  }
  // Undoes the constructor backwards: SpineManager goes before SpineResMgr, which was created
  // first. RunDestroys follows the unloading, to carry out destroys that were put off until the
  // end of a frame.
  ~SpineStage() {
    SpineManager::ReleaseSingle();
    Utility::SpineResMgr::ReleaseSingle();
    host::Scene::UnloadAll();
    host::RunDestroys();
    VlkGame::TimerMod::ClearAllAction();
  }

  // Without `loads`, nothing arrives in it.
  void Frame(bool loads = true) {
    // Waits until all three of the loader's counts are zero, so what earlier frames asked for has
    // arrived before this one runs.
    if (loads) EXPECT_TRUE(resources.Run([&] { return resources->LoaderBusyInfo() == std::array{0, 0, 0}; }));
    // The action is emptied before it is called, so what a callback adds while it runs waits for
    // the next frame.
    std::exchange(VlkGame::Facade::Common::External::NextFrameExecute, nullptr)();
    VlkGame::TimerMod::Inst().Update();
    host::Loop::Run(1, kFrameSeconds);
  }
  void Wait(float seconds) {
    // Rounds to whole frames: 0.2 s is 0.2 / 0.02 = 10 frames, even if the float division falls
    // just short of 10. Less than half a frame runs none.
    for (int frame = 0; frame < std::lround(seconds / kFrameSeconds); ++frame) Frame();
  }

  // Declared before `resources`, so it is built earlier and destroyed later.
  host::LogLines log;
  Velkin::Resources::ResourcesTest resources;

 private:
  static constexpr float kFrameSeconds = 0.02f;

  static Files WithFigure(Files files, const std::vector<std::string>& skins, const std::vector<std::string>& animations) {
    // The text stops inside the open "skins" array, so that the loop can add to it. The next piece
    // closes that array and opens "animations", which the final "]}}" closes.
    std::string figure =
        R"({"SkeletonData": {"texture": "figure.png", "bones": [{"name": "a"}], "slots": [{"bone": "a", "picture": "a"}],
                             "skins": [{"name": "default", "pictures": [{"name": "a", "rect": [0, 0, 1, 1]}]})";
    for (const std::string& skin : skins) figure += R"(, {"name": ")" + skin + "\"}";
    figure +=
        R"(], "animations": [{"name": "idle", "tracks": [{"target": "a", "kind": "Position", "keys": [{"time": 0, "value": [7, 0]}]}]})";
    // These have no tracks. The event at 0.2 is what gives them their length.
    for (const std::string& name : animations) figure += R"(, {"events": [{"time": 0.2, "name": "end"}], "name": ")" + name + "\"}";
    std::vector<uint8_t> png = host::Picture(1, 1).Png();
    files.emplace_back("puzzle/figure.png", std::string(png.begin(), png.end()));
    files.emplace_back("puzzle/figure.asset", figure + "]}}");
    return files;
  }
};

}  // namespace Chess::Common
