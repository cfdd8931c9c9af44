/*
 * Makes the providers of content and makes them known to the resource manager. Each Add method
 * registers its provider first and then returns the task of its Initialize, so the manager has
 * been told of it before it is ready. Remote content takes one more step, SynchronizeRemoteAssets,
 * with the provider that the task gave.
 */
#include "resources/manager/ResourceManagerExtensions.h"

#include "resources/bundles/LocalAssetProvider.h"
#include "resources/download/RemoteAssetProvider.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/packs/GoogleAssetProvider.h"

namespace Velkin::Resources::Standard {

STTask<ResourceManagerExtensions::Provider> ResourceManagerExtensions::AddLocalAssetProvider(IResourceManager* manager,
                                                                                             const std::string& localPath,
                                                                                             const std::string& bundlemapFileName,
                                                                                             int32_t priority) {
  auto provider = std::make_shared<LocalAssetProvider>(localPath, bundlemapFileName, priority);
  // The cast is to a reference, so a manager of another class throws std::bad_cast and nothing is
  // registered. The manager must not be null, as it is dereferenced before the cast.
  dynamic_cast<StandardResourceManager&>(*manager).RegisterAssetProvider(provider);
  return provider->Initialize();
}

STTask<ResourceManagerExtensions::Provider> ResourceManagerExtensions::AddLocalGoogleAssetProvider(
    IResourceManager* manager, const std::string& bundlemapFilename, int32_t priority) {
  auto provider = std::make_shared<GoogleAssetProvider>(bundlemapFilename, priority);
  dynamic_cast<StandardResourceManager&>(*manager).RegisterAssetProvider(provider);
  return provider->Initialize();
}

STTask<ResourceManagerExtensions::Provider> ResourceManagerExtensions::AddRemoteAssetProvider(IResourceManager* manager,
                                                                                              RemoteAssetProviderConfig config) {
  // Cast first here, because the provider itself is built with the standard manager; if it throws,
  // the config has not been moved from yet.
  auto& standard = dynamic_cast<StandardResourceManager&>(*manager);
  auto provider = std::make_shared<RemoteAssetProvider>(std::move(config), standard);
  standard.RegisterAssetProvider(provider);
  return provider->Initialize();
}

void ResourceManagerExtensions::SynchronizeRemoteAssets(const Provider& provider, IRemoteSynchronizationHandler* handler,
                                                        bool force) {
  // This cast is to a pointer and gives null for another kind of provider or an empty one. The
  // call then does nothing, and the handler is not called from here.
  if (auto* remote = dynamic_cast<RemoteAssetProvider*>(provider.get())) remote->SynchronizeResource(handler, force);
}

}  // namespace Velkin::Resources::Standard
