/*
 * Checks how callbacks from other threads and waits for several tasks come to their end in Update.
 * The tests call Update by hand on the shared context and so decide when a frame passes. Threads
 * are joined or counted before the final checks, which keeps the outcome independent of timing.
 */
#include "engine/core/SingleThreadSynchronizationContext.h"

using namespace Velkin::Tasks;

namespace {

auto& context = SingleThreadSynchronizationContext::Instance();

TEST(SynchronizationContext, OtherThreadsHandWorkOver) {
  std::string order;
  context.Post([&] { order += "now "; });
  EXPECT_EQ(order, "now ");
  std::thread([&] {
    context.Post([&] {
      order += "a";
      std::thread([&] { context.Post([&] { order += "d"; }); }).join();  // still in this update
    });
    context.Post([&] { order += "b"; });
    context.Post([] { throw std::runtime_error("stop"); });
    context.Post([&] { order += "c"; });
  }).join();
  EXPECT_EQ(order, "now ");
  EXPECT_THROW(context.Update(), std::runtime_error);
  EXPECT_EQ(order, "now ab");
  // The throw ended the first update with c still in next_ and d in posted_, so c runs before d.
  context.Update();
  EXPECT_EQ(order, "now abcd");
}

TEST(SynchronizationContext, ManyThreadsPostAtOnce) {
  std::atomic<int> finished = 0;
  int count = 0, lastOf[4] = {-1, -1, -1, -1};
  std::vector<std::jthread> threads;
  for (int id = 0; id < 4; ++id)
    threads.emplace_back([&, id] {
      for (int i = 0; i < 1000; ++i)
        context.Post([&, id, i] {
          // Callbacks run on this thread alone, so plain ints do. Each finds its thread's previous
          // number, starting with -1 for i = 0.
          EXPECT_EQ(std::exchange(lastOf[id], i), i - 1);
          ++count;
        });
      ++finished;
    });
  while (finished < 4) context.Update();
  // The loop's last Update may have run before the final posts came in; with finished at 4 all of
  // them are queued.
  context.Update();
  EXPECT_EQ(count, 4000);
}

TEST(SynchronizationContext, WaitsForSeveralTasks) {
  STTaskCompletionSource<> a, b;
  STTaskCompletionSource<int> number;
  auto all = STTask<>::WhenAll({a.Task(), b.Task(), {}});
  auto any = STTask<>::WhenAny({a.Task(), number.Task()});
  auto numbers = STTask<>::WhenAll(std::vector{number.Task()});
  EXPECT_TRUE(STTask<>::WhenAll(std::vector<STTask<>>()).IsCompleted());
  auto none = STTask<>::WhenAny(std::vector<STTask<>>());
  EXPECT_FALSE(none.IsCompleted());

  b.TrySetException(std::make_exception_ptr(std::runtime_error("why")));
  number.SetResult(1);
  // number is complete, but queued waits are looked at only in Update.
  EXPECT_FALSE(any.IsCompleted());
  context.Update();
  EXPECT_TRUE(any.IsCompleted() && numbers.IsCompleted() && none.IsCompleted());
  EXPECT_FALSE(all.IsCompleted());
  a.SetResult();
  context.Update();
  EXPECT_EQ(all.Status(), AwaiterStatus::Succeeded);
}

}  // namespace
