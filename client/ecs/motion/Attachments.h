#pragma once
// Ways to keep an entity by others. Each destroys its entity once what it is kept by has no matrix any more.
#include "ecs/Ecs.h"

namespace ECS {

// Placed after the bones are posed, so its matrix follows a frame later, unless it says otherwise.
struct CAttachment {
  void EntityFields(EntityVisitor visit) { visit(Target); }

  Entity Target;
  FixedString32 BoneName;  // empty or unknown: the target itself
  int32_t BoneIndex = -1;
  Vec3 LocalPosition{0};
  Quat LocalRotation = kNoRotation;
  float LocalScale = 1;
  bool ApplyRotation = false, ApplyScale = false;  // those of the target count too
  bool AttachOnce = false;
  bool IsEffect = false;
  bool LinkEffect = false;
  Vec3 LinkEndPosition{0};     // in the frame of the target, not of its bone
  bool SynLocalWorld = false;  // the whole matrix follows at once
};

// With LinkEffect: a mesh of length 1 is stretched from the attachment's point to its LinkEndPosition.
struct CAttachmentLink {};
// The matrix's position follows at once.
struct CAttachmentSynLocalWorld {};

struct CFollow {
  static CFollow Create(Entity target, const Vec3& localPosition) { return {target, localPosition}; }
  void EntityFields(EntityVisitor visit) { visit(Target); }

  Entity Target;
  Vec3 LocalPosition{0};
};

struct CFollowOnGround {
  static CFollowOnGround Create(Entity target, const Vec3& localPosition) { return {target, localPosition}; }
  void EntityFields(EntityVisitor visit) { visit(Target); }

  Entity Target;
  Vec3 LocalPosition{0};
};

struct ConnectPoint {
  static ConnectPoint Create(ECS::Entity entity, const FixedString32& boneName, const Vec3& localPosition) {
    return {entity, boneName, -1, localPosition};
  }

  ECS::Entity Entity;
  FixedString32 BoneName;
  int32_t BoneIndex = -1;
  Vec3 LocalPosition{0};
};

// Midway between two points, turned along the line.
struct CConnect {
  void EntityFields(EntityVisitor visit) {
    visit(SrcPoint.Entity);
    visit(DstPoint.Entity);
  }

  ConnectPoint SrcPoint, DstPoint;
  Quat LocalRotation = kNoRotation;
};

// A strip that faces the camera, and grows from one point to the other by the z of its NonUniformScale.
struct CConnectTo {
  void SetMoveDuration(float duration) {
    MoveDuration = duration;
    InvMoveDuration = duration > 1e-10f ? 1 / duration : 0;
    ElapsedTime = 0;
  }
  void EntityFields(EntityVisitor visit) {
    visit(SrcPoint.Entity);
    visit(DstPoint.Entity);
  }

  ConnectPoint SrcPoint, DstPoint;
  float DelayTime = 0, MoveDuration = 0, InvMoveDuration = 0, ElapsedTime = 0;
};

}  // namespace ECS
