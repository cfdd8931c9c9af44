#include "host/assets/AssetLoader.h"

#include <mutex>

#include "host/assets/DataAsset.h"
#include "host/assets/ObjectReader.h"
#include "host/assets/TextAsset.h"
#include "host/base/Log.h"
#include "host/objects/GameObject.h"

namespace host {
namespace {

struct OpenFiles {
  std::mutex lock;
  std::vector<std::shared_ptr<BundleFile>> files;
};

OpenFiles& The() {
  static OpenFiles* open = new OpenFiles;
  return *open;
}

}  // namespace

std::string_view StemOf(std::string_view name) {
  name.remove_prefix(name.find_last_of('/') + 1);
  return name.substr(0, name.find_last_of('.'));
}

void AssetLoader::Opened(std::shared_ptr<BundleFile> file) {
  std::lock_guard guard(The().lock);
  The().files.push_back(std::move(file));
}

void AssetLoader::Closed(const std::shared_ptr<BundleFile>& file) {
  std::lock_guard guard(The().lock);
  std::erase(The().files, file);
}

void AssetLoader::Prepare(const std::shared_ptr<BundleFile>& file, int index, PreparedAssets& prepared) {
  auto [place, fresh] = prepared.try_emplace({file.get(), index});
  if (!fresh) return;
  const AssetEntry& entry = file->Entries()[size_t(index)];
  Decode(*file, entry, place->second);
  for (const std::string& used : entry.uses) {
    std::shared_ptr<BundleFile> holder = file;
    int at = file->Find(used);
    if (at < 0) {
      std::lock_guard guard(The().lock);
      for (auto& other : The().files)
        if (at < 0 && (at = other->Find(used)) >= 0) holder = other;
    }
    if (at >= 0 && !holder->IsMade(at)) Prepare(holder, at, prepared);
  }
}

void AssetLoader::Decode(const BundleFile& file, const AssetEntry& entry, PreparedAsset& prepared) {
  prepared.content = file.Read(entry, prepared.error);
  if (!prepared.error.empty()) return;
  switch (entry.kind) {
    case AssetKind::Template:
    case AssetKind::Data:
    case AssetKind::Material:
    case AssetKind::Scene:
      try {
        prepared.json = Json::parse(prepared.content);
        prepared.content.clear();
      } catch (const Json::exception& e) {
        prepared.error = e.what();
      }
      break;
    default: break;
  }
}

bool AssetLoader::CanBe(AssetKind kind, const Type& type) {
  switch (kind) {
    case AssetKind::Scene: return false;
    case AssetKind::Template: return TypeOf<GameObject>().Is(type);
    case AssetKind::Data: return type.Is(TypeOf<DataAsset>()) || TypeOf<DataAsset>().Is(type);
    default: return TypeOf<TextAsset>().Is(type);
  }
}

Object* AssetLoader::Get(AssetBundle& bundle, int index, const Type& type, PreparedAssets& prepared) {
  for (auto& made : bundle.assets_[size_t(index)])
    if (made && made->GetType().Is(type)) return made;
  Prepare(bundle.file_, index, prepared);
  PreparedAsset& asset = prepared.at({bundle.file_.get(), index});
  const AssetEntry& entry = bundle.file_->Entries()[size_t(index)];
  Object* made = asset.error.empty() ? Make(bundle, index, type, asset, prepared) : nullptr;
  if (made && !made->GetType().Is(type)) asset.error = "it is a " + made->GetType().Name() + ", no " + type.Name();
  if (asset.error.empty()) return made;
  if (!std::exchange(asset.told, true)) Console::Write(LogType::Error, "Cannot load " + entry.name + ": " + asset.error);
  return nullptr;
}

Object* AssetLoader::Find(AssetBundle& user, std::string_view name, const Type& type, PreparedAssets& prepared) {
  if (int at = user.file_->Find(name); at >= 0) return Get(user, at, type, prepared);
  for (AssetBundle* other : AssetBundle::All())
    if (int at = other->file_->Find(name); at >= 0) return Get(*other, at, type, prepared);
  return nullptr;
}

Object* AssetLoader::Make(AssetBundle& bundle, int index, const Type& type, PreparedAsset& asset, PreparedAssets& prepared) {
  const AssetEntry& entry = bundle.file_->Entries()[size_t(index)];
  Object* made = nullptr;
  switch (entry.kind) {
    case AssetKind::Template: return MakeTemplate(bundle, index, asset, prepared);
    case AssetKind::Data: made = MakeData(bundle, entry, asset, prepared); break;
    case AssetKind::Scene: asset.error = "it is a scene"; break;
    default: made = new TextAsset(std::move(asset.content)); break;
  }
  if (!made) return nullptr;
  made->Name(StemOf(entry.name));
  bundle.Keep(index, made);
  return made;
}

Object* AssetLoader::MakeTemplate(AssetBundle& bundle, int index, PreparedAsset& asset, PreparedAssets& prepared) {
  const std::string& name = bundle.file_->Entries()[size_t(index)].name;
  ObjectReader reader(name, [&](auto& used, auto& type) { return Find(bundle, used, type, prepared); });
  GameObject* root = reader.Read(asset.json, StemOf(name));
  if (!root) {
    asset.error = "it holds no object";
    return nullptr;
  }
  bundle.Keep(index, root);  // before its fields: templates may point at each other
  reader.ReadFields(root);
  return root;
}

Object* AssetLoader::MakeData(AssetBundle& bundle, const AssetEntry& entry, PreparedAsset& asset, PreparedAssets& prepared) {
  bool one = asset.json.is_object() && asset.json.size() == 1;
  std::string name = one ? asset.json.begin().key() : "";
  const Type* type = Type::Find(name);
  auto* data = type && type->Is(TypeOf<DataAsset>()) ? type->New<DataAsset>() : nullptr;
  if (!data) {
    asset.error = one ? "there is no data class " + name : "it must hold one class with its fields";
    return nullptr;
  }
  JsonFields fields(*asset.json.begin(), entry.name, [&](auto& used, auto& type) { return Find(bundle, used, type, prepared); });
  fields.Read(*data);
  return data;
}

}  // namespace host
