#pragma once
#include "host/base/Action.h"
#include "scene/base/BaseUpdatedContainer.h"

namespace Velkin {
class VlkRoot;
namespace Camera {
class IVlkCamera;
}
}  // namespace Velkin

namespace Velkin::Scenes {

// Enabled from the start.
class SceneComponent : public Base::BaseUpdatedComponent {
  DESCRIBE(SceneComponent, BaseUpdatedComponent)

 public:
  virtual void OnEnter() {}
  virtual void OnLeave() {}
};

using ISceneComponent = SceneComponent;

// The engine's module through which everybody reaches the scene: its components, the entities among them, and its camera.
class ISceneManager {
  DESCRIBE_AS("Velkin.Scenes.ISceneManager", ISceneManager)

 public:
  virtual ~ISceneManager() = default;
  // None before SetArchetypes.
  virtual Velkin::Camera::IVlkCamera* Camera() const = 0;
  virtual Common::IVlkContainer* Scene() const = 0;
  virtual Action<>& OnEnterScene() = 0;
  virtual Action<>& OnLeaveScene() = 0;
  // Returns before the scene is there. Failures are logged.
  virtual void LoadScene(const std::string& name, const std::string& mapData = {}, const std::string& mapDataAStar = {},
                         bool additive = false) = 0;
  // Once, before anything else.
  virtual void SetArchetypes(const Common::Archetype* sceneArchetype, const Common::Archetype* cameraArchetype) = 0;
};

}  // namespace Velkin::Scenes

namespace Velkin {

struct SceneManagerExtensions {
  static Scenes::ISceneManager* GetSceneManager(const VlkRoot* root);
  // The one for whole scenes of the engine.
  static VlkRoot* AddSceneManager(VlkRoot* root);
};

}  // namespace Velkin
