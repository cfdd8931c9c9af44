/*
 * Moves nodes along timed paths, chunk by chunk, and strips the path components from those that
 * have arrived. Advance works out one node's position from the time since its start; the removals
 * are recorded during the parallel pass and played back right after it.
 */
#include "worldmap/scene/nodes/SMoving.h"

#include "ecs/motion/PathSegment.h"
#include "host/base/Clock.h"
#include "worldmap/scene/nodes/Components.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"

namespace Velkin::BigSceneFx {
namespace {

using namespace host::entities;
using ECS::Bezier3ControlPoint;
using ECS::PathPoint;

// False once it has arrived.
bool Advance(Buffer<const PathPoint> path, Buffer<const Bezier3ControlPoint> curves, double now, CMovingState& state,
             Vec3& position) {
  int last = path.Length() - 1;
  // A path of fewer than two points counts as arrived and leaves the position untouched.
  if (last < 1) return false;
  state.ElapsedTime = float(now - state.Since);
  // The index is kept between updates and only moves forward. With point times 0, 2 and 5, an
  // elapsed time of 3 stops it at 1, on the leg from 2 to 5; at 6 it reaches the last point and
  // the node has arrived.
  int& at = state.CurrentPointIndex;
  while (at < last && path[at + 1].Time < state.ElapsedTime) ++at;
  if (at >= last) {
    position = path[last].Pos;
    return false;
  }
  position = ECS::PathSegment(path, curves, size_t(at)).PositionAt(state.ElapsedTime);
  return true;
}

}  // namespace

REGISTER_SYSTEM(SMoving, .world = kNodeWorld, .after = {"SCellCulling"});

void SMoving::OnCreate() { moving_ = WakeFor(QueryDesc().All<PathPoint, CMovingState, CPos, CChunkMovingInterval>()); }

void SMoving::OnUpdate() {
  // Most chunks are passed over in most frames.
  constexpr int kParallelFrom = 30'000;
  double now = host::Clock::RealTime();
  auto move = [&](Chunk& chunk, int index) {
    float& last = chunk.ChunkValue<CChunkMovingInterval>()->LastUpdateTime;
    // The time is shared by the whole chunk. A path written since the last run is taken up without
    // waiting for the interval.
    if (!chunk.DidChange<PathPoint>(LastSystemVersion()) && now - last < UpdateMovingInterval) return;
    last = host::Clock::Coarse(now);
    auto paths = chunk.ReadBuffers<PathPoint>();
    auto curves = chunk.ReadBuffers<Bezier3ControlPoint>();
    CMovingState* states = chunk.Write<CMovingState>();
    CPos* positions = chunk.Write<CPos>();
    for (int row = 0; row < chunk.Count(); ++row) {
      if (Advance(paths[row], curves[row], now, states[row], positions[row].Value)) continue;
      CommandWriter writer = arrivals_.Writer(index);
      writer.RemoveComponent<CMovingState>(chunk.Entities()[row]);
      writer.RemoveComponent<PathPoint>(chunk.Entities()[row]);
      writer.RemoveComponent<Bezier3ControlPoint>(chunk.Entities()[row]);
    }
  };
  moving_.ParallelForEachChunk(move, kParallelFrom);
  // Not with the next frame: that would take away a path that the node is given meanwhile.
  arrivals_.Playback(Entities());
}

}  // namespace Velkin::BigSceneFx
