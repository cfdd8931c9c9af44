#pragma once
#include "resources/bundles/IAssetProvider.h"

namespace Velkin::Resources::Standard {

class IRemoteSynchronizationHandler;
struct RemoteAssetProviderConfig;

// Gives the resource manager its content. The tasks end when the provider is ready.
struct ResourceManagerExtensions {
  using Provider = std::shared_ptr<IAssetProvider>;

  static STTask<Provider> AddLocalAssetProvider(IResourceManager* manager, const std::string& localPath,
                                                const std::string& bundlemapFileName, int32_t priority);
  // The same, where the packaged content comes in asset packs of the store. The bundle map lies among the packaged files.
  static STTask<Provider> AddLocalGoogleAssetProvider(IResourceManager* manager, const std::string& bundlemapFilename,
                                                      int32_t priority);
  // Knows nothing until it was synchronized.
  static STTask<Provider> AddRemoteAssetProvider(IResourceManager* manager, RemoteAssetProviderConfig config);
  static void SynchronizeRemoteAssets(const Provider& provider, IRemoteSynchronizationHandler* handler, bool force);
};

}  // namespace Velkin::Resources::Standard
