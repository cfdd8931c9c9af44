/*
 * Adds steering by a stick, and calls to listeners, to the walk along a path. A stick move is a
 * path of one node with a flag set. Update walks first, then reports while steered, and last
 * carries out a stop that was asked for.
 */
#include "scene/moving/VlkEntityMoveTo.h"

#include "host/base/Clock.h"

using host::Clock;

namespace Velkin::Entities {

void VlkEntityMoveTo::StickMove(const Vec3& target) {
  MoveTo(target);
  // Has to follow MoveTo, which clears the flag, and stays false if a listener stopped the move at
  // its start.
  isJoystickMoveing = isMoving;
}

void VlkEntityMoveTo::MoveNextNode() {
  SpeedMover::MoveNextNode();
  currentYValue = Entity()->Position().y;
  // Passes a copy, since a listener that starts another move changes curTarPos during the call.
  OnUserMoveStartEx(Vec3(curTarPos), Clock::Coarse(Clock::RealTime()), int(nodeIndex) - 1);
}

void VlkEntityMoveTo::ClearData() {
  SpeedMover::ClearData();
  isJoystickMoveing = stickMoveEndFlag = false;
}

void VlkEntityMoveTo::OnStopped() {
  if (OnUserMoveStop) OnUserMoveStop(Entity()->Position());
}

void VlkEntityMoveTo::Update() {
  float seconds = TakeTime();
  Step step = Walk(seconds);
  if (step == Step::Moved && isJoystickMoveing) Report(seconds);
  if (step != Step::Halted && stickMoveEndFlag) StopMove();
}

void VlkEntityMoveTo::Report(float seconds) {
  if (StickMoveSynPositionFreq > 0 && (dirMoveTime += seconds) > StickMoveSynPositionFreq) {
    // Keeps the rest, so that reports don't drift: 0.25 at a frequency of 0.2 leaves 0.05.
    dirMoveTime -= StickMoveSynPositionFreq;
    OnUserSynPosition(curTarPos, Clock::Coarse(Clock::RealTime()));
  }
  float height = Entity()->Position().y;
  if (MaxYMistakeSyn > 0 && std::fabs(height - currentYValue) > MaxYMistakeSyn) {
    OnUserSynPosition(curTarPos, Clock::Coarse(Clock::RealTime()));
    currentYValue = height;
  }
}

}  // namespace Velkin::Entities
