#pragma once
// The game server's clock as the client knows it: its last answer, carried on by the real time since. Also dates of the
// server and of the device, and how long things still take. Times are seconds since 1970 unless a name says MS.
// Main thread only.
#include <cstdint>
#include <limits>
#include <string>

#include "engine/core/VlkModule.h"
#include "host/base/Date.h"

namespace SlgGame {

class TimeMod : public VlkGame::VlkModule {
 public:
  static TimeMod& Inst();

  // What the server answered, and how long the answer took.
  void OnSyncServerTime(int64_t serverTimeMS, int64_t transferTimeMS, int32_t timeZone, bool isPingpong);
  bool HasSyncServerTime = false, NeedSyncServerTime = true;
  void Clear(int mode) override { NeedSyncServerTime = true; }
  void Dispose() override { NeedSyncServerTime = true; }

  int64_t GetServerTimeMS() const;
  uint32_t GetServerTime() const { return uint32_t(GetServerTimeMS() / 1000); }
  // The same as the server's own wall clock shows it.
  uint32_t GetServerLocalTime() const { return uint32_t((GetServerTimeMS() + _timeZoneMs) / 1000); }
  int GetServerDayOfWeek() const { return host::Date::Utc(GetServerTimeMS() + _timeZoneMs).weekday; }  // 0 is Sunday
  host::Date GetServerUtcTime() const { return host::Date::Utc(int64_t(GetServerLocalTime()) * 1000); }
  std::string GetServerUtcTimeUI() const;
  // When the server's clock shows this, in seconds of real time; 0 for 0.
  float GetGameRealtimeFromServerTimeMS(int64_t serverTimeMS) const;
  // Seconds until this hour, so many days from today's midnight (UTC).
  int64_t GetServerTimeMSDayLater(int32_t addDay, int32_t addHours) const;
  uint32_t ConvertToServerLocalTime(uint32_t utcTimeStamp) const { return uint32_t(int64_t(utcTimeStamp) + _timeZoneSeconds); }

  // The device's clock; "local" counts its wall clock as if it were UTC.
  static uint32_t GetUtcTimeStamp();
  static double GetUtcTimeStampMS();
  static uint32_t GetLocalTimeStamp();
  static double GetLocalTimeStampMS();
  static int32_t GetLocalTimeZone();  // hours
  static host::Date ConvertUtcTimeStamp(uint32_t utcTimeStamp) { return host::Date::Utc(int64_t(utcTimeStamp) * 1000); }
  static uint32_t ConvertUtcTimeStamp(const host::Date& utcDt);
  static host::Date ConvertLocalTimeStamp(uint32_t localTimeStamp) { return ConvertUtcTimeStamp(localTimeStamp); }
  static uint32_t ConvertLocalTimeStamp(const host::Date& localDt) { return ConvertUtcTimeStamp(localDt); }
  static host::Date ConvertUtcTimeStampMS(int64_t utcTimeStampMS) { return host::Date::Utc(utcTimeStampMS); }
  static std::string ConvertUtcTimeStampToNotYear(uint32_t utcTimeStamp);  // "UTC 05/06 13:04:05"
  // "2024-05-06 13:04:05", taken as UTC. 0 unless it has two halves; throws where they are no date and time.
  static uint32_t GetTimeStrTimeStamp(const std::string& timeStr);

  // From then to now, on the server's calendar: days begun, days passed, seconds.
  int32_t DateDiffUTC(uint32_t timeStamp) const;
  int32_t DateDetailTimeDiffUTC(uint32_t timeStamp) const { return int32_t(DateSecondsDiffUTC(timeStamp) / OneDaySecond); }
  int64_t DateSecondsDiffUTC(uint32_t timeStamp) const { return int64_t(GetServerTime()) - timeStamp; }

  // "01:02:05", with days in the player's language from 25 hours on.
  static std::string FormatRemainTime(int32_t remainSeconds, bool useDay);
  static std::string FormatRemainTimeMoveCity(int32_t remainSeconds, bool useDay);  // unit by unit
  static std::string FormatRemainTime2Days(int32_t remainSeconds);
  static std::string FormatRemainTime2Prefect(int32_t remainSeconds);  // whole days where it is that

  int64_t SeverResponseTimeMs() const { return _responseTimeCur; }
  void SeverResponseTimeMs(int64_t milliseconds);
  int64_t MaxResponseTime() const { return _responseTimeMax; }
  int64_t MinResponseTime() const { return _responseTimeMin; }

  static constexpr int OneDaySecond = 86400, OneHourSecond = 3600, OneMinuteSecond = 60, OneSecondMS = 1000;

 private:
  uint32_t _lastSyncGameTime = 0;
  int64_t _lastServerTimeMS = 0;
  int32_t _timeZoneSeconds = 0;
  int64_t _timeZoneMs = 0;
  int64_t _responseTimeMin = std::numeric_limits<int64_t>::max(), _responseTimeMax = std::numeric_limits<int64_t>::min();
  int64_t _responseTimeCur = 0;
};

}  // namespace SlgGame
