#pragma once
#include <vector>

#include "host/base/Action.h"

namespace SlgGame {

// One setting that several callers want to change for a while. Each gets a number to take its wish back by; the owner
// applies Current whenever an operation answers true. Without an origin it takes no wishes.
template <class T>
class ValueRecorder {
 public:
  // (wish, current value): whether the wish replaces it.
  using OverwriteAction = Func<bool, const T&, const T&>;

  explicit ValueRecorder(OverwriteAction overwrite = {}) : Overwrite(std::move(overwrite)) {}

  T Current{};
  bool Got = false;
  OverwriteAction Overwrite;  // none: the latest wish holds

  // Only the first counts.
  void SetOrigin(const T& value) {
    if (!std::exchange(Got, true)) Current = _Origin = value;
  }

  bool Apply(const T& value, int& index) {
    index = -1;
    if (!Got) return false;
    index = std::exchange(_RecIdx, (_RecIdx + 1) % kIndices);
    _RecList.push_back({index, value});
    if (!Replaces(value, Current)) return false;
    Current = value;
    return true;
  }

  bool Reset(int index) {
    auto found = std::find_if(_RecList.rbegin(), _RecList.rend(), [&](const Record& record) { return record.Index == index; });
    if (!Got || found == _RecList.rend()) return false;
    _RecList.erase(std::next(found).base());
    T value = _Origin;
    for (const Record& record : _RecList)
      if (Replaces(record.Value, value)) value = record.Value;
    const bool changes = !(Current == value);
    Current = value;
    return changes;
  }

  // Where the origin holds anyway, the wishes stay.
  bool Clear() {
    if (!Got || Current == _Origin) return false;
    _RecList.clear();
    Current = _Origin;
    return true;
  }

 private:
  static constexpr int kIndices = 65536;
  struct Record {
    int Index;
    T Value;
  };

  bool Replaces(const T& wish, const T& current) const { return !(wish == current) && (!Overwrite || Overwrite(wish, current)); }

  T _Origin{};
  int _RecIdx = 0;
  std::vector<Record> _RecList;
};

}  // namespace SlgGame
