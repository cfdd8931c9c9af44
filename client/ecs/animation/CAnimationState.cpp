/*
 * Finds baked clips and starts them on an entity's state. Play moves the running clip to
 * PreviousAnimation and sets up the new one, which the frame step later blends by
 * TransitionProgress. Both Play and SetPlaySpeed note changes for skinned parts, which stay noted
 * until they are handed on.
 */
#include "ecs/animation/CAnimationState.h"

#include "ecs/animation/BattleDefine.h"
#include "host/base/Numbers.h"

namespace ECS {

int32_t BlobSkeletonAnimation::GetClipIndex(const FixedString32& name) const {
  if (name.IsEmpty()) return -1;
  if (auto clip = std::ranges::find(Clips, name, &Clip::Name); clip != Clips.end()) return int32_t(clip - Clips.begin());
  // The second call asks for "run", so it can't recurse again. The 0 is also given for an empty
  // list, so callers check the range.
  return name.View() == Zarn::BattleDefine::ClipNameMoveAttack ? GetClipIndex(Zarn::BattleDefine::ClipNameRun) : 0;
}

float BlobSkeletonAnimation::GetClipLength(int32_t clipIndex) const {
  // The cast makes -1 a huge number, so one comparison covers both ends. 45 frames at 30 FPS give
  // 1.5 seconds.
  if (size_t(clipIndex) >= Clips.size() || Clips[clipIndex].FPS == 0) return 0;
  return float(Clips[clipIndex].TotalFrame) / float(Clips[clipIndex].FPS);
}

void CAnimationState::Play(int32_t animationIndex, float crossFadeDuration, float timeOffset, float speed, ELoopType loopType,
                           int32_t nextAnimationIndex) {
  if (!AimationClips || size_t(animationIndex) >= AimationClips->Clips.size()) return;
  const BlobSkeletonAnimation::Clip& clip = AimationClips->Clips[animationIndex];
  CrossFadeDuration = DisableCrossFade ? 0 : crossFadeDuration;
  Timeoffset = timeOffset;
  // A share of 0.2 of 60 frames at 30 FPS is a fade of 0.4 seconds.
  TransitionDuration = clip.FPS ? CrossFadeDuration * float(clip.TotalFrame) / float(clip.FPS) : 0;
  // Compares with the old AnimationIndex, so it must come before that is replaced. The first clip
  // and a replay of the same one don't fade.
  InTransition = AnimationIndex >= 0 && animationIndex != AnimationIndex && CrossFadeDuration > 0.001f && TransitionDuration > 0;
  TransitionProgress = InTransition ? 0 : 1;
  TransitionFrame = 0;

  PreviousAnimation = CurrentAnimation;
  CurrentAnimation = {.TextureIndex = clip.TextureIndex,
                      .AnimationFrameIndex = clip.FirstFrameIndex,
                      .CurrentFrame = float(host::Truncate(float(clip.TotalFrame - 1) * timeOffset)),
                      .TotalFrames = clip.TotalFrame,
                      .FPS = clip.FPS,
                      .WrapMode = GetWrapMode(loopType, clip.WrapMode)};
  PlaySpeed = speed;
  LoopType = loopType;
  AnimationIndex = animationIndex;
  IsPlaying = 1;
  NextAnimationIndex = nextAnimationIndex;
  if (HaveSubStateSyn) {
    needCheckSubStateSyn = true;
    SynSubStateType |= kClipStarted;
  }
}

void CAnimationState::SetPlaySpeed(float s, bool dontCareClamp) {
  if (!dontCareClamp) s = s < 1.5f ? std::max(s, 0.7f) : 1.5f;
  if (HaveSubStateSyn) {
    // Too little to tell its parts. Many such steps would add up, so it doesn't take them either.
    if (std::fabs(PlaySpeed - s) <= 0.01f) return;
    needCheckSubStateSyn = true;
    SynSubStateType |= kSpeedChanged;
  }
  PlaySpeed = s;
}

}  // namespace ECS
