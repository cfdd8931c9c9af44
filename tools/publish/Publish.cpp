#include "tools/publish/Publish.h"

#include <spawn.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/wait.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <memory>
#include <set>
#include <stdexcept>

#include "host/assets/Pack.h"
#include "host/base/Files.h"
#include "host/base/Md5.h"
#include "host/base/Text.h"

extern char** environ;

namespace host {
namespace {

namespace fs = std::filesystem;
constexpr char kMap[] = "bundlemap.map.txt";

struct Entry {
  std::string name, file, size, md5, raw, type;
  auto operator<=>(const Entry&) const = default;
};

struct Map {
  std::vector<Entry> entries;
  std::string contents;  // what follows them

  std::string Text() const {
    std::string text;
    for (auto& [name, file, size, md5, raw, type] : entries)
      text += name + ":" + file + ":" + size + ":" + md5 + ":" + raw + ":" + type + "\n";
    return text + contents;
  }
};

Map ReadMap(const fs::path& path) {
  const std::string text = ReadFile(path);
  const size_t end = std::min(text.find("&BundleInfo%:"), text.size());
  Map map{{}, text.substr(end)};
  for (std::string_view line : Split(std::string_view(text).substr(0, end), "\n")) {
    auto fields = Split(line, ":");
    std::vector<std::string> f(fields.begin(), fields.end());
    if (f.size() == 6) map.entries.push_back({f[0], f[1], f[2], f[3], f[4], f[5]});
  }
  return map;
}

std::string Diff(const fs::path& old, const fs::path& now, const fs::path& patch) {
  const char* words[] = {"bsdiff", old.c_str(), now.c_str(), patch.c_str(), nullptr};
  pid_t process = 0;
  int status = -1;
  if (posix_spawnp(&process, words[0], nullptr, nullptr, const_cast<char**>(words), environ) || waitpid(process, &status, 0) < 0 ||
      status)
    throw std::runtime_error("bsdiff failed for " + now.string());
  return ReadFile(patch);
}

// The game asks the server for a file by its name as it stands.
bool IsPlain(std::string_view name) {
  return std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) || c == '.' || c == '_' || c == '-'; });
}
// Whether the server needs another name for it. A raw file's stays when it changes.
bool GetsNewName(const Entry& entry) { return entry.type == "0" && (entry.raw == "1" || !IsPlain(entry.file)); }

// Puts the files that a map in the folder `made` lists into one of the server, then the map. Gives its name there.
std::string Put(const fs::path& made, const std::string& list, const fs::path& folder) {
  fs::create_directories(folder);
  Map map = ReadMap(made / list);
  auto put = [&](const std::string& name, const std::string& content) {
    const fs::path path = folder / name;
    if (!fs::exists(path) || ReadFile(path) != content) WriteFileForGood(path, content);
  };
  for (Entry& entry : map.entries) {
    const fs::path from = made / entry.file;
    if (!fs::exists(from)) continue;  // all packages have it
    const std::string end = fs::path(entry.file).extension();
    if (GetsNewName(entry)) entry.file = entry.md5 + (IsPlain(end) ? end : "");
    put(entry.file, ReadFile(from));
  }
  const std::string text = map.Text(), name = Md5Text(text);
  put(name + ".txt", text);
  return name;
}

// What a map lists stays while a version page names the map, and for a month after that.
void RemoveOld(const fs::path& versions, const fs::path& content) {
  std::string pages;
  for (auto& page : fs::recursive_directory_iterator(versions))
    if (page.is_regular_file()) pages += ReadFile(page.path());
  const auto longAgo = fs::file_time_type::clock::now() - std::chrono::days(30);
  std::set<fs::path> needed;
  for (auto& file : fs::recursive_directory_iterator(content)) {
    const fs::path& map = file.path();
    if (map.extension() != ".txt") continue;
    const bool isNamed = pages.find(map.stem()) != pages.npos;
    if (isNamed) utimensat(AT_FDCWD, map.c_str(), nullptr, 0);  // whoever has written it
    else if (file.last_write_time() < longAgo) continue;
    needed.insert(map);
    for (const Entry& entry : ReadMap(map).entries) needed.insert(map.parent_path() / entry.file);
  }
  for (auto& file : fs::recursive_directory_iterator(content))
    if (file.is_regular_file() && !needed.contains(file.path())) fs::remove(file);
}

}  // namespace

std::string PublishContent(const std::string& from, const std::string& packaged, const std::string& to,
                           const std::vector<std::string>& others) {
  const fs::path folder = to;
  PackFolder(from, to, kMap);
  const Map package = ReadMap(fs::path(packaged) / kMap);
  std::set<Entry> shared(package.entries.begin(), package.entries.end());
  for (const std::string& other : others) {
    const Map map = ReadMap(other);
    const std::set<Entry> there(map.entries.begin(), map.entries.end());
    std::erase_if(shared, [&](const Entry& entry) { return !there.contains(entry); });
  }

  Map map = ReadMap(folder / kMap);
  std::set<std::string> listed;
  for (Entry& now : map.entries) {
    auto old = shared.lower_bound({now.name});
    const bool isPackaged = old != shared.end() && old->name == now.name;
    // With a new name, players would download what they have. Other files may still help one whose package isn't known.
    if (isPackaged && *old == now && GetsNewName(now)) fs::remove(folder / now.file);
    // The game takes "_patch" out of a patch's name to find the packaged file.
    if (isPackaged && now.md5 != old->md5 && IsPlain(now.name) && now.name.find("_patch") == now.name.npos) {
      // No name has a colon.
      const std::string patch = Diff(fs::path(packaged) / old->file, folder / now.file, folder / ":patch");
      if (patch.size() < std::stoul(now.size)) {
        const std::string digest = Md5Text(patch), name = now.name + "_patch";
        const std::string file = name + "_for_" + old->md5 + "_" + digest.substr(0, 8);
        now = {name, file, std::to_string(patch.size()), digest, now.raw, "1"};
        WriteFile(folder / now.file, patch);
      }
    }
    listed.insert(now.file);
  }
  for (auto& file : fs::directory_iterator(folder))
    if (file.is_regular_file() && !listed.contains(file.path().filename())) fs::remove(file);
  const std::string text = map.Text(), name = Md5Text(text);
  WriteFile(folder / (name + ".txt"), text);
  return name;
}

void Publish(const std::string& packaged, const std::string& update, const std::string& optional, const std::string& to,
             const std::string& version) {
  fs::create_directories(to);
  const fs::path server = fs::canonical(to), versions = server / "version", content = server / "content/android",
                 packages = server / "packages" / version;
  for (const fs::path& folder : {versions / "test", versions / "alpha", content, packages}) fs::create_directories(folder);
  const std::unique_ptr<FILE, int (*)(FILE*)> lock(fopen((server / "packages/lock").c_str(), "ae"), fclose);
  if (!lock || flock(fileno(lock.get()), LOCK_EX)) throw std::runtime_error("Cannot lock " + server.string());
  RemoveOld(versions, content);

  const std::string package = ReadFile(fs::path(packaged) / kMap);
  WriteFileForGood(packages / (Md5Text(package) + ".txt"), package);
  std::vector<std::string> known;
  for (auto& map : fs::directory_iterator(packages))
    if (map.path().extension() == ".txt") known.push_back(map.path());

  // Made beside the folder, as the web server gives whatever lies in it.
  struct Aside {
    const fs::path path;
    ~Aside() {
      std::error_code none;
      fs::remove_all(path, none);
    }
  } aside{server.string() + ".new"};
  fs::remove_all(aside.path);
  const fs::path news = aside.path / "update", extra = aside.path / "optional";
  const std::string made = PublishContent(update, packaged, news, known);
  PackFolder(optional, extra, kMap);
  const std::string map = Put(news, made + ".txt", content), list = Put(extra, kMap, content / version);

  const std::string page = "# optional content:bundle map:version\n" + list + ":" + map + ":" + version + "\n";
  for (const char* place : {"test", "alpha"})  // a game that was forced into debug mode asks for the first
    WriteFileForGood(versions / place / ("android_" + version + ".txt"), page);
}

}  // namespace host
