/*
 * Gives a bullet the component that describes its flight; nothing is moved here, the component is
 * only recorded. BulletFlight::Between works out direction, distance and time, and PlayFly picks
 * the kind of track from the bullet's data. PlayBounce makes a flight of its own for the hop from
 * one target to the next and then goes through PlayFly as well, so a new track type has to be
 * added in one place only.
 */
#include "battle/events/BulletHelper.h"

#include "ecs/motion/Moves.h"
#include "host/entities/CommandBuffer.h"

namespace ECS::Zarn {
namespace {

// The name is a reference into `data`, so it must not outlive it.
const FixedString32& BindName(const BlobSEBullet& data, const BulletFlight& flight) {
  return (flight.useBigModelInfo ? data.BigModelDstPos : data.DstPos).BindPointName;
}

// The axis is taken as it is, so that a steep shot bows less.
Quat Turn(const Vec3& axis, float degrees) {
  // A quaternion holds half the angle: 90 degrees about an axis of length 1 gives cos 45 = 0.707
  // and the axis times 0.707. A shorter axis gives a smaller turn.
  float half = glm::radians(degrees) / 2;
  return {std::cos(half), axis * std::sin(half)};
}

}  // namespace

BulletFlight BulletFlight::Between(const Vec3& srcPos, const Vec3& dstPos, float speed) {
  float dist = Math::Distance(srcPos, dstPos);
  Vec3 way = dstPos - srcPos;
  // 10 apart at speed 20 makes a flight of 0.5 seconds. Points that coincide keep their tiny
  // difference as direction, and a speed near 0 gives a time of 0, so nothing is divided by zero.
  return {srcPos, dstPos, dist > Math::Epsilon ? way / dist : way, dist, speed > Math::Epsilon ? dist / speed : 0};
}

// `Rand` comes by value, so the draws made for the track don't advance the caller's generator: two
// calls with the same state draw the same numbers. A track type that isn't listed records nothing,
// and the bullet gets no motion.
void BulletHelper::PlayFly(CommandBuffer& ecb, int jobIndex, Xorshift Rand, Entity entity, const BlobSEBullet& data,
                           const BulletFlight& flight) {
  switch (data.TrackType) {
    case EMotionTrack::Line: return CreateBulletTrackLine(ecb, jobIndex, entity, data, flight);
    case EMotionTrack::BezierCurve: return CreateBulletTrackBezierCurve(ecb, jobIndex, Rand, entity, data, flight);
    case EMotionTrack::Parabola: return CreateBulletTrackParabola(ecb, jobIndex, entity, data, flight);
    case EMotionTrack::AnimationCurve: return CreateBulletTrackAnimationCurve(ecb, jobIndex, Rand, entity, data, flight);
    default: return;
  }
}

void BulletHelper::PlayBounce(CommandBuffer& ecb, int jobIndex, Xorshift Rand, Entity entity, const BlobSEBullet& data,
                              const Vec3& srcPos, const Vec3& dstPos, Entity dstEntity, float speedScale) {
  BulletFlight flight = BulletFlight::Between(srcPos, dstPos, data.FlySpeed * speedScale);
  // Targets that stand close together, or a speed near 0, would make the hop last next to no time.
  // The floor comes after the scaling, so a high `speedScale` can't get below it.
  flight.duration = std::max(kLeastBounceTime, flight.duration);
  flight.dstEntity = dstEntity;
  flight.speedScale = speedScale;
  PlayFly(ecb, jobIndex, Rand, entity, data, flight);
}

void BulletHelper::CreateBulletTrackLine(CommandBuffer& ecb, int jobIndex, Entity entity, const BlobSEBullet& data,
                                         const BulletFlight& flight) {
  // This is the one track that passes on `dontcareBind`; the others don't look at it.
  ecb.Writer(jobIndex).AddComponentData(
      entity, CMoveTo::Create(flight.srcPos, flight.dstPos, flight.dstEntity, BindName(data, flight), flight.duration,
                              data.Line.LerpFunction, flight.dontcareBind));
}

void BulletHelper::CreateBulletTrackBezierCurve(CommandBuffer& ecb, int jobIndex, Xorshift Rand, Entity entity,
                                                const BlobSEBullet& data, const BulletFlight& flight) {
  const BlobSEBullet::BezierCurveParams& curve = data.BezierCurve;
  float pitch = Rand.NextFloat(curve.ControlPointPitchRange.x, curve.ControlPointPitchRange.y);
  float roll = Rand.NextFloat(curve.ControlPointRollRange.x, curve.ControlPointRollRange.y);
  // Level and at right angles to the flight, but only as long as the level part of `dir`: (0.6,
  // 0.8, 0) gives (0, 0, 0.6). A shot straight up or down leaves nothing, and pitch would then
  // have no axis to turn about, so Right stands in.
  Vec3 side(-flight.dir.z, 0, flight.dir.x);
  if (!(Math::SqrLength(side) > Math::Epsilon)) side = Math::Right();
  // The point starts on the line, at 5 for a flight of 10 with a ControlPointPosition of 0.5.
  // Pitch lifts it off the line and roll then swings it around the line. The order matters, since
  // rolling a point that is still on the line wouldn't move it; with a pitch of 0 the path stays
  // straight.
  Vec3 control =
      flight.srcPos + Turn(flight.dir, roll) * (Turn(side, pitch) * (flight.dir * (curve.ControlPointPosition * flight.dist)));
  ecb.Writer(jobIndex).AddComponentData(
      entity, CMoveTo::Create(flight.srcPos, flight.dstPos, flight.dstEntity, BindName(data, flight), flight.duration,
                              curve.LerpFunction, control));
}

void BulletHelper::CreateBulletTrackParabola(CommandBuffer& ecb, int jobIndex, Entity entity, const BlobSEBullet& data,
                                             const BulletFlight& flight) {
  // `speedScale` has already shortened the duration by way of the speed. Gravity grows with it,
  // because a quicker flight under the same gravity would be much flatter.
  ecb.Writer(jobIndex).AddComponentData(
      entity, CParabolaMoveTo::Create(flight.srcPos, flight.dstPos, flight.dstEntity, BindName(data, flight),
                                      data.Parabola.Gravity * flight.speedScale, flight.duration));
}

void BulletHelper::CreateBulletTrackAnimationCurve(CommandBuffer& ecb, int jobIndex, Xorshift Rand, Entity entity,
                                                   const BlobSEBullet& data, const BulletFlight& flight) {
  const BlobSEBullet::AnimationCurveParams& curves = data.AnimationCurve;
  // The random number is drawn once, when the flight is created, and goes into the component, so
  // it stays the same for the whole way. Without TwoCurveRandom it is 0 and nothing is drawn.
  ecb.Writer(jobIndex).AddComponentData(
      entity, CAnimationCurveMoveTo::Create(flight.srcPos, flight.dstPos, flight.dstEntity, BindName(data, flight), flight.duration,
                                            curves.LerpFunction, curves.TwoCurveRandom, curves.CurveX, curves.CurveY,
                                            curves.CurveXX, curves.CurveYY, curves.TwoCurveRandom ? Rand.NextFloat() : 0));
}

}  // namespace ECS::Zarn
