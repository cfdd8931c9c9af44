/*
 * Shows a burning or blowing effect where an army stands: the radius from CreateBreakingArea goes
 * to the second PlayEffect, which widens it, picks the effect and uses the width as its scale.
 */
#include "army/queries/GrassEffectHelper.h"

#include "army/data/BattleConst.h"
#include "army/data/BattleData.h"
#include "army/queries/ArmyEntities.h"
#include "battle/BattleJob.h"
#include "worldmap/scene/BigSceneFx.h"

namespace ECS::Zarn {

void GrassEffectHelper::PlayEffect(Entity army, int32_t BuffSceneEffect) {
  const CArmy* a = MainEntities().Find<CArmy>(army);
  if (BuffSceneEffect == 0 || !a) return;
  auto* map = Velkin::BigSceneFx::BigSceneFxExtensions::GetBigSceneFx(Velkin::Vlk::Root());
  if (!map) return;
  // The kinds are small whole numbers, which a float holds exactly, so comparing them with ==
  // works.
  auto kind = float(BuffSceneEffect);
  PlayEffect(CreateBreakingArea(map, *a, PositionOf(army), kind), PositionOf(army), kind);
}

void GrassEffectHelper::PlayEffect(float searchRange, const Vec3& position, float BuffSceneEffect) {
  BlobResDesc effect;
  if (BuffSceneEffect == GRASS_EFFECT_FIRE) {
    searchRange += 1.5f;
    effect = BattleData::Value().BurnEffect;
  } else if (BuffSceneEffect == GRASS_EFFECT_BLOW) {
    searchRange += 1.5f + 4;
    effect = BattleData::Value().BlowEffect;
  }
  // Another kind leaves `effect` empty and ends here, as does a kind whose data names no effect.
  if (!NamesEffect(effect)) return;
  EntityHelper::PlayEffect({.ResName = effect,
                            .Layer = BattleLayer::Effect,
                            .LocalPosition = position,
                            .LocalScale = searchRange,
                            .ParticleSystemScale = 1,
                            .Duration = 100});
}

// A radius of 0.2 counts as 0.5, which fire widens to 2 and blow to 6.
float GrassEffectHelper::CreateBreakingArea(Velkin::BigSceneFx::BigSceneFx*, const CArmy& a, const Vec3&, float BuffSceneEffect) {
  return BuffSceneEffect == GRASS_EFFECT_FIRE || BuffSceneEffect == GRASS_EFFECT_BLOW ? std::max(a.Radius, 0.5f) : 0;
}

}  // namespace ECS::Zarn
