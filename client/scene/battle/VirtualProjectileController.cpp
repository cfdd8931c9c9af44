/*
 * Shoots projectile entities from an act and flies each of them to its target. ActivateOnce
 * creates a shot, gives its controller a trajectory and starts the load; from then on the
 * controller copies the trajectory's position and orientation to the entity in each update.
 * UpdateAct passes the target's current place to the shots it still lists. On arrival the
 * trajectory calls Impact, which sets Triggered, removes the entity and may leave an effect; the
 * act drops the shot from its list when it next sees that flag.
 */
#include "scene/battle/VirtualProjectileController.h"

#include "audio/manager/EngineAudioManager.h"
#include "host/objects/Fields.h"
#include "host/particles/ParticleSystem.h"
#include "scene/base/Services.h"
#include "scene/entities/DefaultEntityArchetypes.h"
#include "scene/entities/VlkEntityAutoDestroy.h"
#include "scene/entities/VlkEntityGameObject.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

using namespace Velkin::Entities;
using namespace Velkin::Projectile;
using namespace Velkin::Scenes::Base;
using Velkin::Scenes::VlkSceneEntityExtensions;

namespace {

void PlayCue(const std::string& cue, IEntity* at, bool needTimeScale) {
  // An empty cue means no sound, and the audio manager is not even looked up.
  auto* audio = cue.empty() ? nullptr : Velkin::Audio::AudioManagerExtensions::GetAudioManager(Velkin::Vlk::Root());
  if (audio)
    audio->AddAudio({.target = VlkEntityGameObject::Of(at), .Name = cue, .SpatialBlend = 1, .NeedTimeScale = needTimeScale});
}

}  // namespace

namespace Velkin::Projectile {

void VirtualProjectileController::Start() {
  trajectory.OnImpact = {this, &VirtualProjectileController::Impact};
  Enable(true);
}

void VirtualProjectileController::SetTrajectory(const Vec3& startPos, const Vec3& tarPos, Shape projectileEffect,
                                                float durationTime, std::string impactPrefab, std::string impactCue,
                                                float delayTime) {
  impactPrefab_ = std::move(impactPrefab);
  impactCue_ = std::move(impactCue);
  trajectory.SetPerformance(startPos, tarPos, std::move(projectileEffect), durationTime, delayTime);
  Entity()->Position(startPos);
  // Comes after the move to the start, so that no trail is left from the entity's former place.
  // The object may not be loaded yet, in which case this call does nothing and the handler set
  // below does the work.
  ClearTrailRender(Entity());
  Entity()->OnLoadResourceObj() = &ClearTrailRender;
}

void VirtualProjectileController::ClearTrailRender(IEntity* entity) {
  host::GameObject* object = VlkEntityGameObject::Of(entity);
  if (!object) return;
  ClearTrails(object);
  for (auto* particles : object->GetComponentsInChildren<host::ParticleSystem>()) {
    particles->Simulate(0);
    particles->Play();
  }
}

void VirtualProjectileController::Update() {
  // Until SetTrajectory has supplied a shape there is nothing to fly, and the entity stays where
  // it is.
  if (IsPause || !trajectory.IsSet()) return;
  trajectory.Update();
  Entity()->Position(trajectory.Position());
  Entity()->Orientation(trajectory.Orientation());
}

void VirtualProjectileController::Impact() {
  Triggered = true;
  VlkSceneEntityExtensions::RemoveEntity(TheScenes(), Entity());
  // Without a prefab there is no sound either, since the cue is played by the effect's load
  // handler.
  if (impactPrefab_.empty()) return;
  EntityPtr impact =
      VlkSceneEntityExtensions::AddEntity(TheScenes(), impactPrefab_, DefaultEntityArchetypes::StandardEntityAutoDestroy());
  VlkEntityAutoDestroyExtensions::SetAutoDestroy(impact.get(), 5);
  // The trajectory moved its position onto the target before it called this, so the effect appears
  // there, facing the way of the last heading.
  impact->Position(trajectory.Position());
  impact->Orientation(trajectory.Orientation());
  // The cue is copied into the handler, as the effect may finish loading after this controller has
  // gone. It is set before Load so that a load which completes at once still plays it.
  impact->OnLoadResourceObj() = [cue = impactCue_](IEntity* loaded) { PlayCue(cue, loaded, false); };
  impact->Load(false);
}

}  // namespace Velkin::Projectile

namespace Velkin::Entities::Act {

REGISTER(EntityActVirtualProjectile);

const Archetype* EntityActVirtualProjectile::ProjectileArchetype() {
  static const Archetype* archetype =
      DefaultEntityArchetypes::StandardEntity()->Append({&TypeOf<VirtualProjectileController>(), &TypeOf<TrailRendererFix>()});
  return archetype;
}

void EntityActVirtualProjectile::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("startBindingPoint", startBindingPoint);
  f("effectPrefab", effectPrefab);
  f("activateCue", activateCue);
  f("impactCue", impactCue);
  f("interval", interval);
  f("isBySpeed", isBySpeed);
  f("speed", speed);
  f("time", time);
  f("impactEffect", impactEffect);
  f("maxTime", maxTime);
  f("delayTime", delayTime);
  f("faceToTarget", faceToTarget);
  f("startOffset", startOffset);
  f("endOffset", endOffset);
  f("tarBindingPoint", tarBindingPoint);
  f("effectType", effectType);
  f("normalEffect", normalEffect);
  f("parabolaEffect", parabolaEffect);
  f("rangeRandomEffect", rangeRandomEffect);
}

void EntityActVirtualProjectile::OnTrigger(Run& run) {
  auto& state = TakeState<ActState>(run);
  // Reset before the first shot, because ActivateOnce copies it into LastActivateTime.
  state.Time = 0;
  ActivateOnce(run, state);
}

Vec3 EntityActVirtualProjectile::Aim(const Run& run) const {
  IEntity* target = run.FirstTarget();
  if (!target) return run.TargetPosition;
  // An unnamed or missing bind point falls back to the target's own position.
  auto point = tarBindingPoint.empty() ? nullptr : BindingPointOf(*target, tarBindingPoint);
  return point ? point->Position() : target->Position();
}

Shape EntityActVirtualProjectile::NewShape() const {
  // Each shot gets its own copy of the configured shape, so a RangeRandom angle drawn for one shot
  // does not bend the others. Values outside the enum fly straight.
  switch (effectType) {
    case EEffect::Parabola: return std::make_unique<ParabolaEffect>(parabolaEffect);
    case EEffect::RangeRandom: return std::make_unique<RangeRandomEffect>(rangeRandomEffect);
    default: return std::make_unique<NormalEffect>(normalEffect);
  }
}

void EntityActVirtualProjectile::ActivateOnce(Run& instance, ActState& state) {
  // Noted before the checks, so a shot that fails is tried again only after a full interval and
  // not in every frame.
  state.LastActivateTime = state.Time;
  IEntity& actor = *instance.Entity();
  auto from = BindingPointOf(actor, startBindingPoint);
  if (!from)
    return LogError(instance.ActName() + ": " + actor.Name() + " has no bind point " + startBindingPoint + " to shoot from");
  if (isBySpeed && speed <= 0) return LogError(instance.ActName() + ": " + effectPrefab + " has no speed to fly at");
  PlayCue(activateCue, &actor, true);

  // The start offset is turned with the actor, so it keeps its side when the actor faces another
  // way.
  Vec3 target = Aim(instance), start = from->Position() + actor.Rotation() * startOffset;
  EntityPtr shot = VlkSceneEntityExtensions::AddEntity(TheScenes(), effectPrefab, ProjectileArchetype());
  // The flight time is fixed here: 12 units at speed 6 take 2 seconds, even if the target moves
  // later. The trajectory is set before Load so that its load handler is already in place.
  CalvaneVirtualProjectileExtensions::SetVirtualProjectileTrajectory(shot.get(), start, target, NewShape(),
                                                                     isBySpeed ? glm::distance(start, target) / speed : time,
                                                                     impactEffect, impactCue, delayTime);
  shot->Load(false);
  if (faceToTarget) shot->Rotation(host::LookRotation(host::Normalized(host::Flat(target - start))));
  state.Projectiles.push_back(std::move(shot));
}

void EntityActVirtualProjectile::UpdateAct(Run& run) {
  auto* state = FindState<ActState>(run);
  if (!state) return;
  Age(run, state->Time, maxTime);
  // An interval of 0 or less gives the first shot only. The wait counts from the actual time of
  // the last shot: with interval 0.5 and steps of 0.2, shots come at 0, 0.6 and 1.2.
  if (interval > 0 && state->Time - state->LastActivateTime >= interval) ActivateOnce(run, *state);
  IEntity* target = run.FirstTarget();
  Vec3 followed = target ? target->Position() + target->Rotation() * endOffset : run.TargetPosition;
  // Steers and prunes in one pass; a shot fired just above is already in the list and is steered
  // too.
  std::erase_if(state->Projectiles, [&](const EntityPtr& shot) {
    auto* flight = shot->GetComponent<VirtualProjectileController>();
    if (!flight || flight->Triggered) return true;
    flight->SetTargetPos(followed);
    return false;
  });
}

void EntityActVirtualProjectile::DestroyAct(Run& run) {
  // Only the list is emptied; nothing is removed from the scene, and the shots keep the last
  // target position they were given.
  if (auto* state = FindState<ActState>(run)) state->Projectiles.clear();
}

void EntityActVirtualProjectile::Pause(Run& run) {
  // Reaches just the shots still listed, so those that outlive the act are no longer paused with
  // it.
  if (auto* state = FindState<ActState>(run)) std::ranges::for_each(state->Projectiles, &IEntity::Pause);
}

void EntityActVirtualProjectile::Resume(Run& run) {
  if (auto* state = FindState<ActState>(run)) std::ranges::for_each(state->Projectiles, &IEntity::Resume);
}

}  // namespace Velkin::Entities::Act
