/*
 * Slides an entity to a target in a given time: MoveTo stores the journey and enables the
 * component, Update places the entity by the share of time gone, and EndMove switches it off.
 */
#include "scene/moving/VlkEntityMoveToDirect.h"

#include "host/base/Clock.h"

using namespace Velkin::Scenes::Base;

namespace Velkin::Entities {

void VlkEntityMoveToDirect::MoveTo(const Vec3& target, float seconds, Action<> onReach, bool keepsHeading) {
  startPos = Entity()->Position();
  curTarPos = target;
  moveTime = seconds;
  curTime = 0;
  onNearTarget = std::move(onReach);
  keepHeading = keepsHeading;
  isMoving = true;
  Enable(true);
}

void VlkEntityMoveToDirect::Update() {
  if (!isMoving || paused) return;
  curTime += host::Clock::DeltaTime();
  // A time of 0 or less ends here on the first step, before the division below.
  if (curTime >= moveTime) {
    Entity()->Position(curTarPos);
    return EndMove(true);
  }
  Vec3 heading = host::Normalized(host::Flat(curTarPos - Entity()->Position()));
  if (!keepHeading && heading != Vec3(0)) Entity()->Rotation(host::LookRotation(heading));
  Entity()->Position(glm::mix(startPos, curTarPos, curTime / moveTime));
}

void VlkEntityMoveToDirect::EndMove(bool isReach) {
  Enable(false);
  isMoving = false;
  // Taken out after the switching off, so the callback may itself call MoveTo.
  Action<> reached = std::exchange(onNearTarget, nullptr);
  if (isReach) reached();
}

}  // namespace Velkin::Entities
