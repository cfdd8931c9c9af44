#include "scene/acts/steps/ActorSteps.h"

#include "host/objects/Fields.h"
#include "scene/entities/VlkEntityAttachment.h"
#include "scene/moving/VlkEntityMoveTo.h"
#include "scene/moving/VlkEntityMoveToDirect.h"
#include "scene/moving/VlkEntitySmoothRotate.h"

using Velkin::Entities::Animation::IAnimationInterface;

namespace Velkin::Entities::Act {

REGISTER(EntityActAnimation);
REGISTER(EntityActPauseAnimation);
REGISTER(EntityActActorVisible);
REGISTER(EntityActTurnDegree);
REGISTER(EntityActTurnToTarget);

namespace {

template <class Each>
void WithAttachments(IEntity* actor, Each each) {
  if (!actor) return;
  each(*actor);
  if (auto* attachments = VlkEntityAttachmentExtensions::GetAttachments(actor))
    for (const EntityPtr& attachment : *attachments) each(*attachment);
}

// An act that stops doesn't wake those who are paused themselves.
template <class Component>
void PauseOne(const EntityActInstance& run, IEntity& entity, bool pause) {
  auto* component = entity.GetComponent<Component>();
  if (component && pause) component->Pause();
  else if (component && !(run.IsStopping() && entity.Paused())) component->Resume();
}

void PauseAnimations(const EntityActInstance& run, bool pause) {
  WithAttachments(run.Entity(), [&](IEntity& entity) { PauseOne<IAnimationInterface>(run, entity, pause); });
}

void Show(IEntity* actor, bool visible) {
  WithAttachments(actor, [&](IEntity& entity) {
    if (auto* provider = entity.RendererProvider()) provider->RenderVisible(visible);
  });
}

}  // namespace

void EntityActAnimation::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("crossfadeTime", crossfadeTime), f("animationName", animationName), f("backToStand", backToStand);
}

void EntityActAnimation::OnTrigger(Run& run) {
  Animation::VlkAnimationExtensions::CrossFade(run.Entity(), animationName, crossfadeTime, backToStand);
}

void EntityActAnimation::Pause(Run& run) {
  if (auto* anim = ComponentOf<IAnimationInterface>(run.Entity()); anim && !anim->IsPaused()) PauseAnimations(run, true);
}

void EntityActAnimation::Resume(Run& run) { PauseAnimations(run, false); }

void EntityActAnimation::ChangePlaySpeed(Run& run) {
  if (auto* anim = ComponentOf<IAnimationInterface>(run.Entity())) anim->PlaySpeed(run.PlaySpeed());
}

void EntityActPauseAnimation::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("lifeTime", lifeTime), f("forcePause", forcePause), f("pauseMove", pauseMove);
}

void EntityActPauseAnimation::Freeze(const Run& run, bool freeze) const {
  PauseAnimations(run, freeze);
  if (pauseMove) PauseOne<VlkEntityMoveTo>(run, *run.Entity(), freeze), PauseOne<VlkEntityMoveToDirect>(run, *run.Entity(), freeze);
}

void EntityActPauseAnimation::OnTrigger(Run& run) {
  auto& state = TakeState<State>(run);
  auto* anim = run.Entity()->GetComponent<IAnimationInterface>();
  state.Time = 0;
  state.Triggered = forcePause || (anim && !anim->IsPaused());
  state.Triggered ? Freeze(run, true) : End(run);
}

void EntityActPauseAnimation::UpdateAct(Run& run) { Age(run, TakeState<State>(run).Time, lifeTime); }

void EntityActPauseAnimation::DestroyAct(Run& run) {
  if (auto* state = HasTriggered(run) ? FindState<State>(run) : nullptr; state && state->Triggered) Freeze(run, false);
}

void EntityActActorVisible::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("visible", visible), f("destoryRevert", destoryRevert);
}

void EntityActActorVisible::OnTrigger(Run& run) { Show(run.Entity(), visible); }

void EntityActActorVisible::DestroyAct(Run& run) {
  if (destoryRevert && !visible) Show(run.Entity(), true);
}

void EntityActTurnDegree::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("degree", degree);
}

void EntityActTurnDegree::OnTrigger(Run& run) {
  run.Entity()->Rotation(run.Entity()->Rotation() * host::FromEuler({0, degree, 0}));
}

void EntityActTurnToTarget::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("continuous", continuous);
}

void EntityActTurnToTarget::OnTrigger(Run& run) {
  IEntity* target = run.FirstTarget();
  if (!target && glm::dot(run.TargetPosition, run.TargetPosition) < 1e-10f) return;
  Vec3 way = host::Flat((target ? target->Position() : run.TargetPosition) - run.Entity()->Position());
  if (glm::length(way) <= 0.01f) return;
  VlkEntitySmoothRotateExtensions::InterruptSmoothRotation(run.Entity());
  run.Entity()->Orientation(glm::normalize(way));
}

void EntityActTurnToTarget::UpdateAct(Run& run) {
  if (continuous) OnTrigger(run);
}

}  // namespace Velkin::Entities::Act
