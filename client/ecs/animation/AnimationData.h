/*
 * Holds transform clips as assets and hands them to entities. An AnimationClipData copies its
 * frames into a blob; AnimationData lists such clips, keeps the baked result from OnCreate to
 * OnFree and passes it on in AddComponentData.
 */
#pragma once
#include "ecs/animation/CAnimation.h"
#include "ecs/assets/EntityData.h"

namespace ECS {

class AnimationClipData : public host::DataAsset {
  DESCRIBE(AnimationClipData, host::DataAsset)

 public:
  struct Frame {
    Vec3 Pos{0};
    Quat Rot = kNoRotation;
    void BuildBlob(BlobAnimationClip::Frame& blob) const { blob = {Pos, Rot}; }
    void Fields(host::FieldList& f) {
      f("Pos", Pos);
      f("Rot", Rot);
    }
  };

  // Two frames are the least that can be blended. NaN fails these comparisons as well.
  bool Valid() const { return Frames.size() > 1 && FPS > 1e-10f && Length > 1e-10f; }
  void BuildBlob(BlobAnimationClip& blob) const;
  void Fields(host::FieldList& f) override;
  bool Strict() const override { return true; }

  std::vector<Frame> Frames;
  float FPS = 0, Length = 0;
  bool Loop = false;
};

class AnimationData final : public IConvertToComponent {
 public:
  bool Valid() const override { return !Clips.empty(); }
  void OnCreate();
  void OnFree() { mRefBlobAnimation = nullptr; }
  void AddComponentData(EntityManager& dstManager, Entity entity, EntityAssetParam param) override;
  void Fields(host::FieldList& f) { f("Clips", Clips); }

  std::vector<Ref<AnimationClipData>> Clips;

 private:
  Blob<BlobAnimation> mRefBlobAnimation;
};

}  // namespace ECS
