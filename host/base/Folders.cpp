#include "host/base/Folders.h"

#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <stdexcept>

namespace host {
namespace {

constexpr std::string_view kFile = "file://", kPackage = "package://assets";

struct Places {
  std::string persistent, cache;
  std::mutex lock;  // of the rest
  std::string packaged;
  bool byWebOnly = false;

  Places() {
    // Beside the folder of the program, where the build puts them.
    std::error_code none;
    packaged = std::filesystem::read_symlink("/proc/self/exe", none).parent_path().parent_path() / "packaged";
  }
};

Places& ThePlaces() {
  static Places* state = new Places;
  return *state;
}

std::string Default(const char* variable, const char* belowHome) {
  if (const char* base = std::getenv(variable); base && *base) return std::string(base) + "/castle";
  if (const char* home = std::getenv("HOME"); home && *home) return std::string(home) + belowHome + "/castle";
  return std::filesystem::temp_directory_path() / ("castle-" + std::to_string(geteuid()));
}

// Makes the folder where it is missing, and keeps other users out of it: they would read the player's chat, or leave links
// there for the game to write through.
void Own(const std::string& path) {
  std::filesystem::create_directories(path);
  // Without a slash at the end, which would follow a link.
  const std::filesystem::path folder = (std::filesystem::path(path) / "").parent_path();
  struct stat link{}, place{};
  const bool found = lstat(folder.c_str(), &link) == 0 && stat(folder.c_str(), &place) == 0;
  if (!found || link.st_uid != geteuid() || place.st_uid != geteuid())
    throw std::runtime_error(path + " belongs to another user: the game stores nothing there");
  const bool isForAll = place.st_mode & S_ISVTX;  // as /tmp is
  std::error_code none;                           // some disks know no rights, or none that can change
  if (!isForAll) std::filesystem::permissions(folder, std::filesystem::perms::owner_all, none);
}

}  // namespace

const std::string& Folders::PersistentData() {
  if (ThePlaces().persistent.empty()) PersistentData(Default("XDG_DATA_HOME", "/.local/share"));
  return ThePlaces().persistent;
}
void Folders::PersistentData(const std::string& path) {
  Own(path);
  ThePlaces().persistent = path;
}

const std::string& Folders::TemporaryCache() {
  if (ThePlaces().cache.empty()) TemporaryCache(Default("XDG_CACHE_HOME", "/.cache"));
  return ThePlaces().cache;
}
void Folders::TemporaryCache(const std::string& path) {
  Own(path);
  ThePlaces().cache = path;
}

std::string Folders::PackagedAssets() {
  std::lock_guard guard(ThePlaces().lock);
  return ThePlaces().byWebOnly ? std::string(kPackage) : ThePlaces().packaged;
}
void Folders::PackagedAssets(const std::string& path) {
  std::lock_guard guard(ThePlaces().lock);
  ThePlaces().packaged = path;
}
bool Folders::PackagedByWebOnly() {
  std::lock_guard guard(ThePlaces().lock);
  return ThePlaces().byWebOnly;
}
void Folders::PackagedByWebOnly(bool on) {
  std::lock_guard guard(ThePlaces().lock);
  ThePlaces().byWebOnly = on;
}

std::string Folders::FilePath(std::string_view address) {
  if (address.starts_with(kFile)) address.remove_prefix(kFile.size());
  if (address.starts_with(kPackage)) {
    std::lock_guard guard(ThePlaces().lock);
    return ThePlaces().packaged + std::string(address.substr(kPackage.size()));
  }
  return address.find("://") == std::string_view::npos ? std::string(address) : std::string();
}

}  // namespace host
