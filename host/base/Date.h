#pragma once
// Dates of the wall clock, as the device's user reads them.
#include <cstdint>
#include <string>

namespace host {

struct Date {
  int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0, millisecond = 0;
  int weekday = 4;  // 0 is Sunday

  // Local time, now.
  static Date Now();
  static Date Utc(int64_t milliseconds);  // since 1970
  int64_t Milliseconds() const;           // the way back

  std::string Stamp() const;  // "2024/05/06 13:04:05 123", as every log writes it
};

}  // namespace host
