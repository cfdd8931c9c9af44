/*
 * Runs moves along a list of nodes, and walks them at a speed. MoveTo stores the path and heads
 * for its first node; Walk then takes a step per update, picks the next nodes and ends the move at
 * the last one or at a blocking area. Listeners called on the way may stop the move, so its state
 * is looked at again after a node is taken.
 */
#include "scene/moving/PathMover.h"

#include "host/base/Clock.h"
#include "scene/base/Services.h"
#include "scene/moving/VlkEntityCollision.h"
#include "scene/moving/VlkEntitySmoothRotate.h"
#include "scene/scenes/Detour.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

using namespace Velkin::Scenes::Base;

namespace Velkin::Entities {

void PathMover::MoveTo(std::vector<Vec3> list, Action<> onReach) {
  if (list.empty()) return;
  ClearData();
  runPath = std::move(list);
  onNearTarget = std::move(onReach);
  MoveNextNode();
  if (runPath.empty()) return;  // who heard of the start has stopped it
  OnPathTaken();
  BeginMove();
}

void PathMover::BeginMove() {
  if (!isMoving) TakeTime();  // it doesn't make up for the time that it stood
  Enable(true);
  isMoving = true;
  ShowSpeed(AnimationSpeed());
}

std::optional<std::vector<Vec3>> PathMover::MoveTargetPath() const {
  // nodeIndex is one past the node it heads for. With four nodes and nodeIndex 3, the result is
  // the last two.
  if (nodeIndex < 2) return runPath;
  if (!NodesRemain()) return {};
  return std::vector(runPath.begin() + ptrdiff_t(nodeIndex) - 1, runPath.end());
}

void PathMover::ClearData() {
  onNearTarget = nullptr;
  nodeIndex = 0;
  runPath.clear();
}

void PathMover::EndMove(bool isReach) {
  Enable(false);
  isMoving = false;
  ShowSpeed(0);
  // Taken out before anybody is called, so it runs once at most and may itself start a move with a
  // new callback. The path is kept, which lets BeginMove go on after a block, but then without the
  // callback.
  Action<> reached = std::exchange(onNearTarget, nullptr);
  OnStopped();
  if (isReach) reached();
}

float PathMover::TakeTime() {
  double now = host::Clock::RealTime();
  return float(now - std::exchange(lastMoveTime, now));
}

void PathMover::Face(const Vec3& direction) const {
  if (IgnoreTurnRotation || host::Flat(direction) == Vec3(0)) return;
  Quat rotation = host::LookRotation(host::Flat(direction));
  if (VlkEntitySmoothRotateExtensions::GetIsRotationSmoothEnabled(Entity()))
    VlkEntitySmoothRotateExtensions::StartSmoothRotation(Entity(), rotation);
  else Entity()->Rotation(rotation);
}

void PathMover::ShowSpeed(float speed) const {
  if (animation) animation->MoveSpeed(speed);
}

void SpeedMover::MoveSpeed(float speed) {
  if (std::fabs(speed - moveSpeed) <= 0.01f) return;
  moveSpeed = speed;
  if (isMoving) ShowSpeed(speed);
}

void SpeedMover::Place(Vec3 position) const {
  // Works on a copy: what the ground check makes of the position goes to the entity, not to
  // fakeServerPosition, from which the way is measured.
  if (ChecksGround()) Scenes::DetourExtensions::CheckValidPositon(TheScenes(), position);
  Entity()->Position(position);
}

Vec3 SpeedMover::ToTarget(bool level) const {
  return level ? host::Flat(curTarPos - OwnerPosition()) : curTarPos - OwnerPosition();
}

Vec3 SpeedMover::WillMoveDir() const { return host::Normalized(host::Flat(curTarPos - Entity()->Position())); }

bool SpeedMover::CheckCollision() const {
  IEntity* self = Entity();
  auto* own = self->GetComponent<VlkEntityCollision>();
  if (self->CollisionRadius() < 0 || !own || own->IgnoreCollision) return false;
  return std::ranges::any_of(Scenes::VlkSceneEntityExtensions::GetEntityList(TheScenes()), [&](const EntityPtr& other) {
    return other->CollisionRadius() >= 0 && VlkEntityCollisionExtensions::CheckCollisionInfo(other.get(), self);
  });
}

SpeedMover::Step SpeedMover::Walk(float seconds) {
  if (!isMoving || paused) return Step::Halted;
  if (IsCheckEntityCollision && CheckCollision()) {
    EndMove(false);
    return Step::Halted;
  }
  // False where there is none, or who heard of it has stopped the move.
  auto takeNextNode = [&] {
    if (NodesRemain()) {
      MoveNextNode();
      return isMoving;
    }
    if (!IsSteered()) EndMove(true);
    return false;
  };

  Vec3 way = ToTarget(IgnoreYMove || IsSteered());
  float distance = glm::length(way);
  // Also keeps the division by the distance below from meeting a zero.
  if (distance <= 0.001f) {
    takeNextNode();
    return Step::AtNode;
  }
  Face(way);
  float step = seconds * moveSpeed, moved = std::min(step, distance);
  OwnerPosition(OwnerPosition() + way / distance * moved);
  if (step <= distance || !takeNextNode()) return Step::Moved;

  // It is shown beyond the corner already, but goes on from the corner.
  way = ToTarget(IgnoreYMove);
  // With a step of 1 and 0.25 to the corner, 0.75 is left. A next node nearer than that is
  // skipped, one at most in a step and never the last. Otherwise just the entity is put ahead, by
  // the 0.25, while fakeServerPosition stays on the corner.
  if (glm::length(way) < step - distance && NodesRemain()) MoveNextNode();
  else Place(OwnerPosition() + host::Normalized(way) * moved);
  return Step::Moved;
}

}  // namespace Velkin::Entities
