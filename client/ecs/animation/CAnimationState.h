#pragma once
// Baked skeleton animation: the bones lie in a texture, and an entity only counts frames.
#include <vector>

#include "ecs/animation/BoneTransform.h"

namespace ECS {

enum class EWrapMode : int32_t { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };
// None keeps the clip's own wrap mode.
enum class ELoopType : int32_t { None, Clamp, Loop };

struct BlobSkeletonAnimation {
  struct Clip {
    FixedString32 Name;
    int32_t FirstFrameIndex = 0, TotalFrame = 0, FPS = 0, TextureIndex = 0;
    EWrapMode WrapMode{};
  };

  // -1 for no name. An unknown one gives 0, but "moveattack" tries "run" first.
  int32_t GetClipIndex(const FixedString32& name) const;
  float GetClipLength(int32_t clipIndex) const;
  float GetClipLength(const FixedString32& name) const { return GetClipLength(GetClipIndex(name)); }

  std::vector<Clip> Clips;
};

// The extra bones, frame after frame.
struct BlobBoneTransformFrames {
  std::vector<BoneTransform> Frames;
};

struct CAnimationState {
  struct SubState {
    // As the bone texture counts.
    float GlobalFrame() const { return float(AnimationFrameIndex) + CurrentFrame; }

    int32_t TextureIndex = 0, AnimationFrameIndex = 0;
    float CurrentFrame = 0;
    int32_t NextFrame = 0, TotalFrames = 0, FPS = 0;
    float SpeedParameter = 1;  // negative on a ping-pong's way back
    EWrapMode WrapMode{};
  };
  static constexpr int32_t kClipStarted = 1, kSpeedChanged = 2;

  // Fade and offset are shares of the new clip. An index that is no clip's changes nothing.
  void Play(int32_t animationIndex, float crossFadeDuration, float timeOffset, float speed, ELoopType loopType,
            int32_t nextAnimationIndex);
  // From 0.7 to 1.5, unless told otherwise.
  void SetPlaySpeed(float s, bool dontCareClamp = false);
  static EWrapMode GetWrapMode(ELoopType loopType, EWrapMode defaultWrapMode) {
    return loopType == ELoopType::Clamp ? EWrapMode::Once : loopType == ELoopType::Loop ? EWrapMode::Loop : defaultWrapMode;
  }

  Blob<BlobBoneTransformFrames> BoneFrames;
  Blob<BlobSkeletonAnimation> AimationClips;
  int32_t IsPlaying = 0, InTransition = 0;
  int32_t AnimationIndex = -1;
  SubState CurrentAnimation, PreviousAnimation;
  float TransitionFrame = 0;     // seconds
  float TransitionProgress = 1;  // the weight of the current clip
  float TransitionDuration = 0;
  float PlaySpeed = 1;
  int32_t NextAnimationIndex = 0;  // starts when this one ends; -1 for none
  bool DisableCrossFade = false;
  bool HaveSubStateSyn = false;  // it has skinned parts that keep step
  bool needCheckSubStateSyn = false;
  int32_t SynSubStateType = 0;  // what they haven't heard yet: kClipStarted, kSpeedChanged
  float CrossFadeDuration = 0, Timeoffset = 0;
  ELoopType LoopType{};
  FixedString32 AnimName;
};

// A mount or a lower body, which lists its clips in the same order. Add the buffer before the asset is converted.
struct CSkinEntityReference {
  static constexpr int kInlineCapacity = 2;
  static CSkinEntityReference Create(Entity entity, bool useIndex) { return {entity, useIndex}; }
  void EntityFields(EntityVisitor visit) { visit(targetEntity); }

  Entity targetEntity;
  bool UseIndex = false;
};

}  // namespace ECS
