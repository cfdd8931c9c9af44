/*
 * Draws a patrol's next spot and heading at random; the y of the flat limits bounds z, and height
 * stays.
 */
#include "army/components/ArmyMoves.h"

#include "host/entities/Xorshift.h"

namespace ECS::Zarn {

void CTimingPlayPatrol::RandPos(Xorshift& random) {
  TargetPosition.x = random.NextFloat(limitPostionMin.x, limitPostionMax.x);
  TargetPosition.z = random.NextFloat(limitPostionMin.y, limitPostionMax.y);
}

void CTimingPlayPatrol::RandRotation(Xorshift& random) { Radians = random.NextInt(360); }

}  // namespace ECS::Zarn
