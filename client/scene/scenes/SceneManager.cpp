/*
 * Runs one scene container and one camera, and swaps whole scenes of the engine under them.
 * SetArchetypes creates both and has to come first; until then updates only count towards a
 * warning. LoadScene starts Change and returns: Change leaves the old scene, awaits the new one
 * through LoadNew, and enters it, telling the components first, then the camera, then the
 * listeners.
 */
#include "scene/scenes/SceneManager.h"

#include "scene/base/Services.h"

using namespace Velkin::Scenes::Base;
using Velkin::Vlk;
using Velkin::Scenes::SceneComponent;

namespace Velkin {

Scenes::ISceneManager* SceneManagerExtensions::GetSceneManager(const VlkRoot* root) {
  return root ? root->GetComponent<Scenes::ISceneManager>() : nullptr;
}

VlkRoot* SceneManagerExtensions::AddSceneManager(VlkRoot* root) {
  root->AddComponent<VelkinImpl::Scenes::SceneManager>();
  return root;
}

}  // namespace Velkin

namespace VelkinImpl::Scenes {

void SceneManager::SetArchetypes(const Velkin::Common::Archetype* sceneArchetype,
                                 const Velkin::Common::Archetype* cameraArchetype) {
  if (scene) throw std::logic_error("Cannot initialize twice");
  scene = std::make_unique<BaseUpdatedContainer<SceneComponent>>(sceneArchetype);
  if (!cameraArchetype) throw std::logic_error("Must define camera archetype");
  camera = std::make_unique<VelkinImpl::Camera::VlkCamera>(cameraArchetype);
  initialized = true;
}

void SceneManager::Update() {
  if (initialized) {
    scene->ForEach([](SceneComponent& component) { component.Update(); });
    // The warning comes at the 101st update without archetypes, and again after each further 101.
    camera->Update();
  } else if (++initializeCycle > 100) {
    Vlk::Root()->LogWarning("SceneManager初始化时间过长，是否忘记调用SceneManager.SetSceneArchetype?");
    initializeCycle = 0;
  }
}

void SceneManager::LateUpdate() {
  if (!initialized) return;
  scene->LateUpdate();
  camera->LateUpdate();
}

void SceneManager::LoadScene(const std::string& name, const std::string&, const std::string&, bool additive) {
  Change(name, additive);
}

// LoadScene drops the task, so failures have to be logged in here.
STTask<> SceneManager::Change(std::string name, bool additive) {
  Ref<SceneManager> self = this;
  try {
    if (!initialized) throw std::logic_error("SetArchetypes comes before the scene " + name);
    if (name == sceneName) {
      Vlk::Root()->LogWarning("EnterScene name == lastSceneName name = " + name);
      co_return EnterScene();
    }
    if (!additive) {
      co_await TryLeaveScene();
      // self is empty if the manager was destroyed during the wait; no member may be touched then.
      if (!self) co_return;
      LeaveScene();
    }
    // Another call may have set this name during the wait above; then it isn't loaded a second
    // time.
    if (name != sceneName) co_await LoadNew(name, additive);
    if (self && !additive) EnterScene();
  } catch (...) {
    LogException();
  }
}

STTask<> SceneManager::LoadNew(std::string name, bool additive) {
  Ref<SceneManager> self = this;
  // Set before the wait, so that a second request for this name meanwhile doesn't load it again.
  sceneName = name;
  try {
    co_await TheResources()->LoadScene(name, additive);
  } catch (...) {
    if (self && sceneName == name) sceneName.clear();  // it isn't there, and may be asked for again
    throw;
  }
}

void SceneManager::EnterScene() {
  scene->ForEach([](SceneComponent& component) { component.OnEnter(); });
  camera->OnEnterScene();
  onEnterScene_();
}

void SceneManager::LeaveScene() {
  TheResources()->DoLeaveScene();
  scene->ForEach([](SceneComponent& component) { component.OnLeave(); });
  camera->OnLeaveScene();
  onLeaveScene_();
}

STTask<> SceneManager::TryLeaveScene() { return TheResources()->TryDoLeaveScene(); }

}  // namespace VelkinImpl::Scenes
