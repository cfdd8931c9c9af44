/*
 * Advances baked skeleton clips, poses the extra bones and keeps skinned parts in step with their
 * unit. SSkeletonAnimation moves the frame counters of each CAnimationState, blends two clips
 * during a fade and writes the bones in world space. SSynSkinAnimation takes the change flags that
 * Play and SetPlaySpeed left on a unit and copies clip, fade and frame position to its parts.
 * Parts without a CAnimationState wait in late_ and are tried again at each update.
 */
#include "ecs/animation/CAnimationState.h"
#include "ecs/rendering/RenderComponents.h"
#include "ecs/world/Systems.h"

namespace ECS {

// Also steps what is culled, so that it keeps time.
class SSkeletonAnimation : public System {
  using SubState = CAnimationState::SubState;
  using Bones = std::span<BoneTransformElement>;

  struct UpdateAnimationJob {
    void Execute(CAnimationState& state, const BoneTransform& root, Bones bones) const {
      // A clip that ended in the last step is followed here, with a fade over a tenth of the new
      // clip. The -1 ends the chain, so the follower has none of its own.
      if (!state.IsPlaying && state.NextAnimationIndex >= 0) state.Play(state.NextAnimationIndex, 0.1f, 0, 1, ELoopType::None, -1);
      // An empty span skips the bone loops, which would otherwise dereference the null frames. The
      // counters still move.
      if (!state.BoneFrames) bones = {};
      if (state.InTransition == 1) UpdateFrameTransition(state, root, bones);
      else UpdateFrame(state, root, bones);
    }

    void UpdateFrame(CAnimationState& state, const BoneTransform& root, Bones bones) const {
      if (UpdateFrameData(state.CurrentAnimation, state.PlaySpeed)) state.IsPlaying = 0;
      for (size_t b = 0; b < bones.size(); ++b)
        bones[b].Value = BoneTransform::Mul(root, SampleBoneTransform(*state.BoneFrames, bones.size(), state.CurrentAnimation, b));
    }

    void UpdateFrameTransition(CAnimationState& state, const BoneTransform& root, Bones bones) const {
      state.TransitionFrame += DeltaTime;
      // Play sets InTransition only for a positive duration, so this doesn't divide by zero. With
      // a duration of 0.4 seconds, steps of 0.1 give weights of 0.25, 0.5, 0.75 and 1.
      state.TransitionProgress = state.TransitionFrame / state.TransitionDuration;
      if (state.TransitionProgress < 1) {
        // The result is ignored: the old clip may end during the fade without stopping the state.
        // Once the new clip has full weight, the old one needn't move.
        UpdateFrameData(state.PreviousAnimation, state.PlaySpeed);
      } else {
        state.InTransition = 0;
        state.TransitionProgress = 1;
      }
      if (UpdateFrameData(state.CurrentAnimation, state.PlaySpeed)) state.IsPlaying = 0;
      for (size_t b = 0; b < bones.size(); ++b) {
        BoneTransform previous = SampleBoneTransform(*state.BoneFrames, bones.size(), state.PreviousAnimation, b);
        BoneTransform current = SampleBoneTransform(*state.BoneFrames, bones.size(), state.CurrentAnimation, b);
        // Both poses are blended in the model's own space, and the root is applied once
        // afterwards.
        bones[b].Value = BoneTransform::Mul(root, BoneTransform::Lerp(previous, current, state.TransitionProgress));
      }
    }

    // Whether the clip has ended.
    bool UpdateFrameData(SubState& clip, float playSpeed) const {
      // At 30 FPS and speed 1, a step of 0.1 seconds moves 3 frames.
      float f = clip.CurrentFrame + clip.SpeedParameter * playSpeed * DeltaTime * float(clip.FPS),
            last = float(clip.TotalFrames - 1);
      // The order of arguments matters: for NaN this std::min gives last, so the result can still
      // serve as an index. A clip with no frames gives 0.
      auto limit = [last](float frame) { return std::max(0.0f, std::min(last, frame)); };
      // Converting a float that doesn't fit an int is undefined, so huge values pass unchanged and
      // are clamped by limit.
      auto after = [](float frame) { return std::fabs(frame) < 1e9f ? float(int(frame) + 1) : frame; };
      float next = after(f);
      bool ended = false;
      switch (clip.WrapMode) {
        // Never reports an end, so IsPlaying stays set and the next clip isn't started.
        case EWrapMode::ClampForever: break;
        case EWrapMode::PingPong:
          if (f < 0) {
            f = -f;
            clip.SpeedParameter = std::fabs(clip.SpeedParameter);
          }
          if (f > last) {
            // With last at 10, a frame of 10.5 is reflected to 9.5 and the direction turns.
            f = 2 * last - f;
            clip.SpeedParameter = -std::fabs(clip.SpeedParameter);
          }
          // Sampling blends upward from the whole frame, also on the way back: 9.5 lies between 9
          // and 10, so next is 10.
          next = after(limit(f));
          break;
        case EWrapMode::Loop:
          // The last frame is also the first.
          if (f > last) f -= last;
          if (next > last) next -= last;
          break;
        // Default and Once end past either edge; the clamp below then holds them on that edge's
        // frame.
        default: ended = f < 0 || f > last;
      }
      clip.CurrentFrame = limit(f);
      clip.NextFrame = int32_t(limit(next));
      return ended;
    }

    static BoneTransform SampleBoneTransform(const BlobBoneTransformFrames& baked, size_t boneCount, const SubState& clip,
                                             size_t bone) {
      const float frame = clip.CurrentFrame;
      auto at = [&](int index) -> const BoneTransform& {
        // Frames lie one after another with boneCount entries each, so the buffer must hold as
        // many bones as were baked. With 2 bones, bone 1 at frame 3 of a clip that starts at 10 is
        // entry 1 + 2 * 13 = 27.
        return baked.Frames[std::min(bone + boneCount * (size_t(clip.AnimationFrameIndex) + index), baked.Frames.size() - 1)];
      };
      return BoneTransform::Lerp(at(int(frame)), at(clip.NextFrame), frame - float(int(frame)));
    }

    float DeltaTime;
  };

  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CAnimationState, Translation, Rotation, Scale>()); }

  void OnUpdate() override {
    query_.ParallelForEach([job = UpdateAnimationJob{WorldDeltaTime()}](CAnimationState& state, const Translation& at,
                                                                        const Rotation& turn, const Scale& scale,
                                                                        Buffer<BoneTransformElement> bones) {
      job.Execute(state, {at.Value, turn.Value, Vec3(scale.Value)}, bones);
    });
  }

  Query query_;
};
REGISTER_SYSTEM(SSkeletonAnimation, .group = "PresentationSystemGroup", .after = {"SRendererCulling"});

// Hands a unit's clip and speed on to its mount or lower body. On one thread: few units change in a frame, and a part
// may have parts of its own.
class SSynSkinAnimation : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CSkinEntityReference>()); }

  void OnUpdate() override {
    // Waiting parts get a full clip start, which carries the speed too. An entry goes once the
    // part is told or gone, or the unit has lost its state.
    std::erase_if(late_, [this](const auto& item) {
      const auto& [part, late] = item;
      const auto* state = Entities().Find<CAnimationState>(late.unit);
      return !state || Tell(*state, part, late.first, CAnimationState::kClipStarted);
    });
    CommandBuffer& commands = NextFrameCommands();
    query_.ForEach([&](Entity entity, SortKey key, Buffer<const CSkinEntityReference> parts, const LocalToWorld* matrix,
                       CAnimationState* unit) {
      if (!matrix) return commands.Writer(key).DestroyEntity(entity);
      // Taking the flag and the changes clears them, so each change is handed on once; late_
      // remembers the parts that couldn't take it.
      if (!unit || !std::exchange(unit->needCheckSubStateSyn, false)) return;
      int32_t changes = std::exchange(unit->SynSubStateType, 0);
      for (int k = 0; k < parts.Length(); ++k)
        if (!Tell(*unit, parts[k].targetEntity, k == 0, changes)) late_[parts[k].targetEntity] = {entity, k == 0};
    });
  }

  // False while the part is still loading.
  bool Tell(const CAnimationState& state, Entity part, bool first, int32_t changes) {
    // A part that no longer exists counts as told, or it would stay in late_ for good.
    if (CAnimationState* own = Entities().FindWritable<CAnimationState>(part)) HandOn(state, *own, changes);
    else if (Entities().Exists(part)) return false;
    // A clip start makes only the first part visible.
    CVisible* visible = first && (changes & CAnimationState::kClipStarted) ? Entities().FindWritable<CVisible>(part) : nullptr;
    if (visible) visible->Value = true;
    return true;
  }

  static void HandOn(const CAnimationState& unit, CAnimationState& part, int32_t changes) {
    if (changes & CAnimationState::kClipStarted) {
      // Play must come first, since it resets the fade that the next lines copy from the unit. It
      // also moves the part's own old clip to PreviousAnimation, from which the part then fades.
      part.Play(unit.AnimationIndex, 0, 0, unit.PlaySpeed, unit.LoopType, -1);  // the unit tells it what follows
      part.TransitionFrame = unit.TransitionFrame;
      part.TransitionProgress = unit.TransitionProgress;
      part.TransitionDuration = unit.TransitionDuration;
      part.InTransition = unit.InTransition;
    }
    // Not clamped again, so the part gets exactly the unit's speed.
    if (changes & CAnimationState::kSpeedChanged) part.SetPlaySpeed(unit.PlaySpeed, true);
    for (auto clip : {&CAnimationState::CurrentAnimation, &CAnimationState::PreviousAnimation}) {
      // The part's clip may be shorter.
      (part.*clip).CurrentFrame = std::min((unit.*clip).CurrentFrame, std::max(0.0f, float((part.*clip).TotalFrames - 1)));
      (part.*clip).NextFrame = (unit.*clip).NextFrame;
      (part.*clip).SpeedParameter = (unit.*clip).SpeedParameter;
    }
  }

  struct Late {
    Entity unit;
    bool first;
  };

  Query query_;
  std::unordered_map<Entity, Late> late_;  // parts that are still loading
};
REGISTER_SYSTEM(SSynSkinAnimation, .group = "RenderSystemGroup", .after = {"SAttachmentLocalWorld"});

}  // namespace ECS
