#include "host/base/Clock.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <cstdlib>
#include <ctime>
#include <mutex>

#include "host/base/Profiler.h"
#include "host/base/Sleep.h"

namespace host {
namespace {

// Goes on while the phone sleeps, as the server's time does.
double Uptime() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

struct State {
  double start = Uptime();
  double time = 0, real = 0, delta = 0, realDelta = 0;
  float scale = 1, fixedDelta = 0.033f;
  int frame = 0;
  std::atomic<bool> byHand{false};
  std::atomic<double> hand{0};
  std::atomic<int64_t> handUtc{0};
  std::atomic<int> handOffset{0};
};

State state;

struct Sleepers {
  std::mutex lock;
  std::condition_variable woken;
};

Sleepers& TheSleepers() {
  static Sleepers* sleepers = new Sleepers;  // some sleep on as the program ends
  return *sleepers;
}

}  // namespace

double Clock::Time() { return state.time; }
double Clock::RealTime() { return state.real; }
float Clock::DeltaTime() { return float(state.delta); }
float Clock::RealDeltaTime() { return float(state.realDelta); }
float Clock::FixedDeltaTime() { return state.fixedDelta; }
void Clock::FixedDeltaTime(float seconds) { state.fixedDelta = seconds; }
int Clock::FrameCount() { return state.frame; }
float Clock::TimeScale() { return state.scale; }
// A timeline's file may name any. One frame at a vast scale would leave the time too large ever to count frames again.
void Clock::TimeScale(float scale) { state.scale = scale > 0 ? std::min(scale, 100.0f) : 0; }

double Clock::RealTimeNow() {
  if (state.byHand) return state.hand + (Profiler::Current ? Profiler::Current->IntoFrame() : 0);
  return Uptime() - state.start;
}

float Clock::Coarse(double moment) {
  auto near = float(moment);
  return near > moment ? std::nextafter(near, 0.0f) : near;
}
// Materials keep the moment at which an effect began, which this leaves behind: so it first begins anew after 39 hours.
float Clock::ShaderTime() { return float(std::remainder(state.time, 284'000)); }

int64_t Clock::UtcMilliseconds() {
  if (state.byHand) return state.handUtc + int64_t(state.hand * 1000);
  return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch()).count();
}

int Clock::LocalOffsetMinutes(int64_t utcMilliseconds) {
  if (state.byHand) return state.handOffset;
  std::time_t moment = utcMilliseconds / 1000;
  std::tm local{};
  localtime_r(&moment, &local);
  return int(local.tm_gmtoff / 60);
}

void Clock::NextFrame() {
  double now = RealTimeNow();
  state.realDelta = now - state.real;
  // A long stall (a debugger, a suspended phone) moves the scaled time by a third of a second at most.
  state.delta = (state.realDelta < 1.0 / 3 ? state.realDelta : 1.0 / 3) * state.scale;
  state.real = now;
  state.time += state.delta;
  ++state.frame;
}

void Clock::DriveByHand(int64_t utcMilliseconds, int localOffsetMinutes) {
  // A player may have left the game open for days: OPEN_FOR=2592000 begins after a month of them.
  const char* openFor = std::getenv("OPEN_FOR");
  const double seconds = openFor ? std::atof(openFor) : 0;
  state.hand = seconds;
  state.handUtc = utcMilliseconds - int64_t(seconds * 1000);
  state.handOffset = localOffsetMinutes;
  state.byHand = true;
  state.time = state.real = seconds;
  state.delta = state.realDelta = 0;
  state.scale = 1;
  state.frame = 0;
}
void Clock::Advance(double seconds) {
  {
    std::lock_guard guard(TheSleepers().lock);
    state.hand = state.hand + seconds;
  }
  TheSleepers().woken.notify_all();
}
void Clock::DriveByItself() { state.byHand = false; }

void Sleep(std::chrono::milliseconds time) {
  const double end = Clock::RealTimeNow() + std::chrono::duration<double>(time).count();
  std::unique_lock guard(TheSleepers().lock);
  TheSleepers().woken.wait_for(guard, time, [&] { return Clock::RealTimeNow() >= end; });
}

}  // namespace host
