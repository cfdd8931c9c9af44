#pragma once
#include "host/base/Action.h"

namespace SlgGame {

// Content that the application brings in archives: unpacked once into the download folder, so that only what changed since
// is downloaded.
struct DecompressHandler {
  // Calls back in every case. What can't be unpacked is logged, and tried again at the next launch. Without a callback it
  // unpacks even what was unpacked before.
  static void DecompressPatchZip(Func<void> callback);
  // Another package was installed: the next launch unpacks again.
  static void ResetDecompressState();
};

}  // namespace SlgGame
