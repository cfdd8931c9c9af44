/*
 * Turns the baked asset of a skinned model into components. Loaded checks that the clips fit the
 * extra bone frames, OnCreate copies both into shared blobs, and AddComponentData gives an entity
 * a CAnimationState on those blobs and a buffer for its bones. OnCreate has to run before
 * AddComponentData, and each OnCreate needs its own OnFree.
 */
#include "ecs/animation/SkeletonAnimationData.h"

#include "host/base/Format.h"
#include "host/draw/Texture.h"
#include "host/entities/EntityManager.h"
#include "host/entities/Transforms.h"
#include "host/objects/Transform.h"

namespace ECS {

REGISTER(SkeletonAnimationData);

SkeletonAnimationData::BoneTransformData::BoneTransformData(const host::Transform& transform)
    : BoneTransform{transform.Position(), transform.Rotation(), transform.LossyScale()} {}

void SkeletonAnimationData::ClipData::Fields(host::FieldList& f) {
  f("Name", Name);
  f("FirstFrameIndex", FirstFrameIndex);
  f("TotalFrame", TotalFrame);
  f("FPS", FPS);
  f("TextureIndex", TextureIndex);
  f("WrapMode", WrapMode);
}

void SkeletonAnimationData::BoneTextureData::Fields(host::FieldList& f) {
  f("BlockWidth", BlockWidth);
  f("BlockHeight", BlockHeight);
  f("Textures", Textures);
}

void SkeletonAnimationData::BoneTransformData::Fields(host::FieldList& f) {
  f("Position", Position);
  f("Rotation", Rotation);
  f("Scale", Scale);
}

void SkeletonAnimationData::ExtraBoneData::Fields(host::FieldList& f) {
  f("BoneNames", BoneNames);
  f("Frames", Frames);
}

void SkeletonAnimationData::Fields(host::FieldList& f) {
  f("Clips", Clips);
  f("BoneTextures", BoneTextures);
  f("ExtraBone", ExtraBone);
  f("DisableCrossFade", DisableCrossFade);
}

std::string SkeletonAnimationData::Loaded() {
  for (const ClipData& clip : Clips) {
    if (clip.FirstFrameIndex < 0 || clip.TotalFrame < 1) return Format("clip {0} has no frames", clip.Name);
    // Widened before adding, so the sum can't overflow int32_t. With 2 bones, a clip of 30 frames
    // that starts at 10 needs 80 transforms. Without bones the product is 0 and passes.
    if ((size_t(clip.FirstFrameIndex) + clip.TotalFrame) * ExtraBone.BoneNames.size() > ExtraBone.Frames.size())
      return Format("clip {0} reaches past the frames of the extra bones", clip.Name);
  }
  return {};
}

void SkeletonAnimationData::OnCreate() {
  // Gives the count before the increment, so only the first user bakes.
  if (users_++) return;
  // Without frames the blob stays null, which tells the animation step to leave the bones alone.
  if (!ExtraBone.Frames.empty())
    mRefBoneTransformFrames =
        std::make_shared<BlobBoneTransformFrames>(std::vector<BoneTransform>(ExtraBone.Frames.begin(), ExtraBone.Frames.end()));
  if (Clips.empty()) return;
  auto blob = std::make_shared<BlobSkeletonAnimation>();
  for (const ClipData& clip : Clips)
    blob->Clips.push_back({clip.Name, clip.FirstFrameIndex, clip.TotalFrame, clip.FPS, clip.TextureIndex, clip.WrapMode});
  mRefAnimationClips = blob;
}

void SkeletonAnimationData::OnFree() {
  // A surplus OnFree does nothing, so the count can't fall below zero.
  if (users_ && --users_ == 0) {
    mRefBoneTransformFrames = nullptr;
    mRefAnimationClips = nullptr;
  }
}

void SkeletonAnimationData::AddComponentData(EntityManager& dstManager, Entity entity, EntityAssetParam) {
  CAnimationState state{.BoneFrames = mRefBoneTransformFrames,
                        .AimationClips = mRefAnimationClips,
                        .DisableCrossFade = DisableCrossFade,
                        .HaveSubStateSyn = dstManager.HasComponent<CSkinEntityReference>(entity)};
  // Runs after HaveSubStateSyn is set, so that this first start is noted for the parts. The last 0
  // has a clip that ends start once more.
  state.Play(0, 0, 0, 1, ELoopType::None, 0);
  dstManager.AddComponentData(entity, std::move(state));
  Buffer<BoneTransformElement> bones = dstManager.AddBuffer<BoneTransformElement>(entity);
  // A buffer with leftover bones would break the count by which the baked frames are indexed.
  bones.Clear();
  // Somebody may aim at them before they are first posed.
  const auto* at = dstManager.Find<Translation>(entity);
  const BoneTransform unposed{at ? at->Value : Vec3(0)};
  // The order of names must match the order of bones within a frame, as posing goes by buffer
  // index.
  for (const std::string& name : ExtraBone.BoneNames) bones.Add({name, unposed});
}

}  // namespace ECS
