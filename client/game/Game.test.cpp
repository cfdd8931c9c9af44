/*
 * Tests the basics of the game: server time, timeouts, state changes, the important log, touch
 * input, load progress, the list that may change while it is walked, and asset lookups. The
 * fixture drives the clock by hand, so a test advances time, starts a frame and then updates the
 * module in question. Most of these modules are singletons or static, so what a test sets in them
 * outlives it unless it is put back.
 */
#include <filesystem>
#include <fstream>

#include "engine/core/D.h"
#include "engine/core/ModuleMgr.h"
#include "engine/core/facade/Common.h"
#include "facade/Assets.h"
#include "facade/Touch.h"
#include "game/GameState.h"
#include "game/LoadProgress.h"
#include "game/SafeList.h"
#include "game/TimeMod.h"
#include "game/TimerModPasueBack.h"
#include "game/input/InputMod.h"
#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/base/LogLines.h"
#include "host/objects/Loop.h"
#include "host/testing/TempFolder.h"
#include "util/D2.h"

using namespace SlgGame;
using host::Clock;
using host::Input;
using VlkGame::Facade::Common;

namespace {

class GameBasics : public testing::Test {
 protected:
  GameBasics() { Clock::DriveByHand(); }
  ~GameBasics() override {
    Input::Reset();
    // A call still waiting here could refer to locals of the finished test, and would run in the
    // next one.
    Common::External::NextFrameExecute = nullptr;
    Clock::DriveByItself();
  }
  // Takes the call out before running it, so that whatever it schedules waits for the following
  // Next.
  void Next() { std::exchange(Common::External::NextFrameExecute, nullptr)(); }
};

TEST_F(GameBasics, TheServersClockGoesOnBetweenItsAnswers) {
  TimeMod& time = TimeMod::Inst();
  Clock::Advance(12.3456);
  Clock::NextFrame();
  time.OnSyncServerTime(1'700'000'000'000, 301, 28800, true);
  // The result is 150 ahead of the time given: half of 301, cut to a whole number.
  EXPECT_EQ(time.GetServerTimeMS(), 1'700'000'000'150);
  Clock::Advance(2);
  Clock::NextFrame();
  EXPECT_EQ(time.GetServerTimeMS(), 1'700'000'002'150);
  // 1,700,000,000 seconds is 22:13 UTC on 14 November; 28800 seconds more make it 06:13 on the
  // 15th.
  EXPECT_EQ(time.GetServerUtcTimeUI(), "UTC 06:13 11/15");  // eight hours ahead, and the next day
  // Seven hours before 06:13 is 23:13 of the day before. Without the offset both times would fall
  // on the same day.
  EXPECT_EQ(time.DateDiffUTC(time.GetServerTime() - 7 * 3600), 1);
  // Asks for the moment of the sync, so the two seconds since then must not show.
  EXPECT_NEAR(time.GetGameRealtimeFromServerTimeMS(1'700'000'000'150), 12.345f, 1e-3f);

  time.OnSyncServerTime(4 * 3'600'000, 0, 0, false);  // four in the morning
  // At four the next five o'clock is one hour away; at six, below, it is 23 hours away, or 82800
  // seconds.
  EXPECT_EQ(time.GetServerTimeMSDayLater(1, 5), 3600);
  time.OnSyncServerTime(6 * 3'600'000, 0, 0, false);
  EXPECT_EQ(time.GetServerTimeMSDayLater(1, 5), 82800);
  time.OnSyncServerTime(INT64_MAX, INT64_MAX, INT32_MAX, false);
  // The last millisecond of the year 9999: extreme input is held there instead of overflowing.
  EXPECT_EQ(time.GetServerTimeMS(), 253'402'300'799'999);
  EXPECT_FALSE(time.GetServerUtcTimeUI().empty());
  EXPECT_LT(time.GetGameRealtimeFromServerTimeMS(INT64_MIN), 0);

  struct {
    const char* text;
    uint32_t stamp;
  } cases[] = {{"1970-01-02 00:00:00", 86400}, {"1970-01-02T00:00:00", 0}, {"", 0}};
  // Text without a space between date and time gives 0. The texts below have the space but bad or
  // missing numbers, and they throw.
  for (auto& one : cases) EXPECT_EQ(TimeMod::GetTimeStrTimeStamp(one.text), one.stamp) << one.text;
  for (const char* text : {"1970-13-40 00:00:00", "1970-01-01 00", "x-01-01 00:00:00"})
    EXPECT_THROW(TimeMod::GetTimeStrTimeStamp(text), std::invalid_argument) << text;
  // 89999 seconds are 86400 + 3599, and the hours run on past 23 instead of becoming a day.
  EXPECT_EQ(TimeMod::FormatRemainTime(89999, true), "24:59:59");
}

TEST_F(GameBasics, APauseHoldsTimeoutsBackButTheirTimeGoesOn) {
  int calls = 0;
  Func<void> fun = [&] { ++calls; };
  auto run = [&](double seconds) {
    Clock::Advance(seconds);
    Clock::NextFrame();
    TimerModPasueBack::Inst().Update();
    Next();
  };
  TimerModPasueBack::SetTimeout(fun, 5);
  TimerModPasueBack::SetTimeout(fun, 1, true, true);  // starts it anew, in another way
  TimerModPasueBack::Pause(true);
  // Three whole periods of one second go by during the pause.
  run(3.5);
  EXPECT_EQ(calls, 0);
  TimerModPasueBack::Pause(false);
  run(0);
  EXPECT_EQ(calls, 1);  // once for all that was missed
  // A further second brings a further call, so this timeout repeats.
  run(1.1);
  EXPECT_EQ(calls, 2);
  Clock::Advance(1.1);
  Clock::NextFrame();
  // Update has now handed the call to the next frame, but it has not run; the removal has to reach
  // it there as well.
  TimerModPasueBack::Inst().Update();
  TimerModPasueBack::RemoveTimeaction(fun);  // takes back what already waits
  Next();
  EXPECT_EQ(calls, 2);

  TimerModPasueBack::Pause(true);
  // Dispose comes while the pause is on. The new timeout would not fire if the pause outlived it.
  TimerModPasueBack::Inst().Dispose();
  TimerModPasueBack::SetTimeout(fun, 1, false, true);
  run(1.1);
  EXPECT_EQ(calls, 3) << "a restart ends the pause";

  // Time moves on without a new frame, so the frame's own time lags by 5 seconds. A timeout
  // counted from that would be due at once; it must wait its full second from now, which 0.9 + 0.2
  // completes.
  Clock::Advance(5);  // a long frame
  TimerModPasueBack::SetTimeout(fun, 1);
  run(0.9);
  EXPECT_EQ(calls, 3);
  run(0.2);
  EXPECT_EQ(calls, 4);
}

TEST_F(GameBasics, WhatATimeoutHoldsMayRemoveOthersAsItGoes) {
  struct Holder {
    // Fails the test if this timeout is still in the list when the handlers are called below.
    Func<void> tick = [] { ADD_FAILURE(); };
    ~Holder() { TimerModPasueBack::RemoveTimeaction(tick); }
  };
  std::string log;
  {
    auto holder = std::make_shared<Holder>();
    TimerModPasueBack::SetTimeout(holder->tick, 1);
    // After this block the handler is the sole owner of the holder, so removing the handler
    // destroys the holder.
    TimerModPasueBack::SetTimeout([holder] {}, 1);
  }
  for (char name : {'a', 'b', 'c'}) TimerModPasueBack::SetTimeout([&log, name] { log += name; }, 1);
  // Index 1 is the handler that owns the holder. Its destruction calls RemoveTimeaction again from
  // within this removal, and the first entry goes too, leaving a, b and c in their order.
  TimerModPasueBack::RemoveTimeaction(TimerModPasueBack::Functions().at(1).handler);
  for (auto& timeout : TimerModPasueBack::Functions()) timeout.handler();
  EXPECT_EQ(log, "abc");
  // The handlers refer to the local log and must go before it does.
  TimerModPasueBack::ClearAllActions();
}

TEST_F(GameBasics, StateChangesAreToldOnceAndToEveryModule) {
  struct Module : VlkGame::VlkModule {
    std::string* log;
    char name;
    Module(std::string* log, char name) : log(log), name(name) {}
    // One module throws and the next removes itself during the walk; neither may keep c from being
    // told.
    void OnStateChange() override {
      *log += name + std::to_string(GameState::CurrentState());
      if (name == 'a') throw std::runtime_error("a fails");
      if (name == 'b') VlkGame::ModuleMgr::Inst().RemoveModule(this);
    }
  };
  host::LogLines lines;
  // Lets the error about the throwing module reach the captured lines.
  VlkGame::D::EnableError = true;
  std::string log;
  Module a(&log, 'a'), b(&log, 'b'), c(&log, 'c');
  for (Module* module : {&a, &b, &c}) VlkGame::ModuleMgr::Inst().AddModule(module);
  // Two real changes and one repeat lead to a single round, which sees the last state, 50.
  GameState::EnterState(GameState::LOADING);
  GameState::EnterState(GameState::NORMAL);
  GameState::EnterState(GameState::NORMAL);
  EXPECT_EQ(GameState::CurrentStateName(), "NORMAL");
  Next();
  EXPECT_EQ(log, "a50b50c50");
  EXPECT_NE(lines.Take().find("a fails"), std::string::npos);
  // The manager holds pointers to modules on this stack, so it must let go of them before they are
  // destroyed.
  VlkGame::ModuleMgr::Inst().Dispose();
  // Puts the static state back to where it began. The round this schedules is dropped by the
  // fixture.
  GameState::EnterState(GameState::NONE);
  VlkGame::D::EnableError = false;
}

TEST_F(GameBasics, TheImportantLogNumbersItsEntries) {
  host::TempFolder folder;
  host::Folders::PersistentData(folder / "");
  D2::InitImportantLog();
  D2::LogImportant("first\nsecond line");
  // An entry dropped while logging is off still uses up a number, so the last one is numbered 3,
  // not 2.
  D2::Enable = false;
  D2::LogImportant("dropped");
  D2::Enable = true;
  D2::LogImportant("last", host::LogType::Log);
  D2::CloseImportantLog();
  D2::LogImportant("too late");
  std::ifstream file(host::Folders::PersistentData() + "/log/important.log");
  std::string text(std::istreambuf_iterator<char>(file), {});
  // The file opens with the UTF-8 byte order mark.
  EXPECT_THAT(text, testing::StartsWith("\xEF\xBB\xBF\n-----1\nFrame:"));
  EXPECT_THAT(text, testing::HasSubstr("\nfirst\nsecond line\n\n-----3\n"));
  EXPECT_THAT(text, testing::EndsWith("\nlast\n"));
}

TEST_F(GameBasics, FingersTapDragAndZoom) {
  using Facade::Touch;
  std::string log;
  // Makes a handler that takes whatever arguments the event has and just writes its name.
  auto note = [&](const char* name) { return [&log, name](auto...) { log += name; }; };
  Touch::OnSceneClicked = note("click ");
  Touch::OnSingleTouchMoved = note("move ");
  Touch::OnSingleTouchEnd = [&](int, int, bool moved) { log += moved ? "dragged " : "end "; };
  Touch::OnTouchZoomBegin = note("zoom ");
  InputMod& input = InputMod::Inst();
  // Drags in this test are measured against 5 pixels.
  input.MapPixelDragThreshold(5);
  auto frame = [&] {
    host::Loop::Run(1);
    input.Update();
  };

  // A desktop's mouse is a finger.
  auto drag = [&](std::vector<float> steps) {
    Input::SendMouseMove({100, 100});
    frame();
    Input::SendMouseButton(0, true);
    frame();
    for (float x : steps) {
      Input::SendMouseMove({100 + x, 100});
      frame();
    }
    Input::SendMouseButton(0, false);
    // The idle frames let everything that follows the release arrive before the log is taken.
    frame();
    frame();
    frame();
    frame();
    // Emptying the log here lets each drag be compared by itself.
    return std::exchange(log, "");
  };
  EXPECT_EQ(drag({}), "click end ");
  // Added beside the first handler. Its exception must not keep the end of the touch from being
  // told.
  Touch::OnSceneClicked += [](int, int) { throw std::runtime_error("no such building"); };
  EXPECT_EQ(drag({}), "click end ") << "or the camera would stay held";
  EXPECT_EQ(drag({20, 40, 60}), "move move dragged ");  // the first step only begins to drag
  EXPECT_EQ(input.CurrentSaveMode(), InputMod::SaveMode::HIGH);
  // Without new input the high mode has to lapse.
  host::Loop::Run(1, 2);
  input.Update();
  EXPECT_EQ(input.CurrentSaveMode(), InputMod::SaveMode::NORMAL);

  Input::SendMouseButton(0, true);
  frame();
  // A second button held with the first acts as a second finger and begins a zoom.
  Input::SendMouseButton(1, true);
  frame();
  EXPECT_EQ(log, "zoom ");
  for (int button : {0, 1}) Input::SendMouseButton(button, false);
  for (int i = 0; i < 5; ++i) frame();

  // Nothing below clears this flag directly, so the zoom from the wheel shows that Start and
  // Dispose did.
  Touch::DisableMouseScrollEvent = true;
  input.Start();
  input.Dispose();
  log.clear();
  Input::SendScroll({0, 1});
  frame();
  EXPECT_EQ(log, "zoom ") << "a restart gives the wheel back";

  // It may have a touch screen, too.
  log.clear();
  Touch::OnTouchZoomed = note("wider ");
  for (auto phase : {host::TouchPhase::Began, host::TouchPhase::Moved, host::TouchPhase::Ended}) {
    // The fingers stand 100 pixels apart at first and 160 from the second phase on, so there is
    // one change of width to tell.
    const float apart = phase == host::TouchPhase::Began ? 50 : 80;
    Input::SendTouch(1, phase, {200 - apart, 100});
    Input::SendTouch(2, phase, {200 + apart, 100});
    frame();
  }
  EXPECT_EQ(log, "zoom wider ");
  // Short frames come more often than it tells of a finger.
  log.clear();
  Input::SendTouch(1, host::TouchPhase::Began, {100, 100});
  frame();
  // The finger is 4 pixels from its start and then 8, either side of the threshold. Each step is
  // followed by a frame without a new event.
  for (float x : {104.0f, 108.0f}) {
    Input::SendTouch(1, host::TouchPhase::Moved, {x, 100});
    frame();
    frame();
  }
  input.FixedUpdate();
  Input::SendTouch(1, host::TouchPhase::Ended, {108, 100});
  frame();
  EXPECT_EQ(log, "move move dragged ");
  // These handlers write to the local log and would outlast it.
  Touch::OnSceneClicked = Touch::OnSingleTouchMoved = Touch::OnTouchZoomBegin = nullptr;
  Touch::OnTouchZoomed = nullptr;
  Touch::OnSingleTouchEnd = nullptr;
}

TEST_F(GameBasics, AGroupOfLoadsAddsUp) {
  struct Load : ILoadProgressable {
    float part = 0;
    std::string Name() const override { return "load"; }
    bool IsLoaded() const override { return part >= 1; }
    float Progress() const override { return part; }
  };
  auto first = std::make_shared<Load>(), second = std::make_shared<Load>();
  LoadProgressGroup group("town");
  std::string log;
  group.OnProgressChanged = [&](float progress) { log += host::Format("{0} ", progress); };
  group.OnLoaded = [&] { log += "loaded "; };
  group.OnTimeout = [&] { log += "late "; };
  group.Timeout = 2;
  group.EnablePrintLogWhenTimeout = false;
  group.Add(first);
  group.Add(second);
  // Added twice but counted once: (1 + 0.5) / 2 is 0.75, where three entries would give about
  // 0.83.
  group.Add(first);
  group.Start();
  auto run = [&](double seconds) {
    Clock::Advance(seconds);
    Clock::NextFrame();
    LoadProgressHelper::Inst().Update();
  };
  first->part = 1;
  second->part = 0.5f;
  run(0.1);
  run(0.1);
  // Adds 2.4 seconds without progress, past the limit of 2. The timeout is told more than once and
  // does not end the group, which still loads below.
  for (int i = 0; i < 8; ++i) run(0.3);
  EXPECT_EQ(log, "0.75 late late ");
  second->part = 1;
  run(0);
  run(0);
  EXPECT_EQ(log, "0.75 late late 1 loaded ");

  auto givenUp = std::make_unique<LoadProgressGroup>("given up");
  givenUp->Add(first);
  // The group is destroyed from within its own callback; the update must notice and not go on to
  // OnLoaded, although the load is complete.
  givenUp->OnProgressChanged = [&](float) { givenUp.reset(); };
  givenUp->OnLoaded = [] { FAIL(); };
  givenUp->Start();
  run(0);
  EXPECT_FALSE(givenUp);

  LoadProgressGroup ended("ended");
  ended.Add(first);
  // The same with Dispose: the object lives on, but it may not report that it has loaded.
  ended.OnProgressChanged = [&](float) { ended.Dispose(); };
  ended.OnLoaded = [] { FAIL(); };
  ended.Start();
  run(0);
}

TEST_F(GameBasics, WhatIsRemovedWhileAListIsWalkedGoesAfterwards) {
  SafeList<int> list;
  list.assign({1, 2, 3});
  std::string seen;
  EXPECT_THROW(list.SafeRun([&](int item) {
    seen += std::to_string(item);
    list.Remove(item);
    // An index out of range removes nothing, or 3 would be missing at the end.
    list.RemoveAt(-1);
    if (item == 2) throw std::runtime_error("stop");
  }),
               std::runtime_error);
  EXPECT_EQ(seen, "12");
  // The removals asked for before the exception are still carried out; 3 was never reached and
  // stays.
  EXPECT_EQ(list, std::vector<int>{3});

  list.assign({1, 2, 3});
  seen.clear();
  list.SafeRun([&](int item) {
    seen += std::to_string(item);
    // The inner run asks for the removal of all three during the first item, yet the outer walk
    // still visits 2 and 3. Asking again for the same items does no harm.
    list.SafeRun([&](int other) { list.Remove(other); });
  });
  EXPECT_EQ(seen, "123") << "a run within it removes nothing yet";
  EXPECT_TRUE(list.empty());
}

TEST_F(GameBasics, AMissingAssetIsAskedForNowAndThen) {
  int asked = 0;
  bool there = false;
  Facade::Download::AssetExist = [&](const std::string&) {
    ++asked;
    return there;
  };
  auto exists = [&](double seconds) {
    Clock::Advance(seconds);
    Clock::NextFrame();
    return Facade::Assets::AssetIsExist("map");
  };
  EXPECT_FALSE(exists(0));
  EXPECT_FALSE(exists(1));
  // One second after a miss the old answer still holds; after 2.5 seconds, below, the question is
  // put again.
  EXPECT_EQ(asked, 1);
  there = true;
  EXPECT_TRUE(exists(1.5));
  there = false;
  // Once found, an asset counts as there without another question, even after nine seconds.
  EXPECT_TRUE(exists(9));
  EXPECT_EQ(asked, 2);
  Facade::Download::AssetExist = nullptr;
  // Forgets the asset that was found, so that later tests ask anew.
  Facade::Assets::AssetIsExitSet.clear();
}

}  // namespace
