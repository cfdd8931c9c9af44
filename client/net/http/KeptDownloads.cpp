/*
 * Marks files as just used by setting their write time to now, and from time to time trims their
 * folder in the background, going by those times.
 */
#include "net/http/KeptDownloads.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <vector>

#include "resources/InBackground.h"

namespace SlgGame {
namespace {

namespace fs = std::filesystem;

constexpr uintmax_t kMostBytes = 64 << 20;  // in a folder
constexpr int kPause = 50;                  // looking through a folder takes some time

void RemoveOldest(const std::string& folder) {
  struct File {
    fs::file_time_type used;
    uintmax_t bytes;
    fs::path path;
  };
  std::vector<File> files;
  std::error_code none;
  for (auto& file : fs::directory_iterator(folder, none))
    if (file.is_regular_file(none)) files.push_back({file.last_write_time(none), file.file_size(none), file.path()});
  std::ranges::sort(files, std::greater(), &File::used);
  uintmax_t bytes = 0;
  // From the newest on, and a removed file still counts, so everything older goes too. With 40, 20
  // and 10 MB the sums are 40, 60 and 70, and the third file goes.
  for (const File& file : files) {
    bytes += file.bytes;
    if (bytes > kMostBytes) fs::remove(file.path, none);
  }
}

}  // namespace

void UseKeptDownload(std::initializer_list<std::string> paths) {
  std::error_code none;
  for (auto& path : paths) fs::last_write_time(path, fs::file_time_type::clock::now(), none);
  static std::map<std::string, int> uses;
  std::string folder = fs::path(*paths.begin()).parent_path();
  // Counted for each folder: the first call of a run looks through it, then the 51st.
  if (uses[folder]++ % kPause == 0) Velkin::Resources::InBackground([folder] { RemoveOldest(folder); });
}

}  // namespace SlgGame
