/*
 * Puts effects into the scene at the actor or the target position and keeps them, oldest first, in
 * a list in the run's state. OnTrigger adds an entry and starts the load; when that is done, a
 * callback gives the effect the run's speed. UpdateAct ages the entries, removes the outdated ones
 * from the front and triggers again when the step is due. Pause, Resume, the layer calls and
 * ChangePlaySpeed go over the same list, and DestroyAct empties it.
 */
#include "scene/acts/steps/EntityActSceneEffect.h"

#include <list>

#include "host/animation/Animation.h"
#include "host/animation/Animator.h"
#include "host/base/Random.h"
#include "host/objects/Fields.h"
#include "scene/base/Services.h"
#include "scene/entities/DefaultEntityArchetypes.h"
#include "scene/entities/VlkEntityGameObject.h"
#include "scene/entities/VlkEntityParticleEffect.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

using namespace Velkin::Scenes::Base;
using Velkin::Scenes::VlkSceneEntityExtensions;

namespace Velkin::Entities::Act {

REGISTER(EntityActSceneEffect);

const EntityActParameterKey EntityActSceneEffect::UseLowSpecEffect{1, EntityActParameterType::Boolean,
                                                                   TypeOf<EntityActSceneEffect>()};

struct EntityActSceneEffect::Shown : host::Tracked {
  EntityPtr Effect;
  float age = 0, CurrentSpeed = 1;
  ParticleSpeeds particles;

  void Speed(float speed) {
    host::GameObject* object = VlkEntityGameObject::Of(Effect.get());
    // CurrentSpeed stays as it was while there is no object. A speed of 2 asked for too early
    // leaves it at 1, so the load callback still sees a difference and applies the 2.
    if (!object || speed == CurrentSpeed) return;
    CurrentSpeed = speed;
    // Collected once, at the first change of speed; effects that stay at 1 never need it.
    if (particles.Empty()) particles.Collect(object);
    particles.Scale(speed);
    for (auto* animator : object->GetComponentsInChildren<host::Animator>()) animator->Speed(speed);
    for (auto* animation : object->GetComponentsInChildren<host::Animation>())
      for (auto& state : animation->States()) state.speed = speed;
  }

  void Remove(const Run& run) {
    if (run.Layer != -1) Effect->ResetLayer();
    // Speeds are put back while the entity still has its object, before it is removed.
    Speed(1);
    particles.Restore();
    VlkSceneEntityExtensions::RemoveEntity(TheScenes(), Effect.get());
  }
};

struct EntityActSceneEffect::SceneEffectStates : ActStepState {
  float Time = 0;
  // The load callbacks hold references to single entries, so these must not move when others are
  // added or removed, as they could in a vector.
  std::list<Shown> shown;  // the oldest first: those of a repeating step overlap

  void RemoveOldest(const Run& run) {
    shown.front().Remove(run);
    shown.pop_front();
  }
};

void EntityActSceneEffect::Fields(host::FieldList& f) {
  EffectStep::Fields(f);
  f("isTargetPosition", isTargetPosition);
  f("isRotationFollow", isRotationFollow);
  f("isRandomRotation", isRandomRotation);
}

void EntityActSceneEffect::OnTrigger(Run& run) {
  const std::string& name = GetEffectName(&run);
  if (name.empty()) return;
  auto& state = TakeState<SceneEffectStates>(run);
  // Zeroed before the actor is checked, so the interval starts anew even if an unloaded actor
  // means that nothing is shown.
  state.Time = 0;
  IEntity& actor = *run.Entity();
  if (!actor.IsLoaded()) return;
  Guarded([&] {
    // Added before the list entry is made, so an exception here leaves no entry without an effect.
    EntityPtr effect = VlkSceneEntityExtensions::AddEntity(TheScenes(), name, DefaultEntityArchetypes::StandardEntity());
    Shown& shown = state.shown.emplace_back();
    shown.Effect = effect;
    effect->Position((isTargetPosition ? run.TargetPosition : actor.Position()) + worldOffset);
    // Following wins over a random turn. The rotation is read once, and later turns of the actor
    // do not reach the effect.
    if (isRotationFollow) effect->Rotation(actor.Rotation());
    else if (isRandomRotation) effect->Rotation(host::FromEuler({0, host::Random::Range(-180, 180), 0}));
    effect->LoadPriority(Resources::LoadPriority::PostLoad);
    if (run.Layer != -1) effect->Layer(run.Layer);
    // Registered before Load, so that a load finishing within that call is not missed. A run
    // paused in the meantime gets speed 0.
    effect->OnLoadResource() += {&shown, [&shown, &run] { shown.Speed(run.IsPause ? 0 : run.PlaySpeed()); }};
    effect->Load(false);
  });
}

void EntityActSceneEffect::UpdateAct(Run& run) {
  auto* state = FindState<SceneEffectStates>(run);
  if (!state) return;
  bool due = IsDue(run, state->Time);
  for (Shown& shown : state->shown) shown.age += run.DeltaTime();
  // All entries age by the same amount, so checking the front is enough. With maxTime 3 and a
  // trigger each second, several overlap and each goes once its age passes 3. With maxTime 0 the
  // old ones stay until the step is due.
  auto isOver = [&](const Shown& shown) { return maxTime > 0 ? shown.age > maxTime : due; };
  while (!state->shown.empty() && isOver(state->shown.front())) state->RemoveOldest(run);
  // Comes after the removal, which with maxTime 0 would otherwise take the new effect as well.
  if (due) OnTrigger(run);
}

void EntityActSceneEffect::DestroyAct(Run& run) {
  for (auto* state = FindState<SceneEffectStates>(run); state && !state->shown.empty();) state->RemoveOldest(run);
}

template <class Each>
void EntityActSceneEffect::ForEachEffect(Run& run, Each each) const {
  if (auto* state = FindState<SceneEffectStates>(run)) std::ranges::for_each(state->shown, each);
}

void EntityActSceneEffect::Pause(Run& run) {
  ForEachEffect(run, [](Shown& shown) {
    shown.Effect->Pause();
    shown.Speed(0);
  });
}

void EntityActSceneEffect::Resume(Run& run) {
  ForEachEffect(run, [&](Shown& shown) {
    shown.Effect->Resume();
    // Reads the speed anew, which picks up changes that ChangePlaySpeed passed over during the
    // pause.
    shown.Speed(run.PlaySpeed());
  });
}

void EntityActSceneEffect::SetLayer(Run& run, int layer) {
  // Reaches only effects already in the list; later ones take run.Layer in OnTrigger.
  ForEachEffect(run, [&](Shown& shown) { shown.Effect->Layer(layer); });
}

void EntityActSceneEffect::ResetLayer(Run& run) {
  ForEachEffect(run, [](Shown& shown) { shown.Effect->ResetLayer(); });
}

void EntityActSceneEffect::ChangePlaySpeed(Run& run) {
  if (run.IsPause) return;
  ForEachEffect(run, [&](Shown& shown) { shown.Speed(run.PlaySpeed()); });
}

}  // namespace Velkin::Entities::Act
