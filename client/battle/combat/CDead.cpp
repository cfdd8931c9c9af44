/*
 * Starts a timed death stage whose unit flies in an arc between two stored points.
 */
#include "battle/combat/CDead.h"

#include "battle/combat/Throw.h"

namespace ECS::Zarn {

void CDead::SetParabolaState(EState state, float duration, float gravity) {
  SetState(state, duration);
  // SetState goes first: the throw reads the InvStateDuration it sets.
  SpeedY0 = Throw{MotionSrcPos, MotionDstPos, duration, InvStateDuration, gravity}.StartSpeed();
}

}  // namespace ECS::Zarn
