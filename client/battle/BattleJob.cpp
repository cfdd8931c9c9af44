/*
 * Gives a chunk's job its own random numbers, and uses them to thin out effects that are then
 * spawned through the job's command buffer.
 */
#include "battle/BattleJob.h"

#include "army/queries/BattleHelper.h"
#include "battle/skills/CSkill.h"
#include "ecs/world/BattleSettings.h"

namespace ECS::Zarn {

BattleJob BattleJob::ForBatch(int index) const {
  BattleJob job = *this;
  job.jobIndex = index;
  // The first chunk keeps the generator as it is. The | 1 keeps the state from being 0, which a
  // xorshift never leaves.
  if (index > 0) job.rand = Xorshift((rand.state + uint32_t(index)) * 0x9e3779b1u | 1);
  return job;
}

Quat BattleJob::WorldRotation(Entity entity) const {
  const LocalToWorld* matrix = entities.Find<LocalToWorld>(entity);
  return matrix ? matrix->Rotation() : kNoRotation;
}

// An unseen caster is cut without a draw.
bool BattleJob::IsCut(const CSkill& skill, Entity caster) {
  return skill.EnableEffectCut &&
         !(entities.Read<CCullingState>(caster).Visible && BattleHelper::ShouldPlayEffect(rand, BattleSettings::PlayEffectProb));
}

Entity BattleJob::SpawnEffect(const BlobResDesc& res, bool useEffectDuration, int32_t armyLayer, const Vec3& position,
                              const Quat& rotation, float scale, bool ignoreRotation) const {
  return EntityHelper::PlayEffect(world.EffectArchetype(), world.EffectEntityArchetype(), commands, jobIndex, res,
                                  useEffectDuration, EffectLayer(armyLayer), position, rotation, scale, ignoreRotation);
}

}  // namespace ECS::Zarn
