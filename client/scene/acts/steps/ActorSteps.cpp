/*
 * Plays, freezes, shows, hides and turns the actor of an act. The three steps that touch what
 * hangs on the actor first gather actor and attachments into a Company. Each keeps that list in
 * the run's state, not in the step, and undoes its work from there. A pause or stop of the act
 * reaches the components through PauseOne, which decides whether a resume may go ahead. The two
 * turning steps keep no state and leave the actor as they turned it.
 */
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

// The actor and what hangs on it.
Company CompanyOf(IEntity* actor) {
  // The actor comes first, then its direct attachments; what hangs on an attachment in turn isn't
  // gathered.
  Company company{actor};
  if (auto* attachments = VlkEntityAttachmentExtensions::GetAttachments(actor))
    for (const EntityPtr& attachment : *attachments) company.emplace_back(attachment.get());
  return company;
}

// An act that stops doesn't wake those who are paused themselves.
template <class Component>
void PauseOne(const EntityActInstance& run, IEntity& entity, bool pause) {
  auto* component = entity.GetComponent<Component>();
  // A pause goes through at once. A resume is held back in one case: the act is stopping and the
  // entity is itself paused. An entity without the component is passed over.
  if (component && pause) component->Pause();
  else if (component && !(run.IsStopping() && entity.Paused())) component->Resume();
}

// The list may be older than the present frame, so an entry can be null by now and is skipped.
void PauseAnimations(const EntityActInstance& run, const Company& company, bool pause) {
  for (IEntity* entity : company)
    if (entity) PauseOne<IAnimationInterface>(run, *entity, pause);
}

void Show(const Company& company, bool visible) {
  for (IEntity* entity : company)
    if (auto* provider = entity ? entity->RendererProvider() : nullptr) provider->RenderVisible(visible);
}

}  // namespace

void EntityActAnimation::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("crossfadeTime", crossfadeTime);
  f("animationName", animationName);
  f("backToStand", backToStand);
}

void EntityActAnimation::OnTrigger(Run& run) {
  Animation::VlkAnimationExtensions::CrossFade(run.Entity(), animationName, crossfadeTime, backToStand);
}

// If the actor's animation stands already, nothing is paused and nothing recorded. Otherwise the
// list is stored first, and the stored one is then paused.
void EntityActAnimation::Pause(Run& run) {
  if (auto* anim = ComponentOf<IAnimationInterface>(run.Entity()); anim && !anim->IsPaused())
    PauseAnimations(run, TakeState<State>(run).Paused = CompanyOf(run.Entity()), true);
}

void EntityActAnimation::Resume(Run& run) {
  // Two rounds are needed: the first wakes those on the actor now, the second those recorded at
  // the pause who have since left it. The exchange empties the record, so a second Resume finds
  // nobody there.
  PauseAnimations(run, CompanyOf(run.Entity()), false);
  if (auto* state = FindState<State>(run)) PauseAnimations(run, std::exchange(state->Paused, {}), false);
}

// The next run of this object has paused nobody.
void EntityActAnimation::DestroyAct(Run& run) {
  if (auto* state = FindState<State>(run)) state->Paused.clear();
}

void EntityActAnimation::ChangePlaySpeed(Run& run) {
  if (auto* anim = ComponentOf<IAnimationInterface>(run.Entity())) anim->PlaySpeed(run.PlaySpeed());
}

void EntityActPauseAnimation::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("lifeTime", lifeTime);
  f("forcePause", forcePause);
  f("pauseMove", pauseMove);
}

// Attachments only have their animations frozen; movement is stopped for the actor alone, and only
// with pauseMove.
void EntityActPauseAnimation::Freeze(const Run& run, const State& state, bool freeze) const {
  PauseAnimations(run, state.Frozen, freeze);
  if (pauseMove) {
    PauseOne<VlkEntityMoveTo>(run, *run.Entity(), freeze);
    PauseOne<VlkEntityMoveToDirect>(run, *run.Entity(), freeze);
  }
}

void EntityActPauseAnimation::OnTrigger(Run& run) {
  auto& state = TakeState<State>(run);
  auto* anim = run.Entity()->GetComponent<IAnimationInterface>();
  // State can outlive a run, so each play sets every field anew.
  state.Time = 0;
  // An actor without an animation, or with one already paused, counts as triggered only with
  // forcePause. Otherwise the step ends at once and later thaws nobody.
  state.Triggered = forcePause || (anim && !anim->IsPaused());
  state.Frozen = CompanyOf(run.Entity());
  // Frozen must be filled before this, as Freeze works from the state.
  state.Triggered ? Freeze(run, state, true) : End(run);
}

void EntityActPauseAnimation::UpdateAct(Run& run) { Age(run, TakeState<State>(run).Time, lifeTime); }

void EntityActPauseAnimation::DestroyAct(Run& run) {
  // Thaws only what this play froze: a step that ended in OnTrigger has Triggered false, and one
  // that never came to its turn may still hold an older state.
  if (auto* state = HasTriggered(run) ? FindState<State>(run) : nullptr; state && state->Triggered) Freeze(run, *state, false);
}

// It stays frozen when the battle goes on after a pause.
void EntityActPauseAnimation::OnResumed(Run& run) {
  if (auto* state = FindState<State>(run); state && state->Triggered) Freeze(run, *state, true);
}

void EntityActActorVisible::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("visible", visible);
  f("destoryRevert", destoryRevert);
}

void EntityActActorVisible::OnTrigger(Run& run) { Show(TakeState<State>(run).Changed = CompanyOf(run.Entity()), visible); }

void EntityActActorVisible::DestroyAct(Run& run) {
  // Only a step that hid the actor has something to revert; one that showed it leaves it shown.
  if (!destoryRevert || visible) return;
  // First whoever is on the actor now, then those hidden at the trigger, who may have left it
  // since.
  Show(CompanyOf(run.Entity()), true);
  if (auto* state = FindState<State>(run)) Show(std::exchange(state->Changed, {}), true);
}

void EntityActTurnDegree::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("degree", degree);
}

void EntityActTurnDegree::OnTrigger(Run& run) {
  // Multiplying on the right turns about the actor's own upright axis, on top of its present
  // rotation: 90 on an actor facing 30 gives 120.
  run.Entity()->Rotation(run.Entity()->Rotation() * host::FromEuler({0, degree, 0}));
}

void EntityActTurnToTarget::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("continuous", continuous);
}

void EntityActTurnToTarget::OnTrigger(Run& run) {
  IEntity* target = run.FirstTarget();
  // Without a target, a target position within 0.00001 of the origin is taken as not given, and
  // the actor keeps its direction.
  if (!target && glm::dot(run.TargetPosition, run.TargetPosition) < 1e-10f) return;
  Vec3 way = host::Flat((target ? target->Position() : run.TargetPosition) - run.Entity()->Position());
  // Normalizing a way of no length would divide by zero, so an actor standing on its target isn't
  // turned.
  if (glm::length(way) <= 0.01f) return;
  // A smooth rotation still under way would go on turning the actor away from the direction set
  // here.
  VlkEntitySmoothRotateExtensions::InterruptSmoothRotation(run.Entity());
  run.Entity()->Orientation(glm::normalize(way));
}

void EntityActTurnToTarget::UpdateAct(Run& run) {
  // Reckoned afresh at each update, so the actor follows a target that moves.
  if (continuous) OnTrigger(run);
}

}  // namespace Velkin::Entities::Act
