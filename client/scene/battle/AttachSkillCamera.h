/*
 * Declares the component that holds a unit's camera, and static helpers through which callers
 * reach it from a bare entity pointer.
 */
#pragma once
#include "scene/entities/IEntity.h"

namespace SlgGame::Entities {

// Keeps one camera hanging on a unit.
class AttachSkillCamera : public Velkin::Entities::VlkEntityComponent {
  DESCRIBE(AttachSkillCamera, VlkEntityComponent)

 public:
  // Unless it plays at once it stays hidden until it plays something.
  void LoadSkillCamera(const std::string& cameraPrefab, const std::string& bp, bool playAutomatically);
  void RemoveSkillCamera();
  void PlaySkillCameraAnimation(const std::string& aniName);

 private:
  // Null until a load attaches a camera, and again after RemoveSkillCamera; playing then does
  // nothing.
  Velkin::Scenes::EntityPtr cameraEntity;
};

// Each helper looks the component up anew and does nothing when the entity has none, so callers
// need not know which units can show a skill camera.
struct CalvaneAttachAnimationControllerExtensions {
  using IEntity = Velkin::Scenes::IEntity;

  static void PlaySkillCameraAnimation(IEntity* entity, const std::string& aniName) {
    if (auto* own = Of(entity)) own->PlaySkillCameraAnimation(aniName);
  }
  static void LoadSkillCamera(IEntity* entity, const std::string& cameraPrefab, const std::string& bp, bool playAutomatically) {
    if (auto* own = Of(entity)) own->LoadSkillCamera(cameraPrefab, bp, playAutomatically);
  }
  static void RemoveSkillCamera(IEntity* entity) {
    if (auto* own = Of(entity)) own->RemoveSkillCamera();
  }

 private:
  static AttachSkillCamera* Of(const IEntity* entity) { return Velkin::Entities::ComponentOf<AttachSkillCamera>(entity); }
};

}  // namespace SlgGame::Entities
