#include "tools/publish/Publish.h"

#include <spawn.h>
#include <sys/file.h>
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

// The game takes "_patch" out of a patch's name to find the packaged file, and asks the server for it by that name.
bool CanBePatched(std::string_view name) {
  return std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) || c == '.' || c == '_' || c == '-'; }) &&
         name.find("_patch") == name.npos;
}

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
    if (entry.raw == "1" && entry.type == "0") entry.file = entry.md5 + fs::path(entry.name).extension().string();
    put(entry.file, ReadFile(from));
  }
  const std::string text = map.Text(), name = Md5Text(text);
  put(name + ".txt", text);
  return name;
}

// All files that a version page names, there or not.
std::set<fs::path> NamedBy(std::string_view page, const fs::path& content) {
  std::set<fs::path> files;
  for (std::string_view line : Split(page, "\n")) {
    auto fields = Split(line, ":");
    if (line.starts_with('#') || fields.size() < 3) continue;
    for (const fs::path& name : {content / fields[2] / fields[0], content / fields[1]}) {
      const fs::path map = name.string() + ".txt";
      files.insert(map);
      if (!fs::exists(map)) continue;
      for (const Entry& entry : ReadMap(map).entries) files.insert(map.parent_path() / entry.file);
    }
  }
  return files;
}

void RemoveOld(const fs::path& versions, const fs::path& content) {
  std::set<fs::path> named;
  for (auto& page : fs::recursive_directory_iterator(versions))
    if (page.is_regular_file()) named.merge(NamedBy(ReadFile(page.path()), content));
  const auto longAgo = fs::file_time_type::clock::now() - std::chrono::days(30);
  for (auto& file : fs::recursive_directory_iterator(content))
    if (file.is_regular_file() && !named.contains(file.path()) && file.last_write_time() < longAgo) fs::remove(file);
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
    // Only a raw file's name stays when it changes. A bundle may still help a player whose package isn't known.
    if (isPackaged && now.raw == "1" && *old == now) fs::remove(folder / now.file);
    if (isPackaged && now.md5 != old->md5 && CanBePatched(now.name)) {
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
  const std::set<fs::path> now = NamedBy(page, content);
  for (const char* place : {"test", "alpha"}) {  // a game that was forced into debug mode asks for the first
    const fs::path path = versions / place / ("android_" + version + ".txt");
    // Some players are still downloading the last release.
    if (fs::exists(path))
      for (const fs::path& file : NamedBy(ReadFile(path), content))
        if (!now.contains(file) && fs::exists(file)) fs::last_write_time(file, fs::file_time_type::clock::now());
    WriteFileForGood(path, page);
  }
}

}  // namespace host
