
/*
 * Packs a content folder into an output folder and writes the bundle map. Plain and raw files are
 * copied first; then all other files are grouped by their top folder, and `homes` notes which
 * bundle has each asset. Only when that is complete can a bundle be packed, as it needs the names
 * in all the others. Output records every path written, which the final removal of old bundles
 * relies on.
 */
#include <algorithm>
#include <filesystem>
#include <map>
#include <set>
#include <stdexcept>

#include "host/assets/Pack.h"
#include "host/base/Base64.h"
#include "host/base/Files.h"
#include "host/base/Md5.h"

namespace host {
namespace {

namespace fs = std::filesystem;

// In alphabetical order, whatever order the disk has them in.
std::vector<fs::path> FilesBelow(const fs::path& folder) {
  std::vector<fs::path> files;
  if (!fs::exists(folder)) return files;
  for (auto& entry : fs::recursive_directory_iterator(folder)) {
    // The iterator lists a broken link like any other entry, and it would otherwise be left out
    // without a word.
    if (!entry.exists()) throw std::runtime_error(entry.path().string() + " links to a file that isn't there");
    if (entry.is_regular_file()) files.push_back(entry.path());
  }
  std::sort(files.begin(), files.end());
  return files;
}

// The block of the bundle map: counts as 32 bits, texts behind their length in groups of 7 bits.
void AddNames(std::string& block, const auto& names) {
  // The lowest byte comes first: three names give 3, 0, 0, 0.
  for (int i = 0; i < 4; ++i) block += char(names.size() >> (8 * i));
  for (const std::string& name : names) {
    size_t length = name.size();
    // The high bit says that more follows. A length of 300 becomes the bytes 0xAC and 0x02: its
    // low 7 bits, 44, with the high bit set, then 300 >> 7 = 2.
    for (; length > 127; length >>= 7) block += char(length | 128);
    block += char(length);
    block += name;
  }
}

// `kept` holds the digest of what the bundle was last made of, then the bundle.
std::string PackOnce(const std::vector<PackFile>& files, const std::vector<std::string>& elsewhere, const fs::path& kept) {
  std::string all;
  // The names from elsewhere count as well, because they decide which uses end up in the bundle.
  for (auto& [name, content] : files) all += name + ":" + Md5Text(content);
  for (auto& name : elsewhere) all += ":" + name;
  std::string digest = Md5Text(all), last = fs::exists(kept) ? ReadFile(kept) : "";
  if (!last.starts_with(digest)) {
    last = digest + PackBundle(files, elsewhere);
    fs::create_directories(kept.parent_path());
    WriteFile(kept, last);
  }
  return last.erase(0, digest.size());
}

class Output {
 public:
  explicit Output(fs::path folder) : folder_(std::move(folder)) {}

  void Write(const fs::path& name, std::string_view content) {
    fs::path path = folder_ / name;
    // Noted before the comparison below, so that an unchanged bundle also counts as written and
    // isn't removed as an old one.
    if (!written_.insert(path).second) throw std::runtime_error(path.string() + " would be written twice");
    fs::create_directories(path.parent_path());
    // Untouched where it is the same, so that what depends on it stays as it is.
    if (fs::exists(path) && ReadFile(path) == content) return;
    WriteFile(path, content);
  }

  void RemoveOldBundles() const {
    // Call it after the last Write. It looks at the top of the folder alone, not at folders inside
    // it.
    for (auto& entry : fs::directory_iterator(folder_))
      if (entry.path().extension() == ".bundle" && !written_.contains(entry.path())) fs::remove(entry.path());
  }

 private:
  fs::path folder_;
  std::set<fs::path> written_;
};

}  // namespace

void PackFolder(const std::string& from, const std::string& to, const std::string& map, const std::string& cache) {
  fs::path source = from;
  Output out(to);
  std::string lines, block;
  auto list = [&](const std::string& name, const std::string& file, std::string_view content, bool raw) {
    // The colon separates the fields of a line in the map.
    if (name.find(':') != std::string::npos) throw std::runtime_error(name + ": no colon in a name, please");
    lines += name + ":" + file + ":" + std::to_string(content.size()) + ":" + Md5Text(content) + (raw ? ":1:0\n" : ":0:0\n");
  };

  for (auto& path : FilesBelow(source / "files")) out.Write(path.lexically_relative(source / "files"), ReadFile(path));
  for (auto& path : FilesBelow(source / "raw")) {
    std::string name = path.lexically_relative(source / "raw"), content = ReadFile(path);
    out.Write(name, content);
    list(name, name, content, true);
  }

  std::map<std::string, std::vector<PackFile>> bundles;
  std::map<std::string, std::string> homes;  // asset -> bundle
  for (auto& path : FilesBelow(source)) {
    fs::path below = path.lexically_relative(source);
    std::string bundle = *below.begin();
    // Files that lie directly in the source folder belong to no bundle.
    if (bundle == "files" || bundle == "raw" || below.has_parent_path() == false) continue;
    bool builtIn = bundle == "builtin";
    // "builtin/fonts/main.ttf" is named "fonts/main.ttf", but "ui/icons/a.png" just "a.png". So
    // two files of one name clash even in different folders of the same bundle.
    std::string name = builtIn ? below.lexically_relative(bundle).string() : path.filename().string();
    bundles[bundle].push_back({name, ReadFile(path)});
    if (!homes.emplace(name, bundle).second) throw std::runtime_error(path.string() + ": another bundle has an asset of this name");
  }
  for (auto& [bundle, files] : bundles) {
    std::vector<std::string> elsewhere;
    // The builtin bundle gets no names from elsewhere, so its uses of other bundles aren't
    // recorded.
    for (auto& [asset, home] : homes)
      if (home != bundle && bundle != "builtin") elsewhere.push_back(asset);
    std::string content = cache.empty() ? PackBundle(files, elsewhere) : PackOnce(files, elsewhere, fs::path(cache) / bundle);
    if (bundle == "builtin") {
      out.Write("builtin.bundle", content);
      continue;
    }
    // A new content gets a new file name: neither a download nor a cache can take one for the other.
    std::string file = bundle + "_" + Md5Text(content).substr(0, 8) + ".bundle";
    out.Write(file, content);
    list(bundle, file, content, false);
    PackList inside = ListBundle(content);
    std::set<std::string> needs;
    // The lookup finds every name, since PackBundle records only names from `files` and
    // `elsewhere`, and both are in `homes`.
    for (auto& used : inside.uses) needs.insert(homes.at(used));
    // The map has no line for builtin, so it isn't listed as a need.
    needs.erase("builtin");
    // Two lists for each bundle, in the order of the bundles' lines above. Raw files have lines
    // but nothing in the block.
    AddNames(block, inside.assets);
    AddNames(block, needs);
  }

  // Comes after all the packing: if something throws earlier, the previous map is still there and
  // no old bundle has been removed.
  out.Write(map, lines + "&BundleInfo%:" + ToBase64(block) + "\n");
  out.RemoveOldBundles();
}

}  // namespace host
