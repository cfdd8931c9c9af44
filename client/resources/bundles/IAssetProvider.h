#pragma once
#include <memory>
#include <string>

#include "engine/core/STTask.h"
#include "resources/IResourceManager.h"
#include "resources/bundles/IAssetBundle.h"
#include "resources/bundles/VlkBundleInfo.h"

namespace Velkin::Resources::Standard {

// One source of content: a folder with files, and what is known of them. The resource manager asks its providers in the
// order of their priority, the highest first. Main thread only.
class IAssetProvider : public host::Tracked {
 public:
  using Info = std::shared_ptr<VlkBundleInfo>;
  virtual ~IAssetProvider() = default;

  virtual int32_t Priority() const = 0;
  virtual const std::string& Folder() const = 0;
  virtual bool IsRemoteProvider() const { return false; }
  // Content that the game can do without. Its bundles stand beside those of the game, also where they bear the same names.
  virtual bool IsOptional() const { return false; }

  // None for what it doesn't know.
  virtual Info GetBundleInfo(const std::string& assetName) const = 0;
  virtual Info GetBundleInfoByName(const std::string& bundleName) const = 0;  // raw files too
  virtual std::string GetRawFilePath(const std::string& fileName) const = 0;

  // Opens a bundle. Throws, or the task fails, where that can't be done.
  virtual STTask<std::shared_ptr<IAssetBundle>> LoadAssetbundle(const std::string& bundleName, LoadPriority priority) = 0;
  virtual std::shared_ptr<IAssetBundle> LoadAssetBundleSync(const std::string& bundleName) = 0;
  // Closes it with everything that came from it, or drops what is left to do to open it.
  virtual void SetAssetBundleInvalid(const std::string& bundleName) = 0;

  // The bundle that holds the scene must be open. One at a time.
  virtual STTask<> LoadScene(std::string name, bool additive) = 0;
  virtual float GetLoadSceneProgress() const = 0;  // -1 before the first

  virtual int32_t GetBundleDownloadedBytes(const std::string& bundleName) const = 0;
  virtual bool IsAssetbundleInDowning(const std::string& bundleName) const { return false; }    // somebody waits for it
  virtual bool IsAssetbundleInLoadQueue(const std::string& bundleName) const { return false; }  // it comes or will come

  virtual void Update() {}
  virtual void TryLeaveScene() {}

  // Registering it does this.
  void SetResMgr(IResourceManager* manager) { resMgr = manager; }

 protected:
  IResourceManager* resMgr = nullptr;  // for a provider that has to ask about the content of others
};

}  // namespace Velkin::Resources::Standard
