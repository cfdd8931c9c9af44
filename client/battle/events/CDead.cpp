/*
 * Sets a state and its throw's start speed; MotionSrcPos and MotionDstPos must be set beforehand.
 */
#include "battle/events/CDead.h"

#include "battle/events/Throw.h"

namespace ECS::Zarn {

void CDead::SetParabolaState(EState state, float duration, float gravity) {
  SetState(state, duration);
  SpeedY0 = Throw{MotionSrcPos, MotionDstPos, duration, InvStateDuration, gravity}.StartSpeed();
}

}  // namespace ECS::Zarn
