/*
 * Holds what effect steps have in common: choosing the asset, timing, placing, and passing the
 * run's pause, layer and speed on to the effects. PlayOnce is the centre: it clears the last
 * effects, lets the derived step's Spawn make new ones and then sets their speed. Spawn puts them
 * in through Attach or PrepareAndLoadEffectEntity, which enter them in the run's
 * ActorEffectStates. What comes later, from a repeat to the clearing at the end, works from that
 * list.
 */
#include "scene/acts/steps/EffectStep.h"

#include "host/objects/Fields.h"
#include "scene/acts/steps/EntityActActorEffect.h"
#include "scene/base/Services.h"
#include "scene/entities/DefaultEntityArchetypes.h"
#include "scene/entities/VlkEntityAttachment.h"
#include "scene/entities/VlkEntityGameObject.h"
#include "scene/entities/VlkEntityParticleEffect.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

using namespace Velkin::Scenes::Base;
using Velkin::Resources::LoadPriority;

namespace Velkin::Entities::Act {

void EffectStep::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("effectName", effectName);
  f("worldOffset", worldOffset);
  f("maxTime", maxTime);
  f("isRepeat", isRepeat);
  f("repeatInterval", repeatInterval);
}

// The weak-device name is worked out once and kept: "Fire.prefab" becomes "l_Fire.prefab", or
// stays as it is if there is no such asset. An empty lowSpecEffectName means not worked out yet,
// so whoever changes effectName must clear it. Without an instance the plain name is given.
const std::string& EffectStep::GetEffectName(const Run* instance) {
  if (!instance || !instance->GetParameterBoolean(LowSpecKey())) return effectName;
  if (lowSpecEffectName.empty()) {
    // The brackets matter: "_" must join the std::string first, as two plain character pointers
    // can't be added.
    lowSpecEffectName = LowSpecEffectPrefix + ("_" + effectName);
    if (!TheResources()->HasAsset(lowSpecEffectName)) lowSpecEffectName = effectName;
  }
  return lowSpecEffectName;
}

void EffectStep::Preload(Run& run) {
  if (auto& name = GetEffectName(&run); !name.empty()) TheResources()->PreloadAsset<host::GameObject>(name, LoadPriority::PostLoad);
}

bool EffectStep::IsDue(Run& run, float& time) const {
  // A limit of 0 tells Age not to end the step, so maxTime has no effect on one that repeats.
  Age(run, time, isRepeat ? 0 : maxTime);
  // The time isn't set back here; PlayOnce does that. A repeat without an interval is never due
  // and keeps its first effect.
  return isRepeat && repeatInterval > 0 && time > repeatInterval;
}

const EntityActParameterKey BoundEffectStep::UseLowSpecEffect{1, EntityActParameterType::Boolean, TypeOf<EntityActActorEffect>()};

void BoundEffectStep::Fields(host::FieldList& f) {
  EffectStep::Fields(f);
  f("bindPoint", bindPoint);
  f("localOffset", localOffset);
  f("targetOffset", targetOffset);
  f("localRotation", localRotation);
  f("isScaleWithDistance", isScaleWithDistance);
  f("isTurnToTarget", isTurnToTarget);
  f("minDistance", minDistance);
  f("scaleWithDistance", scaleWithDistance);
  f("scaleOffset", scaleOffset);
  f("scaleRotationAxis", scaleRotationAxis);
  f("scaleRevertAxis", scaleRevertAxis);
  f("distanceTowardsCamera", distanceTowardsCamera);
  f("resetTrailRenderer", resetTrailRenderer);
}

// The scale starts from the run's, the rotation from localRotation. Stretching comes before
// turning, because the tilt belongs to the effect itself and the turn towards the target goes
// around it.
std::pair<Quat, Vec3> BoundEffectStep::CalculateRotationAndScale(const Run& instance, const Vec3& position,
                                                                 const Quat& base) const {
  Quat rotation = host::FromEuler(localRotation);
  Vec3 scale = instance.Scale;
  Vec3 way = (instance.FirstTarget() ? instance.FirstTarget()->Position() : instance.TargetPosition) - position;
  if (isScaleWithDistance) {
    way += targetOffset;
    // A target nearer than minDistance is treated as that far: at distance 1 with a minDistance of
    // 2 the effect is stretched to 2.
    float distance = std::max(glm::length(way), minDistance), sine = 0;
    for (int axis = 0; axis < 3; ++axis) {
      // An axis with factor 0 isn't stretched, and gives no tilt either.
      if (scaleWithDistance[axis] == 0) continue;
      scale[axis] *= scaleWithDistance[axis] * distance;
      // The offset counts because it's added to the scale below. With a way of (0, 4, 3) the
      // distance is 5, and an offset of -3 makes the sine 4 / 2 = 2. With several stretched axes
      // the last one decides.
      sine = way.y / (distance + scaleOffset[axis]);
    }
    // The cast to unsigned also turns away negative values, which would index outside the vector.
    if (std::fabs(sine) > 0.0001f && uint32_t(scaleRotationAxis) < 3) {
      Vec3 tilt(0);
      // An offset can push the ratio beyond 1, where asin gives no number; it's clamped to a
      // quarter turn.
      tilt[int(scaleRotationAxis)] = glm::degrees(std::asin(std::clamp(sine, -1.0f, 1.0f))) * (scaleRevertAxis ? -1.0f : 1.0f);
      rotation *= host::FromEuler(tilt);
    }
    scale += scaleOffset;
  }
  // A target straight above or below leaves no flat direction to look in, so the rotation stays.
  if (isTurnToTarget && glm::length(host::Flat(way)) > 0.001f) {
    Quat towardsTarget = host::LookRotation(host::Flat(way));
    // The carrier's rotation is applied on top later, so it's taken out here. Base times its
    // inverse cancels, and a hung effect points the same way as a free one.
    rotation = glm::inverse(base) * towardsTarget * rotation;
  }
  return {rotation, scale};
}

void BoundEffectStep::PlayOnce(Run& instance) {
  const std::string& name = GetEffectName(&instance);
  if (name.empty()) return;
  auto& state = TakeState<ActorEffectStates>(instance);
  // The old effects go and the time restarts even if the actor isn't loaded; a repeating step then
  // tries again after its interval.
  ClearEffects(instance, state);
  state.Time = 0;
  if (!instance.Entity()->IsLoaded()) return;
  // If Spawn throws halfway, the effects made so far are already in the state and are cleared like
  // others.
  Guarded([&] { Spawn(instance, state, name); });
  // New effects don't know the run's speed yet, so it's applied after each spawn, repeats
  // included.
  ChangePlaySpeed(instance);
}

void BoundEffectStep::Attach(Run& run, ActorEffectStates& state, const std::string& name, IEntity& carrier) const {
  if (!carrier.IsLoaded()) return;  // a target may have fallen, and a weapon be on its way
  EntityPtr effect = VlkEntityAttachmentExtensions::AddAttach(&carrier, name, bindPoint, DefaultEntityArchetypes::EffectEntity());
  if (!effect) return LogError(carrier.Name() + " takes no attachments: " + name);
  effect->LocalPosition(localOffset);
  // Until it has loaded it doesn't know its own place.
  Scenes::BindingPointPtr point = BindingPointOf(carrier, bindPoint);
  Vec3 place = point->Position() + point->Rotation() * localOffset;
  auto [rotation, scale] = CalculateRotationAndScale(run, place, point->Rotation());
  effect->LocalRotation(rotation);
  effect->Scale(scale);
  PrepareAndLoadEffectEntity(effect, state, resetTrailRenderer, run.Layer);
}

void BoundEffectStep::PrepareAndLoadEffectEntity(const EntityPtr& effect, ActorEffectStates& state, bool resetTrailRenderer,
                                                 int layer) {
  // Entered before loading, so that an effect whose loading fails is still found and removed by
  // ClearEffects.
  state.Effects.push_back(effect);
  effect->LoadPriority(LoadPriority::PostLoad);
  // Set before Load, which may call it. It holds a plain pointer because the effect itself keeps
  // the callback.
  if (resetTrailRenderer) effect->OnLoadResource() = [loaded = effect.get()] { ClearTrails(VlkEntityGameObject::Of(loaded)); };
  effect->Load(false);
  // A layer of -1 means the run sets none.
  if (layer != -1) effect->Layer(layer);
}

void BoundEffectStep::ClearEffects(Run& instance, ActorEffectStates& state) const {
  // The list is emptied before the first removal, so no effect is removed twice. Each has its own
  // guard: one that throws doesn't keep the rest in the scene.
  for (const EntityPtr& effect : std::exchange(state.Effects, {})) {
    Guarded([&] {
      // A hung effect is removed through its carrier, a free one through the scene.
      if (IEntity* carrier = VlkEntityAttachmentExtensions::GetParent(effect.get()))
        VlkEntityAttachmentExtensions::RemoveAttach(carrier, effect.get());
      else Scenes::VlkSceneEntityExtensions::RemoveEntity(TheScenes(), effect.get());
      if (instance.Layer != -1) effect->ResetLayer();
    });
  }
}

void BoundEffectStep::UpdateAct(Run& run) {
  // FindState makes no state, so nothing is played before the trigger has run.
  if (auto* state = FindState<ActorEffectStates>(run); state && IsDue(run, state->Time)) PlayOnce(run);
}

void BoundEffectStep::DestroyAct(Run& run) {
  auto* state = FindState<ActorEffectStates>(run);
  if (!state) return;
  ClearEffects(run, *state);
  // Lets go of the place too, so nothing follows it after the end.
  state->BindingPoint = nullptr;
}

template <class Each>
void BoundEffectStep::ForEachEffect(Run& run, Each each) const {
  if (auto* state = FindState<ActorEffectStates>(run))
    for (const EntityPtr& effect : state->Effects) each(effect.get());
}

void BoundEffectStep::Pause(Run& run) { ForEachEffect(run, std::mem_fn(&IEntity::Pause)); }
void BoundEffectStep::Resume(Run& run) { ForEachEffect(run, std::mem_fn(&IEntity::Resume)); }
void BoundEffectStep::ResetLayer(Run& run) { ForEachEffect(run, std::mem_fn(&IEntity::ResetLayer)); }

void BoundEffectStep::SetLayer(Run& run, int layer) {
  ForEachEffect(run, [&](IEntity* effect) { effect->Layer(layer); });
}

void BoundEffectStep::ChangePlaySpeed(Run& run) {
  // Speeds within 0.01 of 1 are taken as exactly 1: 1.005 becomes 1, 1.02 stays.
  float speed = std::fabs(run.PlaySpeed() - 1) > 0.01f ? run.PlaySpeed() : 1;
  ForEachEffect(run, [&](IEntity* effect) { VlkEntityParticleEffectExtensions::SetParticleSpeed(effect, speed); });
}

}  // namespace Velkin::Entities::Act
