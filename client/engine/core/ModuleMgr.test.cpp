/*
 * Checks the order of module calls, and what happens when modules add, remove, dispose or throw in
 * the middle of them. Each Probe appends a letter for the call and its own letter to `calls`, so
 * "ua " is the Update of a. Frame moves the clock, runs both passes and returns what was recorded.
 * The manager is shared by the whole process, so the fixture empties it after each test.
 */
#include "engine/core/ModuleMgr.h"

#include "engine/core/D.h"
#include "engine/core/FixedListModuleProfiler.h"
#include "host/base/Action.h"
#include "host/base/Clock.h"
#include "host/base/LogLines.h"

using namespace VlkGame;

namespace {

std::string calls;

struct Probe : VlkModule {
  explicit Probe(char letter) : letter(letter) {}
  void Call(char what) {
    calls += {what, letter, ' '};
    // `then` is emptied before it runs, so it acts once and may itself set the next one.
    if (Func<void> now = std::exchange(then, nullptr)) now();
  }
  void Start() override { Call('S'); }
  void Update() override { Call('u'); }
  void LateUpdate() override { Call('l'); }
  void FixedUpdate() override { Call('f'); }
  void Dispose() override { Call('D'); }
  // The probe with the letter n stands for modules that are started and disposed but take no part
  // in the passes.
  bool NeedUpdate() const override { return letter != 'n'; }
  bool EnableInCurrentState() const override { return accepts; }
  char letter;
  bool accepts = true;
  Func<void> then;
};
struct Derived : Probe {
  using Probe::Probe;
};

struct ModuleTest : testing::Test {
  ModuleTest() {
    host::Clock::DriveByHand();
    calls.clear();
  }
  ~ModuleTest() override {
    // Has to happen while the probes, which are members here, still exist: the manager holds plain
    // pointers to them.
    mgr.Dispose();
    host::Clock::DriveByItself();
  }
  std::string Frame(double seconds = 1) {
    host::Clock::Advance(seconds);
    host::Clock::NextFrame();
    mgr.Update();
    mgr.LateUpdate();
    return std::exchange(calls, "");
  }
  ModuleMgr& mgr = ModuleMgr::Inst();
  Derived a{'a'}, b{'b'}, c{'c'}, n{'n'};
};

TEST_F(ModuleTest, PassesRunInOrder) {
  for (Probe* probe : {&a, &n, &b}) mgr.AddModule(probe);
  mgr.Start();
  b.EnableFixedUpdated(true);
  mgr.FixedUpdate();
  EXPECT_EQ(std::exchange(calls, ""), "Sa Sn Sb fb ");
  EXPECT_EQ(Frame(), "ua ub la lb ");
  EXPECT_TRUE(mgr.Contains<Derived>());
  EXPECT_FALSE(mgr.Contains<Probe>());
  EXPECT_EQ(a.Name(), "(anonymous namespace).Derived");
  mgr.Dispose();
  // The frame after Dispose adds nothing; the record holds only the three disposals, n included.
  EXPECT_EQ(Frame(), "Da Dn Db ");
}

TEST_F(ModuleTest, AModuleMayEndThemAllFromItsUpdate) {
  for (Probe* probe : {&a, &b}) mgr.AddModule(probe);
  a.then = [this] { mgr.Dispose(); };
  // b gets no update, and the late pass finds an empty list.
  EXPECT_EQ(Frame(), "ua Da Db ");
}

TEST_F(ModuleTest, WhoRemovesHimselfTakesNoTurnFromTheNext) {
  for (Probe* probe : {&a, &b, &c}) mgr.AddModule(probe);
  a.then = [this] { mgr.RemoveModule(&a); };
  mgr.Start();
  EXPECT_EQ(std::exchange(calls, ""), "Sa Da Sb Sc ");
  b.then = [this] { mgr.RemoveModule(&b); };
  mgr.Dispose();
  // b is disposed twice: once by the manager's walk and once by the removal it asks for in the
  // middle of it. c still gets its turn.
  EXPECT_EQ(calls, "Db Db Dc ");
}

TEST_F(ModuleTest, EachAtItsPaceAndWhereTheGameStateAllows) {
  mgr.AddModule(&a);
  mgr.AddModule(&b);
  a.UpdateInterval(0.5f);
  // The frames fall at 0.3, 0.6, 1.0 and 1.1 seconds. a is due at 0.6, has waited only 0.4 at 1.0,
  // and reaches its 0.5 at 1.1.
  EXPECT_EQ(Frame(0.3) + Frame(0.3) + Frame(0.4) + Frame(0.1), "ub lb ua ub la lb ub lb ua ub la lb ");
  b.accepts = false;
  b.OnStateChange();
  // a ran 0.3 seconds ago and isn't due, and b doesn't accept the state, so nobody runs.
  EXPECT_EQ(Frame(0.3), "");
  b.accepts = true;
  b.OnStateChange();
  EXPECT_EQ(Frame(0.1), "ub lb ");
}

TEST_F(ModuleTest, ChangesDuringAPassWaitForItsEnd) {
  mgr.AddModule(&a);
  mgr.AddModule(&b);
  a.then = [&] {
    mgr.AddModule(&c);
    mgr.RemoveModule(&b);
    mgr.AddModule(&n);
    mgr.RemoveModule(&n);
  };
  // b still gets its update before it is disposed. c has joined by the late pass, but waits there
  // because it has had no update yet.
  EXPECT_EQ(Frame(), "ua ub Db Dn la ");
  EXPECT_EQ(Frame(), "ua uc la lc ");
  a.then = [] { throw std::runtime_error("stop"); };
  EXPECT_THROW(Frame(), std::runtime_error);
  // The exception skipped the end of the pass, so this removal is still queued. c therefore
  // updates once more and is disposed after that pass.
  mgr.RemoveModule(&c);
  calls.clear();
  EXPECT_EQ(Frame(), "ua uc Dc la ");
}

TEST_F(ModuleTest, AFailedStartOrDisposeStopsNobody) {
  D::InitLogCallback(false, false, false, true);
  host::LogLines lines;
  mgr.AddModule(&b);
  mgr.AddModule(&c);
  b.then = [&] {
    mgr.RemoveModule(&b);
    mgr.RemoveModule(&c);
    // Set from within the running `then`, so it goes off in b's next call, which is its Dispose.
    b.then = [] { throw std::runtime_error("stuck"); };
  };
  EXPECT_EQ(Frame(), "ub uc Db Dc ");
  EXPECT_EQ(lines.Take(), "std::runtime_error: stuck\n");
  calls.clear();
  mgr.AddModule(&a);
  mgr.AddModule(&b);
  a.then = [] { throw std::runtime_error("why"); };
  mgr.Start();
  a.then = [] { throw std::runtime_error("again"); };
  mgr.Dispose();
  EXPECT_EQ(calls, "Sa Sb Da Db ");
  EXPECT_EQ(lines.Take(), "[ModuleMgr.Start] Derived start error: std::runtime_error: why\nstd::runtime_error: again\n");
}

TEST_F(ModuleTest, Profiler) {
  mgr.AddModule(&a);
  mgr.AddModule(&b);
  mgr.EnableProfiler(true);
  b.Enable(false);
  Frame();
  mgr.AddModule(&c);
  EXPECT_EQ(mgr.Profiler()->GetList()[0].udpateCount, 1);
  EXPECT_FALSE(mgr.Profiler()->GetList()[1].isEnable);
  // c makes three modules where the profiler knows two, so this frame sets it up again.
  Frame();
  EXPECT_EQ(mgr.Profiler()->Count(), 3);

  Velkin::Profiler::ModuleStatistics cost;
  cost.AddUpdateTimeCostTime(2);
  cost.AddUpdateTimeCostTime(6);
  cost.AddLateUpdateCostTime(1);
  // The updates cost 2 and 6: the average is 8 / 2 = 4, and the highest and the latest are both 6.
  EXPECT_EQ(cost.averageUpdateCostTime() + cost.maxUpdateCostTime + cost.currentUpdateCostTime, 4 + 6 + 6);
  EXPECT_EQ(cost.totalCostTime(), 9);

  Velkin::Profiler::FixedListModuleProfiler profiler;
  host::LogLines lines;
  // The first ten calls are silent and the eleventh logs.
  for (int i = 0; i < 11; ++i) profiler.InitModules({&a, &b}, {"quick", "slow"});
  EXPECT_EQ(lines.Take(), "====================ModuleProfiler init too much times: 11\n");
  EXPECT_THROW(profiler.BeginUpdate(2), std::out_of_range);
  profiler.BeginUpdate(1);
  profiler.EndUpdate(1);
  // "quick" was never timed and stays at 0, so the time measured for "slow" puts it on top.
  EXPECT_EQ(profiler.GetTopList()[0]->moduleName, "slow");
}

}  // namespace
