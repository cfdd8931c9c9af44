/*
 * Pins down the order and lifetime rules of the handler lists: what runs once, what runs on each
 * call, and what happens when a handler throws, registers itself anew or destroys its owner.
 * Strings and counters record the calls, so an expected value is a trace of who ran and when.
 */
#include "util/threads/ThreadHandler.h"

#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "util/Logger.h"
#include "util/threads/MainThreadBehaviour.h"

using namespace Tessaly::Utils;

namespace {

TEST(OnceAction, EachRunsOnceInOrder) {
  std::string order;
  ThreadAction::OnceAction queue;
  Func<void> a = [&] { order += "a"; }, b = [&] { order += "b"; };
  Func<void> more = [&] {
    order += "m";
    queue.Add(b);
  };
  queue.Add(more).Add(a).Add(a).Add(b).Remove(b).Add(nullptr);
  queue.Add([] { throw std::runtime_error("stop"); }).Add(a = [&] { order += "A"; });
  // The removed b has kept its place before the throwing action. When more adds it again, that old
  // entry runs, which gives "mab"; the entry at the end is skipped later.
  EXPECT_THROW(queue.Invoke(), std::runtime_error);
  queue.Invoke();
  EXPECT_EQ(order, "mabA");
}

TEST(PersistAction, AllRunOnEveryCall) {
  std::string order;
  ThreadAction::PersistAction<int> event;
  bool fail = false;
  Func<void, int> a = [&](int) { order += "a"; }, c = [&](int) { order += "c"; }, d = [&](int) { order += "d"; };
  Func<void, int> b = [&](int value) {
    order += std::to_string(value);
    event.Add(d);
    if (fail) throw std::runtime_error("stop");
  };
  event.Add(a).Add(b).Add(c).Add(a);
  event.Invoke(1);
  EXPECT_EQ(std::exchange(order, ""), "a1cd");
  // Taking a out and adding it again moves it behind c, so the list is b, c, a; b then adds d at
  // the end.
  event.Remove(a).Add(a).Remove(d);
  event.Invoke(2);
  EXPECT_EQ(std::exchange(order, ""), "2cad");
  fail = true;
  EXPECT_THROW(event.Invoke(3), std::runtime_error);
  // The pass goes on behind b, which threw. That is why no 4 appears: c, a and d complete the "3"
  // of the call before.
  event.Invoke(4);
  EXPECT_EQ(std::exchange(order, ""), "3cad");
}

TEST(PersistAction, OneThatRegistersItselfAnewRunsOnceACall) {
  ThreadAction::PersistAction<> event;
  int calls = 0;
  Func<void> again = [&] {
    // The limit of 10 ends the test with a wrong count, not an endless loop, should a handler get
    // a second turn in one call.
    if (++calls < 10) event.Remove(again).Add(again);
  };
  event.Add(again);
  event.Invoke();
  EXPECT_EQ(calls, 1);
  event.Invoke();
  EXPECT_EQ(calls, 2);
}

TEST(PersistAction, LetsGoOfHandlersWhoseObjectIsGone) {
  struct Screen : host::Tracked {};
  int held = 0;
  bool listens = true;
  ThreadAction::PersistAction<> event;
  auto leave = [&](int*) {
    --held;
    // Remove takes the list's lock, so this would hang if Add let go of dead handlers while
    // holding it.
    if (listens) event.Remove(nullptr);  // as what a handler holds may have listened, too
  };
  for (int i = 0; i < 100; ++i) {
    Screen screen;
    event.Add({&screen, [thing = std::shared_ptr<int>(&++held, leave)] {}});
  }
  EXPECT_LT(held, 10);
  // The handlers that are left go with the event itself, and by then they must not call back into
  // it.
  listens = false;
}

TEST(ThreadHandler, MayEndWithinItsOwnEvent) {
  struct Hub : ThreadHandler {
    ThreadAction::PersistAction<> closed;
  };
  auto hub = std::make_unique<Hub>();
  std::string heard;
  hub->closed
      .Add([&] {
        heard += "closed";
        hub.reset();
      })
      .Add([&] { heard += "late"; });
  hub->Post([event = &hub->closed] { event->Invoke(); });
  hub->Post([&] { heard += "next"; });
  hub->Update();
  // The first handler destroys the hub, and with it both lists that are being run. Neither "late"
  // nor "next" may follow.
  EXPECT_EQ(heard, "closed");
}

TEST(MainThreadBehaviour, RunsWhatThreadsPostedOncePerFrame) {
  host::LogLines lines;
  Logger::Warn("nobody listens");
  auto* behaviour = host::GameObject::Create("hub")->AddComponent<Host::MainThreadBehaviour>();
  std::string order;
  ThreadHandler first, late;
  auto gone = std::make_unique<ThreadHandler>();
  behaviour->Register(&first);
  behaviour->Register(&first);
  behaviour->Register(gone.get());
  gone.reset();
  // Posted before late is registered: the work waits in its handler until a frame runs it.
  late.Post([&] { order += "late"; });
  std::thread([&] {
    first.Post([&] {
      order += "1";
      behaviour->Register(&late);
    });
  }).join();
  host::Clock::DriveByHand();
  host::Loop::Run(1);
  // Registered twice, first still runs its work once. late joined during this frame and has its
  // turn in the next.
  EXPECT_EQ(order, "1");
  first.Post([&] {
    behaviour->Unregister(&first);
    behaviour->Register(&first);
    behaviour->Unregister(&late);
  });
  host::Loop::Run(1);
  // late still had its turn in the frame in which it was unregistered; from the next one on it is
  // left out.
  EXPECT_EQ(order, "1late");
  late.Post([&] { order += "never"; });
  first.Post([&] { order += "2"; });
  host::Loop::Run(1);
  EXPECT_EQ(order, "1late2");

  Logger::Info("too low");
  Logger::Error("heard");
  DestroyNow(behaviour->gameObject());
  Logger::Error("nobody listens");
  // Only the error logged while the behaviour existed arrives; the lines before its creation and
  // after its destruction don't.
  EXPECT_EQ(lines.Take(), "heard (2023/11/14 22:13:20 100)\n");
  host::Clock::DriveByItself();
  host::Scene::UnloadAll();
}

}  // namespace
