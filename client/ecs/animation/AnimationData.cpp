/*
 * Bakes keyframe clips into one shared blob and samples poses from it. OnCreate copies the clips,
 * and AddComponentData then gives an entity a CAnimation on that blob, so it adds nothing before a
 * successful OnCreate or after OnFree.
 */
#include "ecs/animation/AnimationData.h"

#include "ecs/world/Math.h"
#include "host/entities/EntityManager.h"
#include "host/entities/Transforms.h"

namespace ECS {

REGISTER(AnimationClipData);

float BlobAnimationClip::Sample(float frameIndex, Vec3& pos, Quat& rot) const {
  if (Frames.size() < 2) {
    Frame only = Frames.empty() ? Frame() : Frames[0];
    pos = only.Pos;
    rot = only.Rot;
    return 0;
  }
  // With 5 frames last is 4: index 5.5 wraps to 1.5 in a loop and blends frames 1 and 2 evenly,
  // but is held at 4 otherwise.
  int last = int(Frames.size()) - 1;
  float f = Loop ? std::fmod(frameIndex, float(last)) : std::min(frameIndex, float(last));
  // Negated so that NaN becomes 0 too, before it is used as an index.
  if (!(f > 0)) f = 0;
  int i = int(f);
  Lerp(Frames[i], Frames[std::min(i + 1, last)], f - float(i), pos, rot);
  return f;
}

void BlobAnimationClip::Lerp(const Frame& f0, const Frame& f1, float t, Vec3& pos, Quat& rot) {
  pos = f0.Pos + (f1.Pos - f0.Pos) * t;
  rot = Math::Slerp(f0.Rot, f1.Rot, t);
}

void AnimationClipData::BuildBlob(BlobAnimationClip& blob) const {
  blob = {std::vector<BlobAnimationClip::Frame>(Frames.size()), FPS, Length, Loop};
  for (size_t i = 0; i < Frames.size(); ++i) Frames[i].BuildBlob(blob.Frames[i]);
}

void AnimationClipData::Fields(host::FieldList& f) {
  f("Frames", Frames);
  f("FPS", FPS);
  f("Length", Length);
  f("Loop", Loop);
}

void AnimationData::OnCreate() {
  if (!Valid()) return;
  auto blob = std::make_shared<BlobAnimation>();
  for (const AnimationClipData* clip : Clips) {
    // A null clip still takes an empty place, so that clip indices match Clips.
    BlobAnimationClip& baked = blob->Clips.emplace_back();
    if (clip) clip->BuildBlob(baked);
  }
  mRefBlobAnimation = blob;
}

void AnimationData::AddComponentData(EntityManager& dstManager, Entity entity, EntityAssetParam) {
  if (mRefBlobAnimation) dstManager.AddComponentData(entity, CAnimation::Create(mRefBlobAnimation));
}

}  // namespace ECS
