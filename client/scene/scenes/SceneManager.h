#pragma once
#include "engine/core/EngineModule.h"
#include "engine/core/STTask.h"
#include "scene/cameras/VlkCamera.h"
#include "scene/scenes/ISceneManager.h"

namespace VelkinImpl::Scenes {

// Loads whole scenes of the engine, one after the other, and drives their camera. The game uses SubSceneManager instead.
class SceneManager : public Velkin::EngineModule, public Velkin::Scenes::ISceneManager, public host::Tracked {
  DESCRIBE_AS("VelkinImpl.Scenes.SceneManager", SceneManager, EngineModule, ISceneManager)

 public:
  Velkin::Camera::IVlkCamera* Camera() const override { return camera.get(); }
  Velkin::Common::IVlkContainer* Scene() const override { return scene.get(); }
  Action<>& OnEnterScene() override { return onEnterScene_; }
  Action<>& OnLeaveScene() override { return onLeaveScene_; }
  // The name of the current one enters it again. An additive one is only loaded.
  void LoadScene(const std::string& name, const std::string& mapData = {}, const std::string& mapDataAStar = {},
                 bool additive = false) override;
  void SetArchetypes(const Velkin::Common::Archetype* sceneArchetype, const Velkin::Common::Archetype* cameraArchetype) override;

  void EnterScene();
  void LeaveScene();
  STTask<> TryLeaveScene();

  void Update() override;
  void LateUpdate() override;

 protected:
  void OnInitialize() override { initializeCycle = 0; }

 private:
  STTask<> Change(std::string name, bool additive);
  STTask<> LoadNew(std::string name, bool additive);

  std::unique_ptr<Velkin::Scenes::Base::BaseUpdatedContainer<Velkin::Scenes::SceneComponent>> scene;
  std::unique_ptr<VelkinImpl::Camera::VlkCamera> camera;
  int initializeCycle = 0;
  std::string sceneName;
  Action<> onEnterScene_, onLeaveScene_;
};

}  // namespace VelkinImpl::Scenes
