/*
 * Tests the task threads and TimerEventCtrl. The task tests use real worker threads but a clock
 * moved by hand: RunUntil plays the main thread until a worker has got somewhere, while pauses and
 * measurements depend on Advance. The timer tests run frames through host::Loop and collect the
 * calls as letters, so that one text shows both which came and in what order.
 */
#include "util/threads/TaskManager.h"

#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "util/TimerEventCtrl.h"
#include "util/threads/Task.h"
#include "util/threads/Thread.h"

using namespace Utils;

namespace {

// Frames of the main thread until something has happened on a worker.
template <class Done>
bool RunUntil(Done done) {
  // The limit turns a hang into a failed test, after 20 seconds or more.
  for (int i = 0; i < 20'000 && !done(); ++i) {
    TaskManager::Run();
    Thread::Sleep(1);
  }
  return done();
}

struct Count : Task {
  // With -1 the task never finishes by itself, since the steps count up from 0.
  explicit Count(int until) : until(until) {}
  void Run() override {
    // Written before `steps` first goes up, so a test that has seen a step can read the name.
    if (steps == 0) thread = Thread::CurrentThreadName();
    if (++steps == until) Finish();
    // The task is not over with this: it gets its third step, and the error arrives separately.
    if (steps == 2) throw std::runtime_error("second step");
  }
  void OnQuit(bool finished) override { result = finished ? "finished" : "stopped"; }
  const int until;
  std::atomic<int> steps{0};
  std::string thread, result;
};

struct Tasks : testing::Test {
  Tasks() {
    host::Clock::DriveByHand();
    TaskManager::logError = [this](const std::string& text) { errors += text + "\n"; };
    TaskManager::Init(2);
  }
  ~Tasks() override {
    TaskManager::Shutdown();
    // The handler holds `this`, so it must not outlive the fixture.
    TaskManager::logError = nullptr;
    host::Clock::DriveByItself();
  }
  std::string errors;
};

TEST_F(Tasks, RunToTheirEndOnAWorkerAndReportOnTheMainThread) {
  // The second individual task finds the first one's thread idle and takes it over.
  for (bool individual : {false, true, true}) {
    errors.clear();
    auto task = std::make_shared<Count>(3);
    task->Schedule(individual);
    task->Schedule(individual);  // once in its life
    ASSERT_TRUE(RunUntil([&] { return !task->result.empty(); }));
    EXPECT_EQ(task->result, "finished");
    EXPECT_EQ(task->steps, 3);
    EXPECT_EQ(task->thread, individual ? "TaskThread" : "SharedTaskThread(0)");
    // One more frame: the error must still be there only once.
    TaskManager::Run();
    EXPECT_EQ(errors, "std::runtime_error: second step\n");
  }
}

TEST_F(Tasks, TheLastOneMayShutEverythingDown) {
  struct Last : Count {
    using Count::Count;
    void OnQuit(bool) override { TaskManager::Shutdown(); }
  };
  for (bool individual : {false, true}) {
    // Each round needs threads of its own, as the task of the round before has shut them down.
    TaskManager::Init(2);
    std::make_shared<Last>(1)->Schedule(individual);
    ASSERT_TRUE(RunUntil([] { return !TaskManager::Inited; }));
  }
}

TEST_F(Tasks, AStoppedTaskEndsAndAPausedThreadTakesTheNext) {
  auto endless = std::make_shared<Count>(-1), other = std::make_shared<Count>(-1);
  endless->Schedule(false);
  other->Schedule(false);
  ASSERT_TRUE(RunUntil([&] { return endless->steps > 0 && other->steps > 0; }));
  // The first task lowers its thread's score, so the second goes to the other one.
  EXPECT_NE(endless->thread, other->thread);
  // However long a task takes, its thread goes on.
  host::Clock::Advance(5);
  TaskManager::Run();
  host::Clock::Advance(5);
  int steps = endless->steps;
  // Ten seconds have passed on the clock without a task ending; further steps show that the thread
  // wasn't paused.
  ASSERT_TRUE(RunUntil([&] { return endless->steps > steps + 3; }));

  endless->Stop();
  ASSERT_TRUE(RunUntil([&] { return !endless->result.empty(); }));
  EXPECT_EQ(endless->result, "stopped");
  // The wait began in the frame that brought the result, so 1001 ms are just over the limit of
  // 999.
  host::Clock::Advance(1.001);
  TaskManager::Run();  // nothing to do for a second: its thread pauses

  auto next = std::make_shared<Count>(1);
  next->Schedule(false);
  ASSERT_TRUE(RunUntil([&] { return !next->result.empty(); }));
  // The paused thread is preferred to the one still busy with `other`.
  EXPECT_EQ(next->thread, endless->thread);
  TaskManager::Shutdown();  // with one task still at work
  // A second call finds nothing to do.
  TaskManager::Shutdown();
}

struct TimerEvents : testing::Test {
  TimerEvents() { host::Clock::DriveByHand(); }
  ~TimerEvents() override {
    host::Scene::UnloadAll();
    host::Clock::DriveByItself();
  }
};

TEST_F(TimerEvents, FireOnceWhenDue) {
  host::LogLines log;
  std::string calls;
  auto* timers = TimerEventCtrl::Instance();
  // Without a function no timer is made, and the id is 0.
  EXPECT_EQ(timers->AddTimerCall(1, nullptr), 0);
  timers->AddTimerCall(0, [&] {
    calls += "a";
    throw std::runtime_error("in a timer");  // troubles nobody behind it
  });
  Func<void> again = [&] {
    calls += "b";
    // Added during a frame, it is called in the next one at the earliest: "ab" after the first,
    // "abb" after the second.
    if (calls.size() < 3) timers->AddTimerCall(0, again);
  };
  // Passes before the later timers are added and must not count for them: "d", due after 1 second,
  // is still missing after the next quarter.
  host::Clock::Advance(5);  // a long frame
  timers->AddTimerCall(0, again);
  int gone = timers->AddTimerCall(1, [&] { calls += "c"; });
  timers->AddTimerCall(1, [&] { calls += "d"; });
  timers->RemoveTimerCall(gone);
  // Removing the same id again has to be harmless.
  timers->RemoveTimerCall(gone);
  host::Loop::Run(1, 0.25f);
  EXPECT_EQ(calls, "ab");
  EXPECT_THAT(log.Take(), testing::HasSubstr("in a timer"));
  // Makes 1.5 seconds in all, enough for "d"; "c" was removed and never comes.
  host::Loop::Run(5, 0.25f);
  EXPECT_EQ(calls, "abbd");
}

TEST_F(TimerEvents, CanBeClearedByOneOfThem) {
  std::string calls;
  Ref<TimerEventCtrl> timers = TimerEventCtrl::Instance();
  timers->AddTimerCall(0, [&] {
    TimerEventCtrl::Instance()->Clear();
    // Runs after Clear, so the function being called and what it captured must survive that.
    calls += "a";
  });
  timers->AddTimerCall(0, [&] { calls += "b"; });
  host::Loop::Run(1);
  EXPECT_EQ(calls, "a");
  // Clear ends the old instance; asking again gives a new one.
  EXPECT_FALSE(timers);
  EXPECT_TRUE(TimerEventCtrl::Instance());
}

}  // namespace
