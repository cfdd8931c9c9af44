/*
 * Splits the time of each frame among the named stretches that Begin and End mark, and sums them
 * up by subsystem. Charge gives the time since the last mark to the innermost open stretch, so
 * nested ones aren't counted twice. When the outermost stretch ends, the frame is closed: its
 * times join the totals and, if it was the dearest so far, are kept as the worst. One object at a
 * time can listen, as Current holds just one.
 */
#include "benchmarks/load/FrameTimes.h"

#include <cxxabi.h>

#include <ctime>
#include <numeric>

#include "host/entities/Jobs.h"

using host::entities::Jobs;

namespace bench {
namespace {

// The first that the name of a stretch holds. The loop's own steps stand for themselves.
constexpr std::pair<const char*, const char*> kSubsystems[] = {{"Hotfix::", "hot-update half"},
                                                               {"ECS::Zarn::", "armies and battles"},
                                                               {"Battle", "armies and battles"},
                                                               {"BigSceneFx::", "map's scene and view"},
                                                               {"ECS::", "entities"},
                                                               {"entit", "entities"},
                                                               {"GameSceneUI", "name plates and bars"},
                                                               {"SlgGame::Ma", "map objects"},
                                                               {"::Net", "messages and their handlers"},
                                                               {"Mod", "other modules"},
                                                               {"::", "other modules"}};

// Returns the name as it is if it can't be demangled; the buffer comes from malloc, hence free.
std::string Readable(const char* name) {
  std::unique_ptr<char, decltype(&std::free)> plain(abi::__cxa_demangle(name, nullptr, nullptr, nullptr), &std::free);
  return plain ? plain.get() : name;
}

// The reference holds only until the next name is added to the same list.
FrameTimes::Share& Named(std::vector<FrameTimes::Share>& shares, const std::string& name) {
  auto found = std::ranges::find(shares, name, &FrameTimes::Share::name);
  return found != shares.end() ? *found : shares.emplace_back(name);
}

}  // namespace

FrameTimes::FrameTimes(Cores cores) : cores_(cores), threads_(Jobs::ThreadCount()) {
  if (cores == One) Jobs::ThreadCount(1);
  // So that it adds no allocation to a frame.
  for (Times* times : {&now_, &all_, &worst_}) times->reserve(1000);
  open_.reserve(100);
  frames_.reserve(10'000);
  Current = this;
}

FrameTimes::~FrameTimes() {
  Current = nullptr;
  Jobs::ThreadCount(threads_);
}

// Both need at least one finished frame.
double FrameTimes::Mean() const { return std::reduce(frames_.begin(), frames_.end()) / double(frames_.size()); }
double FrameTimes::Worst() const { return std::ranges::max(frames_); }

double FrameTimes::Now() const {
  timespec time;
  clock_gettime(cores_ == One ? CLOCK_THREAD_CPUTIME_ID : CLOCK_MONOTONIC, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

void FrameTimes::Charge() {
  const double now = Now(), before = std::exchange(last_, now);
  // With nothing open, the time lies between two frames and is dropped.
  if (!open_.empty()) now_[open_.back()].second += now - before;
}

void FrameTimes::Begin(const char* name) {
  // Comes first, so that the time so far still goes to the outer stretch.
  Charge();
  if (open_.empty()) began_ = last_;
  open_.push_back(now_.size());
  now_.emplace_back(name, 0);
}

void FrameTimes::End() {
  Charge();
  open_.pop_back();
  if (!open_.empty()) return;
  double frame = 0;
  for (auto [name, time] : now_) {
    // Compares addresses, not texts; equal names from different places are joined later, in
    // Shares.
    auto known = std::ranges::find(all_, name, &Times::value_type::first);
    (known == all_.end() ? all_.emplace_back(name, 0) : *known).second += time;
    frame += time;
  }
  // Must come before push_back, or no frame could be dearer than the worst.
  if (frames_.empty() || frame > Worst()) worst_ = now_;
  frames_.push_back(frame);
  now_.clear();
}

std::vector<FrameTimes::Share> FrameTimes::Shares(const Times& times, double frames) {
  std::vector<Share> shares;
  for (auto [stretch, time] : times) {
    const std::string name = Readable(stretch);
    // The first match wins: ECS::Zarn:: must stand before ECS::, or armies would count as
    // entities.
    auto listed = std::ranges::find_if(kSubsystems, [&](auto entry) { return name.find(entry.first) != name.npos; });
    Share& subsystem = Named(shares, listed == std::end(kSubsystems) ? name : listed->second);
    subsystem.milliseconds += time / frames;
    // Without a colon rfind gives npos, and npos + 1 is 0, so the whole name stays.
    if (name != subsystem.name) Named(subsystem.parts, name.substr(name.rfind(':') + 1)).milliseconds += time / frames;
  }
  for (Share& share : shares) std::ranges::sort(share.parts, std::greater(), &Share::milliseconds);
  std::ranges::sort(shares, std::greater(), &Share::milliseconds);
  return shares;
}

}  // namespace bench
