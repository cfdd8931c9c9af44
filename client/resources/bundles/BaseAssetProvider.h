#pragma once
#include <optional>
#include <unordered_map>
#include <unordered_set>

#include "resources/bundles/EngineAssetBundle.h"
#include "resources/bundles/IAssetProvider.h"

namespace host {
class SceneRequest;
}

namespace Velkin::Resources::Standard {

// What all providers share: tables by name, filled from a bundle map.
class BaseAssetProvider : public IAssetProvider, public std::enable_shared_from_this<BaseAssetProvider> {
 public:
  explicit BaseAssetProvider(std::string folder, int32_t priority) : folder_(std::move(folder)), priority_(priority) {}

  // Ends when it knows what it has; fails, and the provider stays empty, where that can't be found out.
  virtual STTask<std::shared_ptr<IAssetProvider>> Initialize();
  void LoadBundleMap(std::string_view text);
  // Adds the paths of all files that it knows, there or not.
  void ListFiles(std::unordered_set<std::string>& paths) const;

  int32_t Priority() const override { return priority_; }
  const std::string& Folder() const override { return folder_; }

  Info GetBundleInfo(const std::string& assetName) const override;
  Info GetBundleInfoByName(const std::string& bundleName) const override;
  std::string GetRawFilePath(const std::string& fileName) const override;
  int32_t GetBundleDownloadedBytes(const std::string& bundleName) const override;

  STTask<std::shared_ptr<IAssetBundle>> LoadAssetbundle(const std::string& bundleName, LoadPriority priority) override;
  std::shared_ptr<IAssetBundle> LoadAssetBundleSync(const std::string& bundleName) override;
  void SetAssetBundleInvalid(const std::string& bundleName) override;

  STTask<> LoadScene(std::string name, bool additive) override;
  float GetLoadSceneProgress() const override;

 protected:
  STTask<std::shared_ptr<IAssetProvider>> ReadBundleMap(std::string path);
  // Of entries with the same name, or with an asset of the same name, the last one counts.
  void RegiestBundleMap(const std::vector<VlkBundleMapItem>& bundles);
  virtual Info Register(const VlkBundleMapItem& item);
  virtual std::shared_ptr<EngineAssetBundle> MakeBundle(Info info) const;
  // Throws std::out_of_range for unknown ones.
  EngineAssetBundle& Bundle(const std::string& bundleName) const;

  std::unordered_map<std::string, std::shared_ptr<EngineAssetBundle>> bundleMap_;
  std::unordered_map<std::string, Info> bundleFileMap_, rawFileMapping_;  // by asset, by file

 private:
  std::string folder_;
  int32_t priority_;
  std::shared_ptr<host::SceneRequest> scene_;
};

}  // namespace Velkin::Resources::Standard
