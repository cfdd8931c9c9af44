#pragma once
// Each line of the table is a ratio: ours beside the library or the plain loop that a user would pick instead, both
// run in turn in one go, so that a noisy machine troubles both alike.
//
//   RATIO("invoke 8 handlers / loop over std::function", 1.3) {
//     Action<> action = ...;
//     bench.Ours([&] { action(); });
//     bench.Theirs([&] { for (auto& f : functions) f(); });
//   }
//   FACT("idle frame, heap allocations") { return Text(AllocationsOf([&] { frame(); })); }
#include <cstdint>
#include <functional>
#include <string>

namespace bench {

struct Ratio {
  std::function<void()> ours, theirs;
  void Ours(std::function<void()> run) {
    ours = std::move(run);
    Measure();
  }
  void Theirs(std::function<void()> run) {
    theirs = std::move(run);
    Measure();
  }
  void Measure();  // runs once both are there, while what they refer to still stands
  double result = 0, oursSeconds = 0, theirsSeconds = 0;
};

// Heap allocations of the whole process while `run` runs.
int64_t AllocationsOf(const std::function<void()>& run);
// Keeps a result from being optimised away.
template <class T>
void Keep(const T& value) {
  asm volatile("" : : "g"(&value) : "memory");
}

void Register(const char* name, double aim, void (*run)(Ratio&));
void Register(const char* name, std::string (*run)());

}  // namespace bench

#define BENCH_JOIN2(a, b) a##b
#define BENCH_JOIN(a, b) BENCH_JOIN2(a, b)
#define RATIO_AS(id, name, aim)                                                     \
  static void id(bench::Ratio&);                                                    \
  static const bool BENCH_JOIN(id, _set) = (bench::Register(name, aim, &id), true); \
  static void id([[maybe_unused]] bench::Ratio& bench)
#define RATIO(name, aim) RATIO_AS(BENCH_JOIN(ratio_, __LINE__), name, aim)
#define FACT_AS(id, name)                                                      \
  static std::string id();                                                     \
  static const bool BENCH_JOIN(id, _set) = (bench::Register(name, &id), true); \
  static std::string id()
#define FACT(name) FACT_AS(BENCH_JOIN(fact_, __LINE__), name)
