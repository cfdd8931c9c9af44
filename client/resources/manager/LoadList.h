#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "host/base/Clock.h"
#include "resources/IResourceManager.h"

namespace Velkin::Resources::Standard {

// What a pass found out about one entry: whether it takes one of the places, and whether it is over.
struct LoadStep {
  bool counts = false, done = false;
};

// Ranked: the highest priority first, then the oldest; and the most urgent ones may be more than the limit says.
enum class LoadOrder { Ranked, NewestFirst };

// Loads that wait for their turn. What is added in a frame joins at its end.
template <class Entry, LoadOrder order = LoadOrder::Ranked>
class LoadList {
 public:
  int Count() const { return int(active_.size() + added_.size()); }
  Entry& Add(std::unique_ptr<Entry> entry) { return *added_.emplace_back(std::move(entry)); }
  void Raise(Entry& entry, LoadPriority priority) {
    if (priority <= entry.Priority) return;
    entry.Priority = priority;
    dirty_ = true;
  }

  // Goes through them until `most` places are taken (0: no limit) or the deadline is past, but always far enough to take
  // one. Returns how many are taken. Entries that are over leave the list before `finish` gets them.
  template <class Step, class Finish>
  int Pass(int most, double deadline, Step step, Finish finish) {
    std::erase(active_, nullptr);  // `finish` may lead to another pass
    if (order == LoadOrder::Ranked && dirty_)
      std::ranges::stable_sort(active_, std::greater(), [](const auto& entry) { return entry->Priority; });
    dirty_ = false;
    int taken = 0;
    for (size_t i = 0; i < active_.size(); ++i) {
      Entry& entry = *active_[i];
      if (taken > 0 && ((most > 0 && taken >= Limit(entry, most)) || (deadline > 0 && host::Clock::RealTimeNow() > deadline)))
        break;
      LoadStep found = step(entry);
      taken += found.counts;
      if (found.done) finish(std::move(active_[i]));
    }
    std::erase(active_, nullptr);
    return taken;
  }
  void Join() {
    dirty_ |= !added_.empty();
    if constexpr (order == LoadOrder::Ranked)
      active_.insert(active_.end(), std::make_move_iterator(added_.begin()), std::make_move_iterator(added_.end()));
    else active_.insert(active_.begin(), std::make_move_iterator(added_.rbegin()), std::make_move_iterator(added_.rend()));
    added_.clear();
  }

  std::vector<std::unique_ptr<Entry>> TakeAll() {
    auto all = std::exchange(active_, {});
    std::ranges::move(std::exchange(added_, {}), std::back_inserter(all));
    std::erase(all, nullptr);
    return all;
  }
  template <class Visit>
  void ForEachActive(Visit visit) const {
    for (auto& entry : active_)
      if (entry) visit(*entry);
  }

 private:
  static int Limit(const Entry& entry, int most) {
    return order == LoadOrder::Ranked && entry.Priority >= LoadPriority::MostPrior ? std::max(most, 32) : most;
  }

  std::vector<std::unique_ptr<Entry>> active_, added_;
  bool dirty_ = false;
};

}  // namespace Velkin::Resources::Standard
