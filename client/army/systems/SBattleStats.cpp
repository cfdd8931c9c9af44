/*
 * Sums up the fighting units by army type on every update, from counts kept per chunk, so that
 * only chunks that changed are walked again.
 */
#include "army/systems/SBattleStats.h"

#include "army/components/CBattleUnit.h"

namespace ECS::Zarn {

REGISTER_SYSTEM(SBattleStats, .group = "BeginInitSystemGroup");

static SBattleStats* instance = nullptr;

SBattleStats* SBattleStats::Inst() { return instance; }

void SBattleStats::OnCreate() {
  instance = this;
  query_ = GetEntityQuery(QueryDesc().All<CBattleUnit>());
}

void SBattleStats::OnUpdate() {
  all_ = battle_ = march_ = monster_ = 0;
  chunks_.resize(size_t(query_.ChunkCount()));
  query_.ForEachChunk([this](Chunk& chunk, int index) {
    Counted& counted = chunks_[size_t(index)];
    // The kept counts hold only for the same chunk at the same place in the walk, with as many
    // units and no write access to CBattleUnit since the last update.
    if (counted.chunk != &chunk || counted.all != chunk.Count() || chunk.DidChange<CBattleUnit>(LastSystemVersion())) {
      const std::span units(chunk.Read<CBattleUnit>(), size_t(chunk.Count()));
      auto count = [&](EArmy type) { return int32_t(std::ranges::count(units, type, &CBattleUnit::ArmyType)); };
      counted = {&chunk, chunk.Count(), count(EArmy::Army), count(EArmy::March), count(EArmy::Monster)};
    }
    all_ += counted.all;
    battle_ += counted.battle;
    march_ += counted.march;
    monster_ += counted.monster;
  });
}

void SBattleStats::OnDestroy() { instance = nullptr; }

}  // namespace ECS::Zarn
