#include "host/base/Folders.h"

#include <cstdlib>
#include <filesystem>

namespace host {
namespace {

std::string Default() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::string(data) + "/castle";
  if (const char* home = std::getenv("HOME"); home && *home) return std::string(home) + "/.local/share/castle";
  return std::filesystem::temp_directory_path() / "castle";
}

std::string& Chosen() {
  static std::string* path = new std::string;
  return *path;
}

}  // namespace

const std::string& Folders::PersistentData() {
  if (Chosen().empty()) PersistentData(Default());
  return Chosen();
}

void Folders::PersistentData(const std::string& path) {
  std::filesystem::create_directories(path);
  Chosen() = path;
}

}  // namespace host
