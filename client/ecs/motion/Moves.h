#pragma once
// Timed moves. Each goes from its entity after the first step that passes its duration; adding one anew starts it anew.
#include "ecs/assets/Curves.h"
#include "ecs/world/Math.h"

namespace ECS {

// What happens to an entity at the end of its path.
enum class EAction : int32_t { None, DestroyEntity, SetInvisible };

// 1 / duration, of a thousandth of a second at least.
inline float InverseDuration(float duration) { return 1 / (duration > 0.001f ? duration : 0.001f); }

// The entity faces the way it goes. With a target, the end point follows that entity or its bone.
struct CMoveTo {
  using Curve = Blob<BlobCurve>;
  static CMoveTo Create(const Vec3& srcPos, const Vec3& dstPos, float duration, ELerpFunction lerpFunction, Curve speedCurve = {}) {
    return Create(srcPos, dstPos, {}, {}, duration, lerpFunction, std::move(speedCurve), false);
  }
  static CMoveTo Create(const Vec3& srcPos, const Vec3& dstPos, float duration, ELerpFunction lerpFunction,
                        const Vec3& bezierControlPoint, Curve speedCurve = {}) {
    return Create(srcPos, dstPos, {}, {}, duration, lerpFunction, bezierControlPoint, std::move(speedCurve));
  }
  static CMoveTo Create(const Vec3& srcPos, const Vec3& dstPos, Entity target, const FixedString32& dstBoneName, float duration,
                        ELerpFunction lerpFunction, bool dontCareBind) {
    return Create(srcPos, dstPos, target, dstBoneName, duration, lerpFunction, Curve(), dontCareBind);
  }
  static CMoveTo Create(const Vec3& srcPos, const Vec3& dstPos, Entity target, const FixedString32& dstBoneName, float duration,
                        ELerpFunction lerpFunction, Curve speedCurve, bool dontCareBind);
  static CMoveTo Create(const Vec3& srcPos, const Vec3& dstPos, Entity target, const FixedString32& dstBoneName, float duration,
                        ELerpFunction lerpFunction, const Vec3& bezierControlPoint, Curve speedCurve = {});
  void EntityFields(EntityVisitor visit) { visit(Target); }

  Vec3 SrcPos{0}, DstPos{0};
  Entity Target;
  FixedString32 DstBoneName;
  int32_t BoneIndex = -1;
  float ElapsedTime = 0, Duration = 0, InvDuration = 0;
  ELerpFunction LerpFunction{};
  bool BezierControlPointValid = false;
  Vec3 BezierControlPoint{0};
  Curve SpeedCurve;           // of the eased progress; may overshoot
  bool DontCareBind = false;  // never follow the target
};

// Added by SMoveCallback::AddCallback.
struct CMoveCompleteCallback {
  static CMoveCompleteCallback Create(uint32_t id) { return {id}; }

  uint32_t CallbackId = 0;
};

// A target that moves changes the course, but not the height at which it ends.
struct CParabolaMoveTo {
  static CParabolaMoveTo Create(const Vec3& srcPos, const Vec3& dstPos, Entity target, const FixedString32& dstBoneName,
                                float gravity, float duration);
  void EntityFields(EntityVisitor visit) { visit(Target); }

  Vec3 SrcPos{0}, DstPos{0};
  Entity Target;
  FixedString32 DstBoneName;
  int32_t BoneIndex = -1;
  float ElapsedTime = 0, Duration = 0, InvDuration = 0;
  float Gravity = 0, SpeedY0 = 0;
};

// Along the entity's PathPoint buffer, bent by its Bezier3ControlPoint buffer if it has one.
struct CPathMove {
  static CPathMove Create(bool enableRotation, EAction completeAction, int32_t currentPointIndex, float elapsedTime,
                          bool isPatrol) {
    return {elapsedTime > 0 ? elapsedTime : 0, currentPointIndex, enableRotation, completeAction, false, isPatrol};
  }

  float ElapsedTime = 0;          // counts down in reverse
  int32_t CurrentPointIndex = 0;  // the point last passed
  bool EnableRotation = false;
  EAction CompleteAction{};
  bool Moving = false;    // not before the first step, nor just after turning round
  bool IsPatrol = false;  // back and forth, until this is removed
  bool IsReverse = false;
};

// Two curves push it sideways and up, off the straight line.
struct CAnimationCurveMoveTo {
  using Curve = Blob<BlobCurve>;
  static CAnimationCurveMoveTo Create(const Vec3& srcPos, const Vec3& dstPos, Entity target, const FixedString32& dstBoneName,
                                      float duration, ELerpFunction lerpFunction, bool twoCurveRandom, Curve curveX, Curve curveY,
                                      Curve curveXX, Curve curveYY, float randomLerp);
  void EntityFields(EntityVisitor visit) { visit(Target); }

  Vec3 SrcPos{0}, DstPos{0};
  Entity Target;
  FixedString32 DstBoneName;
  int32_t BoneIndex = -1;
  float ElapsedTime = 0, Duration = 0, InvDuration = 0;
  Quat InitRotation = kNoRotation;  // the frame of the offsets
  ELerpFunction LerpFunction{};
  Curve CurveX, CurveY;
  bool TwoCurveRandom = false;  // blend them with the second pair, by RandomLerp
  Curve CurveXX, CurveYY;
  float RandomLerp = 0;
};

// From wherever the entity faces at the first step.
struct CRotateTo {
  static CRotateTo Create(const Quat& dstRot, float duration, Blob<BlobCurve> speedCurve = {}) {
    return {dstRot, 0, duration, InverseDuration(duration), {0, 0, 0, 0}, std::move(speedCurve)};
  }

  Quat DstRot = kNoRotation;
  float ElapsedTime = 0, Duration = 0, InvDuration = 0;
  Quat SrcRot{0, 0, 0, 0};
  Blob<BlobCurve> SpeedCurve;
};

// Ends at BaseScale, whatever the curve says.
struct CScaleByCurve {
  static CScaleByCurve Create(Blob<BlobCurve> scaleCurve, float duration, float baseScale) {
    return {std::move(scaleCurve), baseScale, 0, duration, duration > 0.001f ? 1 / duration : 0};
  }

  Blob<BlobCurve> ScaleCurve;
  float BaseScale = 1;
  float ElapsedTime = 0, Duration = 0, InvDuration = 0;
};

// Fades the entity's CColor in and out, and then destroys the entity.
struct CFadeInOut {
  enum class EState : int32_t { None, FadeIn, Stay, FadeOut };
  static CFadeInOut Create(bool fadeColor, float fadeInTime, float fadeOutTime, float stayTime);

  bool FadeColor = false;  // from black; else from clear
  float FadeInTime = 0, InvFadeInTime = 0, FadeOutTime = 0, InvFadeOutTime = 0, StayTime = 0;
  Vec4 InitColor{0};
  float ElapsedTime = 0;  // in this state
  EState State{};
  Vec4 FadeSrcColor{0}, FadeDstColor{0};
};

}  // namespace ECS
