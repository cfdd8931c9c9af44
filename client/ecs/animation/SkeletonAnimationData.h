#pragma once
#include "ecs/animation/CAnimationState.h"
#include "ecs/assets/EntityData.h"

namespace host {
class Texture;
class Transform;
}  // namespace host

namespace ECS {

// What tools/bake makes of a skinned model. Clips count their frames as the bone texture and the extra bones do.
class SkeletonAnimationData : public host::DataAsset, public IConvertToComponent {
  DESCRIBE(SkeletonAnimationData, host::DataAsset)

 public:
  struct ClipData {
    std::string Name;
    int32_t FirstFrameIndex = 0, TotalFrame = 0, FPS = 0, TextureIndex = 0;
    EWrapMode WrapMode{};
    void Fields(host::FieldList& f);
  };
  // The shader gets the textures through its material.
  struct BoneTextureData {
    int32_t BlockWidth = 0, BlockHeight = 0;
    std::vector<Ref<host::Texture>> Textures;
    void Fields(host::FieldList& f);
  };
  struct BoneTransformData : BoneTransform {
    BoneTransformData() = default;
    explicit BoneTransformData(const host::Transform& transform);
    void Fields(host::FieldList& f);
  };
  struct ExtraBoneData {
    std::vector<std::string> BoneNames;
    std::vector<BoneTransformData> Frames;  // all bones of frame 0, then of frame 1...
    void Fields(host::FieldList& f);
  };

  bool Valid() const override { return !Clips.empty(); }
  // Several mesh assets may share it: it is baked from the first OnCreate to the last OnFree.
  void OnCreate();
  void OnFree();
  void AddComponentData(EntityManager& dstManager, Entity entity, EntityAssetParam param) override;

  void Fields(host::FieldList& f) override;
  std::string Loaded() override;
  bool Strict() const override { return true; }

  std::vector<ClipData> Clips;
  BoneTextureData BoneTextures;
  ExtraBoneData ExtraBone;
  bool DisableCrossFade = false;

 private:
  Blob<BlobBoneTransformFrames> mRefBoneTransformFrames;
  Blob<BlobSkeletonAnimation> mRefAnimationClips;
  int users_ = 0;
};

}  // namespace ECS
