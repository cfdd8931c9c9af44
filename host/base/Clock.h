#pragma once
// Every clock of the game. The frame loop advances it from the real time; tests advance it by hand and never sleep.
#include <cstdint>

namespace host {

class Clock {
 public:
  // Seconds since the start, the same all through one frame. The game may have been open for days, and a float would then
  // step by whole frames: keep them as double, and narrow only what is between two of them.
  static double Time();      // scaled
  static double RealTime();  // not scaled
  static float DeltaTime();  // of the last frame, scaled
  static float RealDeltaTime();
  static float FixedDeltaTime();
  static void FixedDeltaTime(float seconds);
  static int FrameCount();
  static float TimeScale();
  static void TimeScale(float scale);

  // Seconds since the start at this very moment, also from other threads.
  static double RealTimeNow();

  // For members that hold a moment as float: never later than it was, or what is due in each frame would miss some.
  static float Coarse(double moment);
  // What shaders see as "_Time". It begins anew unnoticed by waves of tenths of a radian and drifts of thousandths a second.
  static float ShaderTime();

  // The wall clock: milliseconds since 1970, and the offset of local time in minutes.
  static int64_t UtcMilliseconds();
  static int LocalOffsetMinutes() { return LocalOffsetMinutes(UtcMilliseconds()); }
  static int LocalOffsetMinutes(int64_t utcMilliseconds);  // at that moment

  // Starts a new frame: by the time that passed, or in a test by the seconds given to Advance.
  static void NextFrame();

  // Tests: from now on nothing moves but through Advance (which also moves the wall clock).
  static void DriveByHand(int64_t utcMilliseconds = 1'700'000'000'000, int localOffsetMinutes = 0);
  static void Advance(double seconds);
  static void DriveByItself();
};

}  // namespace host
