/*
 * Tests the countdown module with a clock that is moved by hand. Frames advances the time, begins
 * a new frame, updates the module and returns what the callbacks have written, so an expected
 * string shows both the values and their order. The module is one for the process, so the fixture
 * restarts it before each test and afterwards takes back the pause, its own two callbacks and the
 * clock.
 */
#include "engine/core/CountDownMod.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/LogLines.h"

using host::Clock;
using VlkGame::CountDownMod;

namespace {

struct CountDownTest : testing::Test {
  CountDownTest() {
    // Comes before Start, which reads the clock.
    Clock::DriveByHand();
    mod.Start();
  }
  ~CountDownTest() override {
    CountDownMod::Pause(false);
    for (auto& callback : {a, b}) mod.RemoveTimeaction(callback);
    Clock::DriveByItself();
  }
  // A report with two seconds left reads "a2 ", the final one "a0! ".
  void Report(char name, CountDownMod::TimeSpan left, bool finished) {
    reports += Format("{0}{1}{2} ", name, left.count() / 1000.0, finished ? "!" : "");
  }
  std::string Frames(int count, double seconds = 1) {
    for (int i = 0; i < count; ++i) {
      Clock::Advance(seconds);
      Clock::NextFrame();
      mod.Update();
    }
    return std::exchange(reports, "");
  }

  CountDownMod& mod = CountDownMod::Inst();
  std::string reports;
  CountDownMod::Callback a = [this](auto left, bool finished) { Report('a', left, finished); };
  CountDownMod::Callback b = [this](auto left, bool finished) { Report('b', left, finished); };
};

TEST_F(CountDownTest, ReportsAtItsIntervalUntilItHasFinished) {
  // Time moves without a new frame, and the countdown must start from here: counted from the
  // frame's beginning, it would be over at the first update.
  Clock::Advance(5);  // the end of a long frame, as when a map has loaded
  mod.SetCountdown(a, 3, 1, false, true, false, [this](auto& text) { reports += std::any_cast<const char*>(text); }, "off ");
  // Frames of half a second, but an interval of one: every second frame reports until the end,
  // then the last callback gets its text, and the remaining frames stay silent.
  EXPECT_EQ(Frames(10, 0.5), "a2 a1 a0! off ");
  mod.SetCountdown(a);
  EXPECT_EQ(std::exchange(reports, ""), "a0! ");
  mod.SetCountdown(a, 0, 1, false, false, true);  // counts up
  mod.SetCountdown(b, 2, 1, true);
  EXPECT_EQ(Frames(4), "a1 b1 a2 b0! a3 b1 a4 b0! ");
  CountDownMod::Pause(true);
  // Only b can pause. Its round goes on unseen, so after the pause it finishes on time, without
  // having reported the second in between.
  EXPECT_EQ(Frames(1), "a5 ");
  CountDownMod::Pause(false);
  EXPECT_EQ(Frames(1), "a6 b0! ");
  CountDownMod::Pause(true);
  mod.Dispose();
  mod.Start();
  mod.SetCountdown(b, 1);
  EXPECT_EQ(Frames(1), "b0! ") << "a restart ends them all, and the pause";
}

TEST_F(CountDownTest, CallbacksChangeCountdowns) {
  int again = 1;
  CountDownMod::Callback restart = [&](auto left, bool finished) {
    Report('r', left, finished);
    if (finished && again--) mod.SetCountdown(restart, 2);
    mod.RemoveTimeaction(a);
  };
  mod.SetCountdown(restart, 1);
  mod.SetCountdown(a, 5);
  mod.SetCountdown(b, 5);
  // The first report removes a before its turn. The restarted countdown is added at the end, so
  // from then on b reports before it.
  EXPECT_EQ(Frames(3), "r0! b4 b3 r1 b2 r0! ");
  // Since a isn't counting, b is removed and a takes its place.
  mod.Reset(a, b, false, 2);
  EXPECT_EQ(Frames(3), "a1 a0! ");
  mod.SetCountdown(a, 5);
  EXPECT_TRUE(mod.RemoveTimeaction(a, true));
  mod.SetCountdown(a, 1);
  // Set as one that can't pause, so ClearAllCanPaused takes only a.
  mod.SetCountdown(b, 1, 1, false, false);
  mod.ClearAllCanPaused();
  EXPECT_EQ(Frames(1), "b0! ");
}

TEST_F(CountDownTest, WhoSetsTheDevicesClockMovesNone) {
  mod.SetCountdown(a, 4);
  std::string told = Frames(1);
  for (int hours : {1, -2}) {
    // Driving by hand anew changes the date and starts real time again, so the old real time is
    // added back. Only the date jumps, by one hour forward and then two back.
    const double real = Clock::RealTime();
    Clock::DriveByHand(Clock::UtcMilliseconds() + hours * 3'600'000);
    Clock::Advance(real);
    told += Frames(1);
  }
  EXPECT_EQ(told, "a3 a2 a1 ");
}

TEST_F(CountDownTest, EndlessOnesEndWithTheirOwner) {
  auto owner = std::make_shared<int>();
  mod.SetCountdown({owner, [](auto, bool) {}}, 1, 1, true);
  mod.SetCountdown({owner, [](auto, bool) {}}, 0, 1, false, true, true);
  Frames(2);
  EXPECT_EQ(mod.Functions().size(), 2u);
  owner.reset();
  // An endless countdown is only checked for its owner when it is due, so a whole interval has to
  // pass.
  Frames(1);
  EXPECT_TRUE(mod.Functions().empty());
}

TEST_F(CountDownTest, AFailureIsLoggedOnceAndStopsNobody) {
  VlkGame::D::InitLogCallback(false, false, false, true);
  host::LogLines lines;
  mod.SetCountdown([](auto, bool) { throw std::runtime_error("why"); }, 1);
  mod.SetCountdown(b, 2);
  // The failing countdown was removed before its call, so the second frame logs nothing more, and
  // b reports in both.
  EXPECT_EQ(Frames(2), "b1 b0! ");
  EXPECT_EQ(lines.Take(), "[CountDownMod.Update] std::runtime_error: why\n");
}

TEST_F(CountDownTest, ControlsAreSteppedUntilTheyLeave) {
  struct Label : VlkGame::ICountDownControl {
    bool ChangeUpdate(float ft) override {
      CountDownMod::Inst().DeleteToUpdateList(other);
      return (left -= ft) <= 0;
    }
    float left = 2;
    Label* other = nullptr;
  };
  Label label, deleted;
  auto gone = std::make_unique<Label>();
  label.other = &deleted;
  // label joins twice but must be stepped once a frame, else its two seconds would run out too
  // early.
  for (Label* one : {&label, gone.get(), &label, &deleted}) mod.AddToUpdateList(one);
  gone.reset();
  Frames(3);
  // It leaves at exactly 0 after two frames; a third step would make it -1.
  EXPECT_EQ(label.left, 0);
  // label stands before deleted and takes it out in the first frame, before it was stepped.
  EXPECT_EQ(deleted.left, 2);
}

}  // namespace
