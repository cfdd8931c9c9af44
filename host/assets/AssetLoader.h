#pragma once
// From a bundle's content to the object: Prepare decodes on any thread, Make builds on the main one. Used by host/assets
// alone.
#include <atomic>
#include <map>
#include <memory>
#include <mutex>

#include "host/assets/AssetBundle.h"
#include "host/assets/BundleFile.h"
#include "host/assets/Json.h"
#include "host/assets/ModelReader.h"
#include "host/draw/Picture.h"

namespace host {

class Scene;

struct PreparedAsset {
  std::mutex lock;  // of whoever decodes it
  std::atomic<bool> decoded = false;
  std::atomic<bool> spent = false;  // its content became an object
  std::string content, error;
  Json json;
  std::optional<Picture> picture;
  Model model;
  bool told = false;  // of its error
};
// Requests that want the same at a time share it: a hundred tiles have one picture.
using PreparedAssets = std::map<std::pair<std::shared_ptr<BundleFile>, int>, std::shared_ptr<PreparedAsset>>;

class AssetLoader {
 public:
  // With all that it names and that nobody has made yet. For workers: a map's data names all its tiles, which the main thread
  // must not wait for.
  static void Prepare(const std::shared_ptr<BundleFile>& file, int index, PreparedAssets& prepared);
  // False while another worker is at something of it.
  static bool IsPrepared(const PreparedAssets& prepared);
  // The living object, or a new one; none, with an error, where that fails or is no `type`.
  static Object* Get(AssetBundle& bundle, int index, const Type& type, PreparedAssets& prepared);
  // An asset that another one names: of the same bundle, else of any open one.
  static Object* Find(AssetBundle& user, std::string_view name, const Type& type, PreparedAssets& prepared);

  // False where no asset of that kind is a `type`.
  static bool CanBe(AssetKind kind, const Type& type);

  // By its name without folders and extension.
  static std::pair<AssetBundle*, int> FindScene(std::string_view name);
  static Scene* MakeScene(AssetBundle& bundle, int index, bool additive, PreparedAssets& prepared);
  static const std::shared_ptr<BundleFile>& FileOf(const AssetBundle& bundle) { return bundle.file_; }

  // What workers may look into.
  static void Opened(std::shared_ptr<BundleFile> file);
  static void Closed(const std::shared_ptr<BundleFile>& file);

 private:
  static void Gather(const std::shared_ptr<BundleFile>& file, int index, PreparedAssets& prepared);
  static PreparedAsset& Decoded(const std::shared_ptr<BundleFile>& file, int index, PreparedAssets& prepared);
  static void Decode(const BundleFile& file, int index, PreparedAsset& prepared);
  static Object* Make(AssetBundle& bundle, int index, PreparedAsset& asset, PreparedAssets& prepared);
  static Object* MakeTemplate(AssetBundle& bundle, int index, PreparedAsset& asset, PreparedAssets& prepared);
  static Object* MakeShader(const AssetEntry& entry, PreparedAsset& asset);
  static Object* MakeTexture(const AssetEntry& entry, PreparedAsset& asset);
  static Object* MakeMesh(const Model& model);
  // What a model is besides its mesh: a template with its nodes, or its takes.
  static Object* GetFigure(AssetBundle& bundle, int index, const Type& type, PreparedAssets& prepared);
  static Object* GetSprite(AssetBundle& bundle, int index, PreparedAssets& prepared);
  static Object* MakeFont(AssetBundle& bundle, const AssetEntry& entry, PreparedAsset& asset, PreparedAssets& prepared);
  static Object* MakeMaterial(AssetBundle& bundle, const AssetEntry& entry, PreparedAsset& asset, PreparedAssets& prepared);
  static Object* MakeData(AssetBundle& bundle, const AssetEntry& entry, PreparedAsset& asset, PreparedAssets& prepared);
};

// File name without folders and extension.
std::string_view StemOf(std::string_view name);

}  // namespace host
