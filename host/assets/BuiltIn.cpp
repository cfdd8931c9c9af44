/*
 * Keeps one bundle and an index of its asset names, opened by the first request that finds the
 * packaged file. Load looks up candidates in the index and lets the bundle pick by type.
 */
#include "host/assets/BuiltIn.h"

#include <algorithm>
#include <filesystem>
#include <unordered_map>

#include "host/assets/AssetBundle.h"
#include "host/base/Folders.h"
#include "host/base/Log.h"

namespace host {
namespace {

struct State {
  Ref<AssetBundle> bundle;
  std::unordered_multimap<std::string, std::string> names;  // path without extension -> asset
};

// Never destroyed, so it stays valid for code that runs during exit.
State& The() {
  static State* state = new State;
  return *state;
}

// "UI/Icon.png" gives "UI/Icon", but "v1.2/Icon" stays whole: its last dot is before the last
// slash.
std::string WithoutExtension(const std::string& name) {
  size_t dot = name.rfind('.'), slash = name.rfind('/');
  return dot == std::string::npos || (slash != std::string::npos && dot < slash) ? name : name.substr(0, dot);
}

}  // namespace

void BuiltIn::Use(AssetBundle* bundle) {
  The().bundle = bundle;
  The().names.clear();
  if (!bundle) return;
  for (auto& name : bundle->AssetNames()) The().names.emplace(WithoutExtension(name), name);
}

AssetBundle* BuiltIn::Bundle() {
  std::string path = Folders::PackagedAssets() + "/builtin.bundle";
  if (!The().bundle && std::filesystem::exists(Folders::FilePath(path))) Use(AssetBundle::Open(path));
  return The().bundle;
}

// Bundle() must come first, since it fills the names. "UI/Icon.png" and "UI/Icon.json" share one
// key, so CanLoad decides between them.
Object* BuiltIn::Load(std::string_view path, const Type& type) {
  Bundle();
  std::string plain(path);
  std::replace(plain.begin(), plain.end(), '\\', '/');
  auto [first, last] = The().names.equal_range(plain);
  for (auto at = first; at != last && The().bundle; ++at)
    if (The().bundle->CanLoad(at->second, type)) return The().bundle->Load(at->second, type);
  Console::Write(LogType::Error, "There is no built-in " + type.Name() + " " + plain);
  return nullptr;
}

}  // namespace host
