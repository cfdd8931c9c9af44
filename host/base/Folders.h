#pragma once
#include <string>
#include <string_view>

namespace host {

// Where the game keeps its files. Paths have no slash at the end; the folders exist. Those that it writes to are closed to
// other users where the disk knows such rights; one that belongs to another user is refused with an exception.
class Folders {
 public:
  // Downloads, databases, logs: stays until the game is uninstalled.
  static const std::string& PersistentData();
  // The program (--data) and tests choose another place, before anything reads it.
  static void PersistentData(const std::string& path);
  // What may be lost at any time.
  static const std::string& TemporaryCache();
  static void TemporaryCache(const std::string& path);

  // What the game was shipped with; never written to.
  static std::string PackagedAssets();
  static void PackagedAssets(const std::string& path);
  // Some phones keep the packaged files inside the application's archive. With this on, PackagedAssets() is an address
  // that no file function can open: only WebRequest, AssetBundle and VideoPlayer read below it.
  static bool PackagedByWebOnly();
  static void PackagedByWebOnly(bool on);

  // The real path behind a plain path, a "file://" address or a packaged address; empty for other addresses. Any thread.
  static std::string FilePath(std::string_view address);
};

}  // namespace host
