#pragma once
#include <optional>
#include <string>

#include "engine/core/STTask.h"

namespace host {
class Texture;
}

namespace SlgGame {

// Pictures and texts from the web; pictures are kept in a folder of their own. Main thread only.
struct DownloadUtils {
  // Where a downloaded file of this name lies; empty for a name that would lead out of the folder.
  static std::string GetLocalFilePath(const std::string& file);
  // With `cache`, a picture that came from this address before is not fetched again. Always calls back, with none after
  // a failure.
  static void DownloadTextureAsync(const std::string& url, Func<void, host::Texture*> onTexture, bool cache);
  // None after a failure. Seconds.
  static Velkin::Tasks::STTask<std::optional<std::string>> DownloadTextAsync(const std::string& url, int32_t timeout);
};

}  // namespace SlgGame
