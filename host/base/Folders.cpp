#include "host/base/Folders.h"

#include <cstdlib>
#include <filesystem>
#include <mutex>

namespace host {
namespace {

constexpr std::string_view kFile = "file://", kPackage = "package://assets";

struct State {
  std::string persistent, cache;
  std::mutex lock;  // of the rest
  std::string packaged;
  bool byWebOnly = false;

  State() {
    // Beside the folder of the program, where the build puts them.
    std::error_code none;
    packaged = std::filesystem::read_symlink("/proc/self/exe", none).parent_path().parent_path() / "packaged";
  }
};

State& The() {
  static State* state = new State;
  return *state;
}

std::string Default(const char* variable, const char* belowHome) {
  if (const char* base = std::getenv(variable); base && *base) return std::string(base) + "/castle";
  if (const char* home = std::getenv("HOME"); home && *home) return std::string(home) + belowHome + "/castle";
  return std::filesystem::temp_directory_path() / "castle";
}

}  // namespace

const std::string& Folders::PersistentData() {
  if (The().persistent.empty()) PersistentData(Default("XDG_DATA_HOME", "/.local/share"));
  return The().persistent;
}
void Folders::PersistentData(const std::string& path) {
  std::filesystem::create_directories(path);
  The().persistent = path;
}

const std::string& Folders::TemporaryCache() {
  if (The().cache.empty()) TemporaryCache(Default("XDG_CACHE_HOME", "/.cache"));
  return The().cache;
}
void Folders::TemporaryCache(const std::string& path) {
  std::filesystem::create_directories(path);
  The().cache = path;
}

std::string Folders::PackagedAssets() {
  std::lock_guard guard(The().lock);
  return The().byWebOnly ? std::string(kPackage) : The().packaged;
}
void Folders::PackagedAssets(const std::string& path) {
  std::lock_guard guard(The().lock);
  The().packaged = path;
}
bool Folders::PackagedByWebOnly() {
  std::lock_guard guard(The().lock);
  return The().byWebOnly;
}
void Folders::PackagedByWebOnly(bool on) {
  std::lock_guard guard(The().lock);
  The().byWebOnly = on;
}

std::string Folders::FilePath(std::string_view address) {
  if (address.starts_with(kFile)) address.remove_prefix(kFile.size());
  if (address.starts_with(kPackage)) {
    std::lock_guard guard(The().lock);
    return The().packaged + std::string(address.substr(kPackage.size()));
  }
  return address.find("://") == std::string_view::npos ? std::string(address) : std::string();
}

}  // namespace host
