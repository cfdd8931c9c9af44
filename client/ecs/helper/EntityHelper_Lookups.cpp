/*
 * Finds where an entity or one of its bones stands, and whether it is shown. Most pose lookups go
 * through Locate, which prefers the named bone, then the entity's matrix, then its separate
 * position, rotation and scale. GetTargetBonePosition uses FindBone directly. Bone indexes are
 * passed by reference, so a caller that keeps one pays for the search by name once.
 */
#include "ecs/helper/EntityHelper.h"

namespace ECS {
namespace {

// Looks the name up only while the index is below 0, and writes the result back. A kept index
// isn't compared with the name again, so it must be reset when the bone name or the skeleton
// changes.
const BoneTransform* FindBone(const EntityManager& entities, Entity entity, const FixedString32& name, int32_t& index) {
  if (name.IsEmpty()) return nullptr;
  Buffer<const BoneTransformElement> bones = entities.FindBuffer<BoneTransformElement>(entity);
  if (index < 0) index = EntityHelper::GetBoneIndex(bones, name);
  // One comparison covers both bad cases: -1 turns into the largest size_t, which is past the end
  // of any list, just like an index that is too high.
  return size_t(index) < bones.size() ? &bones[index].Value : nullptr;
}

bool Locate(const EntityManager& entities, Entity entity, const FixedString32& boneName, int32_t& boneIndex, Vec3& position,
            Quat& rotation, float& scale) {
  const LocalToWorld* matrix = entities.Find<LocalToWorld>(entity);
  if (!matrix) {
    // The results are filled even on failure, so callers who ignore the answer get the origin, no
    // rotation and scale 1.
    position = Vec3(0);
    rotation = kNoRotation;
    scale = 1;
  } else if (const BoneTransform* bone = FindBone(entities, entity, boneName, boneIndex)) {
    // Taken as it stands, without the entity's matrix, so bone poses must already be in world
    // space. Only x is read, as scale is a single number here.
    position = bone->Position;
    rotation = bone->Rotation;
    scale = bone->Scale.x;
  } else if (matrix->Value[3].w == 0) {  // made in this frame: the matrix is still to come
    // A finished transform has 1 in that corner, so 0 means that nothing has been written there
    // yet. Without this the entity would seem to stand at the origin.
    const Translation* at = entities.Find<Translation>(entity);
    const Rotation* turn = entities.Find<Rotation>(entity);
    const Scale* size = entities.Find<Scale>(entity);
    position = at ? at->Value : Vec3(0);
    rotation = turn ? turn->Value : kNoRotation;
    scale = size ? size->Value : 1;
  } else {
    position = matrix->Position();
    Math::CalcMatrixRS(matrix->Value, rotation, scale);
  }
  return matrix;
}

}  // namespace

int EntityHelper::GetBoneIndex(std::span<const BoneTransformElement> bones, const FixedString32& boneName) {
  if (boneName.IsEmpty()) return -1;
  auto found = std::ranges::find(bones, boneName, &BoneTransformElement::Name);
  return found == bones.end() ? -1 : int(found - bones.begin());
}

Vec3 EntityHelper::GetSelfBonePosition(std::span<const BoneTransformElement> bones, const FixedString32& boneName,
                                       const Vec3& position) {
  int index = GetBoneIndex(bones, boneName);
  return index < 0 ? position : bones[index].Value.Position;
}

Vec3 EntityHelper::GetTargetBonePosition(Entity target, const EntityManager& entities, const FixedString32& boneName,
                                         int32_t& boneIndex) {
  const BoneTransform* bone = FindBone(entities, target, boneName, boneIndex);
  return bone ? bone->Position : entities.Read<LocalToWorld>(target).Position();
}

Vec3 EntityHelper::GetTargetBonePosition(Entity target, const EntityManager& entities, const FixedString32& boneName) {
  int32_t boneIndex = -1;
  return GetTargetBonePosition(target, entities, boneName, boneIndex);
}

// Tries the matrix, then the plain position and rotation. An entity that is live but has neither
// still answers true, with the origin and no rotation.
bool EntityHelper::GetBoneTransform(Entity entity, const FixedString32& boneName, Vec3& position, Quat& rotation) {
  int32_t boneIndex = -1;
  float scale;
  // An effect that is a scene object has no matrix.
  return Locate(WorldSystem::Inst()->Entities(), entity, boneName, boneIndex, position, rotation, scale) ||
         GetEntityPosition(entity, position, rotation) || IsLive(entity);
}

bool EntityHelper::GetAttachTargetTransform(CAttachment& attachment, const EntityManager& entities, Vec3& position, Quat& rotation,
                                            float& scale) {
  return Locate(entities, attachment.Target, attachment.BoneName, attachment.BoneIndex, position, rotation, scale);
}

bool EntityHelper::GetAttachTargetTransform(CAttachment& attachment, Vec3& position, Quat& rotation, float& scale) {
  return GetAttachTargetTransform(attachment, WorldSystem::Inst()->Entities(), position, rotation, scale);
}

bool EntityHelper::GetConnectPosition(ConnectPoint& point, Vec3& position, const EntityManager& entities) {
  Quat rotation;
  float scale;
  if (!Locate(entities, point.Entity, point.BoneName, point.BoneIndex, position, rotation, scale)) return false;
  // The offset turns with the target but isn't scaled by it.
  position += rotation * point.LocalPosition;
  return true;
}

bool EntityHelper::IsEntityVisible(Entity entity, const EntityManager& entities) {
  // Walks up the parent links until an entity has none, so the links must not form a ring. An
  // entity without CVisible doesn't hide anything while it lives.
  while (entity) {
    const CVisible* visible = entities.Find<CVisible>(entity);
    // Of one that is destroyed only its children are left, who go one generation a frame.
    if (visible ? !visible->Value : !entities.IsAlive(entity) && entities.HasComponent<ChildEntity>(entity)) return false;
    const CParentEntity* parent = entities.Find<CParentEntity>(entity);
    entity = parent ? parent->Value : Entity();
  }
  return true;
}

// Other actions, such as None, record nothing.
void EntityHelper::ExecuteAction(CommandBuffer& writer, int jobIndex, Entity entity, EAction action) {
  if (action == EAction::DestroyEntity) writer.Writer(jobIndex).DestroyEntity(entity);
  if (action == EAction::SetInvisible) writer.Writer(jobIndex).AddComponentData(entity, CVisible{false});
}

}  // namespace ECS
