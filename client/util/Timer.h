#pragma once
#include <atomic>
#include <cstdint>

namespace Utils {

// The local wall clock, and the time between frames by it.
class Timer {
 public:
  static Timer& Inst();

  void Run();                                      // once a frame
  float deltaTime() const { return mDeltaTime2; }  // seconds

  static int64_t CurTime();  // milliseconds since 1970
  static int64_t Ticks();    // 100 ns since the year 1
  // What a local time is in universal time, both in ticks.
  static int64_t ConvertToUniversalTime(int64_t ticks);

  // Written by the main thread, read by all.
  std::atomic<int64_t> mFrames{0};
  std::atomic<int64_t> mLastTime{0}, mDeltaTime{0};  // milliseconds
  std::atomic<float> mDeltaTime2{0};
};

}  // namespace Utils
