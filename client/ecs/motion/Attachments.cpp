/*
 * Places entities that hang on a target or on one of its bones. Three systems run one after
 * another in RenderSystemGroup: plain attachments first, then stretched links, then those whose
 * matrix takes over the position at once. They share AttachStep, which finds the target and
 * records the removal of whatever has lost it. As each system sees what the earlier ones wrote,
 * the order decides whether a chain of attachments settles in one frame.
 */
#include "ecs/helper/EntityHelper.h"
#include "ecs/helper/Placement.h"
#include "ecs/world/Systems.h"
#include "host/entities/Gathered.h"

namespace ECS {
namespace {

struct AttachStep {
  // Where the target or its bone stands. False where it is gone, and the entity goes too.
  bool Find(Entity entity, SortKey key, CAttachment& attachment, Placement& target) const {
    bool found = EntityHelper::GetAttachTargetTransform(attachment, entities, target.position, target.rotation, target.scale);
    // Both changes are only recorded here, so the entity is still whole for the rest of this pass.
    // An AttachOnce entity is therefore placed one time before it loses its CAttachment.
    if (!found) commands.Writer(key).DestroyEntity(entity);
    else if (attachment.AttachOnce) commands.Writer(key).RemoveComponent<CAttachment>(entity);
    return found;
  }

  const EntityManager& entities;
  CommandBuffer& commands = NextFrameCommands();
};

// The scale is null for an entity that has only a NonUniformScale, which the query in Attached
// lets through.
void Put(const Placement& place, Translation& at, Rotation& turn, Scale* scale) {
  at.Value = place.position;
  turn.Value = place.rotation;
  if (scale) scale->Value = place.scale;
}

// Matrices are written after the walk, since an attached entity may be another one's target.
class AttachSystem : public System {
 protected:
  void Attach(bool wholeMatrix) {
    query_.ParallelForEach([&, step = AttachStep{Entities()}](Entity entity, SortKey key, CAttachment& attachment, Translation& at,
                                                              Rotation& turn, Scale* scale, const LocalToWorld* matrix) {
      Placement target;
      if (!step.Find(entity, key, attachment, target)) return;
      Placement place = target.Attached(attachment);
      Put(place, at, turn, scale);
      if (!matrix || (wholeMatrix && !attachment.SynLocalWorld)) return;
      // Comes after Put, so the lag shifts only the matrix and the Translation keeps the true
      // place. A walker at x 4 whose matrix is still at 0 gives -4, and a sword in his hand at (4,
      // 2, 0) is drawn at (0, 2, 0).
      if (attachment.BoneIndex >= 0) place.position += Lag(attachment.Target);
      placed_.Add(key, {entity, place});
    });
    placed_.Drain([&](const std::pair<Entity, Placement>& one) {
      const Placement& place = one.second;
      Mat4& matrix = Entities().Write<LocalToWorld>(one.first).Value;
      // The other branch replaces only the position column and leaves turn and scale as the matrix
      // had them.
      if (wholeMatrix) matrix = host::Compose(place.position, place.rotation, Vec3(place.scale));
      else matrix[3] = Vec4(place.position, 1);
    });
  }
  // Who has walked since the matrices were made is drawn where he was, but his bones have gone with him.
  Vec3 Lag(Entity walker) const {
    if (Entities().HasComponent<CAttachment>(walker)) return Vec3(0);  // he doesn't walk, but moves in this very pass
    const Translation* at = Entities().Find<Translation>(walker);
    const LocalToWorld* matrix = Entities().Find<LocalToWorld>(walker);
    // A matrix with 0 in that corner holds no position to compare with, so it counts as no lag.
    return at && matrix && matrix->Value[3].w != 0 ? matrix->Position() - at->Value : Vec3(0);
  }
  static QueryDesc Attached() { return QueryDesc().All<CAttachment, Translation, Rotation>().Any<Scale, NonUniformScale>(); }

  Query query_;

 private:
  host::entities::Gathered<std::pair<Entity, Placement>> placed_;
};

}  // namespace

class SAttachment : public AttachSystem {
  void OnCreate() override { query_ = WakeFor(Attached().None<CAttachmentLink, CAttachmentSynLocalWorld>()); }
  void OnUpdate() override { Attach(true); }
};
REGISTER_SYSTEM(SAttachment, .group = "RenderSystemGroup", .after = {"SSkeletonAnimation"});

class SAttachmentLink : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CAttachmentLink, CAttachment, Translation, Rotation, Scale>()); }

  void OnUpdate() override {
    query_.ParallelForEach([step = AttachStep{Entities()}](Entity entity, SortKey key, CAttachment& attachment, Translation& at,
                                                           Rotation& turn, Scale& scale) {
      Placement anchor;
      // Find comes first, so an entity without LinkEffect stays where it is but still goes with
      // its target.
      if (!step.Find(entity, key, attachment, anchor) || !attachment.LinkEffect) return;
      ConnectPoint far = ConnectPoint::Create(attachment.Target, {}, attachment.LinkEndPosition);
      Vec3 end;
      EntityHelper::GetConnectPosition(far, end, step.entities);
      // From (8, 0, 0) to (12, 0, 0) the mesh is centred on (10, 0, 0) with scale 4.
      Put(Placement::Between(anchor.Point(attachment.LocalPosition), end), at, turn, &scale);
    });
  }

  Query query_;
};
REGISTER_SYSTEM(SAttachmentLink, .group = "RenderSystemGroup", .after = {"SAttachment"});

class SAttachmentLocalWorld : public AttachSystem {
  void OnCreate() override { query_ = WakeFor(Attached().All<CAttachmentSynLocalWorld>()); }
  void OnUpdate() override { Attach(false); }
};
REGISTER_SYSTEM(SAttachmentLocalWorld, .group = "RenderSystemGroup", .after = {"SAttachmentLink"});

}  // namespace ECS
