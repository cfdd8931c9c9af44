/*
 * Converts between milliseconds since 1970 and calendar fields, without knowing of time zones. Now
 * adds the local offset before it splits the time, so Milliseconds() of its result counts local
 * time, not UTC.
 */
#include "host/base/Date.h"

#include <chrono>

#include "host/base/Clock.h"
#include "host/base/Format.h"

namespace host {

using namespace std::chrono;

Date Date::Now() { return Utc(Clock::UtcMilliseconds() + Clock::LocalOffsetMinutes() * int64_t(60'000)); }

Date Date::Utc(int64_t milliseconds) {
  sys_time<std::chrono::milliseconds> time{std::chrono::milliseconds(milliseconds)};
  // Rounds down before 1970 as well, which keeps the time of day from being negative: -1 ms is
  // 23:59:59.999 on 1969-12-31.
  auto days = floor<std::chrono::days>(time);
  year_month_day date(days);
  hh_mm_ss clock(time - days);
  return {int(date.year()),
          int(unsigned(date.month())),
          int(unsigned(date.day())),
          int(clock.hours().count()),
          int(clock.minutes().count()),
          int(clock.seconds().count()),
          int(clock.subseconds().count()),
          int(std::chrono::weekday(days).c_encoding())};
}

int64_t Date::Milliseconds() const {
  // Only the date fields count here; weekday is not read, so changing it has no effect.
  sys_days days = std::chrono::year(year) / month / day;
  return duration_cast<milliseconds>(days.time_since_epoch()).count() + ((hour * 60 + minute) * 60 + second) * int64_t(1000) +
         millisecond;
}

std::string Date::Stamp() const {
  return Format("{0:D4}/{1:D2}/{2:D2} {3:D2}:{4:D2}:{5:D2} {6:D3}", year, month, day, hour, minute, second, millisecond);
}

}  // namespace host
