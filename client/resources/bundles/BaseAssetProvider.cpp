/*
 * Answers questions by name from three tables: bundles by name, bundle infos by asset, and raw
 * files by name. A bundle map fills them through LoadBundleMap, RegiestBundleMap and Register, and
 * derived classes can step in at Register or MakeBundle. Loads are passed on to the bundle found,
 * which does the opening itself. Scenes go past the tables, straight to the host by their bare
 * name.
 */
#include "resources/bundles/BaseAssetProvider.h"

#include <stdexcept>

#include "host/assets/SceneRequest.h"
#include "resources/ReadFile.h"

namespace Velkin::Resources::Standard {
namespace {

// Unlike operator[], it adds no entry for an unknown name; the callers get a null pointer instead.
template <class Map>
auto Lookup(const Map& map, const std::string& name) {
  auto found = map.find(name);
  return found == map.end() ? typename Map::mapped_type() : found->second;
}

}  // namespace

STTask<std::shared_ptr<IAssetProvider>> BaseAssetProvider::Initialize() { co_return shared_from_this(); }

STTask<std::shared_ptr<IAssetProvider>> BaseAssetProvider::ReadBundleMap(std::string path) {
  // Keeps the provider alive while the file is being read, even if the caller lets go of it.
  auto self = shared_from_this();
  LoadBundleMap(co_await ReadText(std::move(path)));
  co_return self;
}

// The whole text is parsed before the first entry is registered, so a damaged map leaves the
// tables as they were. A good one adds to them and doesn't empty them first.
void BaseAssetProvider::LoadBundleMap(std::string_view text) {
  BundleMap map;
  map.ReadFrom(text);
  RegiestBundleMap(map.Bundles());
}

void BaseAssetProvider::ListFiles(std::unordered_set<std::string>& paths) const {
  // A bundle's FinalName is relative to the folder, while that of a raw file is used as a path as
  // it stands.
  for (auto& [name, bundle] : bundleMap_) paths.insert(folder_ + "/" + bundle->BundleInfo()->FinalName);
  for (auto& [name, file] : rawFileMapping_) paths.insert(file->FinalName);
}

IAssetProvider::Info BaseAssetProvider::GetBundleInfo(const std::string& assetName) const {
  return Lookup(bundleFileMap_, assetName);
}
// A bundle hides a raw file of the same name.
IAssetProvider::Info BaseAssetProvider::GetBundleInfoByName(const std::string& bundleName) const {
  auto bundle = Lookup(bundleMap_, bundleName);
  return bundle ? bundle->BundleInfo() : Lookup(rawFileMapping_, bundleName);
}
std::string BaseAssetProvider::GetRawFilePath(const std::string& fileName) const {
  Info file = Lookup(rawFileMapping_, fileName);
  return file ? file->FinalName : "";
}
// Counts a known file as downloaded in full, and an unknown one as 0 bytes.
int32_t BaseAssetProvider::GetBundleDownloadedBytes(const std::string& bundleName) const {
  Info info = GetBundleInfoByName(bundleName);
  return info ? info->Size : 0;
}

EngineAssetBundle& BaseAssetProvider::Bundle(const std::string& bundleName) const {
  auto found = bundleMap_.find(bundleName);
  if (found == bundleMap_.end()) throw std::out_of_range("无法找到bundle:" + bundleName);
  return *found->second;
}

STTask<std::shared_ptr<IAssetBundle>> BaseAssetProvider::LoadAssetbundle(const std::string& bundleName, LoadPriority) {
  return Bundle(bundleName).BeginLoad();
}
std::shared_ptr<IAssetBundle> BaseAssetProvider::LoadAssetBundleSync(const std::string& bundleName) {
  return Bundle(bundleName).BeginLoadSync();
}
void BaseAssetProvider::SetAssetBundleInvalid(const std::string& bundleName) {
  // Unknown names are passed over here, whereas loading them throws.
  if (auto bundle = Lookup(bundleMap_, bundleName)) bundle->SetInvalidBundle();
}

// One scene at a time, since scene_ holds a single request. "scenes/Town.unity" becomes "Town";
// without a slash find_last_of gives npos, and npos + 1 is 0, so nothing is cut off the front.
STTask<> BaseAssetProvider::LoadScene(std::string name, bool additive) {
  if (scene_ && !scene_->IsDone()) throw std::logic_error("上一个场景加载操作还未完成");
  std::string_view stem = name;
  stem.remove_prefix(stem.find_last_of('/') + 1);
  scene_ = host::SceneRequest::Load(stem.substr(0, stem.find_last_of('.')), additive);
  auto loaded = std::make_shared<STTaskCompletionSource<bool>>();
  // Taken before the next statement moves `loaded` into the callback.
  auto task = loaded->Task();
  scene_->Then([loaded = std::move(loaded), scene = scene_.get()] { loaded->SetResult(scene->Scene() != nullptr); });
  if (!co_await task) throw std::runtime_error("Cannot load the scene " + name);
}

// Below 0 until a first scene is asked for; afterwards the last request goes on answering, even
// when it is done.
float BaseAssetProvider::GetLoadSceneProgress() const { return scene_ ? scene_->Progress() : -1; }

void BaseAssetProvider::RegiestBundleMap(const std::vector<VlkBundleMapItem>& bundles) {
  for (const VlkBundleMapItem& item : bundles) Register(item);
}

// One info is shared by the tables that list it. The patch test looks at a single bit, so a type
// of 3 (1 + 2) counts as a patch as well: its bundle can be loaded by name, but its assets aren't
// listed.
IAssetProvider::Info BaseAssetProvider::Register(const VlkBundleMapItem& item) {
  auto info = std::make_shared<VlkBundleInfo>(this, item, folder_);
  if (info->IsRaw) {
    rawFileMapping_[info->Name] = info;
  } else {
    // Patches hold no assets that anybody could load.
    if (!(int(info->BundleType) & int(EBundleType::PatchBundle)))
      for (const std::string& asset : info->Files) bundleFileMap_[asset] = info;
    bundleMap_[info->Name] = MakeBundle(info);
  }
  return info;
}

std::shared_ptr<EngineAssetBundle> BaseAssetProvider::MakeBundle(Info info) const {
  return std::make_shared<EngineAssetBundle>(std::move(info), folder_);
}

}  // namespace Velkin::Resources::Standard
