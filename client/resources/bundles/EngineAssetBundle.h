/*
 * Takes one bundle from closed through opening to open and back. BeginLoad starts a request and
 * gives a task for it; BeginLoadSync opens at once or takes over the running request. Both leave
 * the opened bundle in ab_, which the asset methods use. Unload gives up a running request as well
 * as an open bundle.
 */
#pragma once
#include <optional>

#include "engine/core/STTask.h"
#include "host/base/Ref.h"
#include "resources/bundles/IAssetBundle.h"

namespace host {
class AssetBundle;
class BundleRequest;
}  // namespace host

namespace Velkin::Resources::Standard {

class VlkBundleInfo;

// One bundle file. It can be opened again after it was closed.
class EngineAssetBundle : public IAssetBundle, public std::enable_shared_from_this<EngineAssetBundle> {
 public:
  EngineAssetBundle(std::shared_ptr<VlkBundleInfo> info, const std::string& folder);
  // Runs this class's Unload, even if a derived one overrides it.
  ~EngineAssetBundle() override { Unload(true); }

  const std::shared_ptr<VlkBundleInfo>& BundleInfo() const { return info_; }
  const std::string& FinalPath() const { return finalPath_; }
  const std::string Folder;
  bool IsDowning = false;  // somebody waits for its file

  STTask<std::shared_ptr<IAssetBundle>> BeginLoad();
  std::shared_ptr<IAssetBundle> BeginLoadSync();

  bool IsOpen() const override { return bool(ab_); }
  std::shared_ptr<host::AssetRequest> LoadAsset(const std::string& name, const Type& type, int priority) override;
  host::Object* LoadAssetSync(const std::string& name, const Type& type) override;
  void UnloadAsset(const std::string& name) override;
  void Unload(bool withAssets) override;
  void SetInvalidBundle() { Unload(true); }
  float Progress() const;  // of opening it

 protected:
  // Where the bundle begins.
  struct Place {
    std::string path;
    uint64_t offset = 0;
  };
  // For derived classes whose bundles lie elsewhere or inside a larger file.
  virtual Place Find() const { return {finalPath_}; }

 private:
  void Opened(host::BundleRequest* request);
  host::AssetBundle& Open(const std::string& name) const;

  // Must stay before finalPath_, which the constructor builds from it.
  std::shared_ptr<VlkBundleInfo> info_;
  std::string finalPath_;
  host::Ref<host::AssetBundle> ab_;
  // Set and cleared together with waiting_; its address tells the current request from an
  // abandoned one.
  std::shared_ptr<host::BundleRequest> opening_;
  std::optional<STTaskCompletionSource<std::shared_ptr<IAssetBundle>>> waiting_;
};

}  // namespace Velkin::Resources::Standard
