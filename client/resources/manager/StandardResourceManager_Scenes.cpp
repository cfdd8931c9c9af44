// Loading and leaving scenes.
#include "resources/ResLogger.h"
#include "resources/manager/StandardResourceManager.h"

using Velkin::Tasks::OperationCanceled;

namespace Velkin::Resources::Standard {

STTask<> StandardResourceManager::LoadScene(std::string name, bool additive) {
  Info info = GetBundleInfo(name);
  try {
    if (!info) throw std::out_of_range("无法找到Asset:" + name);
    sceneProvider = nullptr;
    BundleHold bundle = co_await LoadAssetBundle(info, LoadPriority::Default);
    if (!bundle) throw OperationCanceled();  // another scene came before
    sceneProvider = info->Provider;
    if (!additive) co_await WaitForLoadCompletion();
    if (!info->Provider) throw std::runtime_error("The provider of " + info->Name + " is gone");
    co_await info->Provider->LoadScene(name, additive);
    // What a scene was made of may live on in the next one.
    sceneBundles[bundle.Bundle().get()] = bundle;
  } catch (const OperationCanceled&) {
    throw;
  } catch (...) {
    if (info && !info->Provider) throw OperationCanceled();  // a restart came before
    ResLogger::Error("LoadScene {0}: {1}", name, host::ExceptionText());
    throw;
  }
}

float StandardResourceManager::GetSceneLoadProgress() const { return sceneProvider ? sceneProvider->GetLoadSceneProgress() : -1; }

STTask<> StandardResourceManager::WaitForLoadCompletion() {
  if (!IsBusy()) return {};
  if (!loading) loading.emplace();
  return loading->Task();
}

STTask<> StandardResourceManager::TryDoLeaveScene() {
  for (auto& provider : assetProviders) provider->TryLeaveScene();
  return bundleLoader.TryOnLeaveScene();
}

void StandardResourceManager::DoLeaveScene() {
  // A scene that only waits for its turn would come into the next one's way.
  if (auto waiting = std::exchange(loading, {})) ResLogger::Guard([&] { waiting->TrySetCanceled(); });
  instantiateMgr.ClearOnLeaveScene();
  assetLoader.ClearOnLeaveScene();
  bundleLoader.ClearOnLeaveScene();
  mFreeAssetsManager.DoGC(true);
}

void StandardResourceManager::ClearAll() {
  DoLeaveScene();
  sceneBundles.clear();
  bundleCache.ClearAll();
  auto gone = std::exchange(assetProviders, {});
  firstId = host::Object().InstanceId();
}

}  // namespace Velkin::Resources::Standard
