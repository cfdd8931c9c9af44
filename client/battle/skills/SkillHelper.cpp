/*
 * Puts skills on casters and takes them off again. Both forms of PlaySkill meet in Start, which
 * writes through an EntityManager at once or through a CommandWriter for later. The immediate form
 * calls Stop first, which removes spawned entities and then the skill itself, each only if its id
 * matches.
 */
#include "battle/skills/SkillHelper.h"

#include "army/components/CArmy.h"
#include "battle/combat/Reactions.h"
#include "battle/skills/Casting.h"
#include "ecs/animation/Requests.h"
#include "ecs/motion/PathPoint.h"
#include "ecs/world/Links.h"
#include "ecs/world/WorldSystem.h"

namespace ECS::Zarn {
namespace {

constexpr float kSubstituteLifeTime = 6;

EntityManager& Entities() { return WorldSystem::Inst()->Entities(); }
// Ids of 0 and below form one group: -1 matches 0, but 4 matches only 4.
bool Matches(int64_t tag, int64_t customId) { return tag == customId || (tag <= 0 && customId <= 0); }

// Those of the skill before. A sub-skill that the caster goes on with keeps them.
void ForgetTargets(EntityManager& entities, Entity caster) {
  if (entities.HasComponent<CBattleUnitTarget>(caster)) entities.GetBuffer<CBattleUnitTarget>(caster).Clear();
}

template <class Out>
void Start(Out& out, Entity caster, const CSkill& skill, const BlobUnitConfig::Skill& entry, int32_t layer, float crossFade,
           float speed) {
  // ForgetTargets needs an EntityManager and `out` may be a CommandWriter, so it is handed to Do
  // rather than called.
  Do(out, caster, ForgetTargets);
  if (!entry.IsAnimation) return GiveSkillAsset(out, caster, skill, entry.Name, layer);
  GiveSkill(out, caster, skill);
  out.template RemoveComponent<CPlayAnimation>(caster);
  out.AddComponentData(caster, CPlaySkillAnimation::Create(Narrowed(entry.Name), crossFade, speed, ELoopType::Clamp));
}

void Stop(Entity entity, int64_t customId, bool endsSprint) {
  SkillHelper::RemoveSkillEntities(entity, customId);
  // Looked up only after the removal above, since destroying entities can leave an earlier pointer
  // stale.
  const CSkill* skill = Entities().Find<CSkill>(entity);
  if (!skill || !Matches(skill->CustomId, customId)) return;
  // The order counts: a caster that is to come home loses only the first, its clip, and keeps the
  // three that carry its movement.
  static const auto started = host::entities::Types<CPlaySkillAnimation, CMoveTo, BezierControlPoint, CRotateTo>();
  const bool comesHome = !endsSprint && Sprints(Entities(), entity);
  RemoveSkill(Entities(), entity, comesHome ? std::span(started).first(1) : std::span(started));
}

}  // namespace

bool SkillHelper::PlaySkill(Entity entity, const BlobUnitConfig::Skill& skill, const PlaySkillParams& params) {
  EntityManager& entities = Entities();
  if (!entities.IsAlive(entity) || (!params.interruptCurSkill && entities.HasComponent<CSkill>(entity))) return false;
  // An old skill with another id is not taken off here. Start then puts the new CSkill in its
  // place, and its event buffers stay until the new asset arrives.
  Stop(entity, params.customId, false);  // who is out on a sprint comes home all the same
  CSkill started = CSkill::Create(EAction::None, params.delayTime, params.customId, params.loopTimes, params.warningRatio,
                                  params.enableEffectCut, params.changeAnim, params.disablePlaySound);
  started.Bounces = params.bounces;
  Start(entities, entity, started, skill, params.layer, params.crossFade, 1);
  return true;
}

bool SkillHelper::PlaySkill(CommandBuffer& ecb, int jobIndex, Entity entity, const CArmyUnit& unit, Xorshift& rand,
                            bool enableEffectCut, float playSpeed) {
  if (!unit.Config || !unit.Config->HasSkill()) return false;
  const CommandWriter out = ecb.Writer(jobIndex);
  Start(out, entity, CSkill::Create(EAction::None, 0, 0, 1, 1, enableEffectCut, true, false), unit.Config->RandomSkill(rand),
        unit.Layer, 0, playSpeed);
  return true;
}

Entity SkillHelper::SubstitutePlaySkill(Entity armyEntity, const Vec3& pos, const Quat& rot, Entity sourceEntity, Entity targetUnit,
                                        std::string_view skillName) {
  EntityManager& entities = Entities();
  if (!entities.HasComponent<CBattleUnit>(armyEntity)) return {};
  StandInCaster standIn(entities, armyEntity, targetUnit);
  // Create makes the caster from these fields, so they are set before that call.
  standIn.unit.IsPassiveUnit = true;
  standIn.unit.SourceEntity = sourceEntity;
  Entity caster = standIn.Create(entities, pos, rot, skillName, 0);
  entities.AddComponentData(caster, CDelayDestroy::Create(kSubstituteLifeTime));
  return caster;
}

void SkillHelper::StopSkill(Entity entity, int64_t customId) { Stop(entity, customId, true); }

void SkillHelper::RemoveSkillEntities(Entity entity, int64_t customId) {
  EntityManager& entities = Entities();
  // Destroying ends the buffer's handle.
  for (int i = 0; i < entities.FindBuffer<SkillEntity>(entity).Length();) {
    Buffer<SkillEntity> spawned = entities.GetBuffer<SkillEntity>(entity);
    // Copied first, since the removal moves the last element into this slot. That is also why `i`
    // then stays put: with tags 0, 4, -1 and id 0, the -1 lands at index 0 and is tested next.
    if (SkillEntity one = spawned[i]; Matches(one.CustomId, customId)) {
      spawned.RemoveAtSwapBack(i);
      entities.DestroyEntity(one.Entity);
    } else {
      ++i;
    }
  }
}

}  // namespace ECS::Zarn
