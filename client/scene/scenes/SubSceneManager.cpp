/*
 * Holds a main scene and added ones, each with its own components, camera and loaded root object.
 * Load leaves what is there, asks for the new root, and Arrive enters once it comes. loading_
 * marks the request that still counts, so roots of overtaken ones are handed back; leaving_ holds
 * arrivals back until the leaving is over. The manager passes on the main scene's events and runs
 * each pass over all its scenes.
 */
#include "scene/scenes/SubSceneManager.h"

#include "engine/core/AtRestart.h"
#include "engine/core/VlkRoot.h"
#include "host/objects/GameObject.h"
#include "scene/base/Services.h"

using namespace Velkin::Scenes::Base;
using host::GameObject;

namespace Velkin::Scenes {

static const VlkGame::AtRestart renew([] {
  auto* scenes = Vlk::Root()->GetComponent<SubSceneManager>();
  if (!scenes || !scenes->Scene()) return;
  scenes->UnloadScene();
  // An act that is still preloading when its scene is left prepares its camera there all the same.
  scenes->Scene()->Empty();
});

VlkSubScene::VlkSubScene(const Common::Archetype* sceneArchetype, const Common::Archetype* cameraArchetype)
    : BaseUpdatedContainer(sceneArchetype), sceneCamera(cameraArchetype) {}

GameObject* VlkSubScene::SceneRoot() const { return sceneRoot_; }

STTask<> VlkSubScene::Load(const std::string& name) {
  try {
    Leave();
    sceneName = name;
    Source source = loading_ = std::make_shared<STTaskCompletionSource<>>();
    // Arrivals held back during the leaving belong to older requests by now; they give their
    // instances back before the new one is asked for.
    LetIn();
    auto arrive = [this, source](const std::string& loaded, GameObject* root) { Arrive(loaded, root, source); };
    TheResources()->Instantiate<GameObject>(name, {this, arrive}, Resources::LoadPriority::HighPrior);
    return source->Task();
  } catch (...) {
    LogException();
    return {};
  }
}

void VlkSubScene::Arrive(const std::string& name, GameObject* root, const Source& source) {
  if (leaving_) {
    arrived_ += {this, [this, name, root = Ref(root), source] { Arrive(name, root, source); }};
    return;
  }
  if (source != loading_) {
    if (root) TheResources()->ReleaseInstance(name, root);
    return source->SetResult();
  }
  // Without a root the scene isn't entered, and the task is left uncompleted.
  if (!root) return;
  sceneRoot_ = root;
  root->SetActive(true);
  isLoad_ = true;
  sceneCamera.OnEnterScene(root);
  if (source == loading_) OnEnterScene();  // unless whoever heard of the camera has left again
  source->SetResult();
}

void VlkSubScene::LetIn() {
  if (!leaving_) std::exchange(arrived_, nullptr)();
}

void VlkSubScene::Unload() {
  Leave();
  LetIn();
}

void VlkSubScene::Leave() {
  // This disowns a load that is still on its way, even when no scene is up.
  loading_ = nullptr;
  std::string name = std::exchange(sceneName, {});
  // The flag falls first: a Load or Unload called from the hooks below gets no further than this
  // line in its own Leave, and nothing is destroyed twice.
  if (!std::exchange(isLoad_, false)) return;
  Raised leaving(leaving_);
  // The components go while sceneRoot_ is still set, so their hooks can reach it.
  Empty();
  GameObject* root = std::exchange(sceneRoot_, nullptr);
  if (TheResources()->HasAsset(name)) TheResources()->ReleaseInstance(name, root);
  else host::DestroyNow(root);  // after a restart
  sceneCamera.OnLeaveScene();
  OnLeaveScene();
}

void VlkSubScene::Empty() {
  ForEach([](SceneComponent& component) {
    component.OnLeave();
    component.OnDestroy();
  });
}

void SubSceneManager::SetArchetypes(const Common::Archetype* sceneArchetype, const Common::Archetype* cameraArchetype) {
  if (mainScene) throw std::logic_error("Cannot initialize twice");
  mainScene = std::make_unique<VlkSubScene>(sceneArchetype, cameraArchetype);
  mainScene->OnEnterScene += [this] { onEnterScene_(); };
  mainScene->OnLeaveScene += [this] { onLeaveScene_(); };
  initialized = true;
}

void SubSceneManager::LoadScene(const std::string& name, const std::string&, const std::string&, bool) {
  Guarded([&] {
    if (!mainScene) throw std::logic_error("SetArchetypes comes before the scene " + name);
    UnloadAdded();
    mainScene->Load(name);
  });
}

void SubSceneManager::UnloadScene() {
  if (!mainScene) return;
  UnloadAdded();
  mainScene->Unload();
}

void SubSceneManager::UnloadAdded() {
  // Scenes added before the main one is up stay. The list is emptied first, so one that is added
  // by a listener during the unloading is kept.
  if (mainScene->IsLoad())
    for (const SubScene& added : std::exchange(subSceneMgr, {})) added->Unload();
}

SubSceneManager::SubScene SubSceneManager::AddSubScene(const Common::Archetype* sceneArchetype,
                                                       const Common::Archetype* cameraArchetype) {
  return subSceneMgr.emplace_back(std::make_shared<VlkSubScene>(sceneArchetype, cameraArchetype));
}

void SubSceneManager::RemoveSubScene(SubScene subScene) {
  if (!std::erase(subSceneMgr, subScene)) return;
  // The last of the remaining scenes takes over before the unload, so listeners of the leaving
  // already see the new active one.
  if (activiteSubScene == subScene) activiteSubScene = subSceneMgr.empty() ? nullptr : subSceneMgr.back();
  subScene->Unload();
}

void SubSceneManager::Pass(void (VlkSubScene::*pass)()) {
  if (mainScene) (*mainScene.*pass)();
  for (size_t i = 0; i < subSceneMgr.size(); ++i) {
    // A pass may add or remove scenes: the index survives a list that grows, and the copy keeps a
    // removed scene alive until its pass ends.
    SubScene held = subSceneMgr[i];
    (*held.*pass)();
  }
}

}  // namespace Velkin::Scenes
