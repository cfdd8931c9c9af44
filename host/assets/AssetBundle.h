#pragma once
// Bundles of assets, as tools/pack makes them. Main thread only.
//
//   auto opening = AssetBundle::OpenAsync(path);
//   opening->Then([=] { if (AssetBundle* bundle = opening->Bundle()) ... });
//   auto* icon = bundle->Load<Sprite>("icon.png");
//
// An asset belongs to its bundle and is there once: loading it again gives the same object while that lives. It may use
// assets of other bundles, if those are open. Whatever fails gives none and writes one error that names it.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "host/assets/LoadRequest.h"
#include "host/objects/Object.h"

namespace host {

class AssetBundle;
class BundleFile;

class AssetRequest : public LoadRequest {
 public:
  // Goes through what is left to do at once; then none where the asset can't be loaded.
  virtual Object* Asset() = 0;
};

class BundleRequest : public LoadRequest {
 public:
  virtual AssetBundle* Bundle() = 0;
};

class AssetBundle : public Object {
  DESCRIBE(AssetBundle, Object)

 public:
  // From a file, or from a part of one that begins at `offset`.
  static std::shared_ptr<BundleRequest> OpenAsync(const std::string& path, uint64_t offset = 0);
  static AssetBundle* Open(const std::string& path, uint64_t offset = 0);
  static AssetBundle* OpenMemory(std::string bytes);
  static const std::vector<AssetBundle*>& All();

  // In alphabetical order.
  std::vector<std::string> AssetNames() const;
  bool Contains(std::string_view name) const;
  // Whether it has such an asset that could be a `type`.
  bool CanLoad(std::string_view name, const Type& type) const;

  // A picture can be asked for as a Texture (also where any Object will do) or as a Sprite. Higher priorities are
  // served first.
  std::shared_ptr<AssetRequest> LoadAsync(std::string_view name, const Type& type = TypeOf<Object>(), int priority = 0);
  Object* Load(std::string_view name, const Type& type);
  template <class T>
  T* Load(std::string_view name) {
    return static_cast<T*>(Load(name, TypeOf<T>()));
  }
  std::vector<Object*> LoadAll(const Type& type = TypeOf<Object>());

  // Ends the bundle, with everything that was loaded from it or without. What lives on has no owner any more.
  void Unload(bool withAssets);
  static void UnloadAll();

  // Ends one asset; the next load makes it anew. Scene objects made from it stay, without what they used of it.
  static void UnloadAsset(Object* asset);
  // The same, unless another asset was made with it.
  void UnloadUnused(std::string_view name);

 protected:
  void OnDestroyed() override;

 private:
  friend class AssetLoader;
  friend class BundleOpening;
  explicit AssetBundle(std::shared_ptr<BundleFile> file);
  int Place(std::string_view name) const;
  void Keep(int index, Object* made);

  std::shared_ptr<BundleFile> file_;
  std::vector<std::vector<Ref<Object>>> assets_;  // made so far, by place in the manifest
  std::vector<bool> used_;                        // by other assets
};

}  // namespace host
