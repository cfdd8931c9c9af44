/*
 * Owns the scenes and decides which is active, which is kept, and which root objects stand in
 * each. An object is a root of its scene while its transform has no parent, and leaving the old
 * list comes before changing the scene. Replace and UnloadAll both work through Unload, which ends
 * a scene's objects at once.
 */
#include "host/objects/Scene.h"

#include <algorithm>
#include <memory>

#include "host/base/Clock.h"
#include "host/objects/GameObject.h"

namespace host {
namespace {

struct Scenes {
  std::vector<std::unique_ptr<Scene>> all;
  Scene* active = nullptr;
  Scene* kept = nullptr;
  Action<Scene*, Scene*> activeChanged;
  Action<Scene*, bool> loaded;
};

Scenes& TheScenes() {
  static Scenes* scenes = new Scenes;
  return *scenes;
}

}  // namespace

Scene* Scene::Create(std::string_view name) {
  Scenes& scenes = TheScenes();
  Scene* scene = scenes.all.emplace_back(std::make_unique<Scene>()).get();
  scene->name_ = name;
  // The first scene becomes active without ActiveChanged being raised.
  if (!scenes.active) scenes.active = scene;
  return scene;
}

Scene* Scene::Active() {
  Scenes& scenes = TheScenes();
  return scenes.active ? scenes.active : Create("");
}
void Scene::Active(Scene* scene) {
  // Set before the handlers are called, so they already find the new scene active.
  Scene* before = std::exchange(TheScenes().active, scene);
  if (before != scene) ActiveChanged()(before, scene);
}
Action<Scene*, Scene*>& Scene::ActiveChanged() { return TheScenes().activeChanged; }

// Names may repeat; the scene made first is found.
Scene* Scene::Find(std::string_view name) {
  for (auto& scene : TheScenes().all)
    if (scene->name_ == name) return scene.get();
  return nullptr;
}

std::vector<Scene*> Scene::All() {
  std::vector<Scene*> all;
  for (auto& scene : TheScenes().all) all.push_back(scene.get());
  return all;
}

void Scene::Unload(Scene* scene) {
  // Each destroy has to take its root out of roots_, or the loop below would not end.
  Scenes& scenes = TheScenes();
  while (!scene->roots_.empty()) DestroyNow(scene->roots_.back()->gameObject());
  if (scenes.active == scene) scenes.active = nullptr;
  if (scenes.kept == scene) scenes.kept = nullptr;
  std::erase_if(scenes.all, [&](auto& one) { return one.get() == scene; });
  if (scenes.active) return;
  // The last scene in the list that is not the kept one wins. If there is none, active stays null
  // until Active() makes an unnamed scene.
  for (auto& one : scenes.all)
    if (one.get() != scenes.kept) scenes.active = one.get();
}

Scene* Scene::Kept() {
  Scenes& scenes = TheScenes();
  if (!scenes.kept) {
    // Create makes a scene active when there is none, so another has to be there first.
    Active();  // the kept scene is never the active one
    scenes.kept = Create("DontDestroyOnLoad");
  }
  return scenes.kept;
}

void Scene::DontDestroyOnLoad(GameObject* object) { Move(object, Kept()); }

void Scene::Move(GameObject* root, Scene* scene) {
  Transform* transform = root->transform();
  // Children follow their root, so only roots are moved.
  if (transform->Parent() || root->scene_ == scene) return;
  // Before SetScene, as Siblings finds the list through the object's present scene.
  std::erase(transform->Siblings(), transform);
  root->SetScene(scene);
  scene->roots_.push_back(transform);
}

void Scene::Enter(const std::vector<GameObject*>& roots, Scene* scene) {
  for (GameObject* root : roots) {
    root->SetScene(scene);
    scene->roots_.push_back(root->transform());
  }
  // References, because one that wakes may destroy another that is still to come.
  std::vector<Ref<GameObject>> waking(roots.begin(), roots.end());
  for (auto& root : waking)
    if (root) root->RefreshTree();
}

void Scene::Replace(Scene* scene) {
  // Before the unloading, so that Unload need not choose another active scene.
  Active(scene);
  // All() returns a copy, so Unload can take scenes out of the list meanwhile.
  for (Scene* other : All())
    if (other != scene && other != TheScenes().kept) Unload(other);
}

Action<Scene*, bool>& Scene::Loaded() { return TheScenes().loaded; }

void Scene::MarkLoaded(Scene* scene, bool additive) {
  scene->loaded_ = true;
  scene->loadTime_ = Clock::Time();
  Loaded()(scene, additive);
}

void Scene::UnloadAll() {
  while (!TheScenes().all.empty()) Unload(TheScenes().all.back().get());
  // Unload only queues the memory of the objects; this frees it without waiting for a frame.
  RunDestroys();
}

}  // namespace host
