#pragma once
#include <cstdint>

namespace Velkin::Resources::Standard {

// How files are downloaded. The game may change it at any time; it counts for what starts from then on.
struct DownLoaderInfoConfig {
  static int32_t MaxDownLoadCount;      // at a time
  static int32_t ReTryMaxCount;         // attempts for each file, the first one included
  static int32_t MinDownLoadSpeed;      // bytes a second: a file that would take longer is given up; 0 gives each 20 seconds
  static int32_t MaxTimeOut;            // no file gets more seconds than this; 0 or less is no limit
  static int32_t DownMinSizeCheckTime;  // seconds in which at least DownMinSpeed bytes must come
  static uint64_t DownMinSpeed;
  static bool OpenLimitDownSpeed;
  static int32_t LimitDownLoadSpeed;  // KB a second
};

}  // namespace Velkin::Resources::Standard
