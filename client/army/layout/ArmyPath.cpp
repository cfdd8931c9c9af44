/*
 * Builds an army's timed path from a route and stores it on the entity. SetupArmyPath checks the
 * route, adjusts copies of its first and last points, gathers the points still ahead into a shared
 * JobSmoothPath, and only then replaces the old path and adds a CArmyMove that knows how much time
 * has already passed. Since the job is static, calls must not overlap.
 */
#include "army/layout/ArmyPath.h"

#include "army/components/ArmyMoves.h"
#include "army/components/CArmy.h"
#include "army/data/BattleData.h"
#include "army/queries/ArmyHelper.h"
#include "ecs/motion/Moves.h"
#include "ecs/motion/PathPoint.h"
#include "ecs/world/Math.h"
#include "ecs/world/WorldSystem.h"
#include "engine/core/D.h"
#include "game/TimeMod.h"
#include "host/base/Clock.h"
#include "host/base/Numbers.h"
#include "worldmap/scene/paths/JobSmoothPath.h"
#include "worldmap/scene/paths/NodeMarchPath.h"

namespace ECS::Zarn {
namespace {

int64_t Milliseconds(float seconds) { return host::Truncate<int64_t>(seconds * 1000); }
// Subtracts as doubles, since a float holds whole numbers exactly only up to 2^24, which is under
// five hours of milliseconds.
float SecondsBetween(int64_t from, int64_t to) { return float((double(to) - double(from)) * 0.001); }

// Moves a route's first point ahead of where the army should be by now, so that it joins the route at a slant.
void CatchUp(BPVector3& first, const Vec3& next, const CArmy& army, const Vec3& position, const Quat& rotation, int64_t now) {
  const Quat heading = Math::CalcRotationXZ(next - first.pos, rotation);
  const Vec3 forward = heading * Math::Forward();
  const Vec3 due = first.pos + forward * (army.MoveSpeed * SecondsBetween(first.reachTime, now));
  // The further the army is from where it is due, the further ahead it aims, but not by more than
  // the way left. Say it stands 6 to the side of a first point due right now, at speed 5: it aims
  // 6 along the route and, without the turn bonus below, gets 6 / 5 s = 1200 ms.
  const float left = Math::DistanceXZ(due, next), lead = std::min(left, Math::DistanceXZ(position, due));
  first.pos = due + forward * lead;
  float way = std::min(lead, Math::DistanceXZ(position, first.pos));

  const BlobBattleData& tuning = BattleData::Value();
  if (float turn = glm::dot(rotation, heading); turn > tuning.ArmyTurnMinAngleCos) {
    // 1 when facing along the route, falling to 0 at the limit. With a limit of 0.5, a `turn` of
    // 0.75 gives 0.5, and so half of the extra distance.
    float straightness = 1 - Math::Saturate((1 - turn) / (1 - tuning.ArmyTurnMinAngleCos));
    first.pos += forward * (std::min(left / 2, tuning.ArmyTurnSmallAngleDist) * straightness);
    way = Math::DistanceXZ(position, first.pos);
  }
  // The floor of 0.1 keeps a standing army from dividing by zero.
  first.reachTime = host::WrapAdd(first.reachTime, Milliseconds(way / std::max(army.MoveSpeed, 0.1f)));
}

bool HasSeveralUnits(Entity army) {
  static std::vector<Entity> units;
  ArmyHelper::GetArmyUnits(army, units);
  return units.size() >= 2;
}

}  // namespace

void ArmyPath::SetupArmyPath(Entity armyEntity, std::span<const BPVector3> routePosList, int32_t routeIndex, bool pause,
                             float vehicleOffset, bool dontFixPos) {
  const auto count = int32_t(routePosList.size());
  if (count < 2) return VlkGame::D::Error("RoutePosListCount is {0} Entity({1}:{2})", count, armyEntity.Index, armyEntity.Version);
  // A point must follow the chosen one, as both `route[1]` and the last but one are read below.
  if (routeIndex < 0 || routeIndex >= count - 1)
    return VlkGame::D::Error("RoutePosList invalid. routeIndex: {0}, pointCount: {1}", routeIndex, count);

  EntityManager& entities = WorldSystem::Inst()->Entities();
  const CArmy& army = entities.Read<CArmy>(armyEntity);
  const Vec3 position = entities.Read<Translation>(armyEntity).Value;
  const int64_t now = SlgGame::TimeMod::Inst().GetServerTimeMS();
  const auto route = routePosList.subspan(size_t(routeIndex));
  BPVector3 first = route.front(), last = route.back();
  if (!dontFixPos && HasSeveralUnits(armyEntity)) {
    if (!army.FromCity()) CatchUp(first, route[1].pos, army, position, entities.Read<Rotation>(armyEntity).Value, now);
    // It is the formation's centre that ends on the last point.
    if (!army.ToCity())
      last.pos -= Math::CalcRotation(last.pos - route[route.size() - 2].pos, kNoRotation) * army.MoveBounding.Center;
  }

  static JobSmoothPath job;
  job.PathPoints.clear();
  job.SubBeziers.clear();
  // A route that begins on a road starts at the road's own first point, so the army's position
  // isn't added.
  if (!first.bezier) {
    job.PathPoints.push_back({.Pos = position, .IgnoreHeight = first.ignoreHeight});
    job.SubBeziers.push_back(nullptr);
  }
  const size_t own = job.PathPoints.size();
  int64_t start = now;
  for (size_t i = 0; i < route.size(); ++i) {
    const BPVector3& point = i == 0 ? first : i + 1 == route.size() ? last : route[i];
    if (point.reachTime <= now) continue;
    int64_t time = point.reachTime;
    Vec3 at = point.pos;
    const BlobBezierPath* road = point.bezier ? BezierPathCache::GetOrAddPath(*point.bezier, point.bezierReverse) : nullptr;
    if (road) {
      at = road->StartPos;
      time = host::WrapSub(time, Milliseconds(point.duration));
      // A road's point carries the time of its end, so its start may lie in the past. If it ends
      // in 3 s and takes 10 s, `start` is 7 s ago, and the move begins 7 s into the path.
      if (job.PathPoints.size() == own) start = time;
    } else if (!job.SubBeziers.empty() && job.SubBeziers.back()) {
      // A plain point behind a road takes the road's end as its place, so the curve isn't left
      // with a gap.
      at = job.SubBeziers.back()->EndPos;
    }
    // Times count from `start`, not from the point before.
    job.PathPoints.push_back(PathPoint::Create(CalcDuration(start, time), at, kNoRotation, point.speed, point.ignoreHeight));
    job.SubBeziers.push_back(road);
  }
  if (job.PathPoints.size() < 2) return;

  // Comes after the check for two points, so that an army with no way left keeps its old path.
  if (entities.HasComponent<CPathMove>(armyEntity)) ClearArmyPath(armyEntity);
  job.Execute();
  job.Store(entities, armyEntity);
  auto move = CArmyMove::Create(0, SecondsBetween(start, now), pause, vehicleOffset);
  move.SetUpFrame = host::Clock::FrameCount();
  entities.AddComponentData(armyEntity, move);
}

bool ArmyPath::SetupNodeMarchPath(Entity entity, const Velkin::BigSceneFx::MarchPath& marchPath, EntityManager& entityManager) {
  // The qualifier picks the free function; without it the method would call itself.
  return Zarn::SetupNodeMarchPath(entity, marchPath, entityManager);
}

void ArmyPath::ClearArmyPath(Entity army) {
  using host::entities::IdOf;
  EntityManager& entities = WorldSystem::Inst()->Entities();
  if (!entities.IsAlive(army)) return;
  entities.ChangeComponents(army, {}, std::array{IdOf<PathPoint>(), IdOf<Bezier3ControlPoint>(), IdOf<CArmyMove>()});
  // Who is called off a walk doesn't arrive.
  if (entities.HasComponent<CPathMove>(army))
    entities.ChangeComponents(army, {}, std::array{IdOf<CPathMove>(), IdOf<CMoveCompleteCallback>()});
}

float ArmyPath::CalcDuration(int64_t ms0, int64_t ms1) { return std::max(SecondsBetween(ms0, ms1), 0.0f); }

}  // namespace ECS::Zarn
