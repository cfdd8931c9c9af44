/*
 * Sets the log cache beside its bare ingredients: a locked deque for taking lines in, and RE2 for
 * filtering them. Both caches hold 10,000 lines.
 */
#include <re2/re2.h>

#include "benchmarks/Bench.h"
#include "diagnostics/debug/LogCache.h"
#include "host/base/Format.h"

using host::LogType;
using SlgGame::LogCache;

RATIO("1,000 log lines into the cache / locked pushes onto a deque", 1.5) {
  const std::string line = "[MapObjMgrMod] the viewport's serial has completed";
  LogCache cache;
  cache.Initialize(10'000);
  std::mutex lock;
  std::deque<std::string> lines;
  bench.Ours([&] {
    for (int i = 0; i < 1'000; ++i) cache.HandleLog(line, "", LogType::Log);
    // Part of the timed run, so the cost covers the lines' whole way in and not just the handing
    // over.
    cache.Update();
  });
  bench.Theirs([&] {
    for (int i = 0; i < 1'000; ++i) {
      std::lock_guard hold(lock);
      lines.push_back(line);
    }
    while (lines.size() > 10'000) lines.pop_front();
  });
  cache.Dispose();
}

RATIO("filtering 10,000 log lines of which 10 match / bare RE2", 1.2) {
  // Matches the serials 1000, 2000 and so on to 10000, ten in all; the space at the end keeps
  // 10001 out.
  constexpr char kPattern[] = "serial [0-9]*000 ";
  LogCache cache;
  cache.Initialize(10'000);
  std::vector<std::string> lines;
  for (int i = 1; i <= 10'000; ++i)
    cache.HandleLog(lines.emplace_back(Format("the serial {0} has completed", i)), "", LogType::Log);
  cache.Update();
  bench.Ours([&] { bench::Keep(cache.GetLogString(true, true, true, 10'000, true, kPattern)); });
  bench.Theirs([&] {
    // Compiled in each run, as the cache is also given its pattern as text each time.
    RE2 filter(kPattern);
    bench::Keep(std::ranges::count_if(lines, [&](const std::string& line) { return RE2::PartialMatch(line, filter); }));
  });
  cache.Dispose();
}
