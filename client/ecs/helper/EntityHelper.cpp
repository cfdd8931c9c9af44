/*
 * Moves entities and reads or changes their place, look and animation through components of the
 * default world. Setters take one of two ways: SetIfThere overwrites a component that must already
 * be there, while AddIfLive needs only a live entity. Straight moves and path moves exclude each
 * other, so each start ends whatever move was running, and both leave their completion action with
 * SMoveCallback. Dead units are gathered in a shared set while a battle report plays, and are
 * destroyed together when it is cleared.
 */
#include "ecs/helper/EntityHelper.h"

#include "ecs/animation/Requests.h"
#include "ecs/motion/PathPoint.h"
#include "ecs/motion/SMoveCallback.h"
#include "ecs/world/BattleSettings.h"
#include "engine/core/D.h"
#include "facade/Battle.h"
#include "render/effects/EffectInfo.h"

namespace ECS {
namespace {

using VlkGame::D;

constexpr float kTurnTime = 0.2f;

EntityManager& Entities() { return WorldSystem::Inst()->Entities(); }

// Never adds the component: an entity without it stays as it is, and the answer is false.
template <class T>
bool SetIfThere(Entity entity, T value) {
  T* component = Entities().FindWritable<T>(entity);
  if (component) *component = value;
  return component;
}

template <class T>
bool AddIfLive(Entity entity, T value) {
  if (!EntityHelper::IsLive(entity)) return false;
  Entities().AddComponentData(entity, value);
  return true;
}

// A described effect that stands alone is as large as its inside, which got the entity's scale when it came.
EffectInfo* InsideOf(Entity entity) {
  return Entities().HasComponent<CAttachment>(entity) ? nullptr : Entities().GetComponentObject<EffectInfo>(entity);
}

// Both moves divide by the speed, so zero and negative values must stop here. The comparison is
// written so that NaN fails as well.
bool CheckSpeed(float speed) {
  if (speed >= Math::Epsilon) return true;
  D::Error("MoveEntity: speed {0} is invalid", speed);
  return false;
}

// The points of its curve go with it, or they would bend the next move.
template <class Move, class Curve>
bool EndMove(Entity entity) {
  bool moved = Entities().RemoveComponent<Move>(entity);
  if (moved) Entities().RemoveComponent<Curve>(entity);
  return moved;
}

// False only where the report check is set and answers no; with no check set, the dead are kept.
bool KeepsTheDead() {
  const auto& inReport = SlgGame::Facade::BattleReportAOT::IsInPlayReport;
  return !inReport || inReport();
}

}  // namespace

std::unordered_set<Entity> EntityHelper::InReplaceDeadEntity;

bool EntityHelper::MoveEntity(Entity entity, const Vec3& destination, float speed, Action<Entity> onComplete) {
  const Translation* at = Entities().Find<Translation>(entity);
  if (!at || !CheckSpeed(speed)) return false;
  // A copy, because adding and removing components below can move the data that `at` points into.
  Vec3 source = at->Value, way = destination - source;
  bool stopped = EndMove<CPathMove, Bezier3ControlPoint>(entity);
  if (Math::SqrLength(way) < Math::Epsilon) {  // so it also stops an earlier move, but one that has just led here still tells
    const CMoveTo* earlier = Entities().Find<CMoveTo>(entity);
    // An earlier move to this same place is left to finish and call back. One that leads elsewhere
    // is ended, and its callback goes with it.
    if (earlier && Math::SqrLength(earlier->DstPos - destination) >= Math::Epsilon)
      stopped = EndMove<CMoveTo, BezierControlPoint>(entity);
    if (stopped) Entities().RemoveComponent<CMoveCompleteCallback>(entity);
    return true;
  }
  EndMove<CMoveTo, BezierControlPoint>(entity);
  // The duration is distance over speed: 10 units at speed 5 take 2.
  Entities().AddComponentData(entity, CMoveTo::Create(source, destination, glm::length(way) / speed, ELerpFunction::Linear));
  // Turning takes kTurnTime whatever the distance, so on a long way the entity faces ahead soon
  // after the start.
  Entities().AddComponentData(entity, CRotateTo::Create(Math::LookRotationSafe(way, Math::Up()), kTurnTime));
  SMoveCallback::Inst()->AddCallback(entity, std::move(onComplete));
  return true;
}

bool EntityHelper::MoveEntity(Entity entity, std::span<const Vec3> points, float speed, Action<Entity> onComplete,
                              bool pullToGround, bool isPatrol) {
  if (!IsLive(entity)) return false;
  if (points.size() < 2) return D::Error("MoveEntity: path point count {0} is invalid", points.size()), false;
  if (!CheckSpeed(speed)) return false;

  // Reached only once all arguments have passed, so a refused call leaves the running move alone.
  EndMove<CMoveTo, BezierControlPoint>(entity);
  EndMove<CPathMove, Bezier3ControlPoint>(entity);
  Buffer<PathPoint> path = WorldSystem::Inst()->AddBuffer<PathPoint>(entity);
  path.Resize(int(points.size()));
  float time = 0;
  Quat heading = kNoRotation;
  int filled = 0;
  // Gives each point its arrival time and heading; `filled` counts the points already written. For
  // A, A, B at speed 2 with A and B 4 apart, the first A is skipped, the second writes both at
  // time 0 facing B, and B gets time 2. If all points coincide, the last one fills the whole path
  // at time 0 without rotation.
  for (int i = 0; i < path.Length(); ++i) {
    bool last = i + 1 == path.Length();
    Vec3 way = last ? Vec3(0) : points[i + 1] - points[i];
    if (!last && Math::SqrLength(way) < Math::Epsilon) continue;
    // The last point has no way on and keeps the heading with which it was reached.
    if (!last) heading = Math::LookRotationSafe(way, Math::Up());
    // A point from which no way leads is a copy of the next.
    while (filled <= i) path[filled++] = PathPoint::Create(time, points[i], heading, speed, !pullToGround);
    time += glm::length(way) / speed;
  }
  Entities().AddComponentData(entity, CPathMove::Create(true, EAction::None, 0, 0, isPatrol));
  SMoveCallback::Inst()->AddCallback(entity, std::move(onComplete));
  return true;
}

void EntityHelper::RemoveChildEntity(Entity parent, Entity child, bool changingParent) {
  // With changingParent the child's own link is left for the caller to overwrite; the old parent's
  // list loses the child in either case.
  if (!changingParent) SetIfThere(child, CParentEntity{});
  if (Entities().HasComponent<ChildEntity>(parent)) RemoveChildEntity(Entities().GetBuffer<ChildEntity>(parent), child);
}

// The buffer is a handle, so removing here changes the parent's real list. Only the first match
// goes.
bool EntityHelper::RemoveChildEntity(Buffer<ChildEntity> children, Entity child) {
  ChildEntity* found = std::ranges::find(children, child, &ChildEntity::Value);
  if (found == children.end()) return false;
  children.RemoveAt(int(found - children.begin()));
  return true;
}

bool EntityHelper::GetEntityPosition(Entity entity, Vec3& position, Quat& rotation) {
  const Translation* at = Entities().Find<Translation>(entity);
  const Rotation* turn = Entities().Find<Rotation>(entity);
  // Needs both components: with just one of them, both results still fall back to the origin and
  // no rotation.
  position = at && turn ? at->Value : Vec3(0);
  rotation = at && turn ? turn->Value : kNoRotation;
  return at && turn;
}

bool EntityHelper::SetEntityPosition(Entity entity, const Vec3& position) { return SetIfThere(entity, Translation{position}); }
bool EntityHelper::SetEntityRotation(Entity entity, const Quat& rotation) { return SetIfThere(entity, Rotation{rotation}); }
bool EntityHelper::SetEntityVisible(Entity entity, bool visible) { return AddIfLive(entity, CVisible{visible}); }
bool EntityHelper::SetEntityColor(Entity entity, const host::Color& color) { return AddIfLive(entity, CColor{color}); }

bool EntityHelper::SetEntityScale(Entity entity, float scale) {
  // The size is kept in one place only, or it would count twice. A scale of 2 goes to the inside
  // and leaves the entity at 1, and GetEntityScale multiplies them back to 2.
  if (EffectInfo* inside = InsideOf(entity); inside && inside->ScaleTransform) {
    inside->SetScale(scale);
    scale = 1;
  }
  return SetIfThere(entity, Scale{scale});
}

float EntityHelper::GetEntityScale(Entity entity) {
  const Scale* scale = Entities().Find<Scale>(entity);
  if (!scale || Zarn::BattleSettings::MapLod() == 1) return 1;
  const EffectInfo* inside = InsideOf(entity);
  return inside ? scale->Value * inside->GetScale() : scale->Value;
}

bool EntityHelper::PlayEntityAnimation(Entity entity, const FixedString32& clipName, bool forceReplay, ELoopType loopType,
                                       const FixedString32& nextClipName) {
  return AddIfLive(entity, CPlayAnimation::Create(clipName, forceReplay, loopType, 0, nextClipName, 0));
}

bool EntityHelper::HasAnimation(Entity entity) { return Entities().HasComponent<CAnimationState>(entity); }

float EntityHelper::GetAnimationLength(Entity entity, const FixedString32& clipName) {
  const CAnimationState* state = Entities().Find<CAnimationState>(entity);
  return state && state->AimationClips ? state->AimationClips->GetClipLength(clipName) : 0;
}

void EntityHelper::ResetAnimationSpeed(Entity entity) {
  if (CAnimationState* state = Entities().FindWritable<CAnimationState>(entity)) state->PlaySpeed = 1;
}

void EntityHelper::AddReplaceDeadEntity(Entity entity) {
  if (KeepsTheDead()) InReplaceDeadEntity.insert(entity);
}

void EntityHelper::RemoveReplaceDeadEntity(Entity entity) {
  if (KeepsTheDead()) InReplaceDeadEntity.erase(entity);
}

void EntityHelper::ClearReplaceDeadEntity() {
  // The set is emptied before the first entity is destroyed, so changes to it meanwhile can't
  // disturb the loop.
  for (Entity entity : std::exchange(InReplaceDeadEntity, {})) Entities().DestroyEntity(entity);
}

}  // namespace ECS
