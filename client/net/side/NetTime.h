#pragma once
// Round trips and the clock of the side-service server, each from the last 30 samples. Any thread.
#include <cstdint>
#include <deque>
#include <mutex>
#include <unordered_map>

#include "net/side/Stopwatch.h"

namespace Tessaly::Net {

class NetTime {
 public:
  NetTime() { local_.Restart(); }

  // A round trip of this kind begins, or ends with the server's time in milliseconds. What is sent again before its answer
  // belongs to the same one.
  void SampleStart(int32_t key);
  void SampleEnd(int32_t key, int64_t serverTimestamp);
  // Forgets the round trips under way.
  void Reset();

  // One way, in milliseconds, without the outliers.
  int32_t Delay() const;
  // How fast the server's clock runs beside ours; not a number before two samples.
  double TimestampScale() const;
  int64_t CurrentTimestamp() const;

 private:
  struct Stamp {
    int64_t server;
    double local;
  };

  int32_t DelayNow() const;
  double ScaleNow() const;

  mutable std::mutex lock_;
  std::unordered_map<int32_t, Stopwatch> running_;
  std::deque<int32_t> delays_;
  std::deque<Stamp> stamps_;
  Stopwatch local_, sinceStamp_;
};

}  // namespace Tessaly::Net
