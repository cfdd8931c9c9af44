/*
 * Measures the engine's core: allocations of idle frames and of chained coroutines, and the speed
 * of reading a serialized dictionary. The frame fact wires modules, timers and an application to
 * the root and then moves a hand-driven clock. The dictionary ratios read one cell through the
 * serializer and through Plain, a loop written for that single layout.
 */
#include "benchmarks/Bench.h"
#include "engine/core/ModuleMgr.h"
#include "engine/core/SingleThreadSynchronizationContext.h"
#include "engine/core/TimerMod.h"
#include "engine/core/VlkRoot.h"
#include "engine/core/facade/Common.h"
#include "engine/core/testing/IdleApplication.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "util/codecs/SimpleCollectionSerializer.h"

using namespace Velkin;
using Blob = Tessaly::Utils::SimpleCollectionSerializer;

namespace {

// The number makes each instance a type of its own with a name of its own, so four can be added to
// the root side by side.
template <int N>
struct Engine : EngineModule {
  DESCRIBE_AS("Engine" + std::to_string(N), Engine, EngineModule)
  void OnInitialize() override { initialized = true; }
};
struct Game : VlkGame::VlkModule {
  bool NeedUpdate() const override { return true; }
};
struct App : IdleApplication {
  void Update() override {
    // The slot is emptied before the call, so a callback that sets a new one has it run in the
    // next frame and not lost.
    if (auto next = std::exchange(VlkGame::Facade::Common::External::NextFrameExecute, nullptr)) next();
    VlkGame::ModuleMgr::Inst().Update();
  }
  void LateUpdate() override { VlkGame::ModuleMgr::Inst().LateUpdate(); }
  void FixedUpdate() override { VlkGame::ModuleMgr::Inst().FixedUpdate(); }
};

}  // namespace

FACT("1,000 idle frames, 48 modules, 10,000 pending timers: heap allocations") {
  static App app;
  // 43 of these, four engine modules and the timer module make 48. They are static because the
  // manager is given their addresses.
  static Game modules[43];
  VlkRoot& root = *Vlk::Root();
  root.AddComponent<Engine<0>>();
  root.AddComponent<Engine<1>>();
  root.AddComponent<Engine<2>>();
  root.AddComponent<Engine<3>>();
  for (Game& module : modules) VlkGame::ModuleMgr::Inst().AddModule(&module);
  VlkGame::ModuleMgr::Inst().AddModule(&VlkGame::TimerMod::Inst());
  root.Start(&app);
  host::Clock::DriveByHand();
  for (int i = 0; i < 10'000; ++i) VlkGame::TimerMod::SetTimeout([i] { bench::Keep(i); }, 1000 + float(i));
  auto frames = [&](int count) {
    for (int i = 0; i < count; ++i) {
      host::Clock::Advance(1 / 60.0);
      host::Clock::NextFrame();
      root.Update();
      root.FixedUpdate();
      root.LateUpdate();
    }
  };
  // Two frames go by first, so that start-up work isn't counted among the idle ones.
  frames(2);
  auto start = std::chrono::steady_clock::now();
  int64_t allocations = bench::AllocationsOf([&] { frames(1000); });
  // Microseconds for the 1,000 frames, divided by 1,000 for one.
  auto time = std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count() / 1000;
  VlkGame::ModuleMgr::Inst().Dispose();
  host::Clock::DriveByItself();
  return Format("{0}   ({1:F2} us a frame)", allocations, time);
}

namespace {
STTask<int> Inner(STTask<int> task) { co_return co_await task + 1; }
// With a source result of 4, the first Inner gives 5 and the second, on a task that already holds
// 1, gives 2, so the sum is 7.
STTask<int> Outer(STTask<int> task) { co_return co_await Inner(task) + co_await Inner(STTask<int>(1)); }
}  // namespace

FACT("1,000 routines that await routines that await a source: heap allocations") {
  auto run = [](int count) {
    for (int i = 0; i < count; ++i) {
      STTaskCompletionSource<int> source;
      auto task = Outer(source.Task());
      // Set only after Outer has been called with the open task, so that the chain has something
      // to wait for.
      source.SetResult(i);
      bench::Keep(task.Result());
    }
  };
  // One untimed pass takes the allocations that only a first use makes.
  run(1);
  return std::to_string(bench::AllocationsOf([&] { run(1000); }));
}

namespace {
std::vector<uint8_t> Cell() {
  std::map<std::string, int> map;
  // std::map hands its entries over in text order, so entry_of_table_10 comes before
  // entry_of_table_2.
  for (int i = 0; i < 5000; ++i) map["entry_of_table_" + std::to_string(i)] = i;
  std::vector<uint8_t> cell;
  Blob::Write(cell, map);
  return cell;
}

// What one would write by hand for this one kind of cell.
template <class Map>
void Plain(const std::vector<uint8_t>& cell, Map& map) {
  // The cell is a 4-byte count, then for each entry a 4-byte length, the key's bytes and a 4-byte
  // value. entry_of_table_7 takes 4 + 16 + 4 = 24 bytes. Nothing checks for the end, so the cell
  // must be whole.
  const uint8_t* at = cell.data();
  auto number = [&] {
    int value;
    // Keys of varying length leave the numbers unaligned, so they are copied out rather than read
    // through an int pointer.
    std::memcpy(&value, at, 4);
    at += 4;
    return value;
  };
  map.clear();
  int count = number();
  map.reserve(size_t(count));
  for (int i = 0; i < count; ++i) {
    int length = number();
    std::string key(reinterpret_cast<const char*>(at), size_t(length));
    // Must come before number() below, which reads the value right behind the key.
    at += length;
    map.insert_or_assign(std::move(key), number());
  }
}
}  // namespace

RATIO("read a dictionary of 5,000 texts from a cell / plain loop", 1.5) {
  auto cell = Cell();
  bench.Ours([&] {
    tsl::ordered_map<std::string, int> map;
    int offset = 0;
    Blob::Read(cell, offset, map);
  });
  bench.Theirs([&] {
    tsl::ordered_map<std::string, int> map;
    Plain(cell, map);
  });
}

RATIO("read a dictionary of 5,000 pooled texts from a cell / plain loop", 1.5) {
  auto cell = Cell();
  bench.Ours([&] {
    // The keys are views here, so their bytes live outside the map; the plain side still builds a
    // std::string for each key.
    tsl::ordered_map<std::string_view, int> map;
    int offset = 0;
    Blob::Read(cell, offset, map);
  });
  bench.Theirs([&] {
    tsl::ordered_map<std::string, int> map;
    Plain(cell, map);
  });
}
