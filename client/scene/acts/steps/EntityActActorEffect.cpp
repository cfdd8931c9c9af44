/*
 * Decides who or what carries an effect: the actor, its targets, the target position or a piece of
 * equipment. Spawn is called by the base's PlayOnce and either hangs the effect on a carrier with
 * Attach or sets it free in the scene with Put. Put leaves the bind point in the state, from which
 * LateUpdateAct moves free effects along when they keep their position.
 */
#include "scene/acts/steps/EntityActActorEffect.h"

#include "host/objects/Fields.h"
#include "scene/base/Services.h"
#include "scene/cameras/IVlkCamera.h"
#include "scene/entities/DefaultEntityArchetypes.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

using namespace Velkin::Scenes::Base;

namespace Velkin::Entities::Act {

REGISTER(EntityActActorEffect);
REGISTER(EntityActEquipEffect);

void EntityActActorEffect::Fields(host::FieldList& f) {
  BoundEffectStep::Fields(f);
  f("attachToActor", attachToActor);
  f("isTargetActor", isTargetActor);
  f("singleTarget", singleTarget);
  f("keepPosition", keepPosition);
}

void EntityActActorEffect::Spawn(Run& run, ActorEffectStates& state, const std::string& name) {
  auto pointOf = [&](IEntity& entity) { return BindingPointOf(entity, bindPoint); };
  if (!isTargetActor) {
    if (attachToActor) Attach(run, state, name, *run.Entity());
    else Put(run, state, name, pointOf(*run.Entity()));
  } else if (attachToActor) {
    // Guarded one by one, so that a target that fails doesn't cost the others their effect.
    run.ForEachTarget([&](IEntity& target) { Guarded([&] { Attach(run, state, name, target); }); });
  } else if (run.TargetList.empty()) {
    // With nobody to aim at, the place aimed at serves as the bind point.
    Put(run, state, name, std::make_shared<TargetPositionBindingPoint>(run));
  } else {
    bool enough = false;
    // The loop can't be left early, so `enough` makes the remaining rounds do nothing. With
    // singleTarget the first target that has the bind point gets the effect; one without it
    // doesn't use up the turn.
    run.ForEachTarget([&](IEntity& target) { enough = enough || (Put(run, state, name, pointOf(target)) && singleTarget); });
  }
}

Vec3 EntityActActorEffect::TowardsCamera(const Scenes::IBindingPoint& point) const {
  auto* camera = distanceTowardsCamera > 0 ? TheScenes()->Camera() : nullptr;
  // Moves the effect from its point towards the camera by the given distance; without a distance
  // or a camera it stays put.
  return camera && camera->Camera() ? host::Normalized(camera->Position() - point.Position()) * distanceTowardsCamera : Vec3(0);
}

bool EntityActActorEffect::Put(Run& run, ActorEffectStates& state, const std::string& name, Scenes::BindingPointPtr point) const {
  if (!point) return false;
  Vec3 position = PlaceAt(*point) + TowardsCamera(*point);
  auto [rotation, scale] = CalculateRotationAndScale(run, position);
  // Moved only now, as the lines above still read it. It's null after this.
  state.BindingPoint = std::move(point);
  EntityPtr effect = Scenes::VlkSceneEntityExtensions::AddEntity(TheScenes(), name, DefaultEntityArchetypes::EffectEntity());
  effect->Position(position);
  effect->Rotation(rotation);
  effect->Scale(scale);
  // Loading comes last, so the effect already has its place, rotation and scale when it appears.
  PrepareAndLoadEffectEntity(effect, state, resetTrailRenderer, run.Layer);
  return true;
}

void EntityActActorEffect::LateUpdateAct(Run& run) {
  // An attached effect moves with its carrier and needs no help here.
  auto* state = keepPosition && !attachToActor ? FindState<ActorEffectStates>(run) : nullptr;
  if (!state || !state->BindingPoint) return;
  Vec3 place = PlaceAt(*state->BindingPoint), position = place + TowardsCamera(*state->BindingPoint);
  auto [rotation, scale] = CalculateRotationAndScale(run, place);
  for (const EntityPtr& effect : state->Effects) {
    effect->Position(position);
    // An effect that isn't stretched keeps the rotation and scale that Put gave it.
    if (isScaleWithDistance) {
      effect->Rotation(rotation);
      effect->Scale(scale);
    }
  }
}

void EntityActEquipEffect::Fields(host::FieldList& f) {
  BoundEffectStep::Fields(f);
  f("solt", solt);
  f("rotOffset", rotOffset);
}

void EntityActEquipEffect::Spawn(Run& run, ActorEffectStates& state, const std::string& name) {
  auto* equipment = run.Entity()->GetComponent<EquipAttachComponent>();
  auto* equip = equipment ? equipment->GetEquip(solt) : nullptr;
  // The equipment is the carrier, so bindPoint is looked up on the weapon and not on the actor. An
  // empty slot shows nothing and logs nothing.
  if (equip && equip->Attach) Attach(run, state, name, *equip->Attach);
}

}  // namespace Velkin::Entities::Act
