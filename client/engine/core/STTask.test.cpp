/*
 * Checks tasks, their sources and the routines that await them, by plain calls on one thread
 * without any update loop. The shared string log records when a routine's local dies (~), a sum is
 * done (+) or a callback runs (!), so its text gives the order of events. It outlives the tests,
 * so those that read it clear it first.
 */
#include "engine/core/STTask.h"

using namespace Velkin::Tasks;

namespace {

template <class Exception, class F>
std::string MessageOf(F run) {
  try {
    run();
  } catch (const Exception& e) {
    return e.what();
  }
  return "nothing thrown";
}

std::string log;
struct Local {
  ~Local() { log += "~"; }
};

STTask<> Wait(STTask<> task) { co_await task; }
STTask<int> Add(STTask<int> a, STTask<int> b) {
  Local local;
  int sum = co_await a;
  sum += co_await b;
  log += "+";
  co_return sum;
}
STTask<int> Throw(std::exception_ptr exception) {
  std::rethrow_exception(exception);
  // Out of reach, but it makes this a routine: the exception lands in the returned task and not in
  // the caller.
  co_return 1;
}

TEST(STTask, SourcesCompleteOnce) {
  STTaskCompletionSource<int> source;
  EXPECT_EQ(MessageOf<std::logic_error>([&] { source.Task().Result(); }),
            "STTask does not allow call GetResult directly when task not completed. Please use 'await'.");
  EXPECT_EQ(source.Task().ToString(), "(Pending)");
  source.SetResult(5);
  EXPECT_FALSE(source.TrySetResult(6));
  EXPECT_FALSE(source.TrySetCanceled());
  EXPECT_EQ(MessageOf<std::logic_error>([&] { source.SetResult(7); }), "TaskT_TransitionToFinal_AlreadyCompleted");
  EXPECT_EQ(source.Task().ToString(), "5");

  auto failed = STTask<>::FromException(std::make_exception_ptr(std::runtime_error("why")));
  for (int i = 0; i < 2; ++i) EXPECT_EQ(MessageOf<std::runtime_error>([&] { failed.GetResult(); }), "why");
  auto canceled = STTask<>::FromCanceled<int>();
  EXPECT_EQ(canceled, STTask<>::FromCanceled<int>());
  EXPECT_THROW(canceled.Result(), OperationCanceled);
  // The form with a token goes through FromException, so the task is Faulted although it carries
  // an OperationCanceled.
  EXPECT_EQ(STTask<>::FromCanceled(std::stop_token()).Status(), AwaiterStatus::Faulted);
}

TEST(STTask, KnownResultsNeedNoSource) {
  EXPECT_EQ(STTask<>(), STTask<>::CompletedTask());
  EXPECT_EQ(STTask<>().ToString() + STTask<int>().ToString(), "()0");
  EXPECT_EQ(STTask<>(STTask<int>(5)), STTask<>());
  STTaskCompletionSource<int> source;
  source.SetResult(5);
  // A task with an awaiter is compared by that awaiter's identity, so the equal result 5 doesn't
  // count.
  EXPECT_NE(source.Task(), STTask<int>(5));
  // Routines that never suspend.
  EXPECT_EQ(Add(STTask<int>(2), STTask<int>(3)), STTask<int>(5));
  EXPECT_EQ(Wait({}), STTask<>());
}

TEST(STTask, CallbacksRunInOrderInsideTheCompletingCall) {
  std::string order;
  Func<void> a = [&] { order += "a"; }, b = [&] { order += "b"; }, fail = [] { throw std::runtime_error("stop"); };
  STTaskCompletionSource<> source;
  // Adding a again moves it to the back, which leaves fail, b, a. The exception is held until b
  // and a have run: "ba".
  for (auto& callback : {a, fail, b, a}) source.OnCompleted(callback);
  EXPECT_THROW(source.TrySetResult(), std::runtime_error);
  EXPECT_EQ(order, "ba");
  source.Task().GetAwaiter().OnCompleted(b);
  EXPECT_EQ(order, "bab");
}

TEST(STTask, RoutinesGoOnInsideTheCompletingCall) {
  log.clear();
  STTaskCompletionSource<int> a, b;
  auto sum = Add(a.Task(), b.Task());
  auto outer = Wait(sum);
  sum = {};
  b.SetResult(3);
  EXPECT_FALSE(outer.IsCompleted());
  outer.GetAwaiter().OnCompleted([] { log += "!"; });
  // Add was still waiting for a when b completed. Now it finds b ready, adds, loses its local and
  // completes its task, which ends outer and runs the callback, all within this call.
  a.SetResult(2);
  EXPECT_EQ(log, "+~!");
  EXPECT_TRUE(outer.IsCompleted());
}

TEST(STTask, FailuresWaitInTheTask) {
  auto canceled = std::make_exception_ptr(OperationCanceled()), broken = std::make_exception_ptr(std::runtime_error("why"));
  EXPECT_EQ(Throw(canceled).Status(), AwaiterStatus::Canceled);
  STTaskCompletionSource<int> source;
  auto sum = Add(Throw(broken), source.Task());
  EXPECT_EQ(sum.ToString(), "(Faulted)");
  sum = Add(STTask<int>(1), source.Task());
  source.TrySetException(broken);
  EXPECT_EQ(MessageOf<std::runtime_error>([&] { sum.Result(); }), "why");
}

STTask<int> AnswerAtItsEnd(STTaskCompletionSource<int>& source) {
  struct Answer {
    ~Answer() { source.TrySetResult(7); }
    STTaskCompletionSource<int>& source;
  } answer{source};
  co_return co_await source.Task();
}

TEST(STTask, ADisplacedRoutineMayCompleteItsSource) {
  STTaskCompletionSource<int> source;
  AnswerAtItsEnd(source);
  // Add displaces the first routine, whose destruction sets 7 while Add already waits on the
  // source, so Add goes on to 7 + 1 = 8.
  EXPECT_EQ(Add(source.Task(), STTask<int>(1)).Result(), 8);
}

TEST(STTask, RoutinesEndWithTheSourceThatNobodyWillComplete) {
  log.clear();
  STTask<int> sum;
  {
    STTaskCompletionSource<int> source;
    sum = Add(STTask<int>(1), source.Task());
    Add(sum, STTask<int>(1));
    EXPECT_EQ(log, "");
  }
  // The first Add goes with the source it waits for. Its frame owns the source behind sum, so the
  // second Add goes too.
  EXPECT_EQ(log, "~~");
  EXPECT_FALSE(sum.IsCompleted());
  Add(sum, sum);  // too late: ends at once
  EXPECT_EQ(log, "~~~");
}

}  // namespace
