#pragma once
#include <memory>
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "host/objects/Object.h"

namespace host {

class GameObject;
class Transform;

class Scene : public Tracked {
 public:
  const std::string& Name() const { return name_; }
  bool IsLoaded() const { return loaded_; }
  double LoadTime() const { return loadTime_; }  // seconds of the game, when it was loaded
  const std::vector<Transform*>& Roots() const { return roots_; }

  // New objects go to the active scene. There is always one.
  static Scene* Active();
  static void Active(Scene* scene);
  // (the one before, the one now)
  static Action<Scene*, Scene*>& ActiveChanged();
  static Scene* Create(std::string_view name);
  static Scene* Find(std::string_view name);
  static std::vector<Scene*> All();
  // Destroys its objects at once. Unloading the last scene leaves an empty one.
  static void Unload(Scene* scene);
  // The scene of objects that outlive scene loads.
  static Scene* Kept();
  static void DontDestroyOnLoad(GameObject* object);
  static void Move(GameObject* root, Scene* scene);
  // Puts templates themselves into a scene, not copies. They wake once all of them stand there.
  static void Enter(const std::vector<GameObject*>& roots, Scene* scene);
  // Makes it the active one and unloads all others but the kept one.
  static void Replace(Scene* scene);

  // (scene, added to others rather than in their place); whoever loads a scene calls MarkLoaded when its objects stand.
  static Action<Scene*, bool>& Loaded();
  static void MarkLoaded(Scene* scene, bool additive);

  // Exit and tests: destroys everything in every scene.
  static void UnloadAll();

 private:
  friend class GameObject;
  friend class Transform;
  std::string name_;
  bool loaded_ = false;
  double loadTime_ = 0;
  std::vector<Transform*> roots_;
};

}  // namespace host
