#pragma once
#include "army/data/ArmyEnums.h"

namespace ECS::Zarn {

// Every unit, army and building that takes part in fights.
struct CBattleUnit {
  static CBattleUnit Create(Entity army, float scale, float effectScale, float globalScale, bool followArmyRotate,
                            int32_t buffLayer, EArmy eArmyType) {
    return {.Army = army,
            .Scale = scale * globalScale,
            .InitScale = scale,
            .EffectScale = effectScale * globalScale,
            .InitEffectScale = effectScale,
            .FollowArmyRotate = followArmyRotate,
            .BuffLayerIndex = buffLayer,
            .ArmyType = eArmyType};
  }
  void EntityFields(EntityVisitor visit) {
    visit(Army);
    visit(TargetUnit);
    visit(SourceEntity);
  }

  Entity Army;  // of an army or a building, itself
  Entity TargetUnit;
  float Scale = 0, InitScale = 0, EffectScale = 0, InitEffectScale = 0;  // with the global scale, and without
  bool FollowArmyRotate = false;
  int64_t BuffLayerIndex = 0;  // the count of the last buff shown
  bool IsPassiveUnit = false;
  Entity SourceEntity;
  EArmy ArmyType{};
};

// An unseen entity that casts a skill in an army's stead.
struct CSkillCaster {
  static CSkillCaster Create() { return {}; }
};

// Whom the entity's skill aims at.
struct CBattleUnitTarget {
  static constexpr int kInlineCapacity = 2;
  static CBattleUnitTarget Create(Entity e) { return {e}; }
  void EntityFields(EntityVisitor visit) { visit(TargetUnit); }

  Entity TargetUnit;
};

// The armies to which a bouncing skill goes on after the first.
struct ArmyBounceEffect {
  static constexpr int kInlineCapacity = 2;
  static ArmyBounceEffect Create(Entity target) { return {target}; }
  void EntityFields(EntityVisitor visit) { visit(BounceEffectTarget); }

  Entity BounceEffectTarget;
};

}  // namespace ECS::Zarn
