#pragma once
#include "engine/core/EngineModule.h"
#include "engine/core/STTask.h"
#include "scene/cameras/VlkCamera.h"
#include "scene/scenes/ISceneManager.h"

namespace host {
class GameObject;
}

namespace Velkin::Scenes {

// An instance of a template, with scene components and a camera of its own. Both last from load to load.
class VlkSubScene : public Base::BaseUpdatedContainer<SceneComponent>, public host::Tracked {
 public:
  VlkSubScene(const Common::Archetype* sceneArchetype, const Common::Archetype* cameraArchetype);

  // Stays pending where the template can't be had. One that another Load or an Unload overtakes ends without entering.
  STTask<> Load(const std::string& name);
  void Unload();
  void Empty();  // also while none is loaded: somebody may have been late
  bool IsLoad() const { return isLoad_; }
  host::GameObject* SceneRoot() const;
  // Whoever uses it updates it.
  VelkinImpl::Camera::SubSceneCamera* SceneCamera() { return &sceneCamera; }

  Action<> OnEnterScene, OnLeaveScene;

 private:
  using Source = std::shared_ptr<STTaskCompletionSource<>>;
  void Arrive(const std::string& name, host::GameObject* root, const Source& source);
  void Leave();
  void LetIn();

  std::string sceneName;
  Ref<host::GameObject> sceneRoot_;
  bool isLoad_ = false, leaving_ = false;
  Source loading_;    // the load that counts
  Action<> arrived_;  // what came while the scene before was still being left
  VelkinImpl::Camera::SubSceneCamera sceneCamera;
};

// The engine's module for scenes within the scene: a main one, which is the one that entities are added to, and any others.
class SubSceneManager : public EngineModule, public ISceneManager {
  DESCRIBE_AS("Velkin.Scenes.SubSceneManager", SubSceneManager, EngineModule, ISceneManager)

 public:
  using SubScene = std::shared_ptr<VlkSubScene>;

  VelkinImpl::Camera::SubSceneCamera* Camera() const override { return mainScene ? mainScene->SceneCamera() : nullptr; }
  VlkSubScene* Scene() const override { return mainScene.get(); }
  host::GameObject* RootGO() const { return mainScene ? mainScene->SceneRoot() : nullptr; }
  Action<>& OnEnterScene() override { return onEnterScene_; }
  Action<>& OnLeaveScene() override { return onLeaveScene_; }
  // Only the name counts.
  void LoadScene(const std::string& name, const std::string& mapData = {}, const std::string& mapDataAStar = {},
                 bool additive = false) override;
  // The added ones go with the main one, if that is loaded.
  void UnloadScene();
  void SetArchetypes(const Common::Archetype* sceneArchetype, const Common::Archetype* cameraArchetype) override;

  // The caller loads it.
  SubScene AddSubScene(const Common::Archetype* sceneArchetype, const Common::Archetype* cameraArchetype);
  void RemoveSubScene(SubScene subScene);
  void SetActiveScene(SubScene subScene) { activiteSubScene = std::move(subScene); }
  const SubScene& GetActiveScene() const { return activiteSubScene; }

  void Update() override { Pass(&VlkSubScene::Update); }
  void LateUpdate() override { Pass(&VlkSubScene::LateUpdate); }

 protected:
  void OnInitialize() override { initialized = true; }

 private:
  void Pass(void (VlkSubScene::*pass)());
  void UnloadAdded();

  std::unique_ptr<VlkSubScene> mainScene;
  Action<> onEnterScene_, onLeaveScene_;
  std::vector<SubScene> subSceneMgr;
  SubScene activiteSubScene;
};

}  // namespace Velkin::Scenes
