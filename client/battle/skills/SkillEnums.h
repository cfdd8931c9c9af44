/*
 * Lists the choices open to a skill's events, such as where they take place, what shape they have
 * and how things move. Where a list closes with Num or End, that equals the number of real values,
 * so new ones go before it.
 */
#pragma once
#include <cstdint>

namespace ECS::Zarn {

enum class ESkillPosition : int32_t {
  SelfUnit,
  SelfArmy,
  TargetUnit,
  TargetArmy,
  SelfMainHero,
  TargetMainHero,
  Passive_TargetUnit,
  TargetCenter,
  Num
};
enum class ESkillRange : int32_t { Rect, Circle, Ring, Num };
enum class EMotionTrack : int32_t { Line, BezierCurve, Parabola, AnimationCurve, Num };
// None has to stay at zero, because a default BlobHittedMotion relies on it to mean no motion.
enum class EHittedMotion : int32_t { None, HitBack, HitFly, Num };
enum class ESubSkillCaster : int32_t {
  Self,
  Target,
  SelfArmyFirstRow,
  TargetArmyFirstRow,
  SelfArmyFormationPosition,
  TargetArmyFormationPosition,
  Num
};
enum class EExtendShape : int32_t { Chain, Round, Num };
enum class EActorMoveTrack : int32_t { CavalrySprint, Shift, End };
enum class EMoveTrack : int32_t { Line, Bizier };
enum class ERotationType : int32_t { None, Back, Random, Angle };

}  // namespace ECS::Zarn
