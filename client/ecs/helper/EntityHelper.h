#pragma once
// Spawns and drives entities of the default world.
//
// Forms with `writer` and `jobIndex` record into a command buffer, and may be called from jobs; the entities that they
// give are deferred. So may those that take the entities to look into. All others are for the main thread: they take an
// entity that is destroyed for gone, change nothing then, and answer false, or 0.
#include <unordered_set>

#include "ecs/animation/CAnimationState.h"
#include "ecs/assets/AssetRequest.h"
#include "ecs/motion/Attachments.h"
#include "ecs/motion/Moves.h"
#include "ecs/rendering/RenderComponents.h"
#include "ecs/world/Links.h"
#include "ecs/world/WorldSystem.h"
#include "host/base/Action.h"

namespace ECS {

class EntityHelper {
 public:
  struct PlayEffectParams {
    Entity TargetEntity;                      // must have a ChildEntity buffer; none places it in the world
    const EntityManager* Entities = nullptr;  // where a job looks the target's matrix and bones up; none: the default world
    BlobResDesc ResName;
    int32_t Layer = 0;
    Vec3 LocalPosition{0};
    Quat LocalRotation = kNoRotation;
    float LocalScale = 1;
    float ParticleSystemScale = 0;  // main thread only; 0 for none
    float Duration = 0;             // 0: no end of its own
    bool UseEffectDuration = false;
    FixedString32 BoneName;
    bool Follow = false;  // else it is placed once
    bool ApplyRotation = false, ApplyScale = false;
    bool defaultDisable = false;  // recorded form only
    bool LinkEffect = false;      // a beam to LinkEndPosition
    Vec3 LinkEndPosition{0};
  };

  struct CreateResParams {
    ECS::Entity Entity;  // the parent, which must have a ChildEntity buffer; none places it in the world
    Vec3 LocalPosition{0};
    Quat LocalRotation = kNoRotation;
    CCreateMesh::EMeshType MeshType{};
    Vec4 MeshParams{0};
    FixedString32 ResName;  // of the material, mesh asset or renderer asset
    host::Color Color;
    int32_t Layer = 0;
    float Duration = 0;  // 0: no end of its own
    FixedString32 BoneName;
    bool Follow = false;  // else it is placed once
    bool ApplyRotation = false;
    bool FollowOnGround = false;  // with Follow
    // The recorded CreateMesh alone fades, and only with a duration.
    bool FadeColor = false;
    float FadeInTime = 0, FadeOutTime = 0;
  };

  static Entity PlayEffect(const PlayEffectParams& param);
  static Entity PlayEffect(const Archetype* effectArchetype, const Archetype* effectEntityArchetype, CommandBuffer& writer,
                           int jobIndex, const PlayEffectParams& param, bool visible);
  static Entity PlayEffect(const Archetype* effectArchetype, const Archetype* effectEntityArchetype, CommandBuffer& writer,
                           int jobIndex, const BlobResDesc& resName, bool useEffectDuration, int32_t layer, const Vec3& position,
                           const Quat& rotation, float scale, bool ignoreRotation);
  // True where it is destroyed at once; false where its particles may finish first. From a job, the effect must be that job's own.
  static bool StopEffect(Entity entity);
  static bool StopEffect(CommandBuffer& writer, int jobIndex, Entity entity, EntityManager& entities);

  static Entity CreateMesh(const CreateResParams& param);
  static Entity CreateMesh(const Archetype* archetype, CommandBuffer& writer, int jobIndex, const CreateResParams& param);
  static Entity AddAttachmentMesh(const Archetype* archetype, CommandBuffer& writer, int jobIndex, const CreateResParams& param);
  static Entity AddAttachmentSkinMesh(const Archetype* archetype, CommandBuffer& writer, int jobIndex, const CreateResParams& param,
                                      bool defaultVisible, bool needSynLocalWorld);
  static Entity PlaySound(CommandBuffer& writer, int jobIndex, Entity follow, const Vec3& position, const Archetype* archetype,
                          int32_t resId, bool loop);

  // One that is there already answers true, and doesn't call back.
  static bool MoveEntity(Entity entity, const Vec3& destination, float speed, Action<Entity> onComplete = {});
  static bool MoveEntity(Entity entity, std::span<const Vec3> points, float speed, Action<Entity> onComplete, bool pullToGround,
                         bool isPatrol);

  // The parent must have a ChildEntity buffer.
  static void AddChildEntity(Entity parent, Entity child);
  static void AddChildEntity(CommandBuffer& writer, int jobIndex, Entity parent, Entity child);
  static void RemoveChildEntity(Entity parent, Entity child, bool changingParent);
  static bool RemoveChildEntity(Buffer<ChildEntity> children, Entity child);
  // Adds the buffer where it is missing.
  template <class T>
  static void AppendBufferElement(Entity entity, T element) {
    if (IsLive(entity)) WorldSystem::Inst()->Entities().AddBuffer<T>(entity).Add(std::move(element));
  }

  static bool IsLive(Entity entity) { return WorldSystem::Inst()->Entities().IsAlive(entity); }
  static bool GetEntityPosition(Entity entity, Vec3& position, Quat& rotation);
  static bool SetEntityPosition(Entity entity, const Vec3& position);
  static bool SetEntityRotation(Entity entity, const Quat& rotation);
  static bool SetEntityScale(Entity entity, float scale);
  // 1 where it has none, and for all at the map's nearest level.
  static float GetEntityScale(Entity entity);
  static bool SetEntityVisible(Entity entity, bool visible);
  static bool SetEntityColor(Entity entity, const host::Color& color);

  static bool PlayEntityAnimation(Entity entity, const FixedString32& clipName, bool forceReplay, ELoopType loopType,
                                  const FixedString32& nextClipName);
  static bool HasAnimation(Entity entity);
  static float GetAnimationLength(Entity entity, const FixedString32& clipName);
  static void ResetAnimationSpeed(Entity entity);

  // Units that died while a battle report plays, to be destroyed when it starts anew.
  static std::unordered_set<Entity> InReplaceDeadEntity;
  static void AddReplaceDeadEntity(Entity entity);
  static void RemoveReplaceDeadEntity(Entity entity);
  static void ClearReplaceDeadEntity();

  // Where a bone is not found, these give the entity's own place. An index below 0 is looked up and kept.
  static int GetBoneIndex(std::span<const BoneTransformElement> bones, const FixedString32& boneName);
  static Vec3 GetSelfBonePosition(std::span<const BoneTransformElement> bones, const FixedString32& boneName, const Vec3& position);
  // The target must have a matrix.
  static Vec3 GetTargetBonePosition(Entity target, const EntityManager& entities, const FixedString32& boneName,
                                    int32_t& boneIndex);
  static Vec3 GetTargetBonePosition(Entity target, const EntityManager& entities, const FixedString32& boneName);
  static bool GetBoneTransform(Entity entity, const FixedString32& boneName, Vec3& position, Quat& rotation);
  static bool GetAttachTargetTransform(CAttachment& attachment, const EntityManager& entities, Vec3& position, Quat& rotation,
                                       float& scale);
  static bool GetAttachTargetTransform(CAttachment& attachment, Vec3& position, Quat& rotation, float& scale);
  static bool GetConnectPosition(ConnectPoint& point, Vec3& position, const EntityManager& entities);

  // Neither it nor any entity above it is hidden.
  static bool IsEntityVisible(Entity entity, const EntityManager& entities);
  static bool InFrustum(std::span<const Vec4> planes, const CBounds& bounds, const LocalToWorld& localToWorld, Vec3& center) {
    center = localToWorld.TransformPoint(bounds.Center);
    return Math::InFrustum(planes, center, bounds.Radius * Math::LengthSafe(localToWorld.Forward()));
  }
  // The map is flat.
  static float GetSceneHeight(float x, float z) { return 105; }
  static Vec3 PullOnGround(const Vec3& point) { return {point.x, GetSceneHeight(point.x, point.z), point.z}; }
  static void ExecuteAction(CommandBuffer& writer, int jobIndex, Entity entity, EAction action);
};

}  // namespace ECS
