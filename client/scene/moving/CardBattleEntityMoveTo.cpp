/*
 * Moves an entity by blending between the node it left and the next one, over a time that doesn't
 * depend on the distance. Time beyond a node is carried into the next stretch, so one long frame
 * can pass several nodes.
 */
#include "scene/moving/CardBattleEntityMoveTo.h"

#include "host/base/Clock.h"

namespace Velkin::Entities {

void CardBattleEntityMoveToByTime::ReachTime(float seconds) {
  if (!(seconds > 0)) return;
  // Keeps the share of the stretch: 0.05 of 0.1 seconds becomes 0.125 of 0.25.
  curMoveTime *= seconds / _ReachTime;  // it goes on from where it is
  _ReachTime = seconds;
  if (isMoving) ShowSpeed(AnimationSpeed());
}

void CardBattleEntityMoveToByTime::MoveNextNode() {
  PathMover::MoveNextNode();
  curStarPos = OwnerPosition();
  curMoveTime = 0;
}

void CardBattleEntityMoveToByTime::Update() {
  float seconds = TakeTime();
  if (!isMoving || paused) return;
  curMoveTime += seconds * host::Clock::TimeScale();
  Face(host::Normalized(host::Flat(curTarPos - OwnerPosition())));
  for (;;) {
    OwnerPosition(glm::mix(curStarPos, curTarPos, std::clamp(curMoveTime / _ReachTime, 0.0f, 1.0f)));
    float leftOver = curMoveTime - _ReachTime;
    if (leftOver < 0) return;
    if (!NodesRemain()) return EndMove(true);
    MoveNextNode();
    curMoveTime = leftOver;
  }
}

}  // namespace Velkin::Entities
