/*
 * Estimates the server's clock as its last stamp, plus half a usual round trip, plus the local
 * time since then at the speed measured between the stamps. The public methods take the lock;
 * DelayNow and ScaleNow expect it to be held.
 */
#include "net/side/NetTime.h"

#include <cmath>

#include "host/base/Numbers.h"

namespace Tessaly::Net {
namespace {

template <class T>
void Keep(std::deque<T>& samples, T sample) {
  constexpr size_t Most = 30;
  if (samples.size() == Most) samples.pop_front();
  samples.push_back(sample);
}

}  // namespace

void NetTime::SampleStart(int32_t key) {
  std::lock_guard hold(lock_);
  // A trip that is already running keeps its start, so a resent request is timed from its first
  // sending.
  if (auto [trip, first] = running_.try_emplace(key); first) trip->second.Restart();
}

void NetTime::SampleEnd(int32_t key, int64_t serverTimestamp) {
  std::lock_guard hold(lock_);
  // The server may speak up without having been asked.
  if (auto trip = running_.extract(key)) Keep(delays_, int32_t(trip.mapped().Elapsed()));
  Keep(stamps_, Stamp{serverTimestamp, local_.Elapsed()});
  sinceStamp_.Restart();
}

void NetTime::Reset() {
  std::lock_guard hold(lock_);
  running_.clear();
}

int32_t NetTime::Delay() const {
  std::lock_guard hold(lock_);
  return DelayNow();
}
double NetTime::TimestampScale() const {
  std::lock_guard hold(lock_);
  return ScaleNow();
}

int64_t NetTime::CurrentTimestamp() const {
  std::lock_guard hold(lock_);
  if (stamps_.empty()) return 0;
  // With a single stamp the scale is NaN and the product counts as 0, so the clock stands still
  // until a later stamp comes.
  double since = std::floor(sinceStamp_.Elapsed()) * ScaleNow();
  return host::WrapAdd(stamps_.back().server, DelayNow() + host::Truncate<int64_t>(since));
}

int32_t NetTime::DelayNow() const {
  if (delays_.empty()) return 0;
  auto count = float(delays_.size());
  float mean = 0, spread = 0;
  for (int32_t delay : delays_) mean += float(delay) / count;
  for (int32_t delay : delays_) spread += (float(delay) - mean) * (float(delay) - mean);
  // The bound is 1.96 standard errors of the mean. A single sample would divide by zero, so it is
  // kept without a bound.
  float most = delays_.size() == 1 || spread == 0 ? INFINITY : 1.96f * std::sqrt(spread / (count * (count - 1)));
  float kept = 0, sum = 0;
  for (int32_t delay : delays_)
    if (std::abs(float(delay) - mean) <= most) {
      sum += float(delay);
      ++kept;
    }
  // Nothing may be within the bound: five delays of 0 and five of 100 have the mean 50 and a bound
  // of about 33. The plain mean then counts, giving 25.
  return int32_t(kept ? sum / kept : mean) / 2;
}

double NetTime::ScaleNow() const {
  if (stamps_.empty()) return NAN;
  // From the first to the last: what a slow network held back arrives all at once, and would count as a race in between.
  const Stamp &first = stamps_.front(), &last = stamps_.back();
  const double local = last.local - first.local;
  // Converted before subtracting, as the difference of two extreme stamps would overflow an
  // int64_t.
  return local > 0 ? (double(last.server) - double(first.server)) / local : NAN;
}

}  // namespace Tessaly::Net
