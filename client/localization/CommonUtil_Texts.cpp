/*
 * Turns seconds into a clock text, with days if asked for.
 */
#include "localization/Lang.h"
#include "util/CommonUtil.h"

namespace SlgGame {

std::string CommonUtil::FormatRemainTime(int64_t s, bool bUseDay, bool bMSMode) {
  constexpr int64_t day = 86'400;
  if (s < 1) return bMSMode ? "00:00" : "00:00:00";
  int64_t hours = s / 3600, minutes = s / 60 % 60, seconds = s % 60;
  // Hours are dropped: 3661 gives "01:01".
  if (bMSMode) return host::Format("{0:D2}:{1:D2}", minutes, seconds);
  if (s < day || !bUseDay) return host::Format("{0:D2}:{1:D2}:{2:D2}", hours, minutes, seconds);
  if (s >= 1000 * day) return Lang::Get("format_time_d_endless");
  // 90061 seconds are 1 day and "01:01:01"; without days they would read "25:01:01".
  return Lang::Get("format_time_d_hms", s / day, host::Format("{0:D2}:{1:D2}:{2:D2}", hours % 24, minutes, seconds));
}

}  // namespace SlgGame
