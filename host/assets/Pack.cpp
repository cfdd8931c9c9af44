/*
 * Turns loose files into one bundle and lists what a bundle holds. PackBundle first collects all
 * names, then gives each file an entry with its kind, its settings and the assets it uses. Uses
 * are found by comparing every text value in the JSON with the known names, so the names must be
 * complete before the first file is looked at.
 */
#include "host/assets/Pack.h"

#include <algorithm>
#include <set>
#include <stdexcept>
#include <unordered_set>

#include "host/assets/BundleFile.h"
#include "host/assets/Json.h"

namespace host {
namespace {

// Goes by the end of the name, in lower case only. "icon.png.json" matches none of these and
// counts as text.
AssetKind KindOf(std::string_view name) {
  static constexpr std::pair<std::string_view, AssetKind> kinds[] = {
      {".prefab", AssetKind::Template}, {".asset", AssetKind::Data},  {".mat", AssetKind::Material},
      {".scene", AssetKind::Scene},     {".png", AssetKind::Picture}, {".jpg", AssetKind::Picture},
      {".glb", AssetKind::Model},       {".gltf", AssetKind::Model},  {".ttf", AssetKind::Font},
      {".otf", AssetKind::Font},        {".ttc", AssetKind::Font},    {".shader", AssetKind::Shader}};
  for (auto& [extension, kind] : kinds)
    if (name.ends_with(extension)) return kind;
  return AssetKind::Text;
}

bool IsJson(AssetKind kind) {
  return kind == AssetKind::Template || kind == AssetKind::Data || kind == AssetKind::Material || kind == AssetKind::Scene;
}

// Whether "NAME.json" beside it says how it is used.
bool HasSettings(AssetKind kind) { return kind == AssetKind::Picture || kind == AssetKind::Font; }

// Every text in the file that is the name of an asset.
void FindUses(const Json& json, const std::unordered_set<std::string>& names, std::set<std::string>& uses) {
  // The whole text has to equal a name. Keys of objects aren't looked at, only their values.
  if (json.is_string() && names.contains(json.get_ref<const std::string&>())) uses.insert(json.get<std::string>());
  if (json.is_structured())
    for (auto& item : json) FindUses(item, names, uses);
}

Json Parse(const std::string& name, const std::string& text) {
  try {
    return Json::parse(text);
  } catch (const Json::exception& e) {
    throw std::runtime_error(name + ": " + e.what());
  }
}

}  // namespace

std::string PackBundle(const std::vector<PackFile>& files, const std::vector<std::string>& elsewhere) {
  // Names from elsewhere are in the same set, so uses of other bundles are found, and a file that
  // repeats one of them is refused too.
  std::unordered_set<std::string> names(elsewhere.begin(), elsewhere.end());
  for (auto& file : files)
    if (!names.insert(file.name).second) throw std::runtime_error(file.name + ": there are two assets of this name");
  std::vector<AssetContent> assets;
  for (auto& [name, content] : files) {
    std::string about = name.ends_with(".json") ? name.substr(0, name.size() - 5) : "";
    // Settings become part of the entry they belong to, not an asset of their own: "icon.png.json"
    // is skipped if there is an "icon.png". Without it the file is packed as text.
    if (names.contains(about) && HasSettings(KindOf(about))) continue;
    AssetEntry entry{.name = name, .kind = KindOf(name)};
    std::set<std::string> uses;
    if (IsJson(entry.kind)) FindUses(Parse(name, content), names, uses);
    if (HasSettings(entry.kind))
      for (auto& other : files) {
        if (other.name != name + ".json") continue;
        Json settings = Parse(other.name, other.content);
        FindUses(settings, names, uses);
        entry.settings = settings.dump();
      }
    // An asset that mentions its own name doesn't depend on itself.
    uses.erase(name);
    // The set has sorted the names and dropped duplicates, which keeps the bytes the same from run
    // to run.
    entry.uses.assign(uses.begin(), uses.end());
    assets.push_back({std::move(entry), content});
  }
  return WriteBundle(std::move(assets));
}

PackList ListBundle(std::string_view bundle) {
  std::string error;
  auto file = BundleFile::FromMemory(std::string(bundle), error);
  if (!file) throw std::runtime_error(error);
  PackList list;
  std::set<std::string> uses;
  for (auto& entry : file->Entries()) {
    list.assets.push_back(entry.name);
    // What the bundle doesn't hold itself must come from another one.
    for (auto& used : entry.uses)
      if (file->Find(used) < 0) uses.insert(used);
  }
  list.uses.assign(uses.begin(), uses.end());
  return list;
}

}  // namespace host
