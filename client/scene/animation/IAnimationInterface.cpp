/*
 * Passes animation requests for an entity on to the component that can carry them out, and holds
 * what the back ends share. The static calls look up either the back end or the controller, and do
 * nothing where the entity lacks it. A back end takes its object after the load, which also
 * settles the prefix for later name lookups.
 */
#include "scene/animation/IAnimationInterface.h"

#include <filesystem>

#include "scene/animation/SimpleAnimationController.h"
#include "scene/base/Services.h"
#include "scene/entities/VlkEntityGameObject.h"

namespace Velkin::Entities::Animation {

namespace {

VlkEntityGameObject* Needed(const IEntity& entity) {
  auto* go = entity.GetComponent<VlkEntityGameObject>();
  if (!go) Scenes::Base::LogError(entity.Name() + " doesn't have VlkEntityGameObject component");
  return go;
}

// The cast gives null both for an entity without a controller and for one whose controller is of
// another class, so callers need a single test.
SimpleAnimationController* Simple(const IEntity* entity) {
  return dynamic_cast<SimpleAnimationController*>(VlkAnimationExtensions::GetAnimationController(entity));
}

}  // namespace

host::GameObject* IAnimationInterface::TakeObject() {
  nameMapping.clear();
  // An entity named "units/knight.prefab" gets the prefix "knight"; one that was set by hand
  // stays.
  if (byName_) prefix_ = std::filesystem::path(Entity()->Name()).stem();
  auto* go = Needed(*Entity());
  return go ? go->GameObject() : nullptr;
}

void IAnimationInterface::LimitFrames() const {
  if (auto* go = Needed(*Entity())) go->HasFrameLimit = true;
}

// The result is either the argument itself or an entry of nameMapping, so it lasts no longer than
// the argument or the next clearing. With the prefix "knight", "Run" becomes "knight_Run".
const std::string& IAnimationInterface::Prefixed(const std::string& name) {
  if (prefix_.empty()) return name;
  auto [mapped, fresh] = nameMapping.try_emplace(name);
  if (fresh) mapped->second = prefix_ + "_" + name;
  return mapped->second;
}

void VlkAnimationExtensions::SetAnimationCullingMode(IEntity* entity, AnimationCullingMode mode) {
  if (auto* anim = ComponentOf<IAnimationInterface>(entity)) anim->CullingMode(mode);
}

AnimationCullingMode VlkAnimationExtensions::GetAnimationCullingMode(const IEntity* entity) {
  auto* anim = ComponentOf<IAnimationInterface>(entity);
  return anim ? anim->CullingMode() : AnimationCullingMode::BasedOnRenderer;
}

void VlkAnimationExtensions::SetAnimationPrefix(IEntity* entity, const std::string& prefix) {
  if (auto* anim = ComponentOf<IAnimationInterface>(entity)) anim->AnimationPrefix(prefix);
}

void VlkAnimationExtensions::CrossFade(IEntity* entity, const std::string& name, float fadeTime, bool backToStand) {
  if (auto* controller = Simple(entity)) controller->CrossFade(name, fadeTime, backToStand);
}

void VlkAnimationExtensions::PlayAnimation(IEntity* entity, const std::string& name) {
  if (auto* controller = Simple(entity)) controller->PlayAnimation(name, true);
}

void VlkAnimationExtensions::Blend(IEntity* entity, const std::string& name, float targetWeight, float fadeTime) {
  if (auto* controller = Simple(entity)) controller->Blend(name, targetWeight, fadeTime);
}

void VlkAnimationExtensions::Stop(IEntity* entity, const std::string& name) {
  if (auto* controller = Simple(entity)) controller->Stop(name);
}

void VlkAnimationExtensions::SetDefaultStandClipName(IEntity* entity, const std::string& name) {
  // Only stores the name; what plays now goes on.
  if (auto* controller = Simple(entity)) controller->StandAnimation = name;
}

void VlkAnimationExtensions::SetDefaultRunClipName(IEntity* entity, const std::string& name) {
  if (auto* controller = Simple(entity)) controller->RunAnimation = name;
}

}  // namespace Velkin::Entities::Animation
