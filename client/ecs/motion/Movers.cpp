/*
 * Moves entities along timed ways: straight or bent once, as a parabola, offset by sampled curves,
 * or along a Bezier curve with many points on the ground. Each system asks TimedStep to advance
 * the move's clock and turns the share it returns into a point between SrcPos and DstPos. All but
 * the last also let it aim at a bound target before DstPos is read.
 */
#include "ecs/motion/PathPoint.h"
#include "ecs/motion/Timed.h"

namespace ECS {
namespace {

void FlyTo(const Vec3& point, Translation& at, Rotation& turn) {
  // Has to come before the position is written, since the direction is taken from the old place.
  turn.Value = Math::CalcRotation(point - at.Value, turn.Value);
  at.Value = point;
}

}  // namespace

class SMoveTo : public System {
  // A CMoveTo with control points belongs to SBezierMove; without this exclusion both systems
  // would move it.
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CMoveTo, Translation, Rotation>().None<BezierControlPoint>()); }

  void OnUpdate() override {
    query_.ParallelForEach([step = TimedStep{Entities()}](Entity entity, SortKey key, CMoveTo& move, Translation& at,
                                                          Rotation& turn, const CRotateTo* turning) {
      // The lerp function bends the share first and the speed curve maps the result. The curve may
      // go beyond 1, and then the point overshoots: 1.5 on a way of 4 gives 6.
      float f = Remap(move.SpeedCurve, Math::ApplyLerpFunction(move.LerpFunction, step.Advance(move, entity, key)));
      if (!move.DontCareBind) step.Aim(move);
      Vec3 point = move.BezierControlPointValid ? Math::BezierLerp(move.SrcPos, move.BezierControlPoint, move.DstPos, f)
                                                : move.SrcPos + (move.DstPos - move.SrcPos) * f;
      if (turning) at.Value = point;  // it turns from how it stood
      else FlyTo(point, at, turn);
    });
  }

  Query query_;
};
REGISTER_SYSTEM(SMoveTo, .group = "SimulateSystemGroup");

class SParabolaMoveTo : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CParabolaMoveTo, Translation, Rotation>()); }

  void OnUpdate() override {
    query_.ParallelForEach(
        [step = TimedStep{Entities()}](Entity entity, SortKey key, CParabolaMoveTo& move, Translation& at, Rotation& turn) {
          // The elapsed time is read after Advance has moved it on, and is capped so that the last
          // frame doesn't fall below the landing point.
          float t = step.Advance(move, entity, key), time = std::min(move.ElapsedTime, move.Duration);
          step.Aim(move);
          // Aiming bends only x and z towards a moving target; the height set below comes from the
          // launch speed alone. With SpeedY0 8 and Gravity 16 it is 2 after half a second and 0
          // after one.
          Vec3 point = move.SrcPos + (move.DstPos - move.SrcPos) * t;
          // A flight of no length has no arc to land by.
          if (move.Duration >= 0.001f) point.y = move.SrcPos.y + move.SpeedY0 * time - 0.5f * move.Gravity * time * time;
          FlyTo(point, at, turn);
        });
  }

  Query query_;
};
REGISTER_SYSTEM(SParabolaMoveTo, .group = "SimulateSystemGroup");

class SAnimationCurveMoveTo : public System {
  void OnCreate() override {
    query_ = WakeFor(QueryDesc().All<CAnimationCurveMoveTo, Translation, Rotation>().None<BezierControlPoint>());
  }

  void OnUpdate() override {
    query_.ParallelForEach(
        [step = TimedStep{Entities()}](Entity entity, SortKey key, CAnimationCurveMoveTo& move, Translation& at, Rotation& turn) {
          float c = Math::ApplyLerpFunction(move.LerpFunction, step.Advance(move, entity, key));
          step.Aim(move);
          // A missing curve counts as no offset.
          auto sample = [c](const Blob<BlobCurve>& curve) { return curve ? curve->Evaluate(c) : 0; };
          Vec3 offset(sample(move.CurveX), sample(move.CurveY), 0);
          // Slides between the two pairs of curves: (1, 0) and (3, 4) at 0.5 give (2, 2).
          if (move.TwoCurveRandom) offset += (Vec3(sample(move.CurveXX), sample(move.CurveYY), 0) - offset) * move.RandomLerp;
          // The curves are sampled in the frame of InitRotation, so the offset is turned into the
          // world before it is added.
          FlyTo(move.SrcPos + (move.DstPos - move.SrcPos) * c + move.InitRotation * offset, at, turn);
        });
  }

  Query query_;
};
REGISTER_SYSTEM(SAnimationCurveMoveTo, .group = "SimulateSystemGroup");

class SBezierMove : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<BezierControlPoint, CMoveTo, Translation, Rotation>()); }

  void OnUpdate() override {
    query_.ParallelForEach(
        [step = TimedStep{Entities()}](Entity entity, SortKey key, Buffer<const BezierControlPoint> points, CMoveTo& move,
                                       Translation& at, Rotation& turn) {
          float t = Remap(move.SpeedCurve, step.Advance<BezierControlPoint>(move, entity, key));
          // Each worker thread keeps its own buffer, so parallel walks don't share it and it isn't
          // allocated anew for each entity.
          thread_local std::vector<int32_t> coefs;
          // The two ends of the way count as well: two control points make four coefficients.
          coefs.resize(points.size() + 2);
          Math::CalcBezierCoefs(coefs, int(coefs.size()));
          Vec3 point = EntityHelper::PullOnGround(Math::BezierLerp(move.SrcPos, move.DstPos, points, coefs, t));
          // Turns only in the plane, so that rising or falling ground doesn't tilt the entity.
          turn.Value = Math::CalcRotationXZ(point - at.Value, turn.Value);
          at.Value = point;
        },
        Query::kParallelFrom / 4);
  }

  Query query_;
};
REGISTER_SYSTEM(SBezierMove, .group = "SimulateSystemGroup");

}  // namespace ECS
