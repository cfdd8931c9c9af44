#pragma once
// An army at blows with another: it keeps facing it, and sparks fly between the two.
#include "army/data/BattleData.h"

namespace ECS::Zarn {

struct CFighting {
  static CFighting Create() { return {}; }
};

// Goes by itself once the army fights no more.
struct CArmyFightingEffect {
  static CArmyFightingEffect Create() { return {}; }
  void EntityFields(EntityVisitor visit) {
    visit(SoundTarget);
    visit(SoundEntity);
  }

  bool Inited = false;
  Entity SoundTarget, SoundEntity;  // of two armies, one plays the sound
};

// On an effect or a sound, which then ends with its army's fight.
struct CFightingEffect {
  static CFightingEffect Create(Entity army, Entity unit) { return {army, unit}; }
  void EntityFields(EntityVisitor visit) {
    visit(Army);
    visit(Unit);
  }

  Entity Army;
  Entity Unit;  // the army itself for a city's effect; none for the sound
};

// A unit, or a city's army, that launches an effect now and then. Times are milliseconds.
struct FightingEffectInstance {
  static constexpr int kInlineCapacity = 0;
  static constexpr uint32_t MinInterval = 500;

  static FightingEffectInstance Create(ECS::Entity entity, const BlobBattleData::FightingEffectData& data, Xorshift& rand);
  // True where it fires.
  static bool Update(FightingEffectInstance& instance, uint32_t deltaMs, const BlobBattleData::FightingEffectData& data,
                     Xorshift& rand);
  void EntityFields(EntityVisitor visit) { visit(Entity); }

  ECS::Entity Entity;
  uint32_t ElapsedTime = 0, PlayEffectInterval = 0;
};

}  // namespace ECS::Zarn
