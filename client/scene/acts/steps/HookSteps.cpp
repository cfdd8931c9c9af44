/*
 * Makes nine battle steps available to act data and binds their settings to the keys that the data
 * uses. A step's Fields first lets EntityActComponent list the shared settings and then adds its
 * own; the members filled here are what the step later hands to its hook. The full camera and the
 * board animation have no Fields here, as they have no settings of their own.
 */
#include "scene/acts/steps/HookSteps.h"

#include "host/objects/Fields.h"

namespace SlgGame::Entities::Act {

REGISTER(EntityActCardBattleEventPoint);
REGISTER(EntityActCardBattleSkillEffect);
REGISTER(EntityActCardBattleShowName);
REGISTER(EntityActCardBattleAttacheAnimator);
REGISTER(EntityActCardBattleCameraFull);
REGISTER(EntityActCardBattleSceneCamera);
REGISTER(EntityActCardBattleScreenEffect);
REGISTER(EntityActCardBattleUIPlayAnimation);
REGISTER(EntityActVirtualPosition);

void EntityActCardBattleEventPoint::Fields(host::FieldList& f) {
  // Shared keys such as triggerTime come in through this call; a step that left it out would no
  // longer read them.
  EntityActComponent::Fields(f);
  f("eventId", eventId);
  f("eventParam", eventParam);
}

void EntityActCardBattleSkillEffect::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("showType", showType);
  f("showParam", showParam);
}

void EntityActCardBattleShowName::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("durationTime", durationTime);
  f("showName", showName);
  f("icon", icon);
  f("uipos", uipos);
}

void EntityActCardBattleAttacheAnimator::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("attacheName", attacheName);
  f("animatorName", animatorName);
  // The key is spelled like the member, destory included, and act data has to spell it the same
  // way.
  f("destoryPlayAni", destoryPlayAni);
  f("destoryAniName", destoryAniName);
}

void EntityActCardBattleSceneCamera::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("cameraAnimation", cameraAnimation);
}

void EntityActCardBattleScreenEffect::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("eventId", eventId);
  f("maxTime", maxTime);
}

void EntityActVirtualPosition::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("isSetToSkillPoint", isSetToSkillPoint);
}

}  // namespace SlgGame::Entities::Act
