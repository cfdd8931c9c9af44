#pragma once
#include <algorithm>
#include <stdexcept>
#include <utility>
#include <vector>

namespace SlgGame {

// A list whose items may be removed while it is walked: within SafeRun they go once it has ended.
template <class T>
class SafeList : public std::vector<T> {
 public:
  void BeiginDelayRemove() { _delayRemove = true; }
  void EndDelayRemove() {
    _delayRemove = false;
    for (const T& item : std::exchange(_removingCatch, {})) Remove(item);
  }

  void Remove(const T& item) {
    if (_delayRemove) {
      if (std::ranges::find(_removingCatch, item) == _removingCatch.end()) _removingCatch.push_back(item);
    } else if (auto found = std::ranges::find(*this, item); found != this->end()) {
      this->erase(found);
    }
  }
  void RemoveAt(int index) {
    bool inside = index >= 0 && index < int(this->size());
    if (!inside && !_delayRemove) throw std::out_of_range("SafeList.RemoveAt");
    if (!_delayRemove) this->erase(this->begin() + index);
    else if (inside) Remove((*this)[size_t(index)]);
  }

  // Also visits what is added meanwhile.
  template <class Action>
  void SafeRun(Action action) {
    struct Run {
      SafeList& list;
      bool within = list._delayRemove;  // another run, which goes on
      ~Run() {
        if (!within) list.EndDelayRemove();
      }
    } run{*this};
    BeiginDelayRemove();
    for (size_t i = 0; i < this->size(); ++i) action(T((*this)[i]));  // a copy: the list may grow under it
  }

 private:
  std::vector<T> _removingCatch;
  bool _delayRemove = false;
};

}  // namespace SlgGame
