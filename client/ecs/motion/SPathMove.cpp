/*
 * Walks entities along timed points, once or back and forth. A step moves the clock on, finds the
 * point last passed and places the entity on the segment around the clock. A straight segment
 * turns the entity by one CRotateTo at its start, a curved one sets the heading in each step.
 * Removal at the end is only queued, so Complete looks at the path again when it is played back.
 */
#include "ecs/motion/PathSegment.h"
#include "ecs/motion/Timed.h"

namespace ECS {
namespace {

constexpr float kTurnTime = 0.2f;
constexpr Quat kHalfTurn{-4.371139e-8f, 0, 1, 0};

Vec3 Placed(const Vec3& point, bool ignoreHeight) { return ignoreHeight ? point : EntityHelper::PullOnGround(point); }

// A path that was given since the last step has not moved yet, and stays.
void Complete(EntityManager& entities, Entity entity) {
  const CPathMove* move = entities.Find<CPathMove>(entity);
  if (!move || !move->Moving) return;
  entities.RemoveComponent<CPathMove>(entity);
  entities.RemoveComponent<PathPoint>(entity);
  entities.RemoveComponent<Bezier3ControlPoint>(entity);
}

// Moves the time on, and gives the point last passed.
int Advance(CPathMove& move, std::span<const PathPoint> path, float delta) {
  // With times 0, 1 and 3 and the clock at 1.5, going forwards gives 1, the start of the segment;
  // going backwards from 2 stays at 2, its upper end. The loops let one long step pass several
  // points.
  int last = int(path.size()) - 1, i = std::clamp(move.CurrentPointIndex, 0, last);
  move.ElapsedTime += move.IsReverse ? -delta : delta;
  if (move.IsReverse)
    while (i > 0 && path[i - 1].Time > move.ElapsedTime) --i;
  else
    while (i < last && path[i + 1].Time < move.ElapsedTime) ++i;
  return i;
}

}  // namespace

class SPathMove : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<PathPoint, CPathMove, Translation, Rotation>()); }

  void OnUpdate() override {
    CommandBuffer& commands = NextFrameCommands();
    query_.ParallelForEach([&commands, delta = WorldDeltaTime()](Entity entity, SortKey key, Buffer<const PathPoint> path,
                                                                 Buffer<const Bezier3ControlPoint> curves, CPathMove& move,
                                                                 Translation& at, Rotation& turn) {
      // Fewer than two points make no segment: the path ends at once, the entity stays where it
      // is, and the clamp in Advance never gets an upper bound below zero.
      if (path.Length() >= 2 && !Step(commands.Writer(key), entity, path, curves, delta, move, at.Value, turn.Value)) return;
      // Step was skipped for a path that is too short, and without this Complete would take it for
      // a new one and leave it.
      move.Moving = true;
      commands.Writer(key).Call(entity, Complete);
      EntityHelper::ExecuteAction(commands, key, entity, move.CompleteAction);
    });
  }

  // Whether the path has ended.
  static bool Step(CommandWriter write, Entity entity, std::span<const PathPoint> path, std::span<const Bezier3ControlPoint> curves,
                   float delta, CPathMove& move, Vec3& position, Quat& rotation) {
    int i = Advance(move, path, delta);
    bool changed = i != move.CurrentPointIndex || !move.Moving;
    move.Moving = true;
    move.CurrentPointIndex = i;

    if (i == (move.IsReverse ? 0 : int(path.size()) - 1)) {
      if (move.IsPatrol) {
        move.IsReverse = !move.IsReverse;
        // Makes the next step count as changed, so that the entity turns to face the way back
        // although the index is the same.
        move.Moving = false;
      }
      if (move.IsPatrol || move.IsReverse) return false;
      position = Placed(path[i].Pos, path[i].IgnoreHeight);
      if (move.EnableRotation) rotation = path[i].Rot;
      return true;
    }

    // Backwards, i is the upper end, so the segment starts one before. The ends have returned
    // above, so both indices exist.
    const PathSegment segment(path, curves, move.IsReverse ? i - 1 : i);
    const PathPoint& from = segment.from;
    // A patrol that has just turned round may be well past its end, after a long frame.
    Vec3 point = segment.PositionAt(std::max(from.Time, std::min(segment.to.Time, move.ElapsedTime)));
    // Needs the former position, so it comes before the new one is stored.
    if (move.EnableRotation && segment.curve) rotation = Math::CalcRotationXZ(point - position, rotation);
    else if (move.EnableRotation && changed)
      write.AddComponentData(entity, CRotateTo::Create(move.IsReverse ? from.Rot * kHalfTurn : from.Rot, kTurnTime));
    position = Placed(point, from.IgnoreHeight);
    return false;
  }

  Query query_;
};
REGISTER_SYSTEM(SPathMove, .group = "SimulateSystemGroup");

}  // namespace ECS
