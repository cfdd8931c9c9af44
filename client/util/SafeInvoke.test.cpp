/*
 * Tests how callbacks that are empty, repeated or outlived by their object behave, and that a
 * queue shared by two threads keeps its items in order. Each test builds its own objects, so they
 * can run in any order. Only the queue test starts a second thread.
 */
#include "util/SafeInvoke.h"

#include "util/pools/SafeHandler.h"
#include "util/threads/Atomic.h"
#include "util/threads/ThreadSafeQueue.h"

using namespace Utils;

namespace {

TEST(SafeInvoke, EmptyOnesGiveNothing) {
  EXPECT_EQ(EventsExtension::SafeInvoke(Func<int, int>(), 3), 0);
  EXPECT_EQ(EventsExtension::SafeInvoke(Func<int, int>([](int x) { return x + 1; }), 3), 4);
  EventsExtension::SafeInvoke(Action<int>(), 3);
  EXPECT_EQ((SafeFunc<int, std::string>().SafeInvoke(1)), "");
  SafeAction<int>().SafeInvoke(1);
}

TEST(SafeAction, HoldsEachHandlerOnce) {
  std::string order;
  Func<void> a = [&] { order += "a"; }, b = [&] { order += "b"; };
  // Adding a again moves it to the end instead of listing it twice: a, b, a leaves b, a.
  SafeAction<> action = SafeAction<>(a) + b + a;
  action.SafeInvoke();
  EXPECT_EQ(order, "ba");
  // Subtracting makes a new action, so the original keeps its handlers, as the next check shows.
  EXPECT_TRUE((action - a - b).IsNull());
  EXPECT_FALSE(action.IsNull());

  Func<int, int> twice = [](int x) { return 2 * x; }, thrice = [](int x) { return 3 * x; };
  SafeFunc<int, int> function(twice);
  function += thrice;
  function += twice;
  // The last handler's result counts. Adding twice again put it behind thrice, hence 2 * 5 and not
  // 3 * 5.
  EXPECT_EQ(function.SafeInvoke(5), 10);
  Func<int, int> plain = function - twice;
  EXPECT_EQ(plain(5), 15);
}

struct Effect : ISafeHandlerObject {};

TEST(SafeHandler, EndsWithItsUse) {
  auto effect = std::make_unique<Effect>();
  Effect other;
  auto first = SafeHandler::GetHandler(effect.get());
  EXPECT_EQ(first, SafeHandler::GetHandler(effect.get()));
  EXPECT_EQ(first->Object<Effect>(), effect.get());
  EXPECT_FALSE(first->IsReferenceTo(&other));
  first->Dispose();
  auto second = SafeHandler::GetHandler(effect.get());
  EXPECT_NE(first, second);
  // A disposed handle stays dead although the object still lives and has a new one.
  EXPECT_EQ(first->Object<Effect>(), nullptr);
  EXPECT_TRUE(second->IsValid());
  effect->handler(nullptr);
  auto third = SafeHandler::GetHandler(effect.get());
  effect.reset();
  EXPECT_FALSE(second->IsValid());
  EXPECT_FALSE(third->IsValid());
}

TEST(ThreadSafeQueue, LosesNothingBetweenThreads) {
  auto queue = ThreadSafeQueue<int>::InitFromArray(std::vector{1, 2, 3});
  EXPECT_EQ(queue.CopyToArray(), (std::vector{1, 2, 3}));
  EXPECT_EQ(queue.Peek(), 1);
  queue.Clear();
  EXPECT_THROW(queue.Peek(), std::logic_error);
  Tessaly::Utils::Atomic<bool> quit(false);
  std::jthread writer([&] {
    for (int i = 1; i <= 1000; ++i) queue.Enqueue(i);
    quit.Value(true);
  });
  int item = 7, last = 0;
  for (bool ended = false; !ended;) {
    // Read before draining: once quit is true, all 1000 items are in, so the drain that follows
    // gets the rest. Read after it, items added in between could be missed.
    ended = quit.Value();
    while (queue.Dequeue(item)) EXPECT_EQ(item, std::exchange(last, item) + 1);
  }
  EXPECT_EQ(last, 1000);
  // The Dequeue that finds nothing resets item to 0, so 1000 doesn't stay in it.
  EXPECT_EQ(item, 0);
}

}  // namespace
