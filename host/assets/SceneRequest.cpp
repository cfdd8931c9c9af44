/*
 * Loads a scene in two steps. Prepare readies the scene's entry and whatever belongs to it in
 * prepared_, and once MayBuild agrees, Build has AssetLoader::MakeScene turn that into objects.
 * Load starts a request even when no bundle has the scene; such a request runs through the same
 * steps and ends without a scene.
 */
#include "host/assets/SceneRequest.h"

#include <atomic>

#include "host/assets/AssetLoader.h"
#include "host/assets/ObjectReader.h"
#include "host/base/Log.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

namespace host {
namespace {

class SceneLoading : public SceneRequest {
 public:
  SceneLoading(AssetBundle* bundle, std::shared_ptr<BundleFile> file, int index, bool additive)
      : bundle_(bundle), file_(std::move(file)), index_(index), additive_(additive) {}
  using LoadRequest::Begin;

  // Stays at 0.9 from the end of Prepare until the request is done. The flag is atomic, so it can
  // be read while another thread sets it.
  float Progress() const override { return IsDone() ? 1 : ready_ ? 0.9f : 0; }
  host::Scene* Scene() const override { return scene_; }

 private:
  void Prepare() override {
    // There is no file when the scene wasn't found.
    if (file_) AssetLoader::Prepare(file_, index_, prepared_);
    ready_ = true;
  }
  bool MayBuild() const override { return AssetLoader::IsPrepared(prepared_); }
  void Build() override {
    if (bundle_) scene_ = AssetLoader::MakeScene(*bundle_, index_, additive_, prepared_);
    // Prepared data is of no use once the scene is built, so it doesn't stay as long as the
    // request.
    prepared_.clear();
  }

  Ref<AssetBundle> bundle_;
  std::shared_ptr<BundleFile> file_;
  int index_;
  bool additive_;
  std::atomic<bool> ready_{false};
  PreparedAssets prepared_;
  Ref<host::Scene> scene_;
};

}  // namespace

std::shared_ptr<SceneRequest> SceneRequest::Load(std::string_view name, bool additive) {
  auto [bundle, index] = AssetLoader::FindScene(name);
  if (!bundle) Console::Write(LogType::Error, "No open bundle has the scene " + std::string(name));
  auto loading = std::make_shared<SceneLoading>(bundle, bundle ? AssetLoader::FileOf(*bundle) : nullptr, index, additive);
  loading->Begin(0);
  return loading;
}

// The first open bundle with a scene of this name wins. The index counts in that bundle's
// Entries(), and is -1 beside a null bundle.
std::pair<AssetBundle*, int> AssetLoader::FindScene(std::string_view name) {
  for (AssetBundle* bundle : AssetBundle::All()) {
    auto& entries = bundle->file_->Entries();
    for (size_t i = 0; i < entries.size(); ++i)
      if (entries[i].kind == AssetKind::Scene && StemOf(entries[i].name) == name) return {bundle, int(i)};
  }
  return {nullptr, -1};
}

Scene* AssetLoader::MakeScene(AssetBundle& bundle, int index, bool additive, PreparedAssets& prepared) {
  const AssetEntry& entry = bundle.file_->Entries()[size_t(index)];
  PreparedAsset& asset = Decoded(bundle.file_, index, prepared);
  // Shares the error path below with a failed decoding; the current scenes stay untouched in both
  // cases.
  if (asset.error.empty() && !asset.json.is_array()) asset.error = "it must be a list of objects";
  if (!asset.error.empty()) {
    Console::Write(LogType::Error, "Cannot load the scene " + entry.name + ": " + asset.error);
    return nullptr;
  }
  // Everything stands before the old scene goes.
  ObjectReader reader(entry.name, [&](auto& used, auto& type) { return Find(bundle, used, type, prepared); });
  std::vector<GameObject*> roots;
  // An object that can't be read is logged by the reader and left out; the others still load.
  for (const Json& json : asset.json)
    if (GameObject* root = reader.Read(json, "GameObject")) roots.push_back(root);
  // Only after all roots are read, so that a field in one can point into another. Without a root
  // given, paths start with a root's name.
  reader.ReadFields(nullptr);

  Scene* scene = Scene::Create(StemOf(entry.name));
  // Old scenes are replaced before the new objects enter, and the scene is marked as loaded only
  // when they are in it.
  if (!additive) Scene::Replace(scene);
  Scene::Enter(roots, scene);
  Scene::MarkLoaded(scene, additive);
  return scene;
}

}  // namespace host
