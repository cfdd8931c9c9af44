/*
 * Builds the components that start a timed move or a fade. What the steps would otherwise divide
 * for is worked out once: the inverse durations, and a parabola's speed at the start. No entity is
 * touched here: the caller gets a value whose clock stands at zero.
 */
#include "ecs/motion/Moves.h"

namespace ECS {

CMoveTo CMoveTo::Create(const Vec3& srcPos, const Vec3& dstPos, Entity target, const FixedString32& dstBoneName, float duration,
                        ELerpFunction lerpFunction, Curve speedCurve, bool dontCareBind) {
  return {.SrcPos = srcPos,
          .DstPos = dstPos,
          .Target = target,
          .DstBoneName = dstBoneName,
          .Duration = duration,
          .InvDuration = InverseDuration(duration),
          .LerpFunction = lerpFunction,
          .SpeedCurve = std::move(speedCurve),
          .DontCareBind = dontCareBind};
}

CMoveTo CMoveTo::Create(const Vec3& srcPos, const Vec3& dstPos, Entity target, const FixedString32& dstBoneName, float duration,
                        ELerpFunction lerpFunction, const Vec3& bezierControlPoint, Curve speedCurve) {
  // The false is DontCareBind, so a curved move with a target follows it.
  CMoveTo move = Create(srcPos, dstPos, target, dstBoneName, duration, lerpFunction, std::move(speedCurve), false);
  // A zero vector is a possible control point, so a flag tells whether one was given.
  move.BezierControlPointValid = true;
  move.BezierControlPoint = bezierControlPoint;
  return move;
}

CParabolaMoveTo CParabolaMoveTo::Create(const Vec3& srcPos, const Vec3& dstPos, Entity target, const FixedString32& dstBoneName,
                                        float gravity, float duration) {
  float inverse = InverseDuration(duration);
  // The upward speed v solves dy = v * T - g * T * T / 2. With gravity 10, 2 seconds and an end 4
  // higher, it is 10 * 0.5 * 2 + 4 * 0.5 = 12, and 12 * 2 - 10 * 4 / 2 gives 4 again. The values
  // go by position, so they must keep the order of the fields.
  return {srcPos, dstPos,   target,  dstBoneName, -1,
          0,      duration, inverse, gravity,     gravity * 0.5f * duration + (dstPos.y - srcPos.y) * inverse};
}

CAnimationCurveMoveTo CAnimationCurveMoveTo::Create(const Vec3& srcPos, const Vec3& dstPos, Entity target,
                                                    const FixedString32& dstBoneName, float duration, ELerpFunction lerpFunction,
                                                    bool twoCurveRandom, Curve curveX, Curve curveY, Curve curveXX, Curve curveYY,
                                                    float randomLerp) {
  return {.SrcPos = srcPos,
          .DstPos = dstPos,
          .Target = target,
          .DstBoneName = dstBoneName,
          .Duration = duration,
          .InvDuration = InverseDuration(duration),
          .InitRotation = Math::CalcRotation(dstPos - srcPos, kNoRotation),
          .LerpFunction = lerpFunction,
          .CurveX = std::move(curveX),
          .CurveY = std::move(curveY),
          .TwoCurveRandom = twoCurveRandom,
          .CurveXX = std::move(curveXX),
          .CurveYY = std::move(curveYY),
          .RandomLerp = randomLerp};
}

CFadeInOut CFadeInOut::Create(bool fadeColor, float fadeInTime, float fadeOutTime, float stayTime) {
  // Zero marks a time too short to divide by; SFadeInOut takes it as a fade-in that is complete at
  // once.
  auto inverse = [](float time) { return time > Math::Epsilon ? 1 / time : 0; };
  return {fadeColor, fadeInTime, inverse(fadeInTime), fadeOutTime, inverse(fadeOutTime), stayTime};
}

}  // namespace ECS
