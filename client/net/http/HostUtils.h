#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "host/base/Action.h"

namespace SlgGame {

// Chooses among web hosts by asking whether they are there at all. Time-outs in milliseconds.
struct HostUtils {
  struct PingReply {
    std::string Url, Address;
    int64_t RoundtripTime;  // ms
  };

  // The first of the list that answers, in its absolute form; the first one as it is where none does. Waits.
  static std::string GetValidHost(const std::vector<std::string>& urls, int32_t timeout);
  // The first answer of all, on another thread; nothing where none comes.
  static void GetFastHostAsync(const std::vector<std::string>& urls, int32_t timeout, Func<void, const PingReply&> onReply);
};

}  // namespace SlgGame
