/*
 * Opens bundles and gets their assets, either at once or through requests that prepare first and
 * build later. A name becomes an index into the file's entries, and the same index serves assets_
 * and used_. AssetLoader::Get supplies the objects, and Keep records those made for an entry so
 * that unloading can destroy them. An open bundle stands in one shared list from its constructor
 * until OnDestroyed, and AssetLoader is told at both ends.
 */
#include "host/assets/AssetBundle.h"

#include "host/assets/AssetLoader.h"
#include "host/base/Log.h"
#include "host/draw/Sprite.h"

namespace host {
namespace {

// Bundles come before the assets that wait for them.
constexpr int kBundlePriority = 1000;

// The list holds plain pointers and owns nothing, so a bundle has to be taken out when it is
// destroyed.
std::vector<AssetBundle*>& OpenBundles() {
  static auto* open = new std::vector<AssetBundle*>;
  return *open;
}

void Refused(const std::string& path, const std::string& error) {
  Console::Write(LogType::Error, "Cannot open the bundle " + path + ": " + error);
}

// Shares the file, so preparing can go on after the bundle is destroyed. Build then finds the Ref
// empty and leaves the asset null.
class AssetLoading : public AssetRequest {
 public:
  AssetLoading(AssetBundle* bundle, std::shared_ptr<BundleFile> file, int index, const Type& type)
      : bundle_(bundle), file_(std::move(file)), index_(index), type_(type) {}
  using LoadRequest::Begin;

  Object* Asset() override {
    Finish();
    return asset_;
  }

 private:
  void Prepare() override {
    // For an entry that isn't wanted nothing is prepared, yet Build still asks AssetLoader::Get
    // for it.
    if (file_->IsWanted(index_)) AssetLoader::Prepare(file_, index_, prepared_);
  }
  bool MayBuild() const override { return AssetLoader::IsPrepared(prepared_); }
  void Build() override {
    if (bundle_) asset_ = AssetLoader::Get(*bundle_, index_, type_, prepared_);
    // Let go here even if the bundle is gone, since callers may hold the request for long after it
    // is done.
    prepared_.clear();
  }

  Ref<AssetBundle> bundle_;
  std::shared_ptr<BundleFile> file_;
  int index_;
  const Type& type_;
  PreparedAssets prepared_;
  Ref<Object> asset_;
};

// The answer for what isn't there.
class NoAsset : public AssetRequest {
 public:
  using LoadRequest::Begin;
  Object* Asset() override { return nullptr; }

 private:
  void Prepare() override {}
  void Build() override {}
};

}  // namespace

// Prepare just opens the file and keeps the error text. Making the bundle, which changes the
// shared list, and writing the error wait for Build.
class BundleOpening : public BundleRequest {
 public:
  BundleOpening(std::string path, uint64_t offset) : path_(std::move(path)), offset_(offset) {}
  using LoadRequest::Begin;

  AssetBundle* Bundle() override {
    Finish();
    return bundle_;
  }

 private:
  void Prepare() override { file_ = BundleFile::Open(path_, offset_, error_); }
  void Build() override {
    if (file_) bundle_ = new AssetBundle(std::move(file_));
    else Refused(path_, error_);
  }

  std::string path_, error_;
  uint64_t offset_;
  std::shared_ptr<BundleFile> file_;
  Ref<AssetBundle> bundle_;
};

// Members are set up in the order in which the class declares them, so file_ has to be declared
// before assets_, and assets_ before used_.
AssetBundle::AssetBundle(std::shared_ptr<BundleFile> file)
    : file_(std::move(file)), assets_(file_->Entries().size()), used_(assets_.size()) {
  Name(StemOf(file_->Name()));
  OpenBundles().push_back(this);
  AssetLoader::Opened(file_);
}

std::shared_ptr<BundleRequest> AssetBundle::OpenAsync(const std::string& path, uint64_t offset) {
  auto opening = std::make_shared<BundleOpening>(path, offset);
  opening->Begin(kBundlePriority);
  return opening;
}

AssetBundle* AssetBundle::Open(const std::string& path, uint64_t offset) {
  std::string error;
  if (auto file = BundleFile::Open(path, offset, error)) return new AssetBundle(std::move(file));
  Refused(path, error);
  return nullptr;
}

AssetBundle* AssetBundle::OpenMemory(std::string bytes) {
  std::string error;
  if (auto file = BundleFile::FromMemory(std::move(bytes), error)) return new AssetBundle(std::move(file));
  Refused("in memory", error);
  return nullptr;
}

const std::vector<AssetBundle*>& AssetBundle::All() { return OpenBundles(); }

std::vector<std::string> AssetBundle::AssetNames() const {
  std::vector<std::string> names;
  for (const AssetEntry& entry : file_->Entries()) names.push_back(entry.name);
  return names;
}
bool AssetBundle::Contains(std::string_view name) const { return file_->Find(name) >= 0; }

// Judges by the entry's kind without building anything, and a missing name writes no error, unlike
// in Load.
bool AssetBundle::CanLoad(std::string_view name, const Type& type) const {
  int index = file_->Find(name);
  return index >= 0 && AssetLoader::CanBe(file_->Entries()[size_t(index)].kind, type);
}

// Gives a negative index for a missing name, after writing the error, so callers only have to test
// the sign.
int AssetBundle::Place(std::string_view name) const {
  int index = file_->Find(name);
  if (index < 0) Console::Write(LogType::Error, "The bundle " + file_->Name() + " has no asset " + std::string(name));
  return index;
}

std::shared_ptr<AssetRequest> AssetBundle::LoadAsync(std::string_view name, const Type& type, int priority) {
  int index = Place(name);
  if (index < 0) {
    // A missing asset still gives a request, so callers can wait for it like any other and then
    // get null.
    auto nothing = std::make_shared<NoAsset>();
    nothing->Begin(priority);
    return nothing;
  }
  auto loading = std::make_shared<AssetLoading>(this, file_, index, type);
  loading->Begin(priority);
  return loading;
}

Object* AssetBundle::Load(std::string_view name, const Type& type) {
  int index = Place(name);
  PreparedAssets prepared;
  return index < 0 ? nullptr : AssetLoader::Get(*this, index, type, prepared);
}

std::vector<Object*> AssetBundle::LoadAll(const Type& type) {
  std::vector<Object*> all;
  PreparedAssets prepared;
  for (int i = 0; i < int(assets_.size()); ++i) {
    if (!AssetLoader::CanBe(file_->Entries()[size_t(i)].kind, type)) continue;
    // The kind only tells what an entry may become. Each is fetched as a plain Object and its real
    // type tested afterwards, so one that doesn't fit is passed over.
    Object* made = AssetLoader::Get(*this, i, TypeOf<Object>(), prepared);
    if (made && !made->GetType().Is(type)) made = nullptr;
    if (made) all.push_back(made);
  }
  return all;
}

void AssetBundle::Keep(int index, Object* made) {
  auto& living = assets_[size_t(index)];
  // An entry can have several living objects. Those destroyed since are swept out first, so the
  // list doesn't grow with each reload.
  std::erase_if(living, [](auto& one) { return !one; });
  living.push_back(made);
  file_->MarkMade(index, true);
}

void AssetBundle::Unload(bool withAssets) {
  // Without `withAssets` the objects outlive the bundle, and destroying them is left to others.
  if (withAssets)
    for (auto& made : assets_)
      for (auto& one : made) DestroyNow(one);
  DestroyNow(this);
}

// The loop ends because OnDestroyed takes each bundle out of the list. It goes from the back, the
// last opened first.
void AssetBundle::UnloadAll() {
  while (!All().empty()) All().back()->Unload(true);
  RunDestroys();
}

void AssetBundle::UnloadAsset(Object* asset) {
  // The texture goes first, while the sprite can still name it. Other sprites that share it lose
  // it too.
  if (auto* sprite = dynamic_cast<Sprite*>(asset)) DestroyNow(sprite->Texture());
  DestroyNow(asset);
}

void AssetBundle::UnloadUnused(std::string_view name) {
  int index = file_->Find(name);
  // Entries flagged in used_ keep their objects, and an unknown name is passed over silently.
  if (index < 0 || used_[size_t(index)]) return;
  for (auto& one : assets_[size_t(index)]) DestroyNow(one);
  // Takes back the mark that Keep set. The emptied references stay in the list until the next Keep
  // for this entry.
  file_->MarkMade(index, false);
}

void AssetBundle::OnDestroyed() {
  std::erase(OpenBundles(), this);
  AssetLoader::Closed(file_);
}

}  // namespace host
