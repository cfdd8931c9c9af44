/*
 * Packs a folder of content, then walks the bundle map that the packing wrote and looks up each
 * entry by name in the map of an older package. An entry whose digest has changed becomes a bsdiff
 * patch if that is smaller than the whole file. The new map is gathered as text meanwhile, files
 * it does not list are swept away, and it is written last under its own MD5, because the sweep
 * would delete it too.
 */
#include "host/testing/PublishContent.h"

#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <filesystem>
#include <set>
#include <stdexcept>
#include <vector>

#include "host/assets/Pack.h"
#include "host/base/Files.h"
#include "host/base/Md5.h"
#include "host/base/Text.h"

extern char** environ;

namespace host {
namespace {

namespace fs = std::filesystem;
constexpr char kMap[] = "bundlemap.map.txt";

// Starts bsdiff without a shell, so paths need no quoting. A failed start, a failed wait and a
// nonzero exit all throw.
std::string Diff(const fs::path& old, const fs::path& now, const fs::path& patch) {
  const char* words[] = {"bsdiff", old.c_str(), now.c_str(), patch.c_str(), nullptr};
  pid_t process = 0;
  int status = -1;
  if (posix_spawnp(&process, words[0], nullptr, nullptr, const_cast<char**>(words), environ) || waitpid(process, &status, 0) < 0 ||
      status)
    throw std::runtime_error("bsdiff failed for " + now.string());
  return ReadFile(patch);
}

struct Entry {
  std::string name, file, size, md5, raw, type;
};

// The entries of a bundle map, and what follows them.
std::pair<std::vector<Entry>, std::string> ReadMap(const fs::path& path) {
  std::string text = ReadFile(path);
  // Without the marker, find gives npos; the minimum turns that into the text's length, so the
  // remainder is empty.
  size_t end = std::min(text.find("&BundleInfo%:"), text.size());
  std::vector<Entry> entries;
  for (std::string_view line : Split(std::string_view(text).substr(0, end), "\n")) {
    auto fields = Split(line, ":");
    std::vector<std::string> f(fields.begin(), fields.end());
    // Lines that do not split into exactly six fields are skipped.
    if (f.size() == 6) entries.push_back({f[0], f[1], f[2], f[3], f[4], f[5]});
  }
  return {std::move(entries), text.substr(end)};
}

}  // namespace

std::string PublishContent(const std::string& from, const std::string& packaged, const std::string& to, const std::string& cache) {
  fs::path folder = to;
  PackFolder(from, to, kMap, cache);
  auto [entries, contents] = ReadMap(folder / kMap);
  auto packagedEntries = ReadMap(fs::path(packaged) / kMap).first;
  std::string text;
  std::set<std::string> listed;
  for (Entry& now : entries) {
    auto old = std::ranges::find(packagedEntries, now.name, &Entry::name);
    if (old != packagedEntries.end() && old->md5 != now.md5) {
      std::string patch = Diff(fs::path(packaged) / old->file, folder / now.file, folder / "patch");
      if (patch.size() < std::stoul(now.size)) {
        std::string digest = Md5Text(patch), name = now.name + "_patch";
        std::string file = name + "_for_" + old->md5 + "_" + digest.substr(0, 8);
        // The new entry is built completely before it is assigned, so now.raw still reads the old
        // value here.
        now = {name, file, std::to_string(patch.size()), digest, now.raw, "1"};
        WriteFile(folder / now.file, patch);
      }
      fs::remove(folder / "patch");
    }
    listed.insert(now.file);
    text += now.name + ":" + now.file + ":" + now.size + ":" + now.md5 + ":" + now.raw + ":" + now.type + "\n";
  }
  text += contents;
  // This also takes the whole bundles that patches replaced, and the map under its packing name.
  for (auto& file : fs::directory_iterator(folder))
    if (file.is_regular_file() && !listed.contains(file.path().filename())) fs::remove(file);
  std::string name = Md5Text(text);
  WriteFile(folder / (name + ".txt"), text);
  return name;
}

}  // namespace host
