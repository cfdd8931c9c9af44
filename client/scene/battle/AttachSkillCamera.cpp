/*
 * Hangs a camera prefab on the unit as an attachment and plays animations on it. Loading drops the
 * camera held before, and playing waits for the resource when it is still on its way.
 */
#include "scene/battle/AttachSkillCamera.h"

#include "scene/animation/IAnimationInterface.h"
#include "scene/entities/DefaultEntityArchetypes.h"
#include "scene/entities/VlkEntityAttachment.h"

using namespace Velkin::Entities;

namespace SlgGame::Entities {

void AttachSkillCamera::LoadSkillCamera(const std::string& cameraPrefab, const std::string& bp, bool playAutomatically) {
  RemoveSkillCamera();
  cameraEntity =
      VlkEntityAttachmentExtensions::AddAttach(Entity(), cameraPrefab, bp, DefaultEntityArchetypes::StandardActorEntityMechanim());
  if (!cameraEntity) return;
  cameraEntity->Visible(playAutomatically);
  cameraEntity->Load(false);
}

void AttachSkillCamera::RemoveSkillCamera() {
  // The field is null by the time the attachment is taken off, so a second call passes null.
  VlkEntityAttachmentExtensions::RemoveAttach(Entity(), std::exchange(cameraEntity, nullptr).get());
}

// The camera has no controller to ask, or to remember what was asked while it loads.
void AttachSkillCamera::PlaySkillCameraAnimation(const std::string& aniName) {
  if (!cameraEntity) return;
  cameraEntity->Visible(true);
  auto play = [aniName](IEntity* camera) {
    if (auto* anim = ComponentOf<Animation::IAnimationInterface>(camera)) anim->PlayAnimation(aniName);
  };
  // Assigned rather than added: a later request made during the load replaces the earlier one.
  if (cameraEntity->IsLoading()) cameraEntity->OnLoadResourceObj() = play;
  else play(cameraEntity.get());
}

}  // namespace SlgGame::Entities
