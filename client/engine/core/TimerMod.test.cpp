/*
 * Drives the timer module with a clock that the tests move by hand, and reads the order of calls
 * from one string to which each action appends its letter. A frame advances the clock, runs what
 * was queued, updates the module while it is enabled and hands back the letters. Since the module
 * only queues what it finds due, an action shows up a frame later, so many checks span two frames.
 * The module is shared by all tests, which is why the fixture starts and clears it around each
 * one.
 */
#include "engine/core/TimerMod.h"

#include "engine/core/facade/Common.h"
#include "host/base/Clock.h"

using host::Clock;
using VlkGame::TimerMod;

namespace {

struct TimerTest : testing::Test {
  TimerTest() {
    Clock::DriveByHand();
    TimerMod::Inst().Start();
  }
  ~TimerTest() override {
    TimerMod::Pause(false);
    TimerMod::ClearAllAction();
    // The queue is static and outlives the fixture: an action left in it would append to a string
    // that is gone.
    Next() = nullptr;
    Clock::DriveByItself();
  }
  static Action<>& Next() { return VlkGame::Facade::Common::External::NextFrameExecute; }

  // One frame of the application; what ran in it.
  std::string Frame(double seconds) {
    Clock::Advance(seconds);
    Clock::NextFrame();
    VlkGame::Facade::Common::External::RunNextFrame();
    // Comes after the queue has run, so what this update finds due is left for the next call.
    if (TimerMod::Inst().Enable()) TimerMod::Inst().Update();
    return std::exchange(ran, "");
  }
  // What the next frame runs after `seconds`.
  std::string After(double seconds) { return Frame(seconds) + Frame(0); }

  std::string ran;
  Func<void> a = [this] { ran += "a"; }, b = [this] { ran += "b"; }, c = [this] { ran += "c"; };
};

TEST_F(TimerTest, ADueActionRunsInTheNextFrame) {
  TimerMod::SetTimeout(a, 1);
  TimerMod::SetTimeout(a, 3);  // already set
  TimerMod::SetTimeout(b, 0);
  EXPECT_EQ(std::exchange(ran, ""), "b");
  EXPECT_EQ(After(0.9), "");
  EXPECT_EQ(Frame(0.2), "");
  // The action has left the timeouts and the module is off, though the call itself still waits in
  // the queue.
  EXPECT_FALSE(TimerMod::HasAction(a) || TimerMod::Inst().Enable());
  EXPECT_EQ(Frame(0), "a");

  Frame(10);  // asleep
  TimerMod::SetTimeout(b, 1);
  TimerMod::SetFrameDelay(a, 1);
  EXPECT_EQ(After(0.9), "");
  Frame(0.2);
  TimerMod::RemoveTimeaction(a);  // waits for the next frame already
  EXPECT_EQ(Frame(0), "b");
}

TEST_F(TimerTest, IntervalsAndClocks) {
  TimerMod::SetTimeInterval(a, 0.5f);
  TimerMod::SetTimeInterval(a, -1);
  TimerMod::SetTimeoutScaled(b, 1);
  TimerMod::SetTimeout(c, 3, false, false);
  EXPECT_EQ(After(2) + After(0.4), "ab");  // a long frame counts once
  TimerMod::Pause(true);
  EXPECT_EQ(After(10), "c");
  TimerMod::Pause(false);
  // The pausable clock stood still at 2.4 and the repeat is due at 2.5: 2.45 is too early, 2.51 is
  // not.
  EXPECT_EQ(After(0.05) + After(0.06), "a");
  TimerMod::SetTimeoutScaled(b, 1);
  Clock::TimeScale(0);
  EXPECT_EQ(After(10), "a");
  Clock::TimeScale(4);
  // 0.3 seconds at scale 4 make 1.2 on the scaled clock, past the 1 that b waits for.
  EXPECT_EQ(After(0.3), "b");
}

TEST_F(TimerTest, StepsRunEachAfterItsTime) {
  std::vector<Func<void>> steps{a, b, c};
  TimerMod::SetTimeout({3, 1, 2}, steps);
  TimerMod::SetTimeout({1, 1, 1}, steps);  // already set
  TimerMod::SetTimeout({1}, steps);
  EXPECT_EQ(After(1.1) + After(1) + After(1), "bca");
  EXPECT_FALSE(TimerMod::Inst().Enable());
  TimerMod::SetTimeout({1, 2, 3}, steps);
  // By 1.5 the first step is in the queue and two still wait; the removal has to reach both
  // places.
  Frame(1.5);
  TimerMod::RemoveTimeaction(steps);
  EXPECT_EQ(After(10), "");
}

TEST_F(TimerTest, WhatAnEarlierOneOfTheSameFrameStopsDoesntRun) {
  Func<void> stop;
  stop = [&] {
    ran += "!";
    // Both calls are in the batch that is running, so b must be struck from it, while `stop` ends
    // its own repeat from within.
    for (const Func<void>& fun : {stop, b}) TimerMod::RemoveTimeaction(fun);
  };
  TimerMod::SetTimeInterval(stop, 1);
  TimerMod::SetTimeInterval(b, 1);
  TimerMod::SetTimeout(c, 1);
  EXPECT_EQ(After(1.1) + After(5), "!c");
}

TEST_F(TimerTest, WhatIsSetInALongFrameWaitsItsWholeTime) {
  TimerMod::SetTimeout(c, 100);
  Clock::Advance(5);
  TimerMod::SetTimeout(a, 1);
  TimerMod::SetTimeout({1}, {b});
  // Counted from the start of the long frame, both would be due by now, as 5.9 seconds have
  // passed.
  EXPECT_EQ(After(0.9), "");
  EXPECT_EQ(After(0.2), "ab");
  TimerMod::ClearAllAction();
  Clock::Advance(60);
  Clock::NextFrame();  // the game updates, then its modules start
  TimerMod::SetTimeout(a, 1);
  TimerMod::Inst().Start();
  EXPECT_EQ(After(1.1), "a");
}

TEST_F(TimerTest, Clearing) {
  TimerMod::SetTimeout(a, 1);
  TimerMod::SetTimeout({1, 2}, {a, b});
  TimerMod::SetTimeout(c, 1, false, false);
  TimerMod::ClearAllCanPaused();
  EXPECT_EQ(After(5), "c");
  TimerMod::Pause(true);
  TimerMod::Inst().Dispose();
  TimerMod::Inst().Start();
  TimerMod::SetTimeout(a, 1);
  EXPECT_EQ(After(5), "a") << "a restart ends the pause";
  EXPECT_EQ(TimerMod::GetDoubleTimer(7) + TimerMod::GetDoubleTimer(12), "0712");
}

}  // namespace
