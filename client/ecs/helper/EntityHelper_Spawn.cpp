// `out` is the entity manager, or a command writer.
#include "ecs/ambient/Sounds.h"
#include "ecs/helper/EntityHelper.h"
#include "ecs/helper/Placement.h"
#include "ecs/particles/BlobParticleSystem.h"
#include "ecs/particles/ParticleComponents.h"

namespace ECS {
namespace {

using PlayEffectParams = EntityHelper::PlayEffectParams;
using CreateResParams = EntityHelper::CreateResParams;
using EMeshType = CCreateMesh::EMeshType;

// Tells the two kinds of `out` apart. The const matters: a writer that isn't declared const would
// be deduced as another type and be treated as the entity manager.
template <class Out>
constexpr bool kRecorded = std::is_same_v<Out, const CommandWriter>;

// Writes both ends of the link, the parent's list and the child's way back, which must agree. Only
// the direct form can check that both are alive; in a recorded one they may not exist until the
// commands are played back.
template <class Out>
void Link(Out& out, Entity parent, Entity child) {
  if constexpr (!kRecorded<Out>) {
    if (!out.IsAlive(parent) || !out.IsAlive(child)) return;
  }
  out.AppendToBuffer(parent, ChildEntity{child});
  out.AddComponentData(child, CParentEntity{parent});
}

// Sets rather than adds, so the archetype is expected to bring all three components.
template <class Out>
void Place(Out& out, Entity entity, const Placement& place) {
  out.SetComponentData(entity, Translation{place.position});
  out.SetComponentData(entity, Rotation{place.rotation});
  out.SetComponentData(entity, Scale{place.scale});
}

// Places the effect at once as well as attaching it, so that it starts out at its target. If the
// target has no matrix, it isn't placed here and keeps what its archetype gave it.
template <class Out>
void AttachEffect(Out& out, Entity effect, const PlayEffectParams& param) {
  CAttachment attachment{.Target = param.TargetEntity,
                         .BoneName = param.BoneName,
                         .LocalPosition = param.LocalPosition,
                         .LocalRotation = param.LocalRotation,
                         .LocalScale = param.LocalScale,
                         .ApplyRotation = param.ApplyRotation,
                         .ApplyScale = param.ApplyScale,
                         .AttachOnce = !param.Follow,
                         .IsEffect = kRecorded<Out>,
                         .LinkEffect = param.LinkEffect,
                         .LinkEndPosition = param.LinkEndPosition};
  const EntityManager& entities = param.Entities ? *param.Entities : WorldSystem::Inst()->Entities();
  if (Placement target;
      EntityHelper::GetAttachTargetTransform(attachment, entities, target.position, target.rotation, target.scale)) {
    Placement place = target.Attached(attachment);
    if (param.LinkEffect) {
      // A beam takes its rotation and scale from the line between its two ends, which replace
      // those of the attachment. Its position stays at the attached end.
      Placement link = Placement::Between(place.position, target.Point(param.LinkEndPosition));
      place.rotation = link.rotation;
      place.scale = link.scale;
    }
    Place(out, effect, place);
  }
  // Added only after the lookup above, which may have written the bone's index into the
  // attachment, so the stored copy needs no second search by name.
  out.AddComponentData(effect, attachment);
  if (param.LinkEffect) out.template AddComponent<CAttachmentLink>(effect);
  Link(out, param.TargetEntity, effect);
}

template <class Out>
Entity SpawnEffect(Out& out, const Archetype* objectArchetype, const Archetype* entityArchetype, const PlayEffectParams& param,
                   bool visible) {
  Entity effect = out.CreateEntity(param.ResName.ResType == EAssetType::Effect ? objectArchetype : entityArchetype);
  out.SetComponentData(effect, CVisible{visible});
  out.SetComponentData(effect, CEffect::Create(param.UseEffectDuration, kRecorded<Out> && param.defaultDisable));
  // No asset is loaded here: the request waits in the entity's buffer to be served.
  out.AppendToBuffer(effect, AssetRequest::Create(param.ResName, false, param.Layer, false));
  // With no duration, nothing here sets an end except UseEffectDuration, which went into CEffect
  // above.
  if (param.Duration > Math::Epsilon) out.AddComponentData(effect, CDelayDestroy::Create(param.Duration));
  if (param.TargetEntity) AttachEffect(out, effect, param);
  else Place(out, effect, {param.LocalPosition, param.LocalRotation, param.LocalScale});
  return effect;
}

// Whether nothing in this tree has particles to finish.
template <class Out>
bool StopParticles(Out& out, EntityManager& entities, Entity entity) {
  CParticleSystem* particles = entities.FindWritable<CParticleSystem>(entity);
  // Particles that need no time to fade go at once. The walk stops here too, since the children of
  // a destroyed entity follow it by themselves.
  if (particles && particles->Data->StopDelay < Math::Epsilon) {
    out.DestroyEntity(entity);
    return true;
  }
  // An entity without particles has nothing of its own to finish. The `&=` below matters: unlike
  // `&&` it still visits the other children after one has answered false, so each of them is told
  // to stop.
  bool done = !particles;
  // Written straight into the component even in the recorded form, where only destroying and
  // adding wait for playback. That is why a job may stop no effect but its own.
  if (particles) particles->State = CParticleSystem::EState::Stopping;
  // Destroying a child ends the buffer's handle, but leaves the list as it is.
  for (int i = 0; i < entities.FindBuffer<ChildEntity>(entity).Length(); ++i)
    done &= StopParticles(out, entities, entities.FindBuffer<ChildEntity>(entity)[i].Value);
  return done;
}

// Stops the whole tree, then decides about the root. Take a root without particles and two
// children with stop delays 0 and 1.5: the first child is destroyed, the second is set to
// Stopping, and the root gets CDestroyEffect and the answer false. Were both delays 0, the root
// would be destroyed here too.
template <class Out>
bool Stop(Out& out, EntityManager& entities, Entity effect) {
  bool done = StopParticles(out, entities, effect);
  if (done) out.DestroyEntity(effect);
  else out.template AddComponent<CDestroyEffect>(effect);
  return done;
}

template <class Out>
Entity SpawnMesh(Out& out, const Archetype* archetype, const CreateResParams& param, EAssetType type, bool visible) {
  Entity mesh = out.CreateEntity(archetype);
  out.SetComponentData(mesh, CVisible{visible});
  out.SetComponentData(mesh, CColor{param.Color});
  out.AppendToBuffer(mesh, AssetRequest::Create(type, param.ResName.View(), type != EAssetType::Material, param.Layer, false));
  // Without a parent the local values are the world's. The scale isn't set, so the archetype's
  // stays.
  if (!param.Entity) {
    out.SetComponentData(mesh, Translation{param.LocalPosition});
    out.SetComponentData(mesh, Rotation{param.LocalRotation});
    return mesh;
  }
  // Following on the ground uses just the parent and the offset; bone name and rotation settings
  // have no effect then.
  if (param.Follow && param.FollowOnGround) {
    out.AddComponentData(mesh, CFollowOnGround::Create(param.Entity, param.LocalPosition));
  } else {
    // Unlike an effect, the mesh isn't placed here, only given the attachment to be placed by. Its
    // scale is 1 except for a recorded CustomMesh1, which takes the first mesh parameter.
    out.AddComponentData(
        mesh, CAttachment{.Target = param.Entity,
                          .BoneName = param.BoneName,
                          .LocalPosition = param.LocalPosition,
                          .LocalRotation = param.LocalRotation,
                          .LocalScale = kRecorded<Out> && param.MeshType == EMeshType::CustomMesh1 ? param.MeshParams.x : 1,
                          .ApplyRotation = param.ApplyRotation,
                          .AttachOnce = !param.Follow,
                          .SynLocalWorld = type != EAssetType::Material});
  }
  Link(out, param.Entity, mesh);
  return mesh;
}

template <class Out>
Entity SpawnGenerated(Out& out, const Archetype* archetype, const CreateResParams& param) {
  Entity mesh = SpawnMesh(out, archetype, param, EAssetType::Material, true);
  out.SetComponentData(mesh, CCreateMesh{param.MeshType, param.MeshParams});
  // The rectangle's two sides go to x and z, as it lies flat: parameters 4 and 2 give a scale of
  // (4, 1, 2).
  if (param.MeshType == EMeshType::Rect) out.AddComponentData(mesh, NonUniformScale{{param.MeshParams.x, 1, param.MeshParams.y}});
  // Without a duration the mesh stays until someone destroys it, and the fade times are ignored.
  if (!(param.Duration > Math::Epsilon)) return mesh;
  // The fade takes the place of CDelayDestroy, so the mesh gets only one of them. Its last
  // argument is the time between the fades: a duration of 5 with 1 in and 2 out leaves 2.
  if (kRecorded<Out> && (param.FadeInTime > Math::Epsilon || param.FadeOutTime > Math::Epsilon))
    out.AddComponentData(mesh, CFadeInOut::Create(param.FadeColor, param.FadeInTime, param.FadeOutTime,
                                                  param.Duration - param.FadeInTime - param.FadeOutTime));
  else out.AddComponentData(mesh, CDelayDestroy::Create(param.Duration));
  return mesh;
}

}  // namespace

Entity EntityHelper::PlayEffect(const PlayEffectParams& param) {
  WorldSystem& world = *WorldSystem::Inst();
  // Only with a matrix does it stay a child, and so hide with whom it follows.
  const bool stays = param.LinkEffect || (param.Follow && param.TargetEntity);
  const Archetype* objectArchetype = stays ? world.EffectArchetypeSynVisable() : world.EffectArchetype();
  Entity effect = SpawnEffect(world.Entities(), objectArchetype, world.EffectEntityArchetype(), param, true);
  // A scale of 1 would change nothing, so it adds no component, just like 0.
  if (param.ParticleSystemScale > Math::Epsilon && !Math::Equals(param.ParticleSystemScale, 1))
    world.AddComponentData(effect, CParticleSystemScale::Create(param.ParticleSystemScale));
  return effect;
}

Entity EntityHelper::PlayEffect(const Archetype* effectArchetype, const Archetype* effectEntityArchetype, CommandBuffer& writer,
                                int jobIndex, const PlayEffectParams& param, bool visible) {
  const CommandWriter out = writer.Writer(jobIndex);
  return SpawnEffect(out, effectArchetype, effectEntityArchetype, param, visible);
}

// Places the effect in the world without a target, so it is never attached or linked. It gets no
// duration either: without useEffectDuration it runs until it is stopped.
Entity EntityHelper::PlayEffect(const Archetype* effectArchetype, const Archetype* effectEntityArchetype, CommandBuffer& writer,
                                int jobIndex, const BlobResDesc& resName, bool useEffectDuration, int32_t layer,
                                const Vec3& position, const Quat& rotation, float scale, bool ignoreRotation) {
  PlayEffectParams param{.ResName = resName,
                         .Layer = layer,
                         .LocalPosition = position,
                         .LocalRotation = ignoreRotation ? kNoRotation : rotation,
                         .LocalScale = scale,
                         .UseEffectDuration = useEffectDuration};
  return PlayEffect(effectArchetype, effectEntityArchetype, writer, jobIndex, param, true);
}

bool EntityHelper::StopEffect(Entity entity) {
  EntityManager& entities = WorldSystem::Inst()->Entities();
  // The check must come first: in a destroyed entity the walk would find no particles, and would
  // answer true as if it had stopped something.
  return IsLive(entity) && Stop(entities, entities, entity);
}

// Doesn't check that the effect is alive, unlike the form above, so the caller must know that it
// is.
bool EntityHelper::StopEffect(CommandBuffer& writer, int jobIndex, Entity entity, EntityManager& entities) {
  const CommandWriter out = writer.Writer(jobIndex);
  return Stop(out, entities, entity);
}

Entity EntityHelper::CreateMesh(const CreateResParams& param) {
  return SpawnGenerated(WorldSystem::Inst()->Entities(), WorldSystem::Inst()->MeshArchetype(), param);
}

Entity EntityHelper::CreateMesh(const Archetype* archetype, CommandBuffer& writer, int jobIndex, const CreateResParams& param) {
  const CommandWriter out = writer.Writer(jobIndex);
  return SpawnGenerated(out, archetype, param);
}

// Neither this nor the skin mesh form reads Duration or the fade settings, so what they create has
// no end of its own.
Entity EntityHelper::AddAttachmentMesh(const Archetype* archetype, CommandBuffer& writer, int jobIndex,
                                       const CreateResParams& param) {
  const CommandWriter out = writer.Writer(jobIndex);
  return SpawnMesh(out, archetype, param, EAssetType::Mesh, true);
}

Entity EntityHelper::AddAttachmentSkinMesh(const Archetype* archetype, CommandBuffer& writer, int jobIndex,
                                           const CreateResParams& param, bool defaultVisible, bool needSynLocalWorld) {
  const CommandWriter out = writer.Writer(jobIndex);
  Entity mesh = SpawnMesh(out, archetype, param, EAssetType::Renderer, defaultVisible);
  if (needSynLocalWorld) out.AddComponent<CAttachmentSynLocalWorld>(mesh);
  return mesh;
}

Entity EntityHelper::PlaySound(CommandBuffer& writer, int jobIndex, Entity follow, const Vec3& position, const Archetype* archetype,
                               int32_t resId, bool loop) {
  const CommandWriter out = writer.Writer(jobIndex);
  Entity sound = out.CreateEntity(archetype);
  out.SetComponentData(sound, CPlaySound::Create(resId, loop));
  // The sound follows without being linked as a child, so the followed entity needs no ChildEntity
  // buffer, and RemoveChildEntity has nothing to undo.
  out.SetComponentData(sound, CFollow{follow});
  out.SetComponentData(sound, Translation{position});
  return sound;
}

// Doesn't take the child out of an earlier parent's list. To change parents, call
// RemoveChildEntity on the old one with changingParent first.
void EntityHelper::AddChildEntity(Entity parent, Entity child) { Link(WorldSystem::Inst()->Entities(), parent, child); }

// Records both halves of the link unchecked, so both entities must still exist at playback.
void EntityHelper::AddChildEntity(CommandBuffer& writer, int jobIndex, Entity parent, Entity child) {
  const CommandWriter out = writer.Writer(jobIndex);
  Link(out, parent, child);
}

}  // namespace ECS
