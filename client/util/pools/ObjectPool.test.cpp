/*
 * Tests the two kinds of pool, the manager that keeps one pool per type, and the frame timer. The
 * tests read a pool through its status string and through the lines that LogLines or a console
 * listener catches. Pools reached through Inst or the manager outlive a test, as do the trace flag
 * and the driven clock, so tests that change such settings put them back at their end. Expected
 * counts rest on the growth step of 10 that a pool starts with.
 */
#include "util/pools/ObjectPool.h"

#include "host/base/Clock.h"
#include "host/base/Log.h"
#include "host/base/LogLines.h"
#include "host/objects/Object.h"
#include "util/Timer.h"
#include "util/pools/ObjectPoolManager.h"
#include "util/pools/SimpleObjectPool.h"

using namespace Utils;

namespace {

struct Shot {
  int damage = 0;
};

// Writes down the hooks as they run, A for handing out and R for giving back. The string is never
// emptied, so it holds the object's whole history.
class March : public PoolObjectBase {
  DESCRIBE(March, PoolObjectBase)
 public:
  void OnNewObject() override { typeName = "march"; }
  void OnAllocate() override { calls += "A"; }
  void Reset() override { calls += "R"; }
  std::string calls;
};

// Passing false leaves the pool's counters as they are, so looking at the status doesn't disturb
// later checks.
std::string StatusOf(auto& pool) {
  ObjectPoolStatus status;
  pool.GetStatus(status, false);
  return status.ToString();
}

TEST(SimpleObjectPool, GrowsInStepsAndGivesEachObjectToOneUser) {
  host::LogLines log;
  auto& pool = SimpleObjectPool<Shot>::Inst();
  std::vector<Shot*> taken;
  for (int i = 0; i < 11; ++i) taken.push_back(pool.CreateObject());
  // Eleven objects need two steps of 10: 11 handed out, 0 given back, 11 still out, 9 idle and 20
  // made.
  EXPECT_EQ(StatusOf(pool), "11/0/11/9/20");

  Shot* last = taken.back();
  last->damage = 7;
  pool.Release(last);
  EXPECT_EQ(log.Take(), "");
  pool.Release(last);
  EXPECT_THAT(log.Take(), testing::HasSubstr("Released twice"));
  // The idle list is last in, first out, so the object comes straight back, with its damage of 7
  // untouched. Had the second release put it in the list again, the next call would hand out the
  // same object.
  EXPECT_EQ(pool.CreateObject(), last);
  EXPECT_EQ(last->damage, 7);
  EXPECT_NE(pool.CreateObject(), last);

  // 20 + 80 makes 100, and growth is logged when the total is a multiple of 100. The step of 0
  // also stops growth for what follows.
  pool.Reserve(80, 0);
  EXPECT_THAT(log.Take(), testing::StartsWith("Inc. Pool Size: 100  Type:Shot"));

  // Deletes the idle objects and zeroes the counters. Objects in use survive, which is why `last`
  // can still be given back below.
  AllObjectPool::Clear();
  EXPECT_EQ(StatusOf(pool), "0/0/0/0/0");
  EXPECT_EQ(pool.CreateObject(), nullptr);  // may not grow any more
  pool.Release(last);                       // still whole, and of use again
  EXPECT_EQ(pool.CreateObject(), last);
  for (Shot* shot : taken) pool.Release(shot);
  AllObjectPool::Clear();
  // Makes nothing now, but sets the step back to 10, as this pool lives on after the test.
  pool.Reserve(0, 10);
}

TEST(SimpleObjectPool, ThreadsNeverShareAnObject) {
  // A class of its own gets a pool of its own, apart from the one for Shot.
  struct Arrow : Shot {};
  auto& pool = SimpleObjectPool<Arrow>::Inst();
  std::atomic<int> wrong{0};
  auto work = [&](int own) {
    for (int i = 0; i < 2000; ++i) {
      Arrow* shot = pool.CreateObject();
      shot->damage = own;
      // Gives the other thread a chance to write its own number, which would show here if both
      // held the same object.
      std::this_thread::yield();
      wrong += shot->damage != own;
      pool.Release(shot);
    }
  };
  std::thread a(work, 1), b(work, 2);
  a.join();
  b.join();
  EXPECT_EQ(wrong, 0);
}

TEST(ObjectPool, MakesObjectsByTypeAndReportsDoubleReleases) {
  host::LogLines log;
  // Holds only while nothing earlier in the process has made the manager's pool for March.
  EXPECT_EQ(ObjectPoolManager::GetPool(TypeOf<March>(), false), nullptr);
  March* march = ObjectPoolManager::CreateObject<March>();
  ObjectPool<>* pool = ObjectPoolManager::GetPool(TypeOf<March>(), false);
  ASSERT_EQ(march->mPool, pool);
  march->ReturnToPool();
  march->ReturnToPool();
  EXPECT_EQ(march->calls, "AR");
  // The second return is counted as well, hence 1 - 2 = -1, but Reset ran once and the idle count
  // stays at 10.
  EXPECT_EQ(StatusOf(*pool), "1/2/-1/10/10");
  EXPECT_EQ(ObjectPoolManager::GetPoolSize(), 10);
  EXPECT_EQ(log.Take(), "");
  // Until this call the error waits in the manager's list, so the log was still empty above.
  ObjectPoolManager::Run();
  EXPECT_EQ(log.Take(), "-------------->>>    Try release a pool object which is not in using. Type:March\n");

  struct OwnPool : ObjectPool<> {
    OwnPool() : ObjectPool<>(TypeOf<March>()) {}
  };
  // The type has a pool already, so the new one is dropped, the old one is returned and the sizes
  // given here aren't applied.
  EXPECT_EQ(ObjectPoolManager::InitPool<OwnPool>(5, 5), pool);
  EXPECT_EQ(log.Take(), "XObjectPoolManager.InitPool<March>() failed! The pool is exist!\n");

  EXPECT_EQ(ObjectPoolManager::CreateObject(TypeOf<host::Object>()), nullptr);  // can't be made without arguments
}

// Looks at the pools as soon as it is made.
struct Curious : PoolObjectBase {
  void OnNewObject() override { others = ObjectPool<Curious>::Inst().Size(); }
  int others = -1;
};

TEST(ObjectPool, ANewObjectMayUseItsPool) {
  ObjectPool<Curious>::Inst().Reserve(2, 1);
  EXPECT_EQ(ObjectPool<Curious>::Inst().CreateObject()->others, 1);
}

TEST(ObjectPool, GrowsAgainWhereOthersTookWhatItMade) {
  ObjectPool<March> pool;
  pool.Reserve(90, 10);
  for (int i = 0; i < 90; ++i) pool.CreateObject();
  // Takes the ten new objects while the growth is being logged, before the call that caused it
  // gets one. That call has to grow the pool a second time.
  host::Console::Listener others = [&](const std::string& line, const std::string&, host::LogType) {
    if (line.starts_with("Inc. Pool Size: 100"))
      for (int i = 0; i < 10; ++i) pool.CreateObject();
  };
  host::Console::Listen(others);
  EXPECT_NE(pool.CreateObject(), nullptr);
  // The listener refers to the local pool, so it must go before the pool does.
  host::Console::Unlisten(others);
}

TEST(ObjectPool, TracesTellWhoKeepsObjects) {
  host::Clock::DriveByHand(1'700'000'000'000, 60);
  ObjectPoolManager::IsTrace = true;
  ObjectPool<March> pool;
  March* march = nullptr;
  // Six rounds make 12 records and 10 are kept. The first Create and Release drop out, so the
  // oldest left is again a Create.
  for (int i = 0; i < 6; ++i) pool.Release(march = pool.CreateObject());
  std::string trace = march->GetTrace();
  EXPECT_EQ(trace.substr(0, trace.find(',')), "TraceID:10\nOpType:Create");
  size_t records = 0;
  for (size_t at = 0; (at = trace.find("OpType:", at)) != trace.npos; ++at) ++records;
  EXPECT_EQ(records, 10u);

  std::vector<std::string> lines;
  march = pool.CreateObject();
  // One second short of three hours, the report is just a line of stars and a count. At three
  // hours it names the object and shows its records.
  host::Clock::Advance(3 * 3600 - 1);
  pool.ShowAllUsed([&](const std::string& line) { lines.push_back(line); });
  EXPECT_THAT(lines, testing::ElementsAre(std::string(97, '*'), testing::EndsWith("March  Count:1")));
  host::Clock::Advance(1);
  // Adds to the same vector, so this report starts at index 2.
  pool.ShowAllUsed([&](const std::string& line) { lines.push_back(line); });
  ASSERT_GT(lines.size(), 7u);
  EXPECT_EQ(lines[5], "Name:march. KeepTime:10800000ms");
  EXPECT_EQ(lines[6], "TraceID:10");
  EXPECT_THAT(lines[7], testing::StartsWith("OpType:Create,"));  // the newest first
  ObjectPoolManager::IsTrace = false;
  host::Clock::DriveByItself();
}

TEST(Timer, MeasuresFramesByTheLocalWallClock) {
  host::Clock::DriveByHand(1'700'000'000'000, 60);
  Timer timer;
  timer.Run();
  EXPECT_EQ(timer.mDeltaTime, 0);
  host::Clock::Advance(0.016);
  timer.Run();
  EXPECT_EQ(timer.mDeltaTime, 16);
  EXPECT_FLOAT_EQ(timer.deltaTime(), 0.016f);
  // The second argument above is the local offset in minutes: 60 adds 3,600,000 ms, and the frame
  // adds 16.
  EXPECT_EQ(Timer::CurTime(), 1'700'003'600'016);
  // Ticks are 100 ns each, so the 16 ms show as 160,000 at the end, and the hour of offset is gone
  // again.
  EXPECT_EQ(Timer::ConvertToUniversalTime(Timer::Ticks()), 638'355'968'000'160'000);
  host::Clock::DriveByItself();
}

}  // namespace
