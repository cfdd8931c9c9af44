/*
 * Keeps the server's clock running between its answers. OnSyncServerTime stores the server's time
 * together with the real time at that moment, and GetServerTimeMS adds what has passed since; the
 * day counts and server dates build on that sum. Until the first answer both stored values are 0,
 * so HasSyncServerTime tells whether the result means anything. The device's clock and the
 * formatting of remaining times don't use this state.
 */
#include "game/TimeMod.h"

#include <cmath>
#include <stdexcept>

#include "facade/Game.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/Text.h"
#include "localization/Lang.h"
#include "util/D2.h"

using host::Date;

namespace SlgGame {
namespace {

constexpr int kDaysFrom = 25 * 3600;  // a day and a bit still reads better in hours
constexpr int kMostDays = 999;

// Goes through int64_t because converting a floating-point number too large for uint32_t is
// undefined, while narrowing an integer wraps.
uint32_t RealMilliseconds() { return uint32_t(int64_t(host::Clock::RealTime() * 1000)); }

// Up to the end of the year 9999, which leaves room for every sum that is made with a time.
int64_t Sane(int64_t milliseconds) {
  constexpr int64_t latest = 253'402'300'799'999;
  return std::clamp(milliseconds, -latest, latest);
}

int Days(int32_t seconds) { return std::min(seconds / TimeMod::OneDaySecond, kMostDays); }

std::string Unit(const char* key, int count) { return Lang::Get(key, count); }

}  // namespace

TimeMod& TimeMod::Inst() {
  static auto* inst = new TimeMod;
  return *inst;
}

void TimeMod::OnSyncServerTime(int64_t serverTimeMS, int64_t transferTimeMS, int32_t timeZone, bool isPingpong) {
  _timeZoneSeconds = timeZone;
  _timeZoneMs = int64_t(timeZone) * OneSecondMS;
  _lastSyncGameTime = RealMilliseconds();
  // Half of the transfer time is taken as the answer's way back: 1000000 with a transfer of 200
  // gives 1000100. Both parts are limited before they are added, so the sum can't overflow.
  _lastServerTimeMS = Sane(Sane(serverTimeMS) + Sane(transferTimeMS) / 2);
  HasSyncServerTime = true;
  NeedSyncServerTime = false;
  // Called after all fields are set, so that what it triggers already reads the new time.
  Facade::Game::OnSyncServerTime();
  D2::LogImportant(
      host::Format("[TimerMod.OnSyncServerTime] isPingPong={0} serverTimeMs={1}ms, transferTimeMS={2}ms, timeZone={3} RealTime={4}",
                   isPingpong, serverTimeMS, transferTimeMS, timeZone, host::Clock::RealTime()));
}

// The count of milliseconds wraps after 49 days; the difference doesn't.
int64_t TimeMod::GetServerTimeMS() const { return _lastServerTimeMS + uint32_t(RealMilliseconds() - _lastSyncGameTime); }

// Hour and minute are padded to two digits, month and day aren't: "UTC 09:05 5/6".
std::string TimeMod::GetServerUtcTimeUI() const {
  Date now = GetServerUtcTime();
  return host::Format("UTC {0:D2}:{1:D2} {2}/{3}", now.hour, now.minute, now.month, now.day);
}

// Shifts the distance from the last answer onto the real time of that answer: synced at 1000000
// when real time was 5000 ms, 1003000 gives 8 seconds.
float TimeMod::GetGameRealtimeFromServerTimeMS(int64_t serverTimeMS) const {
  return serverTimeMS == 0 ? 0 : float(double(Sane(serverTimeMS) - _lastServerTimeMS + _lastSyncGameTime) * 0.001);
}

// With addDay 1 and addHours 5, at 03:00 the mark is tomorrow 05:00, 93600 seconds away; that is
// more than one step of 86400, so 7200 is returned, the time to today's 05:00. At 06:00 it is
// 82800. With addDay 0 an hour already past gives 0.
int64_t TimeMod::GetServerTimeMSDayLater(int32_t addDay, int32_t addHours) const {
  int64_t now = GetServerTimeMS(), day = OneDaySecond * 1000LL;
  int64_t mark = now / day * day + addDay * day + addHours * 3600000LL;
  if (now >= mark) mark += addDay * day;
  int64_t left = (mark - now) / 1000, step = int64_t(addDay) * OneDaySecond;
  if (left >= step) return left - step;
  return left < 1 ? step : left;
}

double TimeMod::GetUtcTimeStampMS() { return double(host::Clock::UtcMilliseconds()); }
// Rounds to the nearest second, whereas GetServerTime cuts the fraction off.
uint32_t TimeMod::GetUtcTimeStamp() { return uint32_t(std::nearbyint(GetUtcTimeStampMS() / 1000)); }
double TimeMod::GetLocalTimeStampMS() { return GetUtcTimeStampMS() + host::Clock::LocalOffsetMinutes() * 60000.0; }
uint32_t TimeMod::GetLocalTimeStamp() { return uint32_t(std::nearbyint(GetLocalTimeStampMS() / 1000)); }
// Whole hours only, cut towards zero: an offset of 330 minutes gives 5.
int32_t TimeMod::GetLocalTimeZone() { return host::Clock::LocalOffsetMinutes() / 60; }
uint32_t TimeMod::ConvertUtcTimeStamp(const Date& utcDt) { return uint32_t(utcDt.Milliseconds() / 1000); }

std::string TimeMod::ConvertUtcTimeStampToNotYear(uint32_t utcTimeStamp) {
  Date date = ConvertUtcTimeStamp(utcTimeStamp);
  return host::Format("UTC {0:D2}/{1:D2} {2:D2}:{3:D2}:{4:D2}", date.month, date.day, date.hour, date.minute, date.second);
}

uint32_t TimeMod::GetTimeStrTimeStamp(const std::string& timeStr) {
  auto parts = host::Split(timeStr, " ");
  if (parts.size() != 2) return 0;
  auto day = host::Split(parts[0], "-"), time = host::Split(parts[1], ":");
  if (day.size() < 3 || time.size() < 3) throw std::invalid_argument("no date and time: " + timeStr);
  auto number = [](std::string_view text) { return host::ParseNumber<int>(text).value_or(0); };
  // The date is checked by converting it there and back: 2024-02-30 would return as 1 March,
  // differ and throw.
  Date date{number(day[0]), number(day[1]), number(day[2]), number(time[0]), number(time[1]), number(time[2])};
  // What is out of range comes back as another date.
  if (date.year < 1 || date.year > 9999 || Date::Utc(date.Milliseconds()).Stamp() != date.Stamp())
    throw std::invalid_argument("no such date and time: " + timeStr);
  return ConvertUtcTimeStamp(date);
}

// Counts midnights between the two times: from 23:59 to 00:01 is 1, where DateDetailTimeDiffUTC
// gives 0. A later timeStamp gives a negative count.
int32_t TimeMod::DateDiffUTC(uint32_t timeStamp) const {
  auto day = [&](uint32_t time) { return int32_t((int64_t(time) + _timeZoneSeconds) / OneDaySecond); };
  return day(GetServerTime()) - day(timeStamp);
}

// With useDay, 89999 still reads "24:59:59", while 90000 becomes one day and "01:00:00".
std::string TimeMod::FormatRemainTime(int32_t remain, bool useDay) {
  if (remain < 1) return "00:00:00";
  int hours = remain / 3600, minutes = remain % 3600 / 60, seconds = remain % 60;
  if (remain < kDaysFrom || !useDay) return host::Format("{0:D2}:{1:D2}:{2:D2}", hours, minutes, seconds);
  return Unit("format_time_d", Days(remain)) + host::Format(" {0:D2}:{1:D2}:{2:D2}", hours % 24, minutes, seconds);
}

std::string TimeMod::FormatRemainTimeMoveCity(int32_t remain, bool useDay) {
  if (remain < 1) return "00:00:00";
  int hours = remain / 3600, minutes = remain % 3600 / 60, seconds = remain % 60;
  std::string text;
  bool days = remain >= kDaysFrom && useDay;
  if (days) {
    text = Unit("format_time_d", Days(remain));
    hours %= 24;
  }
  if (days || hours > 0) text += Unit("format_time_h", hours);
  // Once a larger unit is shown the smaller ones follow, even at 0: 3600 gives 1 hour, 0 minutes,
  // 0 seconds, but 59 gives seconds alone.
  if (days || remain >= 60) text += Unit("format_time_m", minutes);
  return text + Unit("format_time_s", seconds);
}

std::string TimeMod::FormatRemainTime2Days(int32_t remain) { return Unit("format_time_d", remain / OneDaySecond); }
std::string TimeMod::FormatRemainTime2Prefect(int32_t remain) {
  // 172800 reads as 2 days. 86401 asks for days too, but lies below 25 hours and so stays
  // "24:00:01".
  return remain % OneDaySecond == 0 ? FormatRemainTime2Days(remain) : FormatRemainTime(remain, remain >= OneDaySecond);
}

// The minimum starts at the largest value and the maximum at the smallest, so the first call sets
// both.
void TimeMod::SeverResponseTimeMs(int64_t milliseconds) {
  _responseTimeCur = milliseconds;
  _responseTimeMin = std::min(_responseTimeMin, milliseconds);
  _responseTimeMax = std::max(_responseTimeMax, milliseconds);
}

}  // namespace SlgGame
