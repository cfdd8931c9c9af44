/*
 * Loads the packaged town scene through a resource manager added to the engine's root, and clears
 * that manager on closing.
 */
#include "client/SampleScene.h"

#include <thread>

#include "engine/core/VlkRoot.h"
#include "host/base/Folders.h"
#include "host/base/MainThread.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/manager/StandardResourceManager.h"

using namespace Velkin::Resources::Standard;

void LoadSampleScene() {
  auto* resources = Velkin::Vlk::Root()->AddComponent<StandardResourceManager>();
  ResourceManagerExtensions::AddLocalAssetProvider(resources, host::Folders::PackagedAssets(), "bundlemap.map.txt", 0).GetResult();
  auto scene = resources->LoadScene("Town.scene", false);
  // Blocks until done; the loop itself runs the main thread's tasks and the manager's updates, as
  // no frames are played meanwhile.
  while (!scene.IsCompleted()) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    host::MainThread::Run();
    resources->Update();
  }
  scene.GetResult();
}

void CloseSampleScene() { Velkin::Vlk::Root()->GetComponent<StandardResourceManager>()->ClearAll(); }
