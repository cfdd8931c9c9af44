/*
 * Walks an agent along the path in its MoveComp and runs the errand at the end. Each Update either
 * moves it one step or, once it stands on the last point, counts the time and performs until the
 * duration is over. All looks and poses go through AIEntity, which SwitchEntity can exchange for
 * another model on the way. The wish to be visible is kept in _activeSelf, apart from the entity,
 * so that it survives such an exchange.
 */
#include "army/home/HomeAIAgent.h"

#include "battle/skills/SkillHelper.h"
#include "ecs/animation/BattleDefine.h"
#include "ecs/helper/EntityHelper.h"
#include "host/base/Clock.h"

using ECS::EntityHelper, ECS::Math, ECS::Zarn::SkillHelper;
using host::Quat, host::Vec3;

namespace {

// A share of the remaining turn and not an angle: after ten frames towards a fixed heading,
// roughly a third of the turn is left.
constexpr float kTurnEachFrame = 0.1f;

std::pair<Vec3, Quat> PoseOf(ECS::Entity entity) {
  // These values are the result if GetEntityPosition writes nothing.
  std::pair pose(Vec3(0), ECS::kNoRotation);
  EntityHelper::GetEntityPosition(entity, pose.first, pose.second);
  return pose;
}

}  // namespace

Vec3 HomeAIAgent::Position() const { return PoseOf(AIEntity).first; }
void HomeAIAgent::Position(const Vec3& position) { EntityHelper::SetEntityPosition(AIEntity, position); }
Quat HomeAIAgent::Rotation() const { return PoseOf(AIEntity).second; }
void HomeAIAgent::Rotation(const Quat& rotation) { EntityHelper::SetEntityRotation(AIEntity, rotation); }
void HomeAIAgent::LookAt(const Vec3& lookAtPos) { Rotation(Math::CalcRotation(lookAtPos - Position(), Rotation())); }
void HomeAIAgent::SetColor(const host::Color& color) { EntityHelper::SetEntityColor(AIEntity, color); }
void HomeAIAgent::SetEntityActive(bool isActive) { EntityHelper::SetEntityVisible(AIEntity, isActive); }

void HomeAIAgent::SetActive(bool isActive) {
  // Without an entity the call is dropped, and _activeSelf keeps its value too.
  if (AIEntity) SetEntityActive(_activeSelf = isActive);
}

void HomeAIAgent::SetEntity(int32_t groupId, const std::string& resName, float scale, const host::Color& color, int32_t layer,
                            Entity entity, bool isInPool) {
  SetEntity(groupId, entity);
  ResName = resName;
  Scale = scale;
  Color = color;
  Layer = layer;
  SetEntityActive(_activeSelf);
  // ResName has to be set by now, because the pool files the entity under it.
  if (isInPool) AddToEntityPool(resName, entity);
}

void HomeAIAgent::AddToEntityPool(const std::string& resName, Entity entity) {
  if (!_entityPool.contains(resName)) _entityPool.emplace(ResName, entity);
}

HomeAIAgent::Entity HomeAIAgent::GetEntityFromPool(const std::string& resName) const {
  auto found = _entityPool.find(resName);
  return found == _entityPool.end() ? Entity() : found->second;
}

void HomeAIAgent::SwitchEntity(const std::string& resName, Entity entity) {
  if (!entity) return;
  // The pose has to be read while AIEntity is still the old entity.
  const auto [position, rotation] = PoseOf(AIEntity);
  StopSkill();
  // This hides only the old entity. SetActive would also overwrite _activeSelf, which decides
  // below whether the new one shows.
  SetEntityActive(false);
  AIEntity = entity;
  ResName = resName;
  Position(position);
  Rotation(rotation);
  // The first StopSkill was for the old entity; this one ends whatever the new one was still
  // playing.
  StopSkill();
  SetEntityActive(_activeSelf);
}

void HomeAIAgent::PlayAnim(const std::string& anim, bool forceReplay, ECS::ELoopType loopType) {
  // PlaySkill leaves its name behind, and that is how a running skill is noticed here and ended
  // before the clip starts.
  if (!_playingSkillName.empty()) StopSkill();
  EntityHelper::PlayEntityAnimation(AIEntity, anim, forceReplay, loopType, ECS::Zarn::BattleDefine::ClipNameIdle);
}

float HomeAIAgent::GetAnimLen(const std::string& anim) const {
  return EntityHelper::HasAnimation(AIEntity) ? EntityHelper::GetAnimationLength(AIEntity, anim) : 0;
}

void HomeAIAgent::PlaySkill(const std::string& skillName, int32_t loopTime) {
  _playingSkillName = skillName;
  SkillHelper::PlaySkill(AIEntity, skillName, loopTime);
}

void HomeAIAgent::StopSkill() {
  SkillHelper::StopSkill(AIEntity, 0);
  _playingSkillName.clear();
}

// Without a path IsInRange is true at once, so the agent performs where it stands. On the frame in
// which IsComplete reports the end, Perform is no longer called.
void HomeAIAgent::Update() {
  if (!ActiveSelf()) return;
  if (!IsInRange()) return void(Move());
  if (IsComplete()) return;
  // A timed action may have sent it elsewhere.
  if (MoveComp.IsInRange || !MoveComp.HasPaths()) Perform();
}

bool HomeAIAgent::IsInRange() {
  if (!MoveComp.HasPaths()) return true;
  // The exact comparison can succeed because Move sets the position to the point itself on its
  // last step.
  MoveComp.IsInRange = Position() == MoveComp.Paths.back();
  if (MoveComp.IsInRange) MoveComp.InvokeInRange();
  return MoveComp.IsInRange;
}

bool HomeAIAgent::Move() {
  if (!MoveComp.HasPaths()) return false;
  const auto index = size_t(MoveComp.PathIndex);
  if (index >= MoveComp.Paths.size()) return true;

  const auto [position, rotation] = PoseOf(AIEntity);
  const Vec3 target = MoveComp.Paths[index], way = target - position;
  const Quat heading = Math::CalcRotation(way, rotation);
  // A quaternion and its negative are the same rotation, so the sign is flipped where needed to
  // turn the shorter way round. The blend is no longer of unit length and has to be normalized.
  Rotation(glm::normalize(glm::lerp(rotation, glm::dot(rotation, heading) < 0 ? -heading : heading, kTurnEachFrame)));
  const float distance = glm::length(way), step = MoveComp.Speed * host::Clock::DeltaTime();
  // With 5 to go and a step of 2 it moves by 2/5 of the way. With 1 to go it lands on the point,
  // and the rest of the step is not carried over to the next one. The test for 0 also prevents a
  // division by zero when it stands there already.
  const Vec3 next = distance == 0 || distance <= step ? target : position + way * (step / distance);
  Position(next);
  if (next == target) {
    // The index stays on the last point, and InvokeMove is not called for this step.
    if (index + 1 == MoveComp.Paths.size()) return true;
    ++MoveComp.PathIndex;
  }
  MoveComp.InvokeMove();
  return false;
}

bool HomeAIAgent::IsComplete() {
  if (!MoveComp.IsInRange) return false;
  const double now = host::Clock::RealTime();
  // Zero stands for not started, so the clock begins with the first call after the arrival.
  if (MoveComp.PerformStartTime == 0) MoveComp.PerformStartTime = host::Clock::Coarse(now);
  const auto elapsed = float(now - MoveComp.PerformStartTime);
  MoveComp.PerformOnTimeAction(elapsed);
  // The timed action may have cleared IsInRange, so it is read again. With a duration of 3, an
  // elapsed 2.5 goes on and 3 completes.
  if (!MoveComp.IsInRange || elapsed < MoveComp.Duration) return false;
  MoveComp.InvokeComplete();
  return true;
}
