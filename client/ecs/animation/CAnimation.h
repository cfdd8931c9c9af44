#pragma once
// Transform clips move and turn a whole entity, in the frame of its parent.
#include <vector>

#include "ecs/Ecs.h"

namespace ECS {

struct BlobAnimationClip {
  struct Frame {
    Vec3 Pos{0};
    Quat Rot = kNoRotation;
  };

  // Gives the index as it was wrapped or clamped. A loop's last frame is also its first.
  float Sample(float frameIndex, Vec3& pos, Quat& rot) const;
  static void Lerp(const Frame& f0, const Frame& f1, float t, Vec3& pos, Quat& rot);

  std::vector<Frame> Frames;
  float FPS = 0, Length = 0;
  bool Loop = false;
};

struct BlobAnimation {
  std::vector<BlobAnimationClip> Clips;
};

struct CAnimation {
  using WritesTo = LocalToWorld;
  static CAnimation Create(Blob<BlobAnimation> data) { return {std::move(data)}; }

  Blob<BlobAnimation> Data;
  int32_t CurrentClipIndex = 0;
  float CurrentFrameIndex = 0;
};

}  // namespace ECS
