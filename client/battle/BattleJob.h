#pragma once
// What the walks of the battles' systems have at hand for one chunk.
#include "army/data/BattleConst.h"
#include "ecs/helper/EntityHelper.h"
#include "ecs/world/Systems.h"

namespace ECS::Zarn {

struct CSkill;

inline int32_t EffectLayer(int32_t armyLayer) { return armyLayer > 0 ? armyLayer : BattleLayer::Effect; }
// A data asset leaves an effect out by either.
inline bool NamesEffect(const BlobResDesc& res) { return res.ResType != EAssetType::None && !res.ResName.IsEmpty(); }
// Below `max`; `min` where the range is empty.
inline uint32_t DrawBetween(Xorshift& rand, uint32_t min, uint32_t max) {
  return uint32_t(rand.NextInt(int(min), int(std::max(min, max))));
}

struct BattleJob {
  // For this update, and the first chunk.
  explicit BattleJob(EntityManager& entities) : entities(entities) {}
  // With a generator of its own, so that the draws are the same on any number of threads.
  BattleJob ForBatch(int index) const;

  CommandWriter Out() const { return commands.Writer(jobIndex); }
  // In the world. None where the entity has no matrix.
  Quat WorldRotation(Entity entity) const;
  // Crowded battles are thinned out: whether this event of a skill shows nothing.
  bool IsCut(const CSkill& skill, Entity caster);
  // None, without a draw, where there are none.
  Entity RandUnit(std::span<const Entity> units) { return units.empty() ? Entity() : units[rand.NextInt(int(units.size()))]; }
  Entity SpawnEffect(const BlobResDesc& res, bool useEffectDuration, int32_t armyLayer, const Vec3& position, const Quat& rotation,
                     float scale, bool ignoreRotation = false) const;

  EntityManager& entities;  // to look others up, and to write what is the chunk's own
  const WorldSystem& world = *WorldSystem::Inst();
  CommandBuffer& commands = world.CreateCommandBuffer();
  Xorshift rand = world.NewRandom();
  int jobIndex = 0;
};

// Calls `Job::Execute(chunk)` on a new Job for each chunk.
template <class Job>
void RunJob(const Query& query, EntityManager& entities, int parallelFrom = Query::kParallelFrom) {
  query.ParallelForEachChunk([first = BattleJob(entities)](Chunk& chunk, int index) { Job{first.ForBatch(index)}.Execute(chunk); },
                             parallelFrom);
}

}  // namespace ECS::Zarn
