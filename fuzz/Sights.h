#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "host/base/Clock.h"
#include "host/base/Format.h"

// What the objects of a history show, watched in every frame: nothing may flash up or blink.
class Sights {
 public:
  // Something happens for which they may look different from now on.
  void Excuse() {
    for (auto& [id, sight] : sights_) sight.excuses.push_back(host::Clock::FrameCount());
  }
  void Clear() { sights_.clear(); }

  // Tells what has shown or been gone for a moment only, or nothing. `looks` is a set of texts, empty out of view.
  template <class Looks>
  std::string See(int64_t id, bool inView, const Looks& looks) {
    const int frame = host::Clock::FrameCount();
    const bool isNew = !sights_.contains(id);
    Sight& sight = sights_[id];
    if (std::exchange(sight.inView, inView) != inView) sight.excuses.push_back(frame);
    for (const auto& look : looks) sight.looks.try_emplace(look, isNew, -100);
    std::string blinks;
    for (auto& [look, state] : sight.looks) {
      auto& [shows, since] = state;
      if (shows == looks.contains(look)) continue;
      const auto excuses = std::ranges::count_if(sight.excuses, [&](int at) { return at > since - 8; });
      if (frame - since < 6 && excuses < 2)
        blinks = host::Format("{0}: {1} {2} for {3} frames", id, look, shows ? "shows" : "is gone", frame - since);
      shows = !shows;
      since = frame;
    }
    return blinks;
  }

 private:
  struct Sight {
    bool inView = false;
    std::vector<int> excuses;                           // the frames at which it might change
    std::map<std::string, std::pair<bool, int>> looks;  // whether each shows, and since which frame
  };
  std::map<int64_t, Sight> sights_;
};
