/*
 * Holds the list of benchmarks, the timing and the program's entry point. Static initialisers fill
 * the list through Register before main starts. main then walks it, printing either the text that
 * a fact returns or the medians that a ratio's body leaves behind after its calls to Ours and
 * Theirs. The replaced operators new feed the counter that AllocationsOf reads before and after a
 * run.
 */
#include "benchmarks/Bench.h"

#include <malloc.h>

#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <new>

#include "host/base/Clock.h"
#include "host/base/Log.h"

namespace {

std::atomic<int64_t> allocations{0};

struct Entry {
  const char* name;
  double aim;
  void (*ratio)(bench::Ratio&);
  std::string (*fact)();
};
// A local static is built on first use. Register is called while other files' statics are being
// initialised, in no fixed order between files, when a plain global vector might not exist yet.
std::vector<Entry>& Entries() {
  static std::vector<Entry> entries;
  return entries;
}

double Seconds(const std::function<void()>& run, int64_t times) {
  auto start = std::chrono::steady_clock::now();
  for (int64_t i = 0; i < times; ++i) run();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// How often it runs in about 10 ms.
int64_t Calibrate(const std::function<void()>& run) {
  // Doubles until one batch takes 10 ms: at 1 us a run, 8,192 runs are still too short and 16,384
  // end it. The cap at 2^30 stops the loop for a body that takes next to no time.
  int64_t times = 1;
  while (times < (int64_t(1) << 30) && Seconds(run, times) < 0.01) times *= 2;
  return times;
}

double Median(std::vector<double> values) {
  // Only the middle element needs its sorted place: of 21 values, the one at index 10. The vector
  // is a copy, so the caller's order stays.
  std::nth_element(values.begin(), values.begin() + long(values.size() / 2), values.end());
  return values[values.size() / 2];
}

}  // namespace

// Every allocation of the process passes here, those of the shared libraries too.
void* operator new(size_t size) {
  allocations.fetch_add(1, std::memory_order_relaxed);
  // malloc(0) may return null, which would be taken here for a lack of memory.
  if (void* memory = std::malloc(size ? size : 1)) return memory;
  throw std::bad_alloc();
}
void* operator new(size_t size, std::align_val_t alignment) {
  allocations.fetch_add(1, std::memory_order_relaxed);
  if (void* memory = std::aligned_alloc(size_t(alignment), size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::align_val_t) noexcept { std::free(memory); }
void operator delete(void* memory, size_t, std::align_val_t) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace bench {

void Ratio::Measure() {
  // The first of Ours and Theirs ends here, since the other side is still empty.
  if (!ours || !theirs) return;
  int64_t oursTimes = Calibrate(ours), theirsTimes = Calibrate(theirs);
  std::vector<double> ratios, oursAll, theirsAll;
  for (int round = 0; round < 21; ++round) {
    // Each ratio pairs two neighbouring batches. The median of these ratios need not equal the
    // quotient of the two median times in the table.
    double a = Seconds(ours, oursTimes) / double(oursTimes), b = Seconds(theirs, theirsTimes) / double(theirsTimes);
    ratios.push_back(a / b);
    oursAll.push_back(a);
    theirsAll.push_back(b);
  }
  result = Median(ratios);
  oursSeconds = Median(oursAll);
  theirsSeconds = Median(theirsAll);
}

int64_t AllocationsOf(const std::function<void()>& run) {
  // Counts calls to operator new: a block freed during the run still counts, and a direct malloc
  // does not.
  int64_t before = allocations;
  run();
  return allocations - before;
}

void Register(const char* name, double aim, void (*run)(Ratio&)) { Entries().push_back({name, aim, run, nullptr}); }
void Register(const char* name, std::string (*run)()) { Entries().push_back({name, 0, nullptr, run}); }

}  // namespace bench

// benchmarks [WORD]: all of them, or those whose name holds WORD.
int main(int count, char** words) {
  host::Console::Filter(host::LogType::Error);  // as players have it
  std::printf("%-72s %8s %8s %12s %12s\n", "", "ratio", "aim", "ours", "theirs");
  for (const Entry& entry : Entries()) {
    if (count > 1 && !std::strstr(entry.name, words[1])) continue;
    // Each Register overload sets one of the two pointers and leaves the other null, which tells
    // the kinds apart.
    if (entry.fact) {
      std::printf("%-72s %s\n", entry.name, entry.fact().c_str());
    } else {
      bench::Ratio ratio;
      entry.ratio(ratio);
      std::printf("%-72s %8.2f %8.2f %9.3f us %9.3f us\n", entry.name, ratio.result, entry.aim, ratio.oursSeconds * 1e6,
                  ratio.theirsSeconds * 1e6);
    }
    std::fflush(stdout);
    host::Clock::DriveByItself();  // some drive it by hand
  }
}
