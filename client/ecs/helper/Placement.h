#pragma once
#include "ecs/motion/Attachments.h"
#include "ecs/world/Math.h"

namespace ECS {

struct Placement {
  Vec3 position{0};
  Quat rotation = kNoRotation;
  float scale = 1;

  Vec3 Point(const Vec3& local) const { return position + rotation * local; }
  // Where an attachment stands whose target stands here.
  Placement Attached(const CAttachment& attachment) const {
    return {Point(attachment.LocalPosition),
            attachment.ApplyRotation ? rotation * attachment.LocalRotation : attachment.LocalRotation,
            attachment.ApplyScale ? scale * attachment.LocalScale : attachment.LocalScale};
  }
  // Of a mesh of length 1 that reaches from one point to the other.
  static Placement Between(const Vec3& start, const Vec3& end) {
    return {(start + end) * 0.5f, Math::LookRotationSafe(end - start, Math::Up()), glm::length(end - start)};
  }
};

}  // namespace ECS
